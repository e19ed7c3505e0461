#pragma once
#include "base/Vector.h"

namespace Orvane {

// One corner of a quad that is written anew whenever it is drawn, as those of particles and trails. The corners of a
// quad follow each other clockwise, as seen from its front.
struct StreamVertex {
    Vector3 position;    // in the world
    Color32 color;
    Vector2 uv;
};

}
