#include <gtest/gtest.h>

#include "base/File.h"
#include "core/CommonHelper.h"
#include "core/ScreenFit.h"
#include "core/WWWTask.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Sprite.h"
#include "engine/objects/Frame.h"
#include "engine/system/Http.h"
#include "engine/system/Screen.h"
#include "engine/system/Time.h"
#include "engine/widgets/EventSystem.h"
#include "engine/widgets/InputField.h"
#include "engine/widgets/RectTransform.h"
#include "engine/widgets/Text.h"
#include "server/WebServer.h"
#include "support/LoadingScene.h"

using namespace Orvane;

namespace {
SceneObject& Part(const SceneObject* panel, const char* path) { return panel->transform.Find(path)->object(); }
std::string TextOf(const SceneObject* panel, const char* path) {
    return Part(panel, path).GetComponentInChildren<Text>(true)->text();
}
SceneObject* Panel() { return SceneObject::Find("msgPanel"); }
SceneObject& OkButton() { return Part(Panel(), "btnPanel/sureBtn"); }
}

TEST(CommonHelperDialogs, AnswersToTheButtons) {
    OpenLoadingScene();
    std::string heard;
    auto say = [&](const char* what) { return [&, what] { heard += what; }; };

    auto* panel = CommonHelper::ShowMsgPanel(
        "Leave?", say("yes "), [&] { heard += "no ", CommonHelper::ShowMsgPanel("Sure?", say("sure ")); }, false, "Yes",
        "No");
    EXPECT_EQ(panel->transform.parent()->object().name, "PopupLayer");
    EXPECT_EQ(TextOf(panel, "msgText") + TextOf(panel, "btnPanel/sureBtn") + TextOf(panel, "btnPanel/cancelBtn"),
              "Leave?YesNo");
    Tap(Part(panel, "btnPanel/cancelBtn"));
    EXPECT_EQ(heard, "no ");
    EXPECT_EQ(TextOf(Panel(), "msgText") + TextOf(Panel(), "btnPanel/sureBtn"), "Sure?OK");
    EXPECT_FALSE(Part(Panel(), "btnPanel/cancelBtn").activeSelf());
    Tap(OkButton());
    EXPECT_EQ(heard, "no sure ");
    EXPECT_FALSE(Panel());

    CommonHelper::ShowMsgPanel("Stay", say("stay "), {}, true);
    Tap(OkButton());
    Tap(OkButton());
    EXPECT_EQ(heard, "no sure stay stay ");
}

TEST(CommonHelperDialogs, LeaveTheSelectionToWhoIsTyping) {
    OpenLoadingScene();
    auto* field = SceneObject::Create("field")->AddComponent<InputField>();
    field->Select();
    CommonHelper::ShowMsgPanel("Leave?", {});
    EXPECT_TRUE(field->isSelected());
    PointerEvent enter;
    field->OnSubmit(enter);
    CommonHelper::ShowMsgPanel("Leave?", {});
    EXPECT_FALSE(field->isSelected());
}

TEST(CommonHelperDialogs, GrowWithALongText) {
    OpenLoadingScene();
    std::string lines;
    for (int i = 0; i < 12; ++i) lines += "line\n";
    auto* text = Part(CommonHelper::ShowMsgPanel(lines, {}), "msgText").GetComponent<Text>();
    EXPECT_GE(text->rectTransform().size().y, text->preferredHeight());
}

TEST(CommonHelperDialogs, WaitsForConfirmation) {
    int confirmed = 0;
    auto wait = CommonHelper::WaitForConfirm("No network", [&] { ++confirmed; });
    Frame::Run(0.5, 2);
    EXPECT_FALSE(wait.IsDone());
    OpenLoadingScene();    // there was nothing to show it on
    Frame::Run(0.5, 3);
    ASSERT_TRUE(Panel());
    DestroyNow(Panel());    // as another scene would do
    Frame::Run(0.01, 2);
    Tap(OkButton());
    EXPECT_TRUE(wait.IsDone());
    EXPECT_EQ(confirmed, 1);
    EXPECT_FALSE(Panel());
}

TEST(CommonHelperDialogs, GoWithWhoeverAsked) {
    struct Asker : Living {
        Task<> Ask() { co_await CommonHelper::WaitForConfirm("No network"); }
    };
    OpenLoadingScene();
    auto asker = std::make_unique<Asker>();
    asker->Ask();
    Frame::Run(0.01, 3);
    EXPECT_TRUE(Panel());
    asker.reset();
    Frame::Run(0.01, 3);
    EXPECT_FALSE(Panel());
}

TEST(CommonHelperDialogs, ConfirmsByItselfAfterTheCountdown) {
    int confirmed = 0;
    auto unseen = CommonHelper::CountdownConfirm("Restart", 1, [&] { ++confirmed; });
    Frame::Run(0.25, 5);
    EXPECT_TRUE(unseen.IsDone());
    EXPECT_EQ(confirmed, 1);

    OpenLoadingScene();
    auto counted = CommonHelper::CountdownConfirm("Restart", 3, [&] { ++confirmed; });
    std::string labels;
    Time::scale = 2;    // it counts the game's seconds
    for (int i = 0; i < 3; ++i) {
        labels += TextOf(Panel(), "btnPanel/sureBtn") + " ";
        Frame::Run(0.25, 2);
    }
    Time::scale = 1;
    EXPECT_EQ(labels, "OK(3S) OK(2S) OK(1S) ");
    EXPECT_TRUE(counted.IsDone());
    EXPECT_FALSE(Panel());
    EXPECT_EQ(confirmed, 2);

    auto clicked = CommonHelper::CountdownConfirm("Restart", 3, [&] { ++confirmed; });
    Tap(OkButton());
    Frame::Run(0.25, 20);
    EXPECT_TRUE(clicked.IsDone());
    EXPECT_EQ(confirmed, 3);
}

