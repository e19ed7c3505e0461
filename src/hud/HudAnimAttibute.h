#pragma once
#include "engine/drawing/AnimationCurve.h"
#include "hud/HudTitleAttribute.h"

namespace Orvane {

// How the numbers of one damage type move. The curves are functions of the time in seconds; offsets and gaps are in
// pixels.
struct HudAnimAttibute {
    AnimationCurve AlphaCurve, ScaleCurve;
    AnimationCurve MoveCurve, MoveXCurve;    // upwards, and to the right
    float OffsetX = 0, OffsetY = 0;          // offset of the digits
    int32_t SpriteGap = 0;
    HUDAlignType AlignType = HUDAlignType::align_left;

    FIELDS(HudAnimAttibute, AlphaCurve, ScaleCurve, MoveCurve, MoveXCurve, OffsetX, OffsetY, SpriteGap, AlignType)
};

}
