#pragma once

namespace Orvane {

// Called once a frame: reads what has happened to the window since the last frame (keys, mouse, fingers, clipboard,
// focus, closing) and passes it on to Input, Device, App and Frame. Does nothing without a window.
void ReadWindow();

// Called in each frame by what is typed into. Only then does a phone show its keyboard, and a desktop take several keys
// for one sign, as for Chinese.
void ExpectText();

}
