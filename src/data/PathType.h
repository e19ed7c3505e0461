#pragma once
#include <cstdint>

namespace Orvane {

enum class PathType : int32_t {    // how a bullet or loot flies; each is a subclass of BasePath
    Stay = 0,
    Linear = 1,
    Follow = 2,
    Curve = 3,
    Parabola = 4,
    TargetParabola = 5,
    Whirlwind = 6,
    Bounce = 7,
    Patrol = 8,
    PowerParabola = 9,
    TargetBottom = 10,
    LootFollowPath = 11
};

}
