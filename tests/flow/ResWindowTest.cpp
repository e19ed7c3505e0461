/*
 * Drives ResWindow by hand through its loading and its display of progress: time passes, Loop or
 * SetProgress is called, and the texts and the bar in the scene are read. Init only begins the
 * loading, so the tests run frames until isLoaded is set. The first test feeds the window through
 * the shared record GlobalContext::progressInfo, the second hands its values to SetProgress.
 */
#include "flow/ResWindow.h"

#include <gtest/gtest.h>

#include "LoadingScreen.h"
#include "core/MessageCode.h"
#include "core/ProgressInfo.h"
#include "core/VxEventType.h"
#include "engine/system/Screen.h"
#include "engine/widgets/Image.h"
#include "engine/widgets/Slider.h"
#include "resources/LangManager.h"
#include "support/Tables.h"

using namespace Orvane;

TEST(ResWindow, FollowsTheUpdate) {
    LoadingScreen screen;
    WriteFile(JoinPath(App::packagePath, "loadingBg.jpg"), AsText(EncodePng({2, 1, std::vector<uint8_t>(8, 255)})));
    EventEar ear({VxEventType::OnShowLoadingWindowFinish});
    auto window = Make<ResWindow>();
    auto run = [&](double seconds) {
        Frame::Run(seconds);
        window->Loop();
    };
    window->Init();
    window->Loop();    // nothing yet
    while (!window->isLoaded) Frame::Run(0.01);
    EXPECT_EQ(ear.TakeHeard(), "OnShowLoadingWindowFinish(0) ");
    EXPECT_FALSE(LoadingScreen::Part("reswindow_new/sl_progress"));
    EXPECT_EQ(LoadingScreen::TextOf("reswindow_new/ver/txt_ver"), "0");

    // The shown progress: towards the next one, from zero when another step begins, exact in a download.
    auto& info = GlobalContext::progressInfo();
    auto slider = [] { return LoadingScreen::Part("reswindow_new/sl_progress")->GetComponent<Slider>(); };
    // The order matters, as a case starts from what the last one left. The first shows 55%, a step
    // from 0.5 towards 1. A change of type puts LoadRes and the first Finish at 0% in spite of
    // their progress of 1; the second Finish keeps its type and reaches 100%.
    struct {
        ProgressType type;
        float progress, next;
        const char* text;
    } cases[] = {{ProgressType::None, 0.5f, 1, "55%"},
                 {ProgressType::LoadRes, 1, 1, "0%"},
                 {ProgressType::DownloadRes, 0, 1, "25%"},
                 {ProgressType::Finish, 1, 1, "0%"},
                 {ProgressType::Finish, 1, 1, "100%"}};
    // 5 of 20 MiB make the 25% of the download case, whose own progress is 0; 512 << 10 bytes make
    // 512.00K/s.
    info.SetDownloadedInfo(5 << 20, 20 << 20, 512 << 10);
    for (auto& c : cases) {
        info.tips = "Fetching files";
        info.type = c.type;
        info.progress = c.progress;
        info.nextProgress = c.next;
        run(0.01);
        EXPECT_EQ(LoadingScreen::TextOf("reswindow_new/txt_progress"), c.text);
        // The record and the bar must agree after Loop, whatever progress was put in.
        EXPECT_EQ(info.progress, slider()->value());
        std::string sizes = c.type == ProgressType::DownloadRes ? "\n(5.00M/20.00M) 512.00K/s" : "";
        EXPECT_EQ(LoadingScreen::TextOf("reswindow_new/txt_tips"), "Fetching files" + sizes);
    }

    // Tips change by the parameter, once it can be read.
    auto tipAfter = [&](double seconds) {
        for (int i = 0; i < 10; ++i) run(seconds / 10);
        return LoadingScreen::TextOf("reswindow_new/txt_tips");
    };
    info.SetExtraTips({"extra"});
    // Without the table the tip changes somewhere between 2.8 and 3.1 seconds. With a duration of
    // 1.5, 1.6 seconds are enough, and after the last extra tip comes the first text again.
    EXPECT_EQ(tipAfter(2.8), "Fetching files");
    EXPECT_EQ(tipAfter(0.3), "extra");
    SetTable("config", R"({"LoadingTipsDuration":"1.5"})");
    EXPECT_EQ(tipAfter(1.6), "Fetching files");

    Screen::SetResolution(1800, 750);
    run(0.01);
    // The screen is 2.4 times as wide as it is high, the picture twice: the bar takes the full
    // width, while the picture keeps its shape.
    EXPECT_NEAR(LoadingScreen::Part("reswindow_new/bar_bg")->GetComponent<RectTransform>()->size().x, 1800, 0.1);
    auto* picture = LoadingScreen::Part("reswindow_new/bg/img_bg")->GetComponent<Image>();
    EXPECT_EQ(picture->sprite()->rect.width, 2);
    EXPECT_EQ(picture->rectTransform().size().x, 2 * picture->rectTransform().size().y);    // as it was painted
}

TEST(ResWindow, MovesByItselfWhereNobodyFillsTheRecord) {
    LoadingScreen screen;
    auto window = Make<ResWindow>();
    window->Init();
    while (!window->isLoaded) Frame::Run(0.01);
    // At a speed of 0 the bar would stand still, so even a progress beyond 1 needs a positive one.
    for (float progress : {0.0f, 0.5f, 2.0f}) EXPECT_GT(window->GetProgressSpeed(progress), 0) << progress;
    SetTable("config", R"({"LoadingTipsDuration":2})");    // no text: passed over
    window->Loop();
    std::string text = GlobalContext::langManager->GetText(MessageCode::COMMON_INIT_SDK);
    for (std::string form : {text, " " + text + ".", "  " + text + "..", "   " + text + "..."}) {
        Frame::Run(0.25, 4);
        // Sixteen calls over the four rounds bring the text to 79%, just short of the 0.8 asked
        // for, whereas a target of 1 shows as 100% after a single call.
        for (int j = 0; j < 4; ++j) window->SetProgress("", ProgressType::None, 0.8f);
        EXPECT_EQ(LoadingScreen::TextOf("reswindow_new/txt_tips"), form);
    }
    EXPECT_EQ(LoadingScreen::TextOf("reswindow_new/txt_progress"), "79%");
    window->SetProgress("", ProgressType::None, 1);
    EXPECT_EQ(LoadingScreen::TextOf("reswindow_new/txt_progress"), "100%");
}
