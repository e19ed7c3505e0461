#pragma once
#include <string>

#include "base/Life.h"
#include "base/Vector.h"
#include "resources/IntegerRectangle.h"

namespace Orvane {

class CSerialize;
class SerializeText;
class Sprite;
class UITexAtlas;

// A sprite that the HUD can draw. Records are taken from CAtlasMng and returned to it; then their life ends.
struct UISpriteInfo : Living {
    std::string name = "Sprite";
    // Rectangle in its atlas: in pixels from the upper left corner, or in texture coordinates; see
    // UITexAtlas::m_Coordinates.
    Rect outer{0, 0, 1, 1};
    Rect inner{0, 0, 1, 1};      // the part inside the border, for stretched sprites
    IntegerRectangle useArea;    // rectangle that it takes up in the free areas of its atlas
    bool rotated = false;
    Vector2 offset{0, 0};    // offset of its quad
    float paddingLeft = 0, paddingRight = 0, paddingTop = 0, paddingBottom = 0;
    int32_t m_nNameID = 0;     // its id in CAtlasMng
    int32_t m_nAtlasID = 0;    // 0: none
    std::string m_szAtlasName;
    int32_t m_nRef = 0;    // number of users; only for sprites that were added while the game runs
    // False for sprites that were added while the game runs: they are removed some time after their last use.
    bool m_bStatic = true;
    double m_fReleaseTime = 0;    // game time in seconds of the last use

    bool hasPadding() const { return paddingLeft || paddingRight || paddingTop || paddingBottom; }
    UISpriteInfo* Clone() const;
    void Copy(const UISpriteInfo& src);    // copies all but ids, users and times
    // Takes the values of a sprite of a texture.
    void Copy(const Sprite& sprite, const UITexAtlas& atlas, int32_t spriteId);

    void Serailize(CSerialize& ar);
    void SerializeToTxt(SerializeText& ar);
};

}
