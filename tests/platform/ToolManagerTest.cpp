#include "platform/ToolManager.h"

#include <gtest/gtest.h>

#include "context/GlobalContext.h"
#include "engine/objects/Frame.h"
#include "engine/system/App.h"
#include "platform/HttpHelper.h"
#include "platform/PlatformManager.h"
#include "support/Client.h"

using namespace Orvane;

TEST(ToolManager, LooksAtTheBatteryNowAndThen) {
    JavaRecorder java;
    java.Answer("getBattleLevel", 40);
    StartClient("{}", Platform::Android);
    auto& tools = *GlobalContext::toolManager;
    Frame::Run(0.25, 18);
    EXPECT_EQ(tools.batteryLevel(), 100);
    Frame::Run(0.25, 4);
    EXPECT_EQ(tools.batteryLevel(), 40);
    java.answers.Set("getBattleLevel", [](auto&) -> Value { throw std::runtime_error("no battery"); });
    Frame::Run(0.25, 721);
    EXPECT_EQ(tools.batteryLevel(), 40);    // a failure changes nothing
    java.Answer("getBattleLevel", 20);
    Frame::Run(0.25, 721);
    EXPECT_EQ(tools.batteryLevel(), 20);
}

TEST(HttpHelper, FindsTheOpenIdOnTheCommandLine) {
    App::commandLine = {"game"};
    EXPECT_EQ(HttpHelper::GetDownPageOpenId("0", GamePoint::Activation), "0");
    App::commandLine = {"game", "x=1,ID=a=b,ID=abc,ID=def"};
    EXPECT_EQ(HttpHelper::GetDownPageOpenId("u1", GamePoint::Activation), "u1");
    PlatformManager::mPassOpenId.clear();
    EXPECT_EQ(HttpHelper::GetDownPageOpenId("", GamePoint::Activation), "abc");
    EXPECT_EQ(PlatformManager::mPassOpenId, "abc");
}
