#pragma once
#include "engine/Asset.h"

namespace Orvane {

// A recorded motion.
class AnimationClip : public Resource {
public:
    float length = 0;    // seconds
};

}
