#pragma once
#include <string>

#include "base/Life.h"
#include "base/Vector.h"
#include "hud/IntegerRectangle.h"

namespace Orvane {

class CSerialize;
class SerializeText;
class Sprite;
class UITexAtlas;

// A sprite that the HUD can draw. Records come from CAtlasMng and go back to it; then their life ends.
struct UISpriteInfo : Living {
    std::string name = "Sprite";
    // In its atlas: pixels from the upper left corner, or texture coordinates, as the atlas says.
    Rect outer{0, 0, 1, 1};
    Rect inner{0, 0, 1, 1};      // what lies inside the border, for sliced drawing
    IntegerRectangle useArea;    // taken from the free areas of its atlas
    bool rotated = false;
    Vector2 offset{0, 0};    // of its quad
    float paddingLeft = 0, paddingRight = 0, paddingTop = 0, paddingBottom = 0;
    int32_t m_nNameID = 0;     // its id
    int32_t m_nAtlasID = 0;    // 0: none
    std::string m_szAtlasName;
    int32_t m_nRef = 0;           // who uses a sprite that was added while the game runs
    bool m_bStatic = true;        // false for those: they go some time after their last use
    double m_fReleaseTime = 0;    // when the last one let go of it

    bool hasPadding() const { return paddingLeft || paddingRight || paddingTop || paddingBottom; }
    UISpriteInfo* Clone() const;
    void Copy(const UISpriteInfo& src);                                            // not what its use says
    void Copy(const Sprite& sprite, const UITexAtlas& atlas, int32_t spriteId);    // a sprite of a sheet

    void Serailize(CSerialize& ar);
    void SerializeToTxt(SerializeText& ar);
};

}
