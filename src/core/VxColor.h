#pragma once
#include "base/Vector.h"

namespace Orvane {

constexpr Color ColorOf(uint32_t r, uint32_t g, uint32_t b, uint32_t a = 255) {
    return {float(r) / 255, float(g) / 255, float(b) / 255, float(a) / 255};
}

// Colours by name.
struct VxColor {
    static constexpr Color white = ColorOf(255, 255, 255);
    static constexpr Color red = ColorOf(255, 0, 0);
    static constexpr Color green = ColorOf(0, 255, 0);
    static constexpr Color blue = ColorOf(0, 0, 255);
    static constexpr Color gray = ColorOf(128, 128, 128);
    static constexpr Color yellow = ColorOf(255, 255, 0);
    static constexpr Color gold = ColorOf(255, 215, 0);
    static constexpr Color ivory1 = ColorOf(255, 255, 240);
    static constexpr Color ivory3 = ColorOf(205, 205, 193);
    static constexpr Color ivory4 = ColorOf(139, 139, 131);
    static constexpr Color ivory5 = ColorOf(41, 36, 33);
    static constexpr Color seethroughRed = ColorOf(176, 23, 31, 128);
    static constexpr Color indianRed = ColorOf(176, 23, 31);
    static constexpr Color crimsonRed = ColorOf(176, 23, 31);
    static constexpr Color magentaPurple = ColorOf(139, 0, 139);
    static constexpr Color tanBrown = ColorOf(139, 90, 43);
    static constexpr Color royalBlue = ColorOf(65, 105, 225);
    static constexpr Color seaGreen1 = ColorOf(84, 255, 159);
    static constexpr Color limegreen = ColorOf(50, 205, 50);
    static constexpr Color firebrick1 = ColorOf(255, 48, 48);
    static constexpr Color orange = ColorOf(255, 165, 0);
    static constexpr Color pink = ColorOf(255, 192, 203);
};

struct ColorHelper {
    static Color HexColor(uint32_t hex) {    // 0xRRGGBBAA
        return ColorOf(hex >> 24, hex >> 16 & 255, hex >> 8 & 255, hex & 255);
    }
};

}
