#include "engine/objects/Input.h"
#include "engine/system/Settings.h"
#include "sample/SampleGame.h"

using namespace Orvane;

// The bag is opened with its key. Its golden button uses the selected item, and the server gets the request. What is
// left of the 12 outlasts the game.
using Bag = SampleGame;
TEST_F(Bag, OpensAndGivesADraught) {
    int frames = 0;
    bool isOpen = false;
    EXPECT_TRUE(PlayUntil([&] {    // repeated, since the loading window covers the game at first
        if (++frames % 10 == 0 && !isOpen) Input::SetKey(KeyCode::B, isOpen = true);
        Input::MoveMouse(Vector2(1034, 84) * (180 / 750.0f));
        if (frames > 30 && frames % 10 == 0) Input::SetMouse(0, frames % 20 == 0);
        return Has("useItem");
    }));
    EXPECT_NE(Settings::GetText("valley").find("\"count\":11"), std::string::npos) << Settings::GetText("valley");
}
