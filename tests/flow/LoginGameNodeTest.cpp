/*
 * Runs the chain node LoginGame three ways: straight through, again after a failure, and after a
 * time without a network. The outcome is read from isDone, which is still false after a failed
 * try. FailToLogIn puts the right port back when it is done, so that a later try can succeed.
 */
#include <gtest/gtest.h>

#include "base/Clock.h"
#include "context/ConnectParams.h"
#include "context/EventDispatcher.h"
#include "context/GlobalContext.h"
#include "engine/objects/Frame.h"
#include "engine/objects/SceneObject.h"
#include "engine/system/App.h"
#include "flow/ChainNodeManager.h"
#include "flow/VxNode.h"
#include "net/LoginManager.h"
#include "support/Client.h"
#include "support/LoadingScene.h"
#include "support/LogWatch.h"
#include "support/Online.h"

using namespace Orvane;

namespace {
struct Login : testing::Test {
    LogWatch log;
    Online online;
    void Begin() { GlobalContext::chainNodeMgr->OnFlowNodeExcute({"LoginGame"}); }
    bool IsDone() { return GlobalContext::chainNodeMgr->GetNode("LoginGame")->isDone(); }

    // No login server answers; each frame lasts five seconds.
    void FailToLogIn() {
        const int32_t port = std::exchange(ConnectParams::current().loginServerPort, 1);
        Clock::Set(0, 1'700'000'000'000'000);
        Begin();
        // The clock moves on after each frame, so the six frames see 0, 5, 10, 15, 20 and 25
        // seconds, and it stands at 30 when it is released.
        for (int frame = 0; frame < 6; ++frame, Clock::Advance(5)) Frame::Run(0.01);
        Clock::Release();
        ConnectParams::current().loginServerPort = port;
    }
};
}

TEST_F(Login, LeadsToTheRoles) {
    Begin();
    EXPECT_TRUE(Online::Wait([&] { return IsDone(); })) << log.text;
    EXPECT_EQ(GlobalContext::loginManager->playerList().size(), 1u);
}

TEST_F(Login, ThatFailsIsToldAndCanBeginAnew) {
    EventEar ear({VxEventType::OnReconnectIsSuccess, VxEventType::OnConnectInfo});
    FailToLogIn();
    EXPECT_EQ(ear.TakeHeard(), "OnReconnectIsSuccess(0,false) OnConnectInfo(0) ");
    EXPECT_FALSE(IsDone());
    Begin();
    EXPECT_TRUE(Online::Wait([&] { return IsDone(); })) << log.text;
}

TEST_F(Login, GoesOnByItselfOnceThereIsANetwork) {
    OpenLoadingScene();
    ConnectParams::current().loginServer = "0.0.0.0";    // leads here, and yet names no address of this machine
    App::findReach = [] { return Reach::None; };
    FailToLogIn();
    auto* panel = SceneObject::Find("msgPanel");
    ASSERT_TRUE(panel);
    App::findReach = [] { return Reach::LocalNetwork; };
    // Begin is not called a second time here: the answer to the question must set the login going
    // again, now that findReach reports a network.
    Tap(panel->transform.Find("btnPanel/sureBtn")->object());
    EXPECT_TRUE(Online::Wait([&] { return IsDone(); })) << log.text;
}
