#pragma once
#include <vector>

#include "engine/motion/AnimationClip.h"

namespace Orvane {

// The motions of a kind of figure, each with a name of its own. An animator begins with the first.
class AnimatorController : public Resource {
public:
    std::vector<Asset<AnimationClip>> clips;
};

}
