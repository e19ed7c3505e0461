/*
 * Builds the quads of a title or talk bubble and keeps them in step with its position, its scale
 * and the meshes. The Push methods that create quads add them to m_aSprite and set m_bNewQuads;
 * PushToMesh later hands those without a mesh to the render and clears the flag. ApplyScale
 * compares with mPlaced, so that a title where nothing changed costs no loop. When an emote moves
 * on, StepGifs changes the quad's picture and JoinMesh finds the mesh for its atlas.
 */
#include "hud/HUDTitleBase.h"

#include "base/Numbers.h"
#include "base/Text.h"
#include "hud/CAtlasMng.h"
#include "hud/HUDGif.h"
#include "hud/HUDRender.h"
#include "hud/HUDTextParse.h"
#include "hud/HUDTitleRender.h"
#include "hud/HudTitleAttribute.h"
#include "hud/UIFont.h"

namespace Orvane {

HUDVertex* HUDTitleBase::PushChar(const CharacterInfo& glyph, char32_t ch, float fx, float fy,
                                  const Color32 (&colors)[4]) {
    HUDVertex* vertex = HUDVertex::QueryVertex();
    vertex->ch = ch;
    vertex->Offset = {fx, fy};
    vertex->Move = {0, 0};
    vertex->clrLU = colors[0], vertex->clrLD = colors[1], vertex->clrRU = colors[2], vertex->clrRD = colors[3];
    vertex->WorldPos = m_vPos;
    vertex->InitChar(glyph);
    vertex->scale = m_fScale;
    m_aSprite.Add(vertex);
    m_bNewQuads = true;
    return vertex;
}

HUDVertex* HUDTitleBase::PushShadow(const CharacterInfo& glyph, char32_t ch, float fx, float fy, Color32 clrShadow,
                                    float fMoveX, float fMoveY) {
    HUDVertex* vertex = PushChar(glyph, ch, fx, fy, {clrShadow, clrShadow, clrShadow, clrShadow});
    vertex->Move = {fMoveX, fMoveY};
    return vertex;
}

HUDVertex* HUDTitleBase::PushGlyph(const CharacterInfo& glyph, const HUDCharInfo& record, float fx, float fy,
                                   const HudTitleAttribute& style, int32_t fontSize) {
    // Shadow quads come before the character in m_aSprite: none for the style None, four for
    // Outline, one for the others. With offsets 1 and 2 an outline moves them by (1, 2), (1, -2),
    // (-1, 2) and (-1, -2).
    int32_t first = m_aSprite.size;
    auto x = float(style.OffsetX), y = float(style.OffsetY);
    auto shade = [&](float moveX, float moveY) { PushShadow(glyph, record.ch, fx, fy, style.clrShadow, moveX, moveY); };
    if (style.Style != HudTitleAttribute::None) shade(x, y);
    if (style.Style == HudTitleAttribute::Outline) shade(x, -y), shade(-x, y), shade(-x, -y);
    HUDVertex* vertex =
        PushChar(glyph, record.ch, fx, fy, {style.clrLeftUp, style.clrLeftDown, style.clrRightUp, style.clrRightDown});
    // Only the character takes its own colour; its shadows keep clrShadow.
    if (record.bCustomColor) vertex->SetColors(record.CustomColor);
    // The shadows need the size too, since RebuildChars requests and looks up every character quad
    // with it.
    for (int32_t i = first; i < m_aSprite.size; ++i) m_aSprite[i]->fontSize = int16_t(fontSize);
    return vertex;
}

HUDVertex* HUDTitleBase::PushSprite(int32_t nSpriteID, int32_t nWidth, int32_t nHeight, float fx, float fy) {
    return PushGifSprite(nullptr, nSpriteID, nWidth, nHeight, fx, fy);
}

HUDVertex* HUDTitleBase::PushGifSprite(std::shared_ptr<HUDGif> gif, int32_t nSpriteID, int32_t nWidth, int32_t nHeight,
                                       float fx, float fy) {
    HUDVertex* vertex = HUDVertex::QueryVertex();
    vertex->Offset = {fx, fy};
    vertex->Move = {0, 0};
    PushGifSprite(std::move(gif), nSpriteID, vertex, float(nWidth), float(nHeight));
    vertex->scale = m_fScale;
    m_aSprite.Add(vertex);
    m_bNewQuads = true;
    return vertex;
}

void HUDTitleBase::PushGifSprite(std::shared_ptr<HUDGif> gif, int32_t nSpriteID, HUDVertex* node, float nWidth,
                                 float nHeight) {
    // Neither adds the quad to m_aSprite nor sets its scale; the overload above does both for a
    // new quad.
    node->SpriteID = nSpriteID;
    node->WorldPos = m_vPos;
    // Has to be set before InitSprite, which places a quad with an emote differently.
    node->hudGif = std::move(gif);
    node->InitSprite(nWidth, nHeight);
}

void HUDTitleBase::Offset(int32_t nStart, int32_t nEnd, float fOffsetX, float fOffsetY) {
    // nEnd is excluded, and a range that leaves the list is cut: 7 to 20 in a list of 9 moves
    // quads 7 and 8.
    for (int32_t i = std::max(nStart, 0); i < std::min(nEnd, m_aSprite.size); ++i) {
        m_aSprite[i]->Offset += Vector2(fOffsetX, fOffsetY);
        m_aSprite[i]->Changed();
    }
}

int32_t HUDTitleBase::PushCells(int32_t nSpriteID, int32_t nWidth, int32_t nHeight, float fx, float fy) {
    int32_t start = m_aSprite.size;
    for (int32_t i = 0; i < 9; ++i) {
        // All nine begin with the same place and size. SlicedFill finds them at start + 3 * row +
        // column, so they must stay together and in order in m_aSprite.
        HUDVertex* cell = PushSprite(nSpriteID, nWidth, nHeight, fx, fy);
        cell->width = int16_t(nWidth);
        cell->height = int16_t(nHeight);
    }
    return start;
}

void HUDTitleBase::SlicedFill(int32_t nSpriteID, int32_t nWidth, int32_t nHeight, int32_t nStart, float fBloodPos) {
    // All nine quads must exist: in a list of 9 only an nStart of 0 passes.
    if (nStart < 0 || m_aSprite.size - 8 <= nStart) return;
    auto& atlases = *CAtlasMng::Instance();
    const UISpriteInfo& sprite = *atlases.GetSafeSpriteByID(nSpriteID);
    Rect outer = sprite.outer, inner = sprite.inner;
    auto round = [](float size) { return Truncate<int32_t>(size + 0.5f); };

    // Borders keep their size until the filled part is too narrow or too low for both.
    struct Cells {
        int32_t sizes[3];
    };
    // With borders of 10 and a sprite size of 40, a whole of 100 is divided into 10, 80 and 10. A
    // whole of 12 is too small for both: the first gets 10 * 12 / 40 = 3, the middle 0 and the
    // last the remaining 9. With isByLast the last gets the 3 and the first the 9.
    auto divide = [](int32_t whole, int32_t first, int32_t last, int32_t size, bool isByLast) {
        if (size < 1 || first + last <= whole) return Cells{first, whole - first - last, last};
        auto part = int32_t(int64_t(isByLast ? last : first) * whole / size);
        return isByLast ? Cells{whole - part, 0, part} : Cells{part, 0, whole - part};
    };
    // NaN also ends up as 0, since it isn't greater than 0.
    float fill = fBloodPos > 0 ? std::min(fBloodPos, 1.0f) : 0;
    // The borders are measured before the conversion below, which replaces pixels by texture
    // coordinates.
    int32_t left = round(inner.x - outer.x), right = round(outer.xMax() - inner.xMax());
    int32_t top = round(inner.y - outer.y), bottom = round(outer.yMax() - inner.yMax());
    Cells columns = divide(round(fill * float(nWidth)), left, right, round(outer.width), false);
    Cells rows = divide(nHeight, bottom, top, round(outer.height), true);

    if (auto atlas = atlases.GetAtlasByID(sprite.m_nAtlasID); atlas && atlas->m_Coordinates == UITexAtlas::Pixels) {
        outer = HUDVertex::ConvertToTexCoords(outer, atlas->m_nTexWidth, atlas->m_nTexHeight);
        inner = HUDVertex::ConvertToTexCoords(inner, atlas->m_nTexWidth, atlas->m_nTexHeight);
    }
    // Four edges bound three cells: column c lies between u[c] and u[c + 1], row r between v[r]
    // and v[r + 1].
    float u[] = {outer.x, inner.x, inner.xMax(), outer.xMax()}, v[] = {outer.y, inner.y, inner.yMax(), outer.yMax()};
    int32_t y = 0;
    for (int32_t r = 0; r < 3; y += rows.sizes[r++]) {
        int32_t x = 0;
        for (int32_t c = 0; c < 3; x += columns.sizes[c++]) {
            HUDVertex* cell = m_aSprite[nStart + 3 * r + c];
            cell->SlicedFill(columns.sizes[c], rows.sizes[r], float(x), float(y), u[c], v[r], u[c + 1], v[r + 1]);
            cell->scale = m_fScale;
        }
    }
}

void HUDTitleBase::ApplyScale() {
    float scale = m_fScale * HUDTitleRender::Instance()->ScreenScale;
    // New quads have to go through the loop even if the title stands still. The flag stays set
    // until PushToMesh.
    if (!m_bNewQuads && mPlaced.position == m_vPos && mPlaced.scale == scale && mPlaced.changes == HUDVertex::changes())
        return;
    mPlaced = {m_vPos, scale, HUDVertex::changes()};
    for (HUDVertex* vertex : m_aSprite) {
        bool hasMoved = std::exchange(vertex->WorldPos, m_vPos) != m_vPos;
        bool isScaled = std::exchange(vertex->scale, scale) != scale;
        if (!vertex->hudMesh) continue;
        // A new scale marks the whole mesh dirty, while a mere move is passed on for this quad
        // alone. Quads without a mesh just keep the values for later.
        if (isScaled) vertex->hudMesh->VertexDirty();
        else if (hasMoved) vertex->hudMesh->MoveHUDVertex(vertex);
    }
}

void HUDTitleBase::SetQuads(const std::vector<HUDVertex*>& quads) {
    // Quads that are left out must leave their mesh, or it would still hold quads that the title
    // no longer lists.
    for (HUDVertex* vertex : m_aSprite)
        if (std::ranges::find(quads, vertex) == quads.end()) JoinMesh(vertex, nullptr);
    m_aSprite.Clear();
    // The given order becomes that of m_aSprite; null and repeated entries are skipped.
    for (HUDVertex* vertex : quads)
        if (vertex && !m_aSprite.Contains(vertex)) m_aSprite.Add(vertex);
    m_bNewQuads = true;
}

void HUDTitleBase::PushToMesh(HUDRender& render) {
    m_bNewQuads = false;
    mPlaced = {};    // so that the next ApplyScale looks at them all
    for (HUDVertex* vertex : m_aSprite)
        if (!vertex->hudMesh) render.Push(vertex);
}

void HUDTitleBase::PrepareRebuildMesh() {
    // PushToMesh skips quads that have a mesh, so with the old pointers they wouldn't get into the
    // emptied meshes again.
    for (HUDVertex* vertex : m_aSprite) vertex->hudMesh = nullptr;
}

void HUDTitleBase::ClearSprite() {
    // Pointers that the Push methods returned must not be used after this.
    for (int32_t i = m_aSprite.size; i-- > 0;) HUDVertex::ReleaseVertex(m_aSprite[i]);
    m_aSprite.ClearAnSetNull();
    m_HyperlinkNode.ClearAnSetNull();
    m_bHaveHyperlink = false;
    ++m_nContent;
}

void HUDTitleBase::AddGif(HUDVertex* vertex) {
    m_bHaveHyperlink = true;
    // A quad that is listed twice would have its emote stepped twice in each StepGifs.
    if (!m_HyperlinkNode.Contains(vertex)) m_HyperlinkNode.Add(vertex);
}

bool HUDTitleBase::StepGifs(HUDRender* render, bool isStanding, float deltaTime) {
    bool isChanged = false;
    for (auto& node : m_HyperlinkNode) {
        HUDVertex* vertex = node.get();
        if (!vertex || !vertex->hudGif) continue;
        auto sprite = vertex->hudGif->Step(deltaTime);
        if (!sprite || *sprite == vertex->SpriteID) continue;
        isChanged = true;
        vertex->SpriteID = *sprite;
        // Keeps the emote alive while the quad is without it. It has to be put back, since the
        // loop skips quads without an emote and the animation would stop.
        auto gif = vertex->hudGif;
        if (isStanding) vertex->hudGif = nullptr;    // InitSprite would place a quad with an emote below its offset
        vertex->InitSprite(vertex->width, vertex->height);
        vertex->hudGif = std::move(gif);
        // The same product as in ApplyScale, so the quad fits the others even if that returns
        // early.
        vertex->scale = m_fScale * HUDTitleRender::Instance()->ScreenScale;
        JoinMesh(vertex, render);
    }
    return isChanged;
}

void HUDTitleBase::JoinMesh(HUDVertex* vertex, HUDRender* render) {
    // Without a render this test fails, so the quad leaves its mesh and joins no other.
    if (render && vertex->hudMesh && vertex->hudMesh->AtlasID() == vertex->AtlasID)
        return vertex->hudMesh->VertexDirty();    // it is in the right mesh already
    if (vertex->hudMesh) vertex->hudMesh->EraseHUDVertex(vertex);
    vertex->hudMesh = nullptr;
    if (render) render->Push(vertex);
}

void HUDTitleBase::RebuildChars(UIFont& font) {
    std::string text;
    int32_t size = 0;
    // All characters are requested before any is read, since a request may move the others in the texture.
    for (int32_t i = 0; i < m_aSprite.size; ++i) {
        HUDVertex* vertex = m_aSprite[i];
        if (!vertex->IsChar()) continue;
        // Each request covers a run of equal sizes: quads with 20, 20 and 16 give one for two
        // characters at 20 and, after the loop, one for the last at 16. The first change of size
        // sends an empty text.
        if (vertex->fontSize != size) {
            font.PrepareQueryText(std::exchange(text, {}), size);
            size = vertex->fontSize;
        }
        AppendChar(text, vertex->ch);
    }
    font.PrepareQueryText(text, size);

    CharacterInfo glyph;
    for (HUDVertex* vertex : m_aSprite) {
        if (!vertex->IsChar()) continue;
        font.GetCharacterInfo(vertex->ch, glyph, vertex->fontSize);
        vertex->RebuildCharUV(glyph);
    }
}

}
