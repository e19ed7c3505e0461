#pragma once

namespace Orvane {

// Passes on what the system tells the window: keys, mouse, fingers, the clipboard, the wish to end. Nothing without a window.
void ReadWindow();

}
