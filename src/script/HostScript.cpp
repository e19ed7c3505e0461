#include "script/HostScript.h"

#include "context/GlobalContext.h"
#include "core/VxEventType.h"
#include "core/VxKeyValue.h"
#include "net/ByteBuf.h"
#include "script/LuaHotUpdateHelper.h"
#include "script/LuaManager.h"
#include "script/ScriptState.h"
#include "script/VxLuaClientProfiler.h"
#include "script/VxLuaCore.h"

namespace Orvane {

namespace {
    template <class T> T TypeOf(T LuaManager::*member);
    template <auto Hook> void Set(decltype(TypeOf(Hook)) function) {
        if (GlobalContext::luaManager) GlobalContext::luaManager.get()->*Hook = function;
    }
}

void RegisterScriptHostForScripts() {
    Class<VxLuaCore>("Orvane.VxLuaCore")
        .Setter<&Set<&LuaManager::onStart>>("onStart")
        .Setter<&Set<&LuaManager::onGame>>("onGame")
        .Setter<&Set<&LuaManager::onInit>>("onInit")
        .Setter<&Set<&LuaManager::onUninit>>("onUninit")
        .Setter<&Set<&LuaManager::onLogin>>("onLogin")
        .Setter<&Set<&LuaManager::onLogout>>("onLogout")
        .Setter<&Set<&LuaManager::onChangeBefore>>("onChangeBefore")
        .Setter<&Set<&LuaManager::onChangeAfter>>("onChangeAfter")
        .Setter<&Set<&LuaManager::onDaily>>("onDaily")
        .Setter<&Set<&LuaManager::onLoop>>("onLoop")
        .Setter<&Set<&LuaManager::onLateLoop>>("onLateLoop")
        .Setter<&Set<&LuaManager::onPause>>("onPause")
        .Setter<&Set<&LuaManager::onClear>>("onClear")
        .Setter<&Set<&LuaManager::onQuit>>("onQuit")
        .Setter<&Set<&LuaManager::onProto>>("onProto")
        .Setter<&Set<&LuaManager::onPush>>("onPush")
        .Method<&VxLuaCore::SendProto>("SendProto(sid, sData)")
        .Method<&VxLuaCore::SendSproto>("SendSproto(sid, sData)")
        .Setter<&Set<&LuaManager::onEvent>>("onEvent")
        .Setter<&Set<&LuaManager::onLowMemory>>("onLowMemory")
        .Setter<&Set<&LuaManager::onData>>("onData")
        .Method<&VxLuaCore::SendData>("SendData(dataId, keyValue)");

    Class<LuaManager>("Orvane.LuaManager")
        .Setter<&Set<&LuaManager::luaHotUpdate>>("luaHotUpdate")    // for development
        .Property<&LuaManager::IsComplete>("IsComplete")
        .Method<&LuaManager::CreateTable>("CreateTable")
        .Method<&LuaManager::RemoveLuaCache>("RemoveLuaCache")
        .Method<&LuaManager::TestReloadLuaCache>("TestReloadLuaCache")
        .Method<&LuaManager::TestDoString>("TestDoString");

    Class<LuaHotUpdateHelper, Behaviour>("Orvane.LuaHotUpdateHelper");

    Class<VxLuaClientProfiler>("Orvane.VxLuaClientProfiler")
        .Method<As<void(int32_t)>(&VxLuaClientProfiler::BeginSample)>("BeginSample")
        .Method<As<void(int32_t, const std::string&)>(&VxLuaClientProfiler::BeginSample)>("BeginSample(id, name)")
        .Method<As<void(const std::string&)>(&VxLuaClientProfiler::BeginSample)>("BeginSample")
        .Method<&VxLuaClientProfiler::EndSample>("EndSample");

    Enum<VxDataType>("Orvane.VxDataType");
    Enum<VxEventType::Id>("Orvane.VxEventType");
}

}
