#include "context/AppMgr.h"

#include <gtest/gtest.h>

#include "base/File.h"
#include "base/Text.h"
#include "engine/drawing/Camera.h"
#include "engine/objects/JavaBridge.h"
#include "engine/system/Waits.h"
#include "engine/widgets/EventSystem.h"
#include "flow/Session.h"
#include "resources/VersionMgr.h"
#include "server/WebServer.h"

using namespace Orvane;

namespace {
const std::vector<int32_t> LOSS{VxEventType::OnNetError, VxEventType::OnShowOrHideWaitCircle, VxEventType::OnPause,
                                VxEventType::OnResume};
bool IsReturning() { return Whereabouts::player().link() == Whereabouts::Link::Returning; }
bool IsBack() { return Scenes::active() && Scenes::active()->name == "loading"; }
}

TEST(AppMgr, KnowsItsFoldersAndServers) {
    StartClient("{}", Platform::Android);
    auto& app = *GlobalContext::appMgr;
    EXPECT_TRUE(FolderExists(app.sdAbPath + "/Lua") && FolderExists(app.updatePath + "/DLL"));
    EXPECT_TRUE(SceneObject::Find("VxAppProxy"));
    GlobalContext::verMgr->SetServerVersion(1, 7);
    for (auto* root : {"http://cdn", "http://cdn/"}) {
        app.set_cdnUrl(root);
        EXPECT_EQ(app.serverPatchFilesRootUrl(), "http://cdn/Resources/Android/Patch");
        EXPECT_EQ(app.GetServerResFilesRootUrl(0), "http://cdn/Resources/7/Android");
        EXPECT_EQ(app.GetServerResFilesRootUrl(5), "http://cdn/Resources/5/Android");
    }
    app.set_cdnUrl("file:///home/u/secret?");    // downloads would copy it
    EXPECT_EQ(app.cdnUrl(), "/");
    EventEar ear({VxEventType::OnMainCameraUpdated});
    auto* camera = SceneObject::Create("camera");
    camera->tag = "MainCamera";
    camera->AddComponent<Camera>();
    app.UpdateMainCamera(false);
    app.UpdateMainCamera(false);
    GlobalContext::eventDispatcher->Execute(VxEventType::OnSceneActived, ValueList{"scene", true});
    EXPECT_EQ(ear.TakeHeard(), "OnMainCameraUpdated() OnMainCameraUpdated() ");

    JavaRecorder java;
    app.RestartApp();
    std::string calls;
    for (auto& call : java.calls) calls += call.method + " ";
    EXPECT_EQ(
        calls,
        "getPackageManager getPackageName getLaunchIntentForPackage setFlags startActivity finish myPid killProcess ");
    Frame::Quit();
}

TEST(AppMgr, TellsOfALossOnceAndTheNextOneLeadsBack) {
    Session session;
    EventEar ear(LOSS);
    Frame::Pause(true);    // nobody plays yet
    ASSERT_TRUE(session.EnterWorld()) << session.log.text;
    Frame::Pause(true);
    Frame::Pause(false);
    EXPECT_EQ(ear.TakeHeard(), "OnPause() OnResume() ");

    auto& app = *GlobalContext::appMgr;
    app.OnKickOut(5);
    app.OnNetworkError();
    EXPECT_EQ(ear.TakeHeard(), "OnNetError(5) OnShowOrHideWaitCircle(false,) ");
    EXPECT_TRUE(app.isPauseLoop());
    EXPECT_EQ(session.logicServer.requests("logout").size(), 0u);
    GlobalContext::flowManager->PrepareChangeScene(true);    // a change that was under way
    EXPECT_TRUE(EventSystem::current()->inputModules().at(0)->isActive()) << "the player can answer";

    // The role logs in again, and before it is in its scene the link is lost once more.
    session.Connect();
    session.Enter();
    app.OnNetworkError();
    EXPECT_EQ(ear.TakeHeard(), "");
    ASSERT_TRUE(Online::Wait(IsBack)) << session.log.text;
    EXPECT_FALSE(GlobalContext::luaManager || GlobalContext::sceneManager);
    EXPECT_TRUE(Online::Wait([&] { return session.logicServer.requests("logout").size() == 1; }));
}

