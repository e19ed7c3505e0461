#pragma once
#include <cstdint>

#include "base/Fields.h"

namespace Orvane {

enum class HUDAlignType : int32_t { align_left, align_center, align_right };

// How a line of a title, or a talk bubble, is written. Sizes are in pixels.
struct HudTitleAttribute {
    enum Effect : int32_t { None, Shadow, Outline };    // an outline is four shadows

    Effect Style = None;
    Color clrShadow{0, 0, 0, 1};
    int32_t OffsetX = 0, OffsetY = 0;                          // of the shadow
    Color clrLeftUp, clrLeftDown, clrRightUp, clrRightDown;    // of a glyph's corners: "up" is below "down"
    int32_t CharGap = 0, LineGap = 0;
    int32_t Height = 0;    // of the band in whose middle a line's glyphs stand
    HUDAlignType AlignType = HUDAlignType::align_left;
    int32_t LockMaxHeight = 0;         // above 0: a line counts as this high at least
    int32_t SpriteReduceHeight = 0;    // sprites count so much less in the height of their line
    int32_t SpriteOffsetY = 0, FontOffsetY = 0;

    FIELDS(HudTitleAttribute, Style, clrShadow, OffsetX, OffsetY, clrLeftUp, clrLeftDown, clrRightUp, clrRightDown,
           CharGap, LineGap, Height, AlignType, LockMaxHeight, SpriteReduceHeight, SpriteOffsetY, FontOffsetY)
};

}
