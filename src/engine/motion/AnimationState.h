#pragma once
#include <string>

#include "engine/motion/AnimationClip.h"
#include "engine/motion/Skeleton.h"

namespace Orvane {

// One motion of a figure, and how far it has been played. All but the name may be set at any time; to keep one, hold a
// Ref, since its player may let go of it.
struct AnimationState : Living {
    std::string name;
    Asset<AnimationClip> clip;    // null: length 0
    WrapMode wrapMode = WrapMode::Default;
    float speed = 1;     // 0 pauses
    float time = 0;      // seconds; past the length while it loops or holds its last pose
    float weight = 0;    // its share in what is seen, from 0 to 1; set by the player

    float length() const { return clip ? clip->length : 0; }
    float normalizedTime() const { return length() > 0 ? time / length() : 0; }
    WrapMode wrap() const;      // its own mode, or that of its clip; never Default
    float shownTime() const;    // which moment of the clip is seen, from 0 to the length
    bool HasEnded() const;      // it plays once, and has come to its end

    Skeleton::Links links;    // used by its player
};

}
