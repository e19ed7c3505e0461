#pragma once
#include <memory>

#include "base/OrderedMap.h"
#include "core/Singleton.h"
#include "hud/HUDTitleBatcher.h"

namespace Orvane {

class Camera;
class CommandBuffer;
class Font;
class UITexAtlas;

// All titles above heads. Those that move have other meshes than those that stand still; both are drawn by the UI camera,
// together with the talk bubbles.
class HUDTitleRender : public Living, public Singleton<HUDTitleRender> {
public:
    HUDTitleInfo* RegisterTitle(int64_t eid, float fOffsetY, bool bIsMain, Transform* trans);    // null: no such entity
    void ReleaseTitle(int64_t nTitleID);
    HUDTitleInfo* GetTitle(int64_t nTitleID) const;    // or null
    void SetTitleActive(int64_t eid, bool isShow);
    float GetTitleOffsetY(int64_t entityId) const;    // 0 without a title

    void OnOpenUI();    // hides all of them, and the bubbles
    void OnCloseUI();
    void OnAllTitleShow(bool isShow) { isShow ? OnCloseUI() : OnOpenUI(); }
    void OnAtlasSizeChange(UITexAtlas* atlas);
    void Clear();

    void UpdateLogic();    // once a frame, after the entities have moved
    void Render();         // for whoever draws without a UI camera
    const std::shared_ptr<CommandBuffer>& GetCmdBuffer() const { return m_cmdBuffer; }    // null before the first title

    void SubscribeFont();    // from now on quads follow the font's texture

    float ScreenScale = 1;    // of all titles, bubbles and numbers; set by the scripts

private:
    void OnAllFontChanged(Font* font);
    void SwitchDynamieStatic();
    void FillMeshRender();
    void OnScreenSizeChanged();

    OrderedMap<int64_t, std::shared_ptr<HUDTitleInfo>> m_HudTitles;
    BetterList<std::shared_ptr<HUDTitleInfo>> m_FreeTitles;
    HUDTitleBatcher m_StaticBatcher{true}, m_DynamicBatcher{false};
    Vector3 m_vLastCameraPos, m_vLastEulerAngles;    // of the main camera, when it moved last
    std::shared_ptr<CommandBuffer> m_cmdBuffer;
    Ref<Camera> m_renderCameara;    // that draws the buffer
    double m_fLastCheckMoveTime = 0;
    bool m_bInitFontCallback = false;
    bool m_bOpenUI = false, m_bOldOpenUI = false;    // hidden now, and in the last tick
    bool m_bMeshDirty = false;                       // the buffer has to be recorded again
    bool initialized = false;
};

}
