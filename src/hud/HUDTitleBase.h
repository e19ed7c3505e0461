#pragma once
#include "core/BetterList.h"
#include "hud/HUDVertex.h"

namespace Orvane {

class HUDRender;
class Transform;
class UIFont;
struct HUDCharInfo;
struct HudTitleAttribute;

// Quads around a point that stays above an entity: what titles and talk bubbles have in common.
class HUDTitleBase : public Living {
public:
    // The glyph's colours are those of its corners: left up, left down, right up, right down.
    HUDVertex* PushChar(const CharacterInfo& glyph, char32_t ch, float fx, float fy, const Color32 (&colors)[4]);
    HUDVertex* PushShadow(const CharacterInfo& glyph, char32_t ch, float fx, float fy, Color32 clrShadow, float fMoveX,
                          float fMoveY);
    HUDVertex* PushSprite(int32_t nSpriteID, int32_t nWidth, int32_t nHeight, float fx, float fy);    // 0: its own size
    HUDVertex* PushGifSprite(std::shared_ptr<HUDGif> gif, int32_t nSpriteID, int32_t nWidth, int32_t nHeight, float fx,
                             float fy);
    void PushGifSprite(std::shared_ptr<HUDGif> gif, int32_t nSpriteID, HUDVertex* node, float nWidth,
                       float nHeight);    // a quad that is there
    void Offset(int32_t nStart, int32_t nEnd, float fOffsetX, float fOffsetY);
    int32_t PushCells(int32_t nSpriteID, int32_t nWidth, int32_t nHeight, float fx,
                      float fy);    // nine; gives the first
    void SlicedFill(int32_t nSpriteID, int32_t nWidth, int32_t nHeight, int32_t nStart, float fBloodPos);
    void ApplyScale();
    void SetQuads(const std::vector<HUDVertex*>& quads);    // those it had before and loses are whoever's calls this
    void PushToMesh(HUDRender& render);                     // the quads that are in none
    bool HasNewQuads() const { return m_bNewQuads; }
    void PrepareRebuildMesh();    // the meshes have been emptied
    void ClearSprite();

    Ref<Orvane::Transform> Transform;    // the scripts' own
    float m_fDistToCamera = 0;           // the farthest is drawn first
    Vector3 m_vPos;                      // in the world of the UI camera
    float m_fScale = 1;
    float m_fOffsetY = 0;    // above the entity's position, in metres
    BetterList<HUDVertex*> m_aSprite;
    bool m_bHaveHyperlink = false;    // it has emotes, and they move

protected:
    HUDTitleBase() = default;
    // A glyph with its shadows, in the style's colours or its own.
    HUDVertex* PushGlyph(const CharacterInfo& glyph, const HUDCharInfo& record, float fx, float fy,
                         const HudTitleAttribute& style, int32_t fontSize);
    void AddGif(HUDVertex* vertex);                                        // its emote moves from now on
    bool StepGifs(HUDRender* render, bool isStanding, float deltaTime);    // without a render the quads join no mesh
    static void JoinMesh(HUDVertex* vertex, HUDRender* render);            // and leaves its old one
    void RebuildChars(UIFont& font);                                       // its texture was built anew

    BetterList<Ref<HUDVertex>> m_HyperlinkNode;    // the emotes
    bool m_bNewQuads = false;                      // some are in no mesh yet
    uint32_t m_nContent = 0;    // another one after each ClearSprite: what still loads for the old one comes too late
};

}
