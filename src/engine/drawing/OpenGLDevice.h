#pragma once
#include <memory>
#include <string>

#include "engine/drawing/GraphicsDevice.h"

namespace Orvane {

// Draws with OpenGL 3.3. The screen is a picture of its own, so that it can be read at any time; a window shows it.
class OpenGLDevice {
public:
    // Throw a runtime_error that says why it can't be.
    static std::unique_ptr<GraphicsDevice> OpenWindow(const std::string& title);
    static std::unique_ptr<GraphicsDevice> OpenHeadless();
};

}
