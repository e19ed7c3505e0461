#pragma once
#include "base/Life.h"

namespace Orvane {

class Camera;

inline namespace Effect {

    // Draws glowing objects once more for the camera `of`: its child "PrePassCamera", made when there is none, with all its
    // settings. It draws only on demand.
    Camera* GetPrePassCamera(Camera& of);

}

}
