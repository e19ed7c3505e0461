/*
 * Computes eased values between two numbers or vectors. EaseValue picks an equation from a table
 * by the ease type, and each equation but the linear one passes a curve such as Quad or Sine to
 * Ease, EaseOut or EaseInOut. Only the way in is written for each curve; the other two forms are
 * derived from it by mirroring. No step clamps the time, so it should lie between 0 and the
 * duration, which must not be 0.
 */
#include "core/TweenUtil.h"

#include <cmath>
#include <iterator>

namespace Orvane {

namespace {
    constexpr float PI = 3.14159265f;

    // Every equation is c * f(u) + b, where f leads from 0 to 1.
    template <class F> float Ease(float from, float to, float time, float duration, F&& f) {
        // For Quad from 10 to 20 at time 1 of 2, f(0.5) = 0.25 gives 12.5.
        return (to - from) * f(time / duration) + from;
    }
    // The way in, at half its size, and then the same way back out.
    template <class F> float EaseInOut(float from, float to, float time, float duration, F&& in) {
        // With Quad, u = 0.25 gives in(0.5) / 2 = 0.125, and u = 0.75 gives 1 - 0.125 = 0.875. The
        // halves meet at 0.5.
        return Ease(from, to, time, duration,
                    [&](float u) { return u < 0.5f ? in(2 * u) / 2 : 1 - in(2 - 2 * u) / 2; });
    }
    template <class F> float EaseOut(float from, float to, float time, float duration, F&& in) {
        // Fast first and slow at the end: Quad at u = 0.25 gives 1 - 0.75 * 0.75 = 0.4375.
        return Ease(from, to, time, duration, [&](float u) { return 1 - in(1 - u); });
    }

    float Quad(float u) { return u * u; }
    float Cubic(float u) { return u * u * u; }
    float Quart(float u) { return u * u * u * u; }
    float Quint(float u) { return u * u * u * u * u; }
    // A quarter of a cosine wave, so u = 0.5 gives 1 - 0.7071 = 0.2929.
    float Sine(float u) { return 1 - std::cos(u * (PI / 2)); }
    float Expo(float u) { return std::exp2(10 * (u - 1)); }    // begins at 1/1024, not at 0
    // Above u = 1 the root is of a negative number and gives NaN.
    float Circ(float u) { return 1 - std::sqrt(1 - u * u); }
}

float TweenUtil::EaseValue(EaseType easeType, float from, float to, float time, float duration) {
    // The position is the number of the ease type, so the order must match the enum's. A type
    // outside the table, also a negative one, which becomes a huge size_t, gives the start value.
    static constexpr decltype(&EaseLinear) EQUATIONS[] = {
        EaseLinear,     EaseInQuad,  EaseOutQuad,  EaseInOutQuad,  EaseInCubic, EaseOutCubic,
        EaseInOutCubic, EaseInQuart, EaseOutQuart, EaseInOutQuart, EaseInQuint, EaseOutQuint,
        EaseInOutQuint, EaseInSine,  EaseOutSine,  EaseInOutSine,  EaseInExpo,  EaseOutExpo,
        EaseInOutExpo,  EaseInCirc,  EaseOutCirc,  EaseInOutCirc};
    return size_t(easeType) < std::size(EQUATIONS) ? EQUATIONS[size_t(easeType)](from, to, time, duration) : from;
}

// Both axes share one curve and time, so the point stays on the straight line through the ends.
Vector2 TweenUtil::EaseValue(EaseType easeType, const Vector2& from, const Vector2& to, float timeFactor) {
    return {EaseValue(easeType, from.x, to.x, timeFactor), EaseValue(easeType, from.y, to.y, timeFactor)};
}

Vector3 TweenUtil::EaseValue(EaseType easeType, const Vector3& from, const Vector3& to, float timeFactor) {
    return {EaseValue(easeType, from.x, to.x, timeFactor), EaseValue(easeType, from.y, to.y, timeFactor),
            EaseValue(easeType, from.z, to.z, timeFactor)};
}

float TweenUtil::EaseLinear(float from, float to, float time, float duration) {
    return (to - from) * (time / duration) + from;
}
float TweenUtil::EaseInQuad(float from, float to, float time, float duration) {
    return Ease(from, to, time, duration, Quad);
}
float TweenUtil::EaseOutQuad(float from, float to, float time, float duration) {
    return EaseOut(from, to, time, duration, Quad);
}
float TweenUtil::EaseInOutQuad(float from, float to, float time, float duration) {
    return EaseInOut(from, to, time, duration, Quad);
}
float TweenUtil::EaseInCubic(float from, float to, float time, float duration) {
    return Ease(from, to, time, duration, Cubic);
}
float TweenUtil::EaseOutCubic(float from, float to, float time, float duration) {
    return EaseOut(from, to, time, duration, Cubic);
}
// A quarter of the way through, Cubic gives 0.5 * 0.5 * 0.5 / 2 = 0.0625.
float TweenUtil::EaseInOutCubic(float from, float to, float time, float duration) {
    return EaseInOut(from, to, time, duration, Cubic);
}
float TweenUtil::EaseInQuart(float from, float to, float time, float duration) {
    return Ease(from, to, time, duration, Quart);
}
float TweenUtil::EaseOutQuart(float from, float to, float time, float duration) {
    return EaseOut(from, to, time, duration, Quart);
}
float TweenUtil::EaseInOutQuart(float from, float to, float time, float duration) {
    return EaseInOut(from, to, time, duration, Quart);
}
float TweenUtil::EaseInQuint(float from, float to, float time, float duration) {
    return Ease(from, to, time, duration, Quint);
}
float TweenUtil::EaseOutQuint(float from, float to, float time, float duration) {
    return EaseOut(from, to, time, duration, Quint);
}
float TweenUtil::EaseInOutQuint(float from, float to, float time, float duration) {
    return EaseInOut(from, to, time, duration, Quint);
}
float TweenUtil::EaseInSine(float from, float to, float time, float duration) {
    return Ease(from, to, time, duration, Sine);
}
// At half the time this has already covered 0.7071 of the distance.
float TweenUtil::EaseOutSine(float from, float to, float time, float duration) {
    return EaseOut(from, to, time, duration, Sine);
}
float TweenUtil::EaseInOutSine(float from, float to, float time, float duration) {
    return EaseInOut(from, to, time, duration, Sine);
}
float TweenUtil::EaseInExpo(float from, float to, float time, float duration) {
    return Ease(from, to, time, duration, Expo);
}
// Expo does not reach 0, so this ends 1/1024 short of the target: from 0 to 1024 it stops at 1023.
float TweenUtil::EaseOutExpo(float from, float to, float time, float duration) {
    return EaseOut(from, to, time, duration, Expo);
}
float TweenUtil::EaseInOutExpo(float from, float to, float time, float duration) {
    return EaseInOut(from, to, time, duration, Expo);
}
float TweenUtil::EaseInCirc(float from, float to, float time, float duration) {
    return Ease(from, to, time, duration, Circ);
}
float TweenUtil::EaseOutCirc(float from, float to, float time, float duration) {
    return EaseOut(from, to, time, duration, Circ);
}
// Steepest in the middle, where the two quarter circles meet; u = 0.25 gives about 0.067.
float TweenUtil::EaseInOutCirc(float from, float to, float time, float duration) {
    return EaseInOut(from, to, time, duration, Circ);
}

}
