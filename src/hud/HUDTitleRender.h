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

// All titles above heads, drawn by the UI camera together with the talk bubbles. Moving titles and standing ones have
// different meshes, so that the latter needn't be built in each frame.
class HUDTitleRender : public Living, public Singleton<HUDTitleRender> {
public:
    HUDTitleInfo* RegisterTitle(int64_t eid, float fOffsetY, bool bIsMain, Transform* trans);    // null: no such entity
    void ReleaseTitle(int64_t nTitleID);
    HUDTitleInfo* GetTitle(int64_t nTitleID) const;    // null: no such title
    void SetTitleActive(int64_t eid, bool isShow);
    float GetTitleOffsetY(int64_t entityId) const;    // 0 without a title

    void OnOpenUI();    // called when a window opens: hides all titles and bubbles
    void OnCloseUI();
    void OnAllTitleShow(bool isShow) { isShow ? OnCloseUI() : OnOpenUI(); }
    void OnAtlasSizeChange(UITexAtlas* atlas);
    void Clear();

    void UpdateLogic();    // called once a frame, after the entities have moved
    void Render();         // draws the titles now; only for use without a UI camera
    const std::shared_ptr<CommandBuffer>& GetCmdBuffer() const { return m_cmdBuffer; }    // null before the first title

    void SubscribeFont();    // from now on quads are updated when the font's texture is built again

    float ScreenScale = 1;    // scale of all titles, bubbles and numbers; set by scripts

private:
    void OnAllFontChanged(Font* font);
    void SwitchDynamieStatic();
    void FillMeshRender();
    void OnScreenSizeChanged();

    OrderedMap<int64_t, std::shared_ptr<HUDTitleInfo>> m_HudTitles;
    BetterList<std::shared_ptr<HUDTitleInfo>> m_FreeTitles;
    HUDTitleBatcher m_StaticBatcher{true}, m_DynamicBatcher{false};
    Vector3 m_vLastCameraPos, m_vLastEulerAngles;    // of the main camera when it moved last
    std::shared_ptr<CommandBuffer> m_cmdBuffer;
    Ref<Camera> m_renderCameara;    // the camera that has m_cmdBuffer
    // Game time in seconds at which the main camera moved last, or SwitchDynamieStatic was called.
    double m_fLastCheckMoveTime = 0;
    bool m_bInitFontCallback = false;
    bool m_bOpenUI = false, m_bOldOpenUI = false;    // a window is open now, and in the last update
    bool m_bMeshDirty = false;                       // m_cmdBuffer has to be recorded again
    bool initialized = false;
};

}