TEST(AppMgr, TellsWhyTheWayIntoTheGameEndsAgain) {
    Session session;
    session.ShowPanels();
    Whereabouts::player().failedEntries = 1;    // it has ended once already
    session.LogIn();
    session.Connect();
    GlobalContext::appMgr->OnNetworkError();
    GlobalContext::appMgr->OnNetworkError();
    Frame::Run(0.02, 5);
    EXPECT_TRUE(SceneObject::Find("msgPanel") && GlobalContext::sceneManager);
    ConfirmPanel();
    EXPECT_TRUE(Online::Wait([] { return !GlobalContext::sceneManager; })) << session.log.text;
}

// After a lost link the same world is entered again, or the one in which the server has put the player meanwhile.
TEST(AppMgr, ComesBackToWhereThePlayerIs) {
    WebServer web;
    Session session(Format(R"({"serverKey": "{0}", "channelKey": "publish"})", web.Url()));
    ASSERT_TRUE(session.EnterWorld()) << session.log.text;
    auto& app = *GlobalContext::appMgr;
    auto loseLink = [&] {
        GlobalContext::networkManager->Disconnect();
        app.OnNetworkError();
    };
    EventEar ear({VxEventType::OnNetError});
    loseLink();
    app.Reconnect();      // the web server doesn't answer, so there is no reconnect
    std::string heard;    // of the lost link, and of the reconnect
    ASSERT_TRUE(Online::Wait([&] { return (heard += ear.TakeHeard()) == "OnNetError(-100) OnNetError(-100) "; }))
        << heard;

    web.On("/static/server/publish.json", {.body = "{}"});
    web.On("/static/md5/publish.json", {.body = R"({"cdn":"http://cdn"})"});
    bool isEntered = false;
    GlobalContext::eventDispatcher->Register(
        VxEventType::OnSceneLoaded,
        Delegate<void(float, float, float)>([&](float, float, float) { isEntered = true; }));
    struct {
        int32_t sceneId;
        const char* scene;
    } cases[] = {{1001, "WorldValley "}, {1002, "WorldHill "}, {1002, "WorldHill "}};
    for (auto& c : cases) {
        session.logicServer.On("tryScene", [&](const Value& request) {
            Value answer = request;
            answer.Set("sceneId", c.sceneId);
            answer.Set("eid", 1);
            return answer;
        });
        isEntered = false;
        app.Reconnect();
        ASSERT_TRUE(Online::Wait([&] { return isEntered; })) << session.log.text;
        Frame::Run(0.01, 10);
        EXPECT_EQ(Session::AllScenes(), c.scene);
        EXPECT_FALSE(GlobalContext::protoManager->specialPaused() || app.isPauseLoop() || IsReturning());
        loseLink();
    }
}

// The first one's record of the server may arrive when the second has just begun.
TEST(AppMgr, ComesBackWhenAskedTwice) {
    WebServer web;
    Session session(Format(R"({"serverKey": "{0}", "channelKey": "publish"})", web.Url()));
    web.On("/static/server/publish.json", {.body = "{}"});
    web.On("/static/md5/publish.json", {.body = R"({"cdn":"http://cdn"})"});
    ASSERT_TRUE(session.EnterWorld()) << session.log.text;
    session.logicServer.Drop();
    GlobalContext::appMgr->Reconnect();
    ASSERT_TRUE(Online::Wait(IsReturning));
    auto& events = GlobalContext::eventDispatcher;
    events->Execute(VxEventType::OnFlowNodeBreak, int64_t(0));
    events->Execute(VxEventType::OnFlowNodeReset, int64_t(0), "ReConnect");
    Session::Excute("ReConnect");
    events->Execute(VxEventType::OnFlowNodeDone, int64_t(0), "GetServerMD5");
    EXPECT_TRUE(Online::Wait([] { return !IsReturning() && Session::IsThere(); })) << session.log.text;
}

TEST(AppMgr, AReloginEndsTheWayBackIntoTheWorld) {
    WebServer web;
    Session session(Format(R"({"serverKey": "{0}", "channelKey": "publish"})", web.Url()));
    ASSERT_TRUE(session.EnterWorld()) << session.log.text;
    web.On("/static/server/publish.json", {.body = "{}"});
    auto& app = *GlobalContext::appMgr;
    app.Reconnect();
    app.Relogin(false);
    EXPECT_FALSE(Online::Wait([&] { return IsReturning(); }, 300));
    EXPECT_TRUE(IsBack());
    EventEar ear(LOSS);
    app.OnNetworkError();    // there is no world to come back to
    EXPECT_EQ(ear.TakeHeard(), "");
}

TEST(AppMgr, GoesBackToTheStartWhenTheServerRefusesTheScene) {
    WebServer web;
    Session session(Format(R"({"serverKey": "{0}", "channelKey": "publish"})", web.Url()));
    ASSERT_TRUE(session.EnterWorld()) << session.log.text;
    web.On("/static/server/publish.json", {.body = "{}"});
    web.On("/static/md5/publish.json", {.body = R"({"cdn":"http://cdn"})"});
    session.logicServer.On("tryScene", [](const Value&) { return Value::Map({{"retcode", 77}}); });
    GlobalContext::flowManager->ChangeScene(1002, {}, 0, 0);
    ASSERT_TRUE(Online::Wait([] { return GlobalContext::flowManager->changeSucc(); }));
    GlobalContext::networkManager->Disconnect();
    GlobalContext::appMgr->OnNetworkError();
    GlobalContext::appMgr->Reconnect();
    EXPECT_TRUE(Online::Wait(IsBack)) << session.log.text;
    auto requests = session.logicServer.requests("tryScene");
    ASSERT_EQ(requests.size(), 3u);
    EXPECT_EQ(requests.back()["sceneId"].ToText(), "1001");    // not the scene that was refused before
}

// The way back is cut off again at each of its first frames.
TEST(AppMgr, ComesBackWhenTheLinkIsLostAgainRightAfter) {
    WebServer web;
    Session session(Format(R"({"serverKey": "{0}", "channelKey": "publish"})", web.Url()));
    web.On("/static/server/publish.json", {.body = "{}"});
    web.On("/static/md5/publish.json", {.body = R"({"cdn":"http://cdn"})"});
    ASSERT_TRUE(session.EnterWorld()) << session.log.text;
    auto& app = *GlobalContext::appMgr;
    auto lose = [&] {
        GlobalContext::networkManager->Disconnect();
        app.OnNetworkError();
        app.Reconnect();
        return Online::Wait([&] { return IsReturning(); });
    };
    EventEar ear({VxEventType::OnSceneWillLoad});
    for (int frames = 0; frames < 6; ++frames) {
        ASSERT_TRUE(lose());
        ear.TakeHeard();
        ASSERT_TRUE(Online::Wait([&] { return !IsReturning() && app.isLoadComplete(); })) << frames;
        Frame::Run(0.01, frames);
        ASSERT_TRUE(lose());
        ASSERT_TRUE(Online::Wait([&] {
            return !IsReturning() && Session::IsThere() && !GlobalContext::protoManager->specialPaused();
        })) << frames
            << session.log.text;
        EXPECT_FALSE(app.isPauseLoop());
        Frame::Run(0.01, 20);
    }
}

TEST(AppMgr, ComesBackAlsoWhenTheLinkIsLostOnTheWayToAnotherScene) {
    WebServer web;
    Session session(Format(R"({"serverKey": "{0}", "channelKey": "publish"})", web.Url()));
    ASSERT_TRUE(session.EnterWorld()) << session.log.text;
    web.On("/static/server/publish.json", {.body = "{}"});
    web.On("/static/md5/publish.json", {.body = R"({"cdn":"http://cdn"})"});
    static bool isFilling, mayGoOn;
    Scenes::fill = [](Ref<Scene>) -> Task<bool> {
        for (isFilling = true; !mayGoOn;) co_await NextFrame();
        co_return true;
    };
    GlobalContext::flowManager->ChangeScene(1002, {}, 0, 0);
    ASSERT_TRUE(Online::Wait([] { return isFilling; }));
    auto& app = *GlobalContext::appMgr;
    GlobalContext::networkManager->Disconnect();
    app.OnNetworkError();
    app.Reconnect();
    ASSERT_TRUE(Online::Wait([&] { return IsReturning(); }));
    size_t before = session.logicServer.requests("enterComplete").size();
    mayGoOn = true;
    EXPECT_TRUE(Online::Wait([&] { return session.logicServer.requests("enterComplete").size() > before; }))
        << session.log.text;
    EXPECT_TRUE(Online::Wait(
        [&] { return app.isLoadComplete() && !IsReturning() && !GlobalContext::flowManager->isChangingScene(); }));
    Frame::Run(0.01, 20);
    EXPECT_EQ(Session::AllScenes(), "WorldHill ");
    EXPECT_FALSE(GlobalContext::protoManager->specialPaused() || app.isPauseLoop());
}
