#pragma once
#include <cstdint>

namespace Orvane {

// Fits the screen to the interface, which is designed for 1334 by 750 units: on the axis where the screen has more room
// the interface gets a border on each side. Others call this through WindowHelper.
class ScreenFit {
public:
    static constexpr int32_t DesignWidth = 1334, DesignHeight = 750;
    static inline float BorderWidth = 0, BorderHeight = 0;
    static inline float Left = 0, Right = 0, Top = 0, Bottom = 0;    // of what counts as on the screen
    static inline int32_t ViewportWidth = 0, ViewportHeight = 0;     // the design with its borders

    static void InitResolution();
    static void InitScreen();
    static bool ResetScreen();    // true when the screen has another size than at the last call
    static void GetDesignSize(float& width, float& height);
    static void GetFullScreenSize(float& width, float& height);
    static void GetAspectFullScreenSize(float srcWidth, float srcHeight, float& width, float& height);

private:
    static inline int32_t mLastScreenWidth = 0, mLastScreenHeight = 0;
};

}
