#pragma once

namespace Orvane {

// Called once a frame: reads what has happened to the window since the last frame (keys, mouse, fingers, clipboard,
// focus, closing) and passes it on to Input, Device, App and Frame. Does nothing without a window.
void ReadWindow();

}
