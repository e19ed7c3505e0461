#pragma once
#include "hud/HUDRender.h"
#include "hud/HUDTitleInfo.h"

namespace Orvane {

// Titles that share their meshes. Later ones in the list are drawn above earlier ones.
class HUDTitleBatcher : public Living {
public:
    explicit HUDTitleBatcher(bool isStatic) : m_bStatic(isStatic) {}

    void PushTitle(HUDTitleInfo* title);          // the title is shown from the next update on
    void SwitchPushTitle(HUDTitleInfo* title);    // the title is shown at once
    void EraseTitle(HUDTitleInfo* title);
    void EraseTitle(int64_t entityId);
    // Called once a frame.
    void UpdateLogic(const Vector3& uiCameraPos);
    void OnAllFontChanged(UIFont* uiFont);

    HUDRender m_MeshRender;
    bool m_bTitleMove = false;    // a title has moved in this update
    const bool m_bStatic;

private:
    void CompareTitleByDist();
    void PrepareRebuild();
    void InitTitleHUDMesh(HUDTitleInfo* title);

    BetterList<HUDTitleInfo*> m_ValidTitles;    // in drawing order; null: erased since the last update
    bool m_bNeedSort = false;
    bool m_bRebuildMesh = false;    // the order has changed: the meshes have to be filled again
    bool m_bHaveNullTitle = false;
    int32_t m_nSortVersion = 0;    // updates with moves since the titles were sorted last
};

}
