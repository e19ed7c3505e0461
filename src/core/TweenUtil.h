#pragma once
#include "base/Vector.h"

namespace Orvane {

enum class EaseType {
    Linear,
    InQuad,
    OutQuad,
    InOutQuad,
    InCubic,
    OutCubic,
    InOutCubic,
    InQuart,
    OutQuart,
    InOutQuart,
    InQuint,
    OutQuint,
    InOutQuint,
    InSine,
    OutSine,
    InOutSine,
    InExpo,
    OutExpo,
    InOutExpo,
    InCirc,
    OutCirc,
    InOutCirc
};

// Easing: the value at `time` of `duration` on the way from `from` to `to`. A time outside isn't clamped.
class TweenUtil {
public:
    // An unknown type gives `from`.
    static float EaseValue(EaseType easeType, float from, float to, float time, float duration);
    static float EaseValue(EaseType easeType, float from, float to, float timeFactor) {
        return EaseValue(easeType, from, to, timeFactor, 1);
    }
    static Vector2 EaseValue(EaseType easeType, const Vector2& from, const Vector2& to, float timeFactor);
    static Vector3 EaseValue(EaseType easeType, const Vector3& from, const Vector3& to, float timeFactor);

    static float EaseLinear(float from, float to, float time, float duration);
    static float EaseInQuad(float from, float to, float time, float duration);
    static float EaseOutQuad(float from, float to, float time, float duration);
    static float EaseInOutQuad(float from, float to, float time, float duration);
    static float EaseInCubic(float from, float to, float time, float duration);
    static float EaseOutCubic(float from, float to, float time, float duration);
    static float EaseInOutCubic(float from, float to, float time, float duration);
    static float EaseInQuart(float from, float to, float time, float duration);
    static float EaseOutQuart(float from, float to, float time, float duration);
    static float EaseInOutQuart(float from, float to, float time, float duration);
    static float EaseInQuint(float from, float to, float time, float duration);
    static float EaseOutQuint(float from, float to, float time, float duration);
    static float EaseInOutQuint(float from, float to, float time, float duration);
    static float EaseInSine(float from, float to, float time, float duration);
    static float EaseOutSine(float from, float to, float time, float duration);
    static float EaseInOutSine(float from, float to, float time, float duration);
    static float EaseInExpo(float from, float to, float time, float duration);
    static float EaseOutExpo(float from, float to, float time, float duration);
    static float EaseInOutExpo(float from, float to, float time, float duration);
    static float EaseInCirc(float from, float to, float time, float duration);
    static float EaseOutCirc(float from, float to, float time, float duration);
    static float EaseInOutCirc(float from, float to, float time, float duration);
};

}
