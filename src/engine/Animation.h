#pragma once
#include <string>
#include <vector>

#include "engine/AnimationClip.h"
#include "engine/Behaviour.h"

namespace Orvane {

struct AnimationState {
    std::string name;
    Asset<AnimationClip> clip;
};

// Plays one of its states at a time.
class Animation : public Behaviour {
public:
    std::vector<AnimationState> states;
};

}
