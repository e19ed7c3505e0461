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

// The styles of lines, as HudSetting has them.
enum class HUDTitleType : int32_t {
    PlayerCorp,
    ItemName,
    PetName,
    Blood,
    PKFlag,
    HeadIcon,
    PlayerName,
    PlayerPrestige,
    PlayerDesignation,
    MonsterName,
    Tilte_Number    // how many there are
};

// A line of a title, kept by the scripts.
struct HUDTilteLine : Living {
    std::string m_szText;         // with its markup
    std::string m_szValidText;    // what is seen
    float m_fWidth = 0;
    int32_t m_nHeight = 0, m_nType = 0, m_nSpriteID = 0;
    int32_t m_nStart = 0, m_nEnd = 0;    // its quads; the end isn't one of them
    int32_t m_nLine = 0;

    FIELDS(HUDTilteLine, m_szText, m_szValidText, m_fWidth, m_nHeight, m_nType, m_nSpriteID, m_nStart, m_nEnd, m_nLine)
};

// What floats above the head of one entity: names, signs, emotes, a bar. Scripts decide what it shows and where.
class HUDTitleInfo : public HUDTitleBase {
public:
    // Content.
    // Lays out a line of text, now or when its emotes and sprites are there, and writes its size and quads to `titleLine`.
    Task<> PushTitleCore(std::string szText, int32_t titleType, UIFont* font, int32_t fontSize,
                         std::shared_ptr<ScriptTable> luaHud, std::shared_ptr<ScriptTable> titleLine, int32_t yOffset,
                         int32_t xOffset, int32_t enterY);
    void PushSliceSprite(int32_t nSpriteID, int32_t nWidth, int32_t nHeight, float fx, float fy, float fBloodPos);
    void PushGifSpriteByNode(int32_t gifId, HUDVertex* node, float width, float height);
    void ClearAll();    // the rest of the title stays

    void ShowTitle(bool bShow);
    void SetOffsetY(float fOffsetY);
    void OnScale() { m_bDirty = true; }    // m_fScale was changed

    // The scripts' side of it.
    void BindSelf(std::shared_ptr<ScriptTable> table);
    void SetAtlasDirty();
    void Rebuild(int32_t length);
    HUDTilteLine* GetLine(int32_t line);    // null beyond what Rebuild made

    // For its batcher.
    void ApplyMove(bool bCameraDirty, const Vector3& cameraPos, const Vector3& cameraForward);
    void EraseSpriteFromMesh();
    void RebuildCharUV();    // the font's texture was built anew
    void RebuildFontUI() { RebuildCharUV(); }
    bool UpdateGif(float deltaTime);    // true when a quad changed its sprite
    void Clear();
    void OnRelease();

    int64_t EntityId = 0;
    bool m_bInitHUDMesh = false;    // its quads are in the meshes of its batcher
    bool m_bNeedHide = false;
    bool m_bDirty = false;     // offset or scale have changed
    bool m_bIsMain = false;    // always in the static batcher
    std::vector<std::shared_ptr<HUDTilteLine>> m_TitleLine;
    int32_t m_nTitleNum = 0;                                                // lines in use
    float m_fLineOffsetY = 0, m_fCurLineHeight = 0, m_fCurLineWidth = 0;    // from here on the scripts' own
    int32_t m_nStartLineIndex = 0, m_nBloodIndex = 0, m_nBloodVertexIndex = 0, m_nBloodSpriteID = 0, m_nLines = 0;
    HUDTitleBatcher* m_pBatcher = nullptr;
    int32_t m_nBatcherIndex = 0;    // where it was there last
    double m_fLastMoveTime = 0;
    int64_t m_nTitleID = 0;    // under which it is registered

private:
    std::shared_ptr<ScriptTable> entityHud;
    Delegate<void(std::shared_ptr<ScriptTable>)> SyncData;    // brings the lines up to date
};

}
