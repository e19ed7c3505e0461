#include "context/GlobalContext.h"
#include "engine/objects/Input.h"
#include "engine/objects/SceneObject.h"
#include "engine/system/Settings.h"
#include "sample/SampleGame.h"
#include "script/LuaManager.h"
#include "scriptapi/UIEventTrigger.h"

using namespace Orvane;

namespace {
struct Bag : SampleGame {
    static constexpr float PIXELS = 180 / 750.0f;    // in a unit of the interface

    // Presses all places at once, each with a finger.
    static void Press(std::initializer_list<Vector2> places) {
        for (auto phase : {TouchPhase::Began, TouchPhase::Ended}) {
            int finger = 0;
            for (auto& place : places) Input::SetTouch(finger++, phase, place * PIXELS);
            Frame::Run(0.02);
        }
    }
    static void Press(KeyCode key) {
        for (bool isDown : {true, false}) {
            Input::SetKey(key, isDown);
            Frame::Run(0.02);
        }
    }
    static void ExpectFirstItem(int id) {
        GlobalContext::luaManager->TestDoString(
            Format("local id = require('Bag').items[1].id assert(id == {0}, id)", id));
    }
};
}

// The bag is opened with its key. Its golden button uses the selected item, and the server gets the request. What is
// left of the 12 outlasts the game.
TEST_F(Bag, OpensAndGivesADraught) {
    int frames = 0;
    bool isOpen = false;
    EXPECT_TRUE(PlayUntil([&] {    // repeated, since the loading window covers the game at first
        if (++frames % 10 == 0 && !isOpen) Input::SetKey(KeyCode::B, isOpen = true);
        Input::MoveMouse(Vector2(1034, 84) * PIXELS);
        if (frames > 30 && frames % 10 == 0) Input::SetMouse(0, frames % 20 == 0);
        return Has("useItem");
    }));
    EXPECT_NE(Settings::GetText("valley").find("\"count\":11"), std::string::npos) << Settings::GetText("valley");

    // A question takes one answer, with several fingers and with quick ones.
    const Vector2 drop(1214, 84), keep(667, 359), dropIt(667, 275);
    Input::SetMouse(0, false);
    Input::SetKey(KeyCode::B, false);
    Press({drop});
    Frame::Run(0.02, 10);
    Press({keep, dropIt});
    Frame::Run(0.02, 10);
    ExpectFirstItem(2);

    // Esc says no; the bag stays open below the question.
    Press({drop});
    Frame::Run(0.02, 10);
    Press(KeyCode::B);
    Press(KeyCode::Escape);
    GlobalContext::luaManager->TestDoString("assert(require('Windows').AreOpen())");
    Frame::Run(0.02, 10);
    Press({drop});
    Frame::Run(0.02, 10);
    Press({dropIt});
    Press({dropIt});
    Frame::Run(0.02, 10);
    ExpectFirstItem(3);

    // The cross is pressed again while the window vanishes, and looks released when it is back.
    Press({{1260, 684}});
    Input::SetTouch(0, TouchPhase::Began, Vector2(1260, 684) * PIXELS);
    Frame::Run(0.02, 15);
    Input::SetTouch(0, TouchPhase::Ended, {});
    Frame::Run(0.02, 10);
    for (auto* button : SceneObject::Find("UICamera")->GetComponentsInChildren<UIEventTrigger>(true))
        EXPECT_EQ(button->transform().localScale().x, 1);
}
