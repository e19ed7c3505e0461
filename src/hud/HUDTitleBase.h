#pragma once
#include "core/BetterList.h"
#include "hud/HUDVertex.h"

namespace Orvane {

class HUDRender;
class Transform;
class UIFont;
struct HUDCharInfo;
struct HudTitleAttribute;

// Base of titles and talk bubbles: quads around a point above an entity. Offsets and sizes of quads are in pixels.
class HUDTitleBase : public Living {
public:
    // `colors` are those of the corners: left up, left down, right up, right down.
    HUDVertex* PushChar(const CharacterInfo& glyph, char32_t ch, float fx, float fy, const Color32 (&colors)[4]);
    HUDVertex* PushShadow(const CharacterInfo& glyph, char32_t ch, float fx, float fy, Color32 clrShadow, float fMoveX,
                          float fMoveY);
    // A size of 0: the sprite's own.
    HUDVertex* PushSprite(int32_t nSpriteID, int32_t nWidth, int32_t nHeight, float fx, float fy);
    HUDVertex* PushGifSprite(std::shared_ptr<HUDGif> gif, int32_t nSpriteID, int32_t nWidth, int32_t nHeight, float fx,
                             float fy);
    // Shows the emote on an existing quad.
    void PushGifSprite(std::shared_ptr<HUDGif> gif, int32_t nSpriteID, HUDVertex* node, float nWidth, float nHeight);
    void Offset(int32_t nStart, int32_t nEnd, float fOffsetX, float fOffsetY);
    // Adds nine quads that stretch the sprite between its borders; returns the index of the first.
    int32_t PushCells(int32_t nSpriteID, int32_t nWidth, int32_t nHeight, float fx, float fy);
    // Places these nine quads; nStart is the index of the first. fBloodPos: the share of the width that is filled, 0
    // to 1.
    void SlicedFill(int32_t nSpriteID, int32_t nWidth, int32_t nHeight, int32_t nStart, float fBloodPos);
    void ApplyScale();                                      // brings the quads to the title's position and scale
    void SetQuads(const std::vector<HUDVertex*>& quads);    // the caller must release the quads that it had before
    void PushToMesh(HUDRender& render);                     // adds the quads that are in no mesh yet
    bool HasNewQuads() const { return m_bNewQuads; }
    void PrepareRebuildMesh();    // called after the meshes were emptied
    void ClearSprite();

    Ref<Orvane::Transform> Transform;    // only used by scripts
    float m_fDistToCamera = 0;           // distance to the camera; the farthest title is drawn first
    Vector3 m_vPos;                      // position before the UI camera
    float m_fScale = 1;
    float m_fOffsetY = 0;    // height above the entity's position, in world units
    BetterList<HUDVertex*> m_aSprite;
    bool m_bHaveHyperlink = false;    // some quads show emotes, which have to be animated

protected:
    HUDTitleBase() = default;
    // Adds a character with its shadows, in the style's colours or its own.
    HUDVertex* PushGlyph(const CharacterInfo& glyph, const HUDCharInfo& record, float fx, float fy,
                         const HudTitleAttribute& style, int32_t fontSize);
    void AddGif(HUDVertex* vertex);    // the quad's emote is animated from now on
    // Moves the emotes on; without a render the quads are added to no mesh.
    bool StepGifs(HUDRender* render, bool isStanding, float deltaTime);
    static void JoinMesh(HUDVertex* vertex, HUDRender* render);    // moves the quad into the mesh of its atlas
    // Called after the font's texture was built again: looks all characters up again.
    void RebuildChars(UIFont& font);

    BetterList<Ref<HUDVertex>> m_HyperlinkNode;    // quads with emotes
    bool m_bNewQuads = false;                      // some quads are in no mesh yet
    struct {
        Vector3 position;
        float scale = 0;
        uint32_t changes = 0;
    } mPlaced;                  // position, scale and HUDVertex::changes() at the last ApplyScale
    uint32_t m_nContent = 0;    // counts the calls of ClearSprite: a load that began before the last one is dropped
};

}
