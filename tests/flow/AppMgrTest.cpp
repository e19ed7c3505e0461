#include "flow/AppMgr.h"

#include <gtest/gtest.h>

#include "base/File.h"
#include "engine/Camera.h"
#include "engine/JavaBridge.h"
#include "flow/ChainNodeManager.h"
#include "flow/VxNode.h"
#include "flow/Session.h"
#include "resources/VersionMgr.h"

using namespace Orvane;

namespace {
    const std::vector<int32_t> LOSS{VxEventType::OnNetError, VxEventType::OnShowOrHideWaitCircle, VxEventType::OnPause, VxEventType::OnResume};
    bool IsBack() { return Scenes::active() && Scenes::active()->name == "loading"; }
}

TEST(AppMgr, KnowsItsFoldersAndServers) {
    StartClient("{}", Platform::Android);
    auto& app = *GlobalContext::appMgr.get();
    EXPECT_TRUE(FolderExists(app.sdAbPath + "/Lua") && FolderExists(app.updatePath + "/DLL"));
    EXPECT_TRUE(SceneObject::Find("VxAppProxy"));
    GlobalContext::verMgr->SetServerVersion(1, 7);
    for (auto* root : {"http://cdn", "http://cdn/"}) {
        app.set_cdnUrl(root);
        EXPECT_EQ(app.serverPatchFilesRootUrl(), "http://cdn/Resources/Android/Patch");
        EXPECT_EQ(app.GetServerResFilesRootUrl(0), "http://cdn/Resources/7/Android");
        EXPECT_EQ(app.GetServerResFilesRootUrl(5), "http://cdn/Resources/5/Android");
    }
    EventEar ear({VxEventType::OnMainCameraUpdated});
    auto* camera = SceneObject::Create("camera");
    camera->tag = "MainCamera";
    camera->AddComponent<Camera>();
    app.UpdateMainCamera(false);
    app.UpdateMainCamera(false);
    GlobalContext::eventDispatcher->Execute(VxEventType::OnSceneActived, ValueList{"scene", true});
    EXPECT_EQ(ear.TakeHeard(), "82() 82() ");

    JavaRecorder java;
    app.RestartApp();
    std::string calls;
    for (auto& call : java.calls) calls += call.method + " ";
    EXPECT_EQ(calls, "getPackageManager getPackageName getLaunchIntentForPackage setFlags startActivity finish myPid killProcess ");
    Frame::Quit();
}

TEST(AppMgr, TellsOfALossOnceAndTheNextOneLeadsBack) {
    Session session;
    EventEar ear(LOSS);
    Frame::Pause(true);                      // nobody plays yet
    ASSERT_TRUE(session.EnterWorld()) << session.log.text;
    Frame::Pause(true);
    Frame::Pause(false);
    EXPECT_EQ(ear.TakeHeard(), "3() 4() ");

    auto& app = *GlobalContext::appMgr.get();
    app.OnKickOut(5);
    app.OnNetworkError();
    EXPECT_EQ(ear.TakeHeard(), "11(5) 120(false,) ");
    EXPECT_TRUE(app.isPauseLoop());
    EXPECT_EQ(session.logicServer.requests("logout").size(), 0u);

    // The role logs in again, and before it is in its scene the link is lost once more.
    session.Connect();
    session.Enter();
    app.OnNetworkError();
    EXPECT_EQ(ear.TakeHeard(), "");
    ASSERT_TRUE(Online::Wait(IsBack)) << session.log.text;
    EXPECT_FALSE(GlobalContext::luaManager || GlobalContext::sceneManager);
    EXPECT_TRUE(Online::Wait([&] { return session.logicServer.requests("logout").size() == 1; }));
}

// After a lost link the same world is entered again, or the one in which the server has put the player meanwhile.
TEST(AppMgr, ComesBackToWhereThePlayerIs) {
    Session session;
    ASSERT_TRUE(session.EnterWorld()) << session.log.text;
    auto& app = *GlobalContext::appMgr.get();
    struct { int32_t sceneId; const char* scene; } cases[] = {{1001, "WorldValley "}, {1002, "WorldHill "}};
    for (auto& c : cases) {
        session.logicServer.On("tryScene", [&](const Value& request) {
            Value answer = request;
            answer.Set("sceneId", c.sceneId);
            answer.Set("eid", 1);
            return answer;
        });
        GlobalContext::networkManager->Disconnect();
        app.OnNetworkError();
        app.Stop();                          // as the reconnect begins
        GlobalContext::Reconnect();
        app.mIsReconnecting = true;
        session.LogIn();
        session.Connect();
        EventEar ear({VxEventType::OnChangeAfterEnd, VxEventType::OnShowOrHideWaitCircle});
        Session::Excute("CennectLogicServerSuccess");
        ASSERT_TRUE(Online::Wait([&] { return !app.mIsReconnecting; })) << session.log.text;
        Session::Excute("ReEnterGame");
        auto node = GlobalContext::chainNodeMgr->GetNode("ReEnterGame");
        ASSERT_TRUE(Online::Wait([&] { return node->isDone(); })) << session.log.text;
        EXPECT_EQ(Session::AllScenes(), c.scene);
        EXPECT_TRUE(app.isLoadComplete() && !GlobalContext::protoManager->specialPaused());
        std::string heard = ear.TakeHeard();
        EXPECT_NE(heard.find("70()"), heard.npos);
        EXPECT_NE(heard.find("120(false,)"), heard.npos);
        for (auto* name : {"CennectLogicServerSuccess", "ReEnterGame"})
            GlobalContext::eventDispatcher->Execute(VxEventType::OnFlowNodeReset, int64_t(0), name);
    }
}
