/*
 * Plays whole changes of scene in a Session, whose logic server answers as each test demands. Most
 * tests log in and connect, or take the shorter way of EnterWorld, then start a change by
 * EnterGame or by the flow manager and let frames run until an event or a state shows the outcome.
 * Besides the good course they go through refused, damaged and absent answers, scenes and models
 * that can't be had, and play without a server. An answer set with On replaces the usual one for
 * the requests that follow.
 */
#include "flow/FlowManager.h"

#include <gtest/gtest.h>

#include "base/Clock.h"
#include "base/Json.h"
#include "context/PlayerInfo.h"
#include "core/CommonHelper.h"
#include "core/GlobalConstant.h"
#include "flow/ChangeController.h"
#include "flow/LoadingCanvas.h"
#include "flow/Session.h"
#include "scene/SceneManager.h"

using namespace Orvane;

TEST(FlowManager, LeadsIntoTheGameAndFromSceneToScene) {
    Session session;
    session.logicServer.AddRole("user1", Value::Map({{"name", "Bob"}, {"sceneId", 1001}}));
    EventEar ear({VxEventType::OnSceneActived, VxEventType::OnChangeAfterEnd, VxEventType::OnErrorCode});
    EventEar last({VxEventType::AfterEnterComplete});
    // TakeHeard also empties the ear, and it is asked only once IsThere holds. So the second wait
    // needs an event of its own and can't end with the one of the first change.
    auto isOver = [&] { return Session::IsThere() && last.TakeHeard() != ""; };
    ASSERT_TRUE(session.EnterWorld() && Online::Wait(isOver)) << session.log.text;
    EXPECT_EQ(ear.TakeHeard(), "OnSceneActived(WorldValley,true) OnChangeAfterEnd() ");
    EXPECT_EQ(Session::AllScenes(), "WorldValley ");
    EXPECT_FALSE(GlobalContext::protoManager->specialPaused() || GlobalContext::flowManager->isChangingScene());

    auto& flow = GlobalContext::flowManager;
    flow->ChangeScene(1002, {1.234f, 0, -5.678f}, 2, 0);
    flow->ChangeScene(1001, {}, 0, 0);    // too early
    ASSERT_TRUE(Online::Wait(isOver)) << session.log.text;
    // The last request is still the one for 1002, because the call made during the running change
    // was dropped.
    Value asked = session.logicServer.requests("tryScene").back();
    EXPECT_EQ(asked["sceneId"].ToInt(), 1002);
    // Positions are sent as whole hundredths, with the rest cut off: 1.234 becomes 123 and -5.678
    // becomes -567.
    EXPECT_EQ(asked["mapx"].ToInt(), 123);
    EXPECT_EQ(asked["mapz"].ToInt(), -567);
    EXPECT_EQ(Session::AllScenes(), "WorldHill ");
    // The player is asked for once in a session, while enterComplete is sent after each of the two
    // scenes.
    EXPECT_EQ(session.logicServer.requests("getPlayerInfo").size(), 1u);
    EXPECT_EQ(session.logicServer.requests("enterComplete").size(), 2u);
    // Drops what the change to 1002 has left in the ear, so that the comparisons below see only
    // the refusals.
    ear.TakeHeard();

    // Places that don't exist, and the one where we are, are never asked for. A refusal is shown, and the next try
    // counts.
    for (int32_t scene : {1002, 1003}) flow->ChangeScene(scene, {}, 0, 0);
    // These two are the request of the first entry and the one for 1002.
    EXPECT_EQ(session.logicServer.requests("tryScene").size(), 2u);
    session.logicServer.On("tryScene", [](const Value&) { return Value::Map({{"retcode", 77}}); });
    for (int i = 0; i < 2; ++i) {
        flow->ChangeScene(1001, {}, 0, 0);
        // After a refusal this is true as well: it says that the change is over, not that there is
        // a new scene.
        ASSERT_TRUE(Online::Wait([&] { return flow->changeSucc(); }));
        EXPECT_EQ(ear.TakeHeard(), "OnErrorCode(77) OnErrorCode(77) ");    // of the reply, and of the change
    }
    EXPECT_EQ(Session::AllScenes(), "WorldHill ");
}

TEST(FlowManager, EntersASceneAlsoWithoutAnIdOfTheHero) {
    Session session;
    ASSERT_TRUE(session.EnterWorld());
    PlayerInfo::player().entityId = 0;
    EventEar ear({VxEventType::OnChangeAfterEnd});
    // Goes straight to the scene without asking the server. The change must come to its end
    // although the id 0 belongs to no hero.
    GlobalContext::flowManager->SetActiveScene("WorldValley");
    EXPECT_TRUE(Online::Wait([&] { return ear.TakeHeard() != ""; }, 30));
}

