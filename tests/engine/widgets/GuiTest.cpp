/*
 * Runs a headless scene in which an immediate mode panel lies over a button that fills the screen,
 * and drives both with simulated mouse and keys. Input takes effect and OnGui is called while
 * frames run, so results are read after Frame::Run. A click must reach either the panel or the
 * button, not both.
 */
#include <gtest/gtest.h>

#include "engine/drawing/Graphics.h"
#include "engine/objects/Frame.h"
#include "engine/objects/Input.h"
#include "engine/objects/SceneObject.h"
#include "engine/system/Screen.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Canvas.h"
#include "engine/widgets/Gui.h"
#include "engine/widgets/Image.h"
#include "engine/widgets/RectTransform.h"

using namespace Orvane;

namespace {
struct Panel : Behaviour {
    bool isOn = false;
    int pressed = 0, tab = 0;
    std::string text = "12";
    const std::string tabs[2] = {"Scene", "Role"};
    void OnGui() override {
        Gui::BeginArea({10, 10, 200, 200});
        if (Gui::Button("Press", 30)) ++pressed;
        Gui::Toggle(isOn, "On");
        Gui::Toolbar(tab, tabs);
        Gui::BeginRow();
        Gui::Label("Count");
        Gui::TextField(text, 80);
        Gui::EndRow();
        Gui::EndArea();
        // Comes after the area is closed. The checks below still expect working controls and
        // widgets, so an exception from OnGui must not end the frame.
        throw std::runtime_error("thrown on purpose");
    }
};
}

TEST(Gui, PanelsWorkAndCoverTheWidgetsBehindThem) {
    Graphics::Start(Output::Headless);
    Screen::SetResolution(400, 300);
    SceneObject::Create("events")->AddComponent<EventSystem>();
    auto* panel = SceneObject::Create("panel")->AddComponent<Panel>();
    auto* canvas = SceneObject::Create("canvas")->AddComponent<Canvas>();
    canvas->designSize = {400, 300};
    auto* button =
        SceneObject::Create("button", &canvas->transform())->AddComponent<Image>()->object().AddComponent<Button>();
    RectTransform::Of(&button->transform())->Stretch();
    int clicks = 0;
    button->AddClick([&] { ++clicks; });
    Frame::Run(0.02);
    Picture picture = Graphics::Capture();
    // Row 15, column 15 lies inside the area, which starts at 10, 10; row 290 lies below its end
    // at 210. A pixel takes four bytes.
    EXPECT_LT(picture.pixels[(15 * 400 + 15) * 4], 200);    // drawn over the widgets
    EXPECT_GT(picture.pixels[(290 * 400 + 15) * 4], 200);
    auto click = [](float x, float fromTop) {
        // The mouse counts y from the lower edge of the 300 pixel high screen.
        Input::MoveMouse({x, 300 - fromTop});
        Frame::Run(0.02, 2);
        Input::SetMouse(0, true);
        Input::SetMouse(0, false);
        Frame::Run(0.02, 3);
    };
    click(30, 25);
    EXPECT_EQ(panel->pressed, 1);
    click(20, 54);
    EXPECT_TRUE(panel->isOn);
    click(75, 77);
    EXPECT_EQ(panel->tab, 1);
    click(100, 100);
    // End puts the caret behind the 12, wherever the click had set it.
    Input::SetKey(KeyCode::End, true);
    Frame::Run(0.02);
    Input::Type("3");
    Frame::Run(0.02);
    EXPECT_EQ(panel->text, "123");
    EXPECT_EQ(clicks, 0);
    click(300, 200);
    EXPECT_EQ(clicks, 1);
    panel->set_enabled(false);
    Frame::Run(0.02);
    // With the panel off, the same spot belongs to the button.
    click(30, 25);
    EXPECT_EQ(clicks, 2);
}
