#include "flow/ClientTypes.h"

#include "engine/SourceTypes.h"
#include "flow/LoadingScript.h"
#include "flow/LoginScript.h"
#include "flow/RoleScript.h"
#include "flow/TestVideo.h"
#include "script/LuaHotUpdateHelper.h"

namespace Orvane {

void AddClientTypes() {
    SourceTypes::Add<LoadingScript>("LoadingScript");
    SourceTypes::Add<LoginScript>("LoginScript");
    SourceTypes::Add<RoleScript>("RoleScript");
    SourceTypes::Add<TestVideo>("TestVideo");
    SourceTypes::Add<LuaHotUpdateHelper>("LuaHotUpdateHelper");
}

}