TEST(FlowManager, ADamagedGrantEndsTheChange) {
    Session session;
    ASSERT_TRUE(session.EnterWorld());
    // An empty map has no retcode, so it is no refusal, but it lacks the scene and the eid of a
    // grant too.
    session.logicServer.On("tryScene", [](const Value&) { return Value::Map(); });
    GlobalContext::flowManager->ChangeScene(1002, {}, 0, 0);
    ASSERT_TRUE(Online::Wait([] { return GlobalContext::flowManager->changeSucc(); }));
    // One request from the entry and one from this change: the damaged answer isn't followed by
    // another try.
    EXPECT_EQ(session.logicServer.requests("tryScene").size(), 2u);
}

TEST(FlowManager, AsksForThePlayerAlsoWhenTheFirstChangeWasRefused) {
    Session session;
    session.LogIn();
    session.Connect();
    session.logicServer.On("tryScene", [](const Value&) { return Value::Map({{"retcode", 77}}); });
    Session::Excute("EnterGame");
    auto& flow = GlobalContext::flowManager;
    // The request is awaited first, since changeSucc alone could still hold from before the
    // change.
    ASSERT_TRUE(Online::Wait([&] { return !session.logicServer.requests("tryScene").empty() && flow->changeSucc(); }))
        << session.log.text;
    // Grants whatever is asked for by sending the request back with an eid.
    session.logicServer.On("tryScene", [](const Value& request) {
        Value answer = request;
        answer.Set("eid", 1);
        return answer;
    });
    flow->ChangeScene(1002, {}, 0, 0);
    ASSERT_TRUE(Online::Wait(Session::IsThere)) << session.log.text;
    // The refused entry must not count as the one that fetches the player; the second change has
    // to do it, and only once.
    EXPECT_EQ(session.logicServer.requests("getPlayerInfo").size(), 1u);
}

// Without a scene to go back to only the login is left.
TEST(FlowManager, OffersTheLoginWhenThereIsNoFirstScene) {
    Session session;
    session.ShowPanels();
    session.LogIn();
    session.Connect();
    auto isTold = [] { return SceneObject::Find("msgPanel") != nullptr; };
    // Three answers leave the hero without a scene: a refusal, a damaged grant, and a grant for
    // 1003, which the tables don't know. Each of them has to bring up the message.
    for (int answer = 0; answer < 3; ++answer) {
        session.logicServer.On("tryScene", [=](const Value& request) {
            if (answer == 0) return Value::Map({{"retcode", 77}});
            if (answer == 1) return Value::Map();    // damaged
            Value granted = request;                 // a scene that isn't in our tables
            granted.Set("eid", 1);
            granted.Set("sceneId", 1003);
            return granted;
        });
        if (answer == 0) Session::Excute("EnterGame");
        else GlobalContext::flowManager->ChangeScene(0, {}, 0, 0);    // the scripts may try again
        ASSERT_TRUE(Online::Wait(isTold)) << answer << session.log.text;
        // Removed without an answer, so that the next round can't take the old panel for a new
        // one. The last panel stays, to be confirmed below.
        if (answer < 2) DestroyNow(SceneObject::Find("msgPanel"));
    }
    ConfirmPanel();
    EXPECT_FALSE(GlobalContext::loginManager->IsLogined());
}

TEST(FlowManager, OffersTheLoginWhenTheSceneCanNotBeRead) {
    Session session;
    session.ShowPanels();
    session.LogIn();
    session.Connect();
    // Takes the place of the step that fills a scene and fails at once, as with a file that can't
    // be read.
    Scenes::fill = [](Ref<Scene>) -> Task<bool> { co_return false; };
    Session::Excute("EnterGame");
    ASSERT_TRUE(Online::Wait([] { return SceneObject::Find("msgPanel") != nullptr; })) << session.log.text;
    EXPECT_NE(session.log.text.find("can't be loaded: Assets/Scene/Worlds/WorldValley.scene"), std::string::npos);
    ConfirmPanel();
    EXPECT_FALSE(GlobalContext::loginManager->IsLogined());
}

TEST(FlowManager, SaysWhatIsAwaitedAfterTenSeconds) {
    Session session;
    session.ShowPanels();
    session.LogIn();
    session.Connect();
    session.logicServer.On("tryScene", [](const Value&) { return Value(); });    // no answer
    Session::Excute("EnterGame");
    ASSERT_TRUE(Online::Wait([&] { return !session.logicServer.requests("tryScene").empty(); }));
    auto isTold = [] { return SceneObject::Find("msgPanel") != nullptr; };
    // From here to Release time moves only by Advance. The 9 seconds stay below the limit of ten,
    // and 9 + 2 = 11 exceed it.
    Clock::Set(Clock::Stopwatch(), Clock::Wall());
    Clock::Advance(9);
    Frame::Run(0.01, 3);
    EXPECT_FALSE(isTold());
    Clock::Advance(2);
    Frame::Run(0.01, 3);
    ASSERT_TRUE(isTold());
    Clock::Release();
    ConfirmPanel();
    EXPECT_FALSE(GlobalContext::loginManager->IsLogined());
}