TEST(CommonHelperDialogs, AsksWhetherToFetchAFileAgain) {
    OpenLoadingScene();
    WebServer server;
    server.On("/list.txt", {.status = 500});
    WWWTask task(server.Url("/list.txt"), 2, true, 20);
    auto run = task.Execute();
    while (!Panel()) Frame::Run(0.01);
    EXPECT_EQ(server.Count("/list.txt"), 2);
    EXPECT_NE(TextOf(Panel(), "msgText").find("list.txt"), std::string::npos);
    server.On("/list.txt", {.body = "text"});
    Tap(OkButton());
    while (!run.IsDone()) Frame::Run(0.01);
    EXPECT_EQ(task.www()->body(), "text");
}

TEST(CommonHelperDialogs, PopupsStandBelowTheCameraThatDrawsLast) {
    EXPECT_FALSE(CommonHelper::GetUIPopupParent());
    OpenLoadingScene();
    auto* loading = CommonHelper::GetLoadingUICameraGO();
    auto* ui = SceneObject::Create("UICamera");
    struct {
        float loading, ui;
        const char* parent;
    } cases[] = {{10, 5, "PopupLayer"}, {5, 5, "PopupLayer"}, {5, 10, "UICamera"}};
    ui->AddComponent<Camera>();
    for (auto& c : cases) {
        loading->GetComponent<Camera>()->depth = c.loading;
        ui->GetComponent<Camera>()->depth = c.ui;
        EXPECT_EQ(CommonHelper::GetUIPopupParent()->name, c.parent);
    }
    DestroyNow(loading);
    EXPECT_EQ(CommonHelper::GetUIPopupParent(), ui);
}

TEST(CommonHelperDialogs, SwitchesInputOffAndOn) {
    OpenLoadingScene();
    int taps = 0;
    auto* mask = CommonHelper::ShowClickableMask([&] { ++taps; });
    Tap(*mask);
    CommonHelper::SetEventSystemInputEnabled(false);
    Tap(*mask);
    EXPECT_EQ(taps, 1);
    CommonHelper::SetEventSystemInputEnabled(true);
    Tap(*mask);
    EXPECT_EQ(taps, 2);
}

TEST(CommonHelperDialogs, FitsRectanglesToTheScreen) {
    Screen::SetResolution(1500, 750);
    ScreenFit::InitResolution();
    OpenLoadingScene();
    auto* rect = SceneObject::Create("rect")->AddComponent<RectTransform>();
    struct {
        void (*fit)(RectTransform*);
        Vector2 size;
    } cases[] = {
        {CommonHelper::SetSameRateScreenBg, {1500, 1500}},
        {CommonHelper::SetAssemblyLengthAdaptScreen, {1500, 100}},
        {[](RectTransform* rt) { CommonHelper::SetSizeFitScreen(rt, true); }, {1500, 750}},
        {[](RectTransform* rt) { CommonHelper::SetSizeFitScreen(rt, false); }, {1500, 100}},
        {CommonHelper::SetSizeFullScreen, {1500, 750}},
    };
    for (auto& c : cases) {
        rect->set_size({100, 100});
        c.fit(rect);
        EXPECT_LT(Distance(Vector3(rect->size(), 0), Vector3(c.size, 0)), 0.01f)
            << rect->size().x << " " << rect->size().y;
        c.fit(nullptr);
    }
}

TEST(CommonHelperDialogs, ReadsPictures) {
    std::string good = JoinPath(testing::TempDir(), "good.png"), bad = JoinPath(testing::TempDir(), "bad.png");
    WriteFile(good, AsText(EncodePng({2, 1, std::vector<uint8_t>(8, 255)})));
    WriteFile(bad, "no picture");
    auto sprite = CommonHelper::ReadSpriteFile(Http::FileUrl(good));
    ASSERT_TRUE(sprite);
    EXPECT_EQ(sprite->rect, (Rect{0, 0, 2, 1}));
    EXPECT_FALSE(CommonHelper::ReadSpriteFile(good) || CommonHelper::ReadSpriteFile(Http::FileUrl(bad)));
    EXPECT_EQ(CommonHelper::ReadTextureFile(good)->width(), 2);
    EXPECT_FALSE(CommonHelper::ReadTextureFile(bad) || CommonHelper::ReadTextureFile("missing.png"));

    struct {
        std::string path;
        bool isThere;
    } cases[] = {{good, true}, {Http::FileUrl(good), true}, {bad, false}, {"missing.png", false}};
    for (auto& c : cases) {
        bool isThere = !c.isThere;
        auto read = [&]() -> Task<> { isThere = bool(co_await CommonHelper::ReadTextureFileAsync(c.path)); };
        for (auto task = read(); !task.IsDone();) Frame::Run(0.001);
        EXPECT_EQ(isThere, c.isThere) << c.path;
    }
}
