#pragma once
#include "base/Life.h"

namespace Orvane {

class Camera;

inline namespace Effect {

    // Returns the camera that draws the glowing objects once more for the camera `of`: its child "PrePassCamera",
    // created if it is missing, with the same settings. It draws only when Render is called.
    Camera* GetPrePassCamera(Camera& of);

}

}