// There the scripts' question counts, whether to reconnect.
TEST(FlowManager, AwaitsNoAnswerOverALostLink) {
    Session session;
    ASSERT_TRUE(session.EnterWorld());
    session.ShowPanels();
    session.logicServer.On("tryScene", [](const Value&) { return Value(); });    // no answer
    GlobalContext::flowManager->ChangeScene(1002, {}, 0, 0);
    Clock::Set(Clock::Stopwatch(), Clock::Wall());
    // In the first round the link holds, and after 11 seconds the message is there. In the second
    // the link is lost, and the message must be gone although another 11 seconds have passed.
    for (bool isLost : {false, true}) {
        if (isLost) GlobalContext::appMgr->OnNetworkError();
        Frame::Run(0.01, 3);
        Clock::Advance(11);
        Frame::Run(0.01, 3);
        EXPECT_EQ(SceneObject::Find("msgPanel") == nullptr, isLost);
    }
}

TEST(FlowManager, AMessageThatIsOpenCanBeAnsweredDuringAChange) {
    Session session;
    session.ShowPanels();
    session.LogIn();
    session.Connect();
    bool isAnswered = false;
    CommonHelper::ShowMsgPanel("Go on?", Delegate<void()>([&] { isAnswered = true; }));
    // The message was opened before the change is prepared, and its button must still react
    // afterwards.
    GlobalContext::flowManager->PrepareChangeScene(true);
    ConfirmPanel();
    EXPECT_TRUE(isAnswered);
}

TEST(FlowManager, SaysThatTheHeroDoesNotCome) {
    Session session;
    ASSERT_TRUE(session.EnterWorld());
    session.ShowPanels();
    auto& flow = GlobalContext::flowManager;
    ASSERT_FALSE(flow->isHeroShow());    // there is no model for him
    GlobalContext::loadingCanvas = SceneObject::Create("window")->AddComponent<LoadingCanvas>();
    Clock::Set(Clock::Stopwatch(), Clock::Wall());
    // The panel is looked for before the clock is moved on, that is at 0, 0 and 9 seconds. Only
    // the last step reaches 11, so the message may appear after the loop and not earlier.
    for (double seconds : {0, 9, 2}) {
        EXPECT_FALSE(SceneObject::Find("msgPanel"));
        Clock::Advance(seconds);
        Frame::Run(0.01, 3);
    }
    EXPECT_TRUE(SceneObject::Find("msgPanel"));
    // When the hero is there the message goes by itself, without an answer of the player.
    flow->set_isHeroShow(true);
    Frame::Run(0.01, 3);
    EXPECT_FALSE(SceneObject::Find("msgPanel"));
}

TEST(FlowManager, ChoosesARoleAlsoWhenItsModelCanNotBeHad) {
    Session session;
    // The tables lead from the role to model 7, whose path leads to nothing. The window for the
    // roles must open all the same.
    SetTable("player", R"({"1":{"loginModel":7}})");
    SetTable("model", R"({"7":{"path":"lost","modelPrefabName":"lost"}})");
    EventEar ear({VxEventType::OnRoleWindow});
    GlobalContext::flowManager->LoadScene("Levels/LevelsACreate.scene");
    ASSERT_TRUE(Online::Wait([&] { return ear.TakeHeard() != ""; }));
}

TEST(FlowManager, WithoutAServerTheClientGrantsTheSceneItself) {
    Session session;
    GlobalConstant::IS_NETWORK = false;
    GlobalConstant::NEWBIE_SCENE_ID = 1001;
    EventEar ear({VxEventType::OnChangeAfterEnd});
    Session::Excute("EnterGame");
    ASSERT_TRUE(Online::Wait([&] { return ear.TakeHeard() != ""; })) << session.log.text;
    // The event may come before the change is marked as over, so this is awaited separately.
    ASSERT_TRUE(Online::Wait([&] { return GlobalContext::flowManager->changeSucc(); }));
    EXPECT_EQ(Scenes::active()->name, "WorldValley");
    EXPECT_EQ(PlayerInfo::player().mapZ, 3);
    EXPECT_EQ(session.logicServer.requests("tryScene").size(), 0u);
}

// The world below a persistent scene stays, out of sight; everything else goes.
TEST(FlowManager, KeepsPersistentScenes) {
    Session session;
    // An additive load removes nothing by itself, so whatever is gone afterwards was taken away by
    // the handling of the change.
    auto load = [](const char* path) {
        Scenes::Load(path, SceneMode::Additive);
        Frame::Run(0.01, 3);
    };
    for (auto* path : {"Assets/Scene/Worlds/WorldValley.scene", "Assets/Scene/Other/Shop.scene",
                       "Assets/Scene/Worlds/WorldHill.scene"})
        load(path);
    EXPECT_EQ(Session::AllScenes(), "WorldHill ");
    // Created while WorldHill is the only scene, so it belongs to that world and shows whether it
    // is hidden.
    SceneObject* tree = SceneObject::Create("tree");
    load("Assets/Scene/Levels/role.scene");
    EXPECT_EQ(Session::AllScenes(), "WorldHill role ");
    EXPECT_FALSE(tree->activeSelf());
    // A new world takes the place of the hidden one, while the persistent role scene stays and is
    // now listed first.
    load("Assets/Scene/Worlds/WorldValley.scene");
    EXPECT_EQ(Session::AllScenes(), "role WorldValley ");
}
