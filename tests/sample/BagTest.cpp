#include "engine/Input.h"
#include "sample/SampleGame.h"

using namespace Orvane;

// The bag opens by its key; its golden button drinks what is chosen there, and the server hears of it.
using Bag = SampleGame;
TEST_F(Bag, OpensAndGivesADraught) {
    auto play = [&](double seconds) {
        double end = Clock::Stopwatch() + seconds;
        PlayUntil([&] { return Clock::Stopwatch() > end; });
    };
    play(1);
    Input::SetKey(KeyCode::B, true);
    play(1);
    Input::MoveMouse(Vector2(1034, 84) * (180 / 750.0f));
    Input::SetMouse(0, true);
    play(0.2);
    Input::SetMouse(0, false);
    EXPECT_TRUE(PlayUntil([&] { return Has("useItem"); }));
}
