#pragma once
#include <cstdint>

#include "base/Fields.h"

namespace Orvane {

enum class HUDAlignType : int32_t { align_left = 0, align_center = 1, align_right = 2 };

// The style of a line of a title, or of a talk bubble. Sizes are in pixels.
struct HudTitleAttribute {
    enum Effect : int32_t { None, Shadow, Outline };    // an outline is four shadows

    Effect Style = None;
    Color clrShadow{0, 0, 0, 1};
    int32_t OffsetX = 0, OffsetY = 0;    // offset of the shadow
    // Colours of a character's corners; "Up" are the lower corners and "Down" the upper ones.
    Color clrLeftUp, clrLeftDown, clrRightUp, clrRightDown;
    int32_t CharGap = 0, LineGap = 0;
    int32_t Height = 0;    // height in whose middle the characters of a line stand
    HUDAlignType AlignType = HUDAlignType::align_left;
    int32_t LockMaxHeight = 0;         // above 0: smallest height of a line
    int32_t SpriteReduceHeight = 0;    // subtracted from a sprite's height when the height of its line is calculated
    int32_t SpriteOffsetY = 0, FontOffsetY = 0;

    FIELDS(HudTitleAttribute, Style, clrShadow, OffsetX, OffsetY, clrLeftUp, clrLeftDown, clrRightUp, clrRightDown,
           CharGap, LineGap, Height, AlignType, LockMaxHeight, SpriteReduceHeight, SpriteOffsetY, FontOffsetY)
};

}
