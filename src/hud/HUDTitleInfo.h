#pragma once
#include <memory>
#include <string>
#include <vector>

#include "base/Delegate.h"
#include "base/Fields.h"
#include "base/Task.h"
#include "hud/HUDTitleBase.h"

namespace Orvane {

class HUDTitleBatcher;
class ScriptTable;
class UIFont;

// Styles of lines; the index in HudSetting::TitleSets. Scripts use the numbers.
enum class HUDTitleType : int32_t {
    PlayerCorp = 0,
    ItemName = 1,
    PetName = 2,
    Blood = 3,
    PKFlag = 4,
    HeadIcon = 5,
    PlayerName = 6,
    PlayerPrestige = 7,
    PlayerDesignation = 8,
    MonsterName = 9,
    Tilte_Number = 10    // number of styles
};

// One line of a title. Scripts fill and read it.
struct HUDTilteLine : Living {
    std::string m_szText;         // text with markup
    std::string m_szValidText;    // text without markup
    float m_fWidth = 0;
    int32_t m_nHeight = 0, m_nType = 0, m_nSpriteID = 0;
    int32_t m_nStart = 0, m_nEnd = 0;    // index of its first quad, and the one after its last
    int32_t m_nLine = 0;

    FIELDS(HUDTilteLine, m_szText, m_szValidText, m_fWidth, m_nHeight, m_nType, m_nSpriteID, m_nStart, m_nEnd, m_nLine)
};

// The title above the head of one entity: names, signs, emotes, a bar. Scripts decide what it shows and where.
class HUDTitleInfo : public HUDTitleBase {
public:
    // Lays out a line of text, once its emotes and sprites are loaded, and writes its size and quads to `titleLine`.
    Task<> PushTitleCore(std::string szText, int32_t titleType, UIFont* font, int32_t fontSize,
                         std::shared_ptr<ScriptTable> luaHud, std::shared_ptr<ScriptTable> titleLine, int32_t yOffset,
                         int32_t xOffset, int32_t enterY);
    void PushSliceSprite(int32_t nSpriteID, int32_t nWidth, int32_t nHeight, float fx, float fy, float fBloodPos);
    void PushGifSpriteByNode(int32_t gifId, HUDVertex* node, float width, float height);
    void ClearAll();    // removes the quads; the rest of the title stays

    void ShowTitle(bool bShow);
    void SetOffsetY(float fOffsetY);
    void OnScale() { m_bDirty = true; }    // called after m_fScale was changed

    // For scripts.
    void BindSelf(std::shared_ptr<ScriptTable> table);
    void SetAtlasDirty();
    void Rebuild(int32_t length);
    HUDTilteLine* GetLine(int32_t line);    // null: Rebuild has made fewer lines

    // Called by its batcher.
    void ApplyMove(bool bCameraDirty, const Vector3& cameraPos, const Vector3& cameraForward);
    void EraseSpriteFromMesh();
    void RebuildCharUV();    // called after the font's texture was built again
    void RebuildFontUI() { RebuildCharUV(); }
    bool UpdateGif(float deltaTime);    // true if a quad has another sprite now
    void Clear();
    void OnRelease();

    int64_t EntityId = 0;
    bool m_bInitHUDMesh = false;    // its quads are in the meshes of its batcher
    bool m_bNeedHide = false;
    bool m_bDirty = false;     // offset or scale has changed
    bool m_bIsMain = false;    // the title always belongs to the static batcher
    std::vector<std::shared_ptr<HUDTilteLine>> m_TitleLine;
    int32_t m_nTitleNum = 0;                                                // number of lines in use
    float m_fLineOffsetY = 0, m_fCurLineHeight = 0, m_fCurLineWidth = 0;    // from here on only used by scripts
    int32_t m_nStartLineIndex = 0, m_nBloodIndex = 0, m_nBloodVertexIndex = 0, m_nBloodSpriteID = 0, m_nLines = 0;
    HUDTitleBatcher* m_pBatcher = nullptr;
    int32_t m_nBatcherIndex = 0;    // its index in the batcher's list
    double m_fLastMoveTime = 0;     // game time in seconds
    int64_t m_nTitleID = 0;         // id under which HUDTitleRender knows it

private:
    std::shared_ptr<ScriptTable> entityHud;                   // the script's table for this title, set by BindSelf
    Delegate<void(std::shared_ptr<ScriptTable>)> SyncData;    // the script's function that updates the lines
};

}
