#pragma once
#include <cstdint>

namespace Orvane {

// The time of the current frame, in seconds since the start; it stands still until the next frame begins.
class Time {
public:
    static double now() { return sNow; }    // game time: scaled
    static float delta() { return sDelta; }
    static double realtime() { return sRealtime; }    // unscaled
    static float unscaledDelta() { return sUnscaledDelta; }
    static int64_t frame() { return sFrame; }

    static inline float scale = 1;
    static inline float fixedDelta = 0.02f;    // between two fixed steps
    static inline float maxDelta = 0.3333f;    // a longer frame counts as this long in game time

private:
    friend class Frame;
    static inline double sNow = 0, sRealtime = 0;
    static inline float sDelta = 0, sUnscaledDelta = 0;
    static inline int64_t sFrame = 0;
};

}
