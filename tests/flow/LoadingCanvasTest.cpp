#include "flow/LoadingCanvas.h"

#include <gtest/gtest.h>

#include "LoadingScreen.h"
#include "core/CommonHelper.h"
#include "core/ProgressInfo.h"
#include "engine/drawing/Camera.h"
#include "engine/objects/Scenes.h"
#include "engine/system/Screen.h"
#include "engine/widgets/Image.h"
#include "engine/widgets/RectTransform.h"
#include "scriptapi/VxLuaHelper.h"
#include "support/LogWatch.h"

using namespace Orvane;

TEST(LoadingCanvas, StaysAcrossScenesAndShowsItsWindow) {
    LoadingScreen screen;
    LogWatch log;
    EXPECT_FALSE(LoadingCanvas::Instance() || LoadingCanvas::Instance());
    Frame::Run(0.01, 5);
    auto* canvas = LoadingCanvas::Instance();
    ASSERT_TRUE(canvas && canvas == GlobalContext::loadingCanvas.get());
    EXPECT_EQ(screen.loader->held["Loading/Canvas.prefab"], 1);
    EXPECT_FALSE(canvas->object().activeSelf());
    Vector2 full;
    WindowHelper::GetFullScreenSize(full.x, full.y);
    auto* background = RectTransform::Of(canvas->transform().Find("LoadingUICamera/bg"));
    EXPECT_EQ(background->size().x, full.x) << "also before it is shown";

    // A game without servers is entered from the first scene, whose own window the canvas then covers.
    Ref<SceneObject> early = CommonHelper::ShowMsgPanel("Go on?", {});
    canvas->ShowOrHideLoadingWindow(true);
    Ref<SceneObject> late = CommonHelper::ShowMsgPanel("And now?", {});
    for (auto& message : {early, late}) EXPECT_EQ(message->GetComponentInParent<LoadingCanvas>(), canvas);
    canvas->ShowOrHideLoadingWindow(false);
    for (auto& message : {early, late}) {
        EXPECT_TRUE(message->activeInHierarchy());
        DestroyNow(message.get());
    }

    Scenes::Create("Town");
    auto unload = Scenes::UnloadAsync(Scenes::Find("loading"));
    Frame::Run(0.01, 3);
    ASSERT_TRUE(GlobalContext::loadingCanvas);

    auto& info = GlobalContext::progressInfo();
    for (int time = 0; time < 2; ++time) {
        info.tips = "of before";
        canvas->ShowOrHideLoadingWindow(true);
        EXPECT_FALSE(info.tips);
        info.tips = "Entering the town";
        info.progress = info.nextProgress = 0.5f;
        Frame::Run(0.01, 3);
        EXPECT_EQ(LoadingScreen::TextOf("loading_new/txt_loading"), "Entering the town");
        EXPECT_EQ(LoadingScreen::TextOf("loading_new/txt_progress"), "50%");
        EXPECT_TRUE(LoadingScreen::Part("loading_new/bg")->GetComponent<Image>()->sprite());
        canvas->ShowOrHideLoadingWindow(false);
        EXPECT_FALSE(LoadingScreen::Part("loading_new"));
    }

    // A script that removes the window of the start, and calls the same function in a change of the scene.
    canvas->ShowOrHideLoadingWindow(true);
    VxLuaHelper::DeleteLoadingUICamera();
    Frame::Run(0.01, 3);
    EXPECT_TRUE(LoadingScreen::Part("loading_new"));
    canvas->ShowOrHideLoadingWindow(false);

    // The player has made the window wider during the game, which the scene has noticed first.
    Screen::SetResolution(1800, 750);
    WindowHelper::ResetScreen();
    canvas->ShowOrHideLoadingWindow(true);
    Frame::Run(0.01, 3);
    for (const char* part : {"loading_new/bg", "loading_new/bar_mask"})
        EXPECT_GE(LoadingScreen::Part(part)->GetComponent<RectTransform>()->size().x, 1799) << part;
    canvas->ShowOrHideLoadingWindow(false);

    // A message that waits for an answer is never below the window, nor does it go with it.
    auto* ui = SceneObject::Create("UICamera")->AddComponent<Camera>();
    Ref<SceneObject> message = CommonHelper::ShowMsgPanel("Go on?", {});
    EXPECT_EQ(message->transform.parent(), &ui->transform());
    canvas->ShowOrHideLoadingWindow(true);
    EXPECT_EQ(message->transform.parent()->object().name, "PopupLayer");
    canvas->ShowOrHideLoadingWindow(false);
    EXPECT_TRUE(message->activeInHierarchy());
    DestroyNow(&ui->object());

    // A window whose font was unloaded is made anew.
    auto text = [] { return LoadingScreen::Part("loading_new/txt_progress")->GetComponent<Text>(); };
    canvas->ShowOrHideLoadingWindow(true);
    Frame::Run(0.01);
    Ref<Text> old = text();
    Asset<Font> font = Font::Create(ToBytes(ReadFile(Font::Default()->name).value()), "own.ttf");
    old->set_font(font);
    Destroy(font);
    canvas->ShowOrHideLoadingWindow(true);
    Frame::Run(0.01, 3);
    EXPECT_FALSE(old);
    EXPECT_TRUE(text()->font());
    log.text.clear();
    DestroyNow(&canvas->object());    // while it is shown
    EXPECT_EQ(log.text, "");
}
