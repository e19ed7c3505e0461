#pragma once
#include "hud/HUDRender.h"
#include "hud/HUDTitleInfo.h"

namespace Orvane {

// Titles that share their meshes. The later ones in the list cover the earlier ones.
class HUDTitleBatcher : public Living {
public:
    explicit HUDTitleBatcher(bool isStatic) : m_bStatic(isStatic) {}

    void PushTitle(HUDTitleInfo* title);          // seen from the next tick on
    void SwitchPushTitle(HUDTitleInfo* title);    // seen at once
    void EraseTitle(HUDTitleInfo* title);
    void EraseTitle(int64_t entityId);
    void UpdateLogic(bool bCameraDirty, const Vector3& cameraPos, const Vector3& cameraForward);    // once a frame
    void OnAllFontChanged(UIFont* uiFont);

    HUDRender m_MeshRender;
    bool m_bTitleMove = false;    // something has moved in this tick
    const bool m_bStatic;

private:
    void CompareTitleByDist();
    void PrepareRebuild();
    void InitTitleHUDMesh(HUDTitleInfo* title);

    BetterList<HUDTitleInfo*> m_ValidTitles;    // in drawing order; null where one was erased since
    bool m_bNeedSort = false;
    bool m_bRebuildMesh = false;    // the order has changed
    bool m_bHaveNullTitle = false;
    int32_t m_nSortVersion = 0;    // ticks with moves since the last sort
};

}
