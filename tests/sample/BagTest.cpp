#include "engine/Input.h"
#include "sample/SampleGame.h"

using namespace Orvane;

// The bag opens by its key; its golden button drinks what is chosen there, and the server hears of it.
using Bag = SampleGame;
TEST_F(Bag, OpensAndGivesADraught) {
    int frames = 0;
    bool isOpen = false;
    EXPECT_TRUE(PlayUntil([&] {    // again and again: the loading window is still in the way at first
        if (++frames % 10 == 0 && !isOpen) Input::SetKey(KeyCode::B, isOpen = true);
        Input::MoveMouse(Vector2(1034, 84) * (180 / 750.0f));
        if (frames > 30 && frames % 10 == 0) Input::SetMouse(0, frames % 20 == 0);
        return Has("useItem");
    }));
}
