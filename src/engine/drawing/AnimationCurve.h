#pragma once
#include <vector>

#include "base/Value.h"

namespace Orvane {

// A value that changes with time, given at some times. It runs smoothly through its keys and never beyond them: it is
// level where a key is the highest or lowest, straight between two keys alone, and holds before the first and after the
// last. In sources: [[time, value], ...] in order of time, or a number that always holds.
class AnimationCurve {
public:
    struct Key {
        float time = 0, value = 0;
        bool operator==(const Key&) const = default;
    };
    std::vector<Key> keys;    // in order of time

    AnimationCurve() = default;    // 0 at any time
    AnimationCurve(float constant) : keys{{0, constant}} {}
    AnimationCurve(std::vector<Key> keys) : keys(std::move(keys)) {}
    AnimationCurve(std::initializer_list<Key> keys) : keys(keys) {}

    float Evaluate(float time) const;
    bool ReadFrom(const Value& source);    // false, and unchanged, when it is no curve

    // The pieces of the curve, also for motions: the slope at a key between those before and behind it, and the value
    // at a part (0 to 1) of the way from a to b.
    static float Slope(float before, float behind);
    static float Between(float a, float slopeA, float b, float slopeB, float width, float part);
};

}
