// What else can happen while the player is on his way to a scene.
#include <gtest/gtest.h>

#include "base/Text.h"
#include "engine/system/Waits.h"
#include "engine/widgets/EventSystem.h"
#include "flow/ChainNodeManager.h"
#include "flow/Session.h"
#include "net/ProtoHelper.h"
#include "platform/PlatformManager.h"
#include "scene/SceneManager.h"
#include "server/WebServer.h"

using namespace Orvane;

namespace {
int32_t NextScene() { return Whereabouts::player().shown == 1001 ? 1002 : 1001; }
void GoOn() { GlobalContext::flowManager->ChangeScene(NextScene(), {}, 0, 0); }
void GoOnUnchecked() { GlobalContext::flowManager->ChangeFlow(NextScene(), {}, 0, 0); }
void LoseLink() {
    GlobalContext::networkManager->Disconnect();
    GlobalContext::appMgr->OnNetworkError();
}
void LoseLinkOnTheWay() {
    GoOn();
    Frame::Run(0.01, 5);
    LoseLink();
}
void KickOut() { GlobalContext::appMgr->OnKickOut(5); }
void LogOut() { GlobalContext::appMgr->Relogin(true); }

struct Interruption : testing::Test {
    WebServer web;
    Session session{Format(R"({"serverKey": "{0}", "channelKey": "publish"})", web.Url())};
    EventEar losses{{VxEventType::OnNetError}};
    std::atomic<int32_t> granted = 0;         // the scene into which the server has let the player
    std::atomic<bool> isAnnounced = false;    // the server knows that he is there, and shows him to others

