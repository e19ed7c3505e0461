/*
 * Manages the pool of quads and fills a quad with a character, a sprite or a cell of a stretched
 * sprite. The fill methods set corners and texture coordinates together and end in Changed, which
 * marks the mesh that holds the quad. Released quads form a linked list from which QueryVertex
 * takes the latest first.
 */
#include "hud/HUDVertex.h"

#include "base/Numbers.h"
#include "engine/widgets/Font.h"
#include "hud/CAtlasMng.h"
#include "hud/HUDGif.h"
#include "hud/HUDMesh.h"

namespace Orvane {

HUDVertex* HUDVertex::QueryVertex() {
    if (HUDVertex* free = s_InvalidList) {
        s_InvalidList = std::exchange(free->m_pNext, nullptr);
        --s_nInvalidCount;
        free->mIsFree = false;
        return free;
    }
    auto* made = new HUDVertex;
    made->m_nID = ++s_nVertexID;
    return made;
}

void HUDVertex::ReleaseVertex(HUDVertex* p) {
    // Setting the flag here makes a second release harmless; adding a quad twice would link the
    // list to itself.
    if (!p || std::exchange(p->mIsFree, true)) return;
    if (p->hudMesh) p->hudMesh->EraseHUDVertex(p);
    p->hudMesh = nullptr;
    p->hudGif = nullptr;
    p->EndLife();
    p->m_pNext = std::exchange(s_InvalidList, p);
    ++s_nInvalidCount;
}

void HUDVertex::Changed() {
    if (!hudMesh) return;
    hudMesh->VertexDirty();
    ++s_nChanges;
}

int32_t HUDVertex::GetCharWidth(const CharacterInfo& glyph) {
    // With maxX 10 and a smaller width, a minX of -1 gives 11, and a minX of 2 gives 12, which
    // repeats the left margin on the right.
    if (glyph.width >= glyph.maxX) return glyph.width;
    return glyph.minX < 0 ? glyph.maxX - glyph.minX : glyph.maxX + glyph.minX;
}

Rect HUDVertex::ConvertToTexCoords(const Rect& rectangle, int32_t width, int32_t height) {
    if (width == 0 || height == 0) return rectangle;
    auto w = float(width), h = float(height);
    // The y axis is turned over: in an atlas of 100 by 200, the rectangle at (10, 20) of size 30
    // by 40 becomes (0.1, 0.7) of size 0.3 by 0.2.
    float left = rectangle.x / w, bottom = 1 - rectangle.yMax() / h;
    return {left, bottom, rectangle.xMax() / w - left, 1 - rectangle.y / h - bottom};
}

void HUDVertex::InitChar(const CharacterInfo& glyph) {
    width = int16_t(GetCharWidth(glyph));
    height = int16_t(glyph.height);
    scale = 1;
    AtlasID = 0;
    vecRU = {glyph.maxX, glyph.minY};
    vecRD = {glyph.maxX, glyph.maxY};
    vecLD = {glyph.minX, glyph.maxY};
    vecLU = {glyph.minX, glyph.minY};
    RebuildCharUV(glyph);
}

void HUDVertex::RebuildCharUV(const CharacterInfo& glyph) {
    uvRU = glyph.uvBottomRight;
    uvRD = glyph.uvTopRight;
    uvLD = glyph.uvTopLeft;
    uvLU = glyph.uvBottomLeft;
    Changed();
}

void HUDVertex::InitSprite(float nWidth, float nHeight) {
    auto& atlases = *CAtlasMng::Instance();
    const UISpriteInfo& sprite = *atlases.GetSafeSpriteByID(SpriteID);
    ch = 0;
    AtlasID = sprite.m_nAtlasID;
    // A given size is cut off, while the sprite's own is rounded: 15.6 becomes 15 or 16.
    width = int16_t(Truncate(nWidth > 0 ? nWidth : sprite.outer.width + 0.5f));
    height = int16_t(Truncate(nHeight > 0 ? nHeight : sprite.outer.height + 0.5f));
    scale = 1;

    Rect uv = sprite.outer;
    if (auto atlas = atlases.GetAtlasByID(AtlasID); atlas && atlas->m_Coordinates == UITexAtlas::Pixels)
        uv = ConvertToTexCoords(uv, atlas->m_nTexWidth, atlas->m_nTexHeight);
    float w = width, h = height, bottom = 0;
    Vector2 origin(0, 0);
    // hudGif must be set before this call, as it selects the layout. With a height of 32 and an
    // offset of 4, the emote reaches from -28 to 4.
    if (hudGif) {    // an emote hangs below the sprite's offset
        origin = sprite.offset;
        bottom = -h;
    }
    Vector2 low = origin + Vector2(0, bottom), high = low + Vector2(0, h), side(w, 0);
    vecLU = low, vecRU = low + side, vecLD = high, vecRD = high + side;
    uvLU = {uv.x, uv.y}, uvRU = {uv.xMax(), uv.y}, uvLD = {uv.x, uv.yMax()}, uvRD = {uv.xMax(), uv.yMax()};
    if (hudGif) {
        // Positions and texture coordinates are swapped together, so the picture stays upright and
        // only the order of the corners changes.
        std::swap(vecLU, vecLD), std::swap(vecRU, vecRD);
        std::swap(uvLU, uvLD), std::swap(uvRU, uvRD);
    }
    SetColors({});
    Changed();
}

// SpriteID, AtlasID, width and height are left alone; a quad from the pool still has old ones
// unless the caller sets them.
void HUDVertex::SlicedFill(int32_t nWidth, int32_t nHeight, float fOffsetX, float fOffsetY, float uvL, float uvT,
                           float uvR, float uvB) {
    scale = 1;
    ch = 0;
    float right = float(nWidth) + fOffsetX, top = float(nHeight) + fOffsetY;
    vecLU = {fOffsetX, fOffsetY}, vecRU = {right, fOffsetY}, vecRD = {right, top}, vecLD = {fOffsetX, top};
    uvLU = {uvL, uvT}, uvRU = {uvR, uvT}, uvRD = {uvR, uvB}, uvLD = {uvL, uvB};
    // Colours are reset here, so a tint has to be applied afterwards.
    SetColors({});
    Changed();
}

}
