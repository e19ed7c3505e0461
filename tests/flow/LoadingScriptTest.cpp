/*
 * Runs the scripts that sit in the scenes and checks what they set off: the node the chain stands
 * at, the windows shown, the events sent and the settings left behind. The LoadingScript tests
 * open the loading scene first, add the script to it and then move the frames by hand. The setting
 * isFinishedLoadingVideo carries over from one script to the next within a test.
 */
#include "flow/LoadingScript.h"

#include <gtest/gtest.h>

#include "LoadingScreen.h"
#include "context/EventDispatcher.h"
#include "engine/sound/VideoPlayer.h"
#include "engine/system/Settings.h"
#include "engine/widgets/Image.h"
#include "flow/AppProxy.h"
#include "flow/ChainNodeManager.h"
#include "flow/LoginScript.h"
#include "flow/ResWindow.h"
#include "flow/RoleScript.h"

using namespace Orvane;

namespace {
// The script is added last because it starts its work inside AddComponent: the first test finds
// the picture on bg before a frame has run. The VideoCamera is there by then and switched off, so
// that an active camera later means a video was begun.
LoadingScript* AddScript() {
    auto* object = SceneObject::Create("ScriptObj");
    SceneObject::Create("VideoCamera", &object->transform)->AddComponent<VideoPlayer>();
    object->transform.GetChild(0)->object().SetActive(false);
    return object->AddComponent<LoadingScript>();
}
void RunNoNodes(int frames) {    // what the chain does is its own affair
    for (int i = 0; i < frames; ++i) {
        Frame::Run(0.01);
        GlobalContext::chainNodeMgr->Clear();
    }
}
}

TEST(LoadingScript, StartsTheClientAndComesBack) {
    LoadingScreen screen(false);
    // One row of two pixels with 4 bytes each makes the 8 bytes; the width of 2 is what tells this
    // picture from another.
    WriteFile(JoinPath(App::packagePath, "LaunchUI/bg_launch.jpg"),
              AsText(EncodePng({2, 1, std::vector<uint8_t>(8, 255)})));
    auto* script = AddScript();
    EXPECT_EQ(LoadingScreen::Part("bg")->GetComponent<Image>()->sprite()->rect.width, 2);
    EXPECT_FALSE(LoadingScreen::Part("bg/tips"));
    Frame::Run(0.01);
    EXPECT_EQ(GlobalContext::currContextType, GlobalContext::ContextType::Start);
    EXPECT_EQ(GlobalContext::chainNodeMgr->currentNodeName(), "FirstPreload");
    EXPECT_EQ(App::targetFrameRate, 30);
    GlobalContext::chainNodeMgr->Clear();

    auto ask = [] { GlobalContext::eventDispatcher->Execute(VxEventType::OnShowLoadingWindow, int64_t(0)); };
    ask();
    ask();    // makes two; the last one is run
    RunNoNodes(4);
    // Part gives just one of the windows, so the two are counted among the children of its parent.
    auto* parent = &LoadingScreen::Part("reswindow_new")->transform.parent()->object();
    int windows = 0;
    for (auto* child : parent->transform.children()) windows += child->object().name == "reswindow_new";
    EXPECT_EQ(windows, 2);
    DestroyNow(&script->object());
    // Sent with the script gone: a handler left behind would run on a destroyed object.
    ask();
    EXPECT_EQ(Settings::GetInt("isFinishedLoadingVideo"), 1);

    GlobalContext::currContextType = GlobalContext::ContextType::Game;    // a relogin
    GlobalContext::isAuditMode = true;
    script = AddScript();
    RunNoNodes(1);
    ask();
    RunNoNodes(4);
    EXPECT_TRUE(LoadingScreen::Part("loading_new"));
    DestroyNow(&script->object());
    EXPECT_EQ(Settings::GetInt("isFinishedLoadingVideo"), 0);
}

TEST(LoadingScript, OffersANewStartWhenItsWindowIsMissing) {
    LoadingScreen screen;
    AddScript();
    RunNoNodes(1);
    // Taken away only now, so that the failure falls on the window and not on the script's first
    // frame.
    screen.loader->hasFiles = false;
    GlobalContext::chainNodeMgr->OnFlowNodeExcute({"ShowLoadingWindow"});
    Frame::Run(0.01, 4);
    auto* question = SceneObject::Find("msgPanel");
    ASSERT_TRUE(question);
    Tap(question->transform.Find("btnPanel/sureBtn")->object());
    EXPECT_EQ(GlobalContext::chainNodeMgr->currentNodeName(), "FirstPreload");
}

TEST(LoadingScript, PlaysItsVideoOnceOnIos) {
    LoadingScreen screen;
    std::string video = JoinPath(App::packagePath, "Res/Loading/loadingVideo.mp4");
    auto isPlayed = [&] {
        auto* script = AddScript();
        script->LoadingVideo();
        // Looked at before the script's object is destroyed, as the camera is its child and goes
        // with it.
        Ref<SceneObject> camera = GlobalContext::videoCamera;
        bool isPlayed = camera && camera->activeSelf() && camera->GetComponent<VideoPlayer>()->url() == video;
        DestroyNow(&script->object());
        EXPECT_FALSE(GlobalContext::videoCamera);
        return isPlayed;
    };
    WriteFile(video, "");
    EXPECT_FALSE(isPlayed());
    App::platform = Platform::Ios;
    EXPECT_FALSE(isPlayed());    // seen, as far as the settings know
    Settings::SetInt("isFinishedLoadingVideo", 0);
    EXPECT_TRUE(isPlayed());
    // The setting is 0 as in the round before, and yet no video plays: the setting alone does not
    // decide.
    Settings::SetInt("isFinishedLoadingVideo", 0);
    EXPECT_FALSE(isPlayed());
}

TEST(SceneScripts, TellWhichSceneIsUp) {
    LoadingScreen screen;
    EventEar ear({VxEventType::OnLoginWindow, VxEventType::OnRoleWindow, VxEventType::OnQuitWindow});
    SceneObject::Create("login")->AddComponent<LoginScript>();
    SceneObject::Create("role")->AddComponent<RoleScript>();
    // The message below finds its receiver by this name, so the two must be the same.
    SceneObject::Create("VxAppProxy")->AddComponent<AppProxy>();
    Frame::Run(0.01);
    JavaBridge::SendMessage("VxAppProxy", "OnExit", "1");
    Frame::Run(0.01);
    EXPECT_EQ(ear.TakeHeard(), "OnLoginWindow() OnRoleWindow() OnQuitWindow() ");
}
