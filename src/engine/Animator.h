#pragma once
#include <vector>

#include "engine/AnimationClip.h"
#include "engine/Behaviour.h"

namespace Orvane {

// Plays the states of a controller, on one or more layers.
class Animator : public Behaviour {
public:
    std::vector<Asset<AnimationClip>> CurrentClips(int layer) const {
        (void)layer;
        return {};
    }    // no controller plays yet
};

}
