#include "scriptapi/PlatformScript.h"

#include <gtest/gtest.h>

#include "base/Make.h"
#include "script/ScriptState.h"
#include "scriptapi/ScriptClasses.h"
#include "support/Client.h"

using namespace Orvane;

TEST(PlatformScript, ShowsTheServicesOfThePlatform) {
    StartClient();
    RegisterClassesForScripts();
    auto state = Make<ScriptState>();
    state->Run(R"(
        local context = Orvane.GlobalContext
        local perform, platform = context.performManager, context.platformManager
        perform:SetSetting('role_info_voice', 0)
        perform:SetSetting('scenePos_single', '1|2|3')
        assert(perform:GetSetting('role_info_voice', 1) == 0 and perform:GetSetting('scenePos_single', '') == '1|2|3')
        perform:UpdateSetting(5, 2)
        assert(perform:GetQuality() == 2)

        platform:PreLoad()
        platform:SubmitGameData('{}', 5)                 -- a channel without an SDK: nothing happens
        platform:SubmitGameData(4, {a = '1'})
        platform:SubmitGameData(4)
        assert(platform:IsDefaultChannel() and platform:GetLoginResult().timestamp == '0')
        assert(context.toolManager.batteryLevel == 100 and context.logManager:getCheckSerJson() == '')
    )",
               "test");
}
