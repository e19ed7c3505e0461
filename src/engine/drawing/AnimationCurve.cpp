#include "engine/drawing/AnimationCurve.h"

#include <algorithm>
#include <cmath>

namespace Orvane {

float AnimationCurve::Slope(float before, float behind) {
    return before * behind <= 0 ? 0 : 2 * before * behind / (before + behind);
}

float AnimationCurve::Between(float a, float slopeA, float b, float slopeB, float width, float part) {
    float s = part, r = 1 - part;
    return a * (1 + 2 * s) * r * r + b * s * s * (3 - 2 * s) + width * s * r * (slopeA * r - slopeB * s);
}

float AnimationCurve::Evaluate(float time) const {
    if (keys.empty()) return 0;
    auto next = std::upper_bound(keys.begin(), keys.end(), time, [](float t, const Key& key) { return t < key.time; });
    if (next == keys.begin()) return next->value;
    auto last = next - 1;
    if (next == keys.end()) return last->value;
    auto secant = [](const Key& a, const Key& b) { return (b.value - a.value) / (b.time - a.time); };
    // Two keys at one time are a jump, an end on each side.
    float own = secant(*last, *next), slopeA = own, slopeB = own;
    if (last != keys.begin() && last[-1].time < last->time) slopeA = Slope(secant(last[-1], *last), own);
    if (next + 1 != keys.end() && next->time < next[1].time) slopeB = Slope(own, secant(*next, next[1]));
    float width = next->time - last->time;
    return Between(last->value, slopeA, next->value, slopeB, width, (time - last->time) / width);
}

bool AnimationCurve::ReadFrom(const Value& source) {
    std::vector<Key> all;
    if (source.IsNumber()) all.push_back({0, source.ToFloat()});
    else if (!source.IsList()) return false;
    for (auto& pair : source.list()) {
        if (pair.size() != 2 || !pair[0].IsNumber() || !pair[1].IsNumber()) return false;
        Key key{pair[0].ToFloat(), pair[1].ToFloat()};
        if (!std::isfinite(key.time) || !std::isfinite(key.value) || (!all.empty() && key.time < all.back().time))
            return false;
        all.push_back(key);
    }
    keys = std::move(all);
    return true;
}

}
