#pragma once
#include <cstdint>
#include <memory>

#include "base/Life.h"
#include "base/Vector.h"

namespace Orvane {

class HUDGif;
class HUDMesh;
struct CharacterInfo;

// A quad of the HUD: a character of its font, or a sprite of an atlas. Quads come from a pool and are never freed.
// Their four corners have the same position before the UI camera; the HUD's shaders move them apart by their offsets.
class HUDVertex : public Living {
public:
    // Takes a quad from the pool. It keeps the values of its last use, except its emote and mesh.
    static HUDVertex* QueryVertex();
    // Removes the quad from its mesh and returns it to the pool; does nothing if it is in the pool already.
    static void ReleaseVertex(HUDVertex* p);

    static int32_t GetCharWidth(const CharacterInfo& glyph);
    // Converts pixels of an atlas, measured from its top, to texture coordinates.
    static Rect ConvertToTexCoords(const Rect& rectangle, int32_t width, int32_t height);

    void InitChar(const CharacterInfo& glyph);         // the caller sets colours, `ch` and `fontSize`
    void RebuildCharUV(const CharacterInfo& glyph);    // called after the font's texture was built again
    void InitSprite(float nWidth, float nHeight);    // shows the sprite SpriteID; a size of 0 or less: the sprite's own
    void SlicedFill(int32_t nWidth, int32_t nHeight, float fOffsetX, float fOffsetY, float uvL, float uvT, float uvR,
                    float uvB);    // one of nine cells of a stretched sprite; uvT belongs to the lower edge

    int32_t ID() const { return m_nID; }
    float Scale() const { return scale; }
    void set_Scale(float value) {
        scale = value;
        Changed();
    }
    bool IsChar() const { return AtlasID == 0 && ch != 0; }
    void SetColors(Color32 color) { clrRD = clrRU = clrLU = clrLD = color; }

    void Changed();    // called after each change of the fields below: the mesh is built again
    // Another number after each such change of any quad in a mesh.
    static uint32_t changes() { return s_nChanges; }

    // Corners in pixels, measured from the quad's origin: right or left, up or down.
    Vector2 vecRU, vecRD, vecLD, vecLU;
    Vector2 uvRD, uvRU, uvLU, uvLD;
    Color32 clrRD, clrRU, clrLU, clrLD;
    Vector3 WorldPos;    // position of all four corners before the UI camera
    Vector2 Offset;      // offset of the quad's origin in pixels; multiplied by `scale`
    Vector2 Move;        // another offset of the origin in pixels; not multiplied by `scale`
    float scale = 1;
    int32_t SpriteID = 0;
    int32_t AtlasID = 0;     // 0: a character of the HUD's font or, if `ch` is 0, an unknown sprite
    char32_t ch = 0;         // the character; 0: a sprite
    int16_t fontSize = 0;    // font size with which the character was requested
    int16_t width = 0, height = 0;
    HUDMesh* hudMesh = nullptr;        // the mesh that the quad is in; null: none
    int32_t m_hudVertexIndex = 0;      // its index in that mesh when it was built last
    std::shared_ptr<HUDGif> hudGif;    // the emote that it plays

private:
    HUDVertex() = default;

    static inline HUDVertex* s_InvalidList = nullptr;
    static inline int32_t s_nInvalidCount = 0;
    static inline int32_t s_nVertexID = 0;
    static inline uint32_t s_nChanges = 1;
    HUDVertex* m_pNext = nullptr;    // the next quad in the pool
    bool mIsFree = false;
    int32_t m_nID = 0;    // different for all quads; kept in the pool
};

}
