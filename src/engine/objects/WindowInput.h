#pragma once
#include "base/Vector.h"

namespace Orvane {

// Called once a frame: reads what has happened to the window since the last frame (keys, mouse, fingers, clipboard,
// focus, closing) and passes it on to Input, Device, App and Frame. Does nothing without a window.
void ReadWindow();

// Called in each frame by whoever wants Input::typed(), since the window tells typed text only while it is expected: a
// phone then shows its keyboard, and a desktop may take several keys for one sign, as for Chinese. The text comes from
// the next frame on.
void ExpectText();

// Called with the place of the caret, in pixels of the screen: signs that aren't finished yet are shown there.
void ShowTextAt(const Rect& caret);

}
