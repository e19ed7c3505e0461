#pragma once
#include <vector>

#include "engine/AnimationClip.h"

namespace Orvane {

// The motions of a kind of figure, as a data asset: {"type": "AnimatorController", "clips": ["Assets/...", ...]}.
class AnimatorController : public Resource {
public:
    std::vector<Asset<AnimationClip>> clips;    // the first is what an animator begins with

    Value source() const { return {}; }
    void set_source(const Value& paths);    // clips that are missing are left out
    template <class F> static void Fields(F& field) {
        field("clips", &AnimatorController::source, &AnimatorController::set_source);
    }
};

}
