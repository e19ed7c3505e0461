#pragma once
#include <cstdint>

namespace Orvane {

enum class PathType : int32_t {    // the laws by which things fly: see BasePath
    Stay,
    Linear,
    Follow,
    Curve,
    Parabola,
    TargetParabola,
    Whirlwind,
    Bounce,
    Patrol,
    PowerParabola,
    TargetBottom,
    LootFollowPath
};

}
