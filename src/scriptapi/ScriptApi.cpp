#include "scriptapi/ScriptApi.h"

#include "core/CommonHelper.h"
#include "engine/App.h"
#include "net/ConnectHelper.h"
#include "script/ScriptState.h"
#include "scriptapi/UIEventScript.h"
#include "scriptapi/VxLuaHelper.h"

namespace Orvane {

void RegisterApiForScripts() {
    Class<VxLuaHelper>("Orvane.VxLuaHelper")
        .Method<&VxLuaHelper::DoSchemeLoginGame>("DoSchemeLoginGame")
        .Method<&VxLuaHelper::DoSchemeEnterGame>("DoSchemeEnterGame")
        .Method<&VxLuaHelper::DoSchemeChangeScene>("DoSchemeChangeScene")
        .Method<&VxLuaHelper::GetCreatePlayerProf>("GetCreatePlayerProf")
        .Method<&VxLuaHelper::SetConnectParam>("SetConnectParam")
        .Method<&VxLuaHelper::GetConnectParam>("GetConnectParam")
        .Method<&VxLuaHelper::Relogin>("Relogin")
        .Method<&VxLuaHelper::ReStart>("ReStart")
        .Method<&VxLuaHelper::Reconnect>("Reconnect")
        .Method<&VxLuaHelper::Disconnect>("Disconnect")
        .Method<&VxLuaHelper::PreLoadCacheAsync>("PreLoadCacheAsync", true)
        .Method<&CommonHelper::ReadTxtFile>("ReadText")
        .Method<&CommonHelper::ReadTxtFile>("ReadTxtFile");

    Class<App>("Orvane.App")
        .Field<&App::dataPath>("dataPath")
        .Field<&App::packagePath>("packagePath")
        .Field<&App::persistentPath>("persistentPath");

    RegisterUIEventsForScripts();
}

}
