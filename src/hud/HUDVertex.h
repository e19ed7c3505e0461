#pragma once
#include <cstdint>
#include <memory>

#include "base/Life.h"
#include "base/Vector.h"

namespace Orvane {

class HUDGif;
class HUDMesh;
struct CharacterInfo;

// A quad of the HUD: a glyph of its font, or a sprite of an atlas. Quads come from a pool and are never freed. Their four
// corners lie on one point in the world of the UI camera; the HUD's shaders move them apart.
class HUDVertex : public Living {
public:
    // A reused quad keeps the values of its last use, except its emote and mesh.
    static HUDVertex* QueryVertex();
    static void ReleaseVertex(HUDVertex* p);    // it leaves its mesh; nothing when it is free already

    static int32_t GetCharWidth(const CharacterInfo& glyph);
    // From pixels of an atlas, measured from its top, to texture coordinates.
    static Rect ConvertToTexCoords(const Rect& rectangle, int32_t width, int32_t height);

    void InitChar(const CharacterInfo& glyph);         // colours, `ch` and `fontSize` are the caller's
    void RebuildCharUV(const CharacterInfo& glyph);    // the font's texture was built anew
    void InitSprite(float nWidth, float nHeight);      // shows SpriteID; a size of 0 or less: its own
    void SlicedFill(int32_t nWidth, int32_t nHeight, float fOffsetX, float fOffsetY, float uvL, float uvT, float uvR,
                    float uvB);    // one cell of nine; uvT belongs to the lower edge

    int32_t ID() const { return m_nID; }
    float Scale() const { return scale; }
    void set_Scale(float value) { scale = value; }
    bool IsChar() const { return AtlasID == 0 && ch != 0; }
    void SetColors(Color32 color) { clrRD = clrRU = clrLU = clrLD = color; }

    Vector2 vecRU, vecRD, vecLD, vecLU;    // corners in pixels around the quad's origin: right or left, up or down
    Vector2 uvRD, uvRU, uvLU, uvLD;
    Color32 clrRD, clrRU, clrLU, clrLD;
    Vector3 WorldPos;    // of all four corners, in the world of the UI camera
    Vector2 Offset;      // of the quad's origin, in pixels; grows with `scale`
    Vector2 Move;        // one more, which doesn't
    float scale = 1;
    int32_t SpriteID = 0;
    int32_t AtlasID = 0;     // 0: a glyph of the HUD's font, or, without `ch`, a sprite that nobody knows
    char32_t ch = 0;         // 0: a sprite
    int16_t fontSize = 0;    // in which the glyph was asked for
    int16_t width = 0, height = 0;
    HUDMesh* hudMesh = nullptr;        // that holds it
    int32_t m_hudVertexIndex = 0;      // where it was there last
    std::shared_ptr<HUDGif> hudGif;    // the emote that changes its sprite

private:
    HUDVertex() = default;

    static inline HUDVertex* s_InvalidList = nullptr;
    static inline int32_t s_nInvalidCount = 0;
    static inline int32_t s_nVertexID = 0;
    HUDVertex* m_pNext = nullptr;    // the next free one
    bool mIsFree = false;
    int32_t m_nID = 0;    // differs from all others; kept while it is pooled
};

}