    void SetUp() override {
        web.On("/static/server/publish.json", {.body = "{}"});
        web.On("/static/md5/publish.json", {.body = R"({"cdn":"http://cdn"})"});
        session.logicServer.On("tryScene", [this](const Value& request) {
            granted = request["sceneId"].ToInt();
            isAnnounced = false;
            Value answer = request;
            answer.Set("eid", 1);
            return answer;
        });
        session.logicServer.On("enterComplete", [this](const Value&) {
            isAnnounced = true;
            return Value::Map();
        });
        ASSERT_TRUE(session.EnterWorld() && Online::Wait([this] { return IsInWorld(); })) << session.log.text;
    }

    bool IsInWorld() const {
        auto& player = Whereabouts::player();
        return GlobalContext::sceneManager && Session::IsThere() && isAnnounced && player.shown == granted &&
               player.granted == granted && player.link() == Whereabouts::Link::Fine && !player.isStill &&
               !player.isChangingScene && !GlobalContext::protoManager->specialPaused() &&
               GlobalContext::sceneManager->GetSceneData().levelId == granted &&
               Session::AllScenes() == (granted == 1001 ? "WorldValley " : "WorldHill ") &&
               EventSystem::current()->inputModules().at(0)->isActive();
    }
    static bool IsAtLogin() { return !GlobalContext::sceneManager && Session::AllScenes() == "loading "; }

    static void Pass(int frames) {
        while (frames-- > 0) {
            Frame::Run(0.01);
            std::this_thread::sleep_for(std::chrono::microseconds(100));    // lets the servers' threads run
        }
    }
    // Runs a frame. When scripts hear that the link is lost, the player connects again.
    void Step() {
        if (!losses.TakeHeard().empty()) GlobalContext::appMgr->Reconnect();
        Pass(1);
    }
    // He is there, and stays there when late answers come.
    template <class F> bool Arrives(F isThere) {
        const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(20);
        for (int frames = 0; frames < 10; frames = isThere() ? frames + 1 : 0) {
            if (std::chrono::steady_clock::now() > end) return false;
            Step();
        }
        return true;
    }
    void LogInAgain() {
        GlobalContext::Init(GlobalContext::ContextType::Update);
        GlobalContext::platformManager->PreLoad();
        GlobalContext::platformManager->DoLoad();
        Frame::Run(0.01, 3);
        ASSERT_TRUE(session.EnterWorld() && Arrives([this] { return IsInWorld(); })) << session.log.text;
    }
};
}

TEST_F(Interruption, LeavesThePlayerWhereTheServerHasHim) {
    struct {
        const char* name;
        void (*go)();
        void (*other)();
        int frames;    // that the way takes
        bool mayEndAtLogin = false;
    } cases[] = {
        {"a change during a change", GoOn, GoOnUnchecked, 20},
        {"a loss during a change", GoOn, LoseLink, 20},
        {"a change on the way back", LoseLink, GoOn, 50},
        {"an unchecked change on the way back", LoseLink, GoOnUnchecked, 50},
        {"a logout during a change", GoOn, LogOut, 20},
        {"a logout on the way back", LoseLink, LogOut, 50},
        {"a logout after a loss during a change", LoseLinkOnTheWay, LogOut, 50},
        {"another loss after one during a change", LoseLinkOnTheWay, LoseLink, 50, true},
    };
    for (auto& c : cases)
        for (int frame = 1; frame < c.frames; frame += c.frames / 5) {
            session.log.text.clear();
            c.go();
            for (int i = 0; i < frame; ++i) Step();
            c.other();
            auto isThere = [&] {
                return c.other == LogOut ? IsAtLogin() : IsInWorld() || (c.mayEndAtLogin && IsAtLogin());
            };
            ASSERT_TRUE(Arrives(isThere)) << c.name << " in frame " << frame << "\n" << session.log.text;
            if (IsAtLogin()) LogInAgain();
        }
}

// The link breaks in any frame of a change, and the player doesn't answer at once. The scripts' question is a window of
// their scene.
TEST_F(Interruption, TheQuestionOfTheLostLinkIsSeenInTheNewScene) {
    struct Windows : IVxFlow {
        int64_t question = 0;    // the reason that it tells; 0: it isn't open
        void DoChangeBefore() override { question = 0; }
    };
    static Windows windows;
    GlobalContext::flowManager->AddFlowMgr(&windows);
    Delegate<void(int64_t)> ask([](int64_t reason) { windows.question = reason; }, session.log.life());
    GlobalContext::eventDispatcher->Register(VxEventType::OnNetError, ask);
    struct {
        void (*lose)();
        int64_t reason;
    } cases[] = {{LoseLink, -100}, {KickOut, 5}};
    for (auto& c : cases)
        for (int frame = 0; frame < 20; ++frame) {
            GoOn();
            Pass(frame);
            c.lose();
            Pass(40);
            ASSERT_EQ(windows.question, c.reason) << "frame " << frame << "\n" << session.log.text;
            EXPECT_FALSE(Whereabouts::player().onHeroShown) << "the loading window hides it";
            EXPECT_TRUE(EventSystem::current()->inputModules().at(0)->isActive());
            ASSERT_TRUE(Arrives([this] { return IsInWorld(); })) << "frame " << frame << "\n" << session.log.text;
        }
}

// The next scene is there before, during or after the way back.
TEST_F(Interruption, ReconnectsWhileTheNextSceneLoads) {
    static int frames, filled;
    Scenes::fill = [](Ref<Scene>) -> Task<bool> {
        for (filled = 0; filled < frames; ++filled) co_await NextFrame();
        co_return true;
    };
    for (frames = 2; frames < 70; frames += 4) {
        GoOn();
        ASSERT_TRUE(Online::Wait([] { return filled == 1; }));
        LoseLink();
        ASSERT_TRUE(Arrives([this] { return IsInWorld(); })) << frames << " frames\n" << session.log.text;
        filled = 0;
    }
}

TEST_F(Interruption, ScriptsMaySayThatThePlayerIsNowhere) {
    GlobalContext::appMgr->set_isLoadComplete(false);
    GoOn();
    EXPECT_TRUE(Arrives([this] { return IsInWorld() && granted == 1002; })) << session.log.text;
}

struct Quitting : Interruption, testing::WithParamInterface<int> {};
TEST_P(Quitting, EndsTheClientAfterALossDuringAChange) {
    GoOn();
    Pass(GetParam());
    LoseLink();
    Pass(GetParam() % 3);
}
INSTANTIATE_TEST_SUITE_P(InFrame, Quitting, testing::Range(2, 18, 4));

// The answer to "enterComplete" comes when the next change has begun. Then the portal is pressed a second time.
TEST_F(Interruption, ALateAnswerDoesNotEndTheNextChange) {
    int answers = 0;
    Delegate<void(ValueList)> pressAgain(
        [&](const ValueList&) {
            if (answers++ == 0) GoOnUnchecked();
        },
        session.log.life());
    GlobalContext::eventDispatcher->Register(VxEventType::AfterEnterComplete, pressAgain);
    ProtoHelper::EnterCompelte();
    GoOn();
    EXPECT_TRUE(Arrives([&] { return answers > 1 && IsInWorld(); })) << session.log.text;
}

// Scripts go back to the login as soon as they hear that the way back into the world begins.
TEST_F(Interruption, AFarewellMayLeadToTheLogin) {
    struct Farewell : IVxFlow {
        void DoLogout() override { LogOut(); }
    } farewell;
    GlobalContext::flowManager->AddFlowMgr(&farewell);
    LoseLink();
    ASSERT_TRUE(Arrives(IsAtLogin)) << session.log.text;

    LogInAgain();
    auto& events = GlobalContext::eventDispatcher;
    Delegate<void(ValueList)> leave(
        [](const ValueList& args) {
            if (args[0].ToBool()) LogOut();
        },
        session.log.life());
    events->Register(VxEventType::OnShowOrHideWaitCircle, leave);
    LoseLink();
    ASSERT_TRUE(Arrives(IsAtLogin)) << session.log.text;
    events->UnRegister(VxEventType::OnShowOrHideWaitCircle, leave);

    LogInAgain();
    bool isWayBack = true;    // the logout stops nodes, too
    Delegate<void(int64_t)> leaveOnce(
        [&](int64_t) {
            if (std::exchange(isWayBack, false)) LogOut();
        },
        session.log.life());
    events->Register(VxEventType::OnFlowNodeBreak, leaveOnce);
    LoseLink();
    ASSERT_TRUE(Arrives(IsAtLogin)) << session.log.text;
    EXPECT_EQ(GlobalContext::chainNodeMgr->curChainScheme, ChainScheme::Relogin) << "no way back into the world";
}

// A script answers the first event of a change with another change, which is refused like any other meanwhile.
TEST_F(Interruption, AChangeIsUnderWayBeforeScriptsHearOfIt) {
    Delegate<void(int64_t, std::string)> goOnAgain(
        [](int64_t, const std::string& node) {
            if (node == "StartChangeSceneFlow") GoOn();
        },
        session.log.life());
    GlobalContext::eventDispatcher->Register(VxEventType::OnFlowNodeReset, goOnAgain);
    GoOn();
    EXPECT_TRUE(Arrives([this] { return IsInWorld(); })) << session.log.text;
    EXPECT_EQ(session.logicServer.requests("tryScene").size(), 2u) << "the entry and one change";
}
