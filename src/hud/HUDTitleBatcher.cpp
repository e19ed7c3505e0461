/*
 * Collects titles in shared meshes, sorted by their distance to the camera. UpdateLogic removes
 * erased titles, moves and animates the others, sorts them if needed, adds missing quads and fills
 * the meshes last. Erasing only puts null into a slot, so the other titles keep their indices
 * until the next UpdateLogic; its later steps, sorting and rebuilding included, rely on a list
 * without null.
 */
#include "hud/HUDTitleBatcher.h"

#include "engine/system/Time.h"

namespace Orvane {

void HUDTitleBatcher::PushTitle(HUDTitleInfo* title) {
    title->m_nBatcherIndex = m_ValidTitles.size;
    m_ValidTitles.Add(title);
    m_bNeedSort = true;
}

void HUDTitleBatcher::SwitchPushTitle(HUDTitleInfo* title) {
    PushTitle(title);
    InitTitleHUDMesh(title);
}

void HUDTitleBatcher::EraseTitle(HUDTitleInfo* title) {
    title->EraseSpriteFromMesh();
    int32_t i = title->m_nBatcherIndex;
    // The stored index may be out of date, so it counts only if the title is really there;
    // otherwise SetItemNull searches for it.
    bool isThere = i >= 0 && i < m_ValidTitles.size && m_ValidTitles[i] == title;
    if (isThere) m_ValidTitles[i] = nullptr;
    if (isThere || m_ValidTitles.SetItemNull(title)) m_bHaveNullTitle = true;
}

void HUDTitleBatcher::EraseTitle(int64_t entityId) {
    // Drops only the entity's last entry and, unlike the other overload, doesn't call
    // EraseSpriteFromMesh.
    for (int32_t i = m_ValidTitles.size; i-- > 0;) {
        if (!m_ValidTitles[i] || m_ValidTitles[i]->EntityId != entityId) continue;
        m_ValidTitles[i] = nullptr;
        m_bHaveNullTitle = true;
        return;
    }
}

void HUDTitleBatcher::UpdateLogic(const Vector3& uiCameraPos) {
    if (std::exchange(m_bHaveNullTitle, false)) m_ValidTitles.ClearNullItem();
    for (int32_t i = m_ValidTitles.size; i-- > 0;) {
        HUDTitleInfo* title = m_ValidTitles[i];
        title->m_nBatcherIndex = i;
        title->ApplyMove(false, uiCameraPos, {});
        // Not |=: an emote that keeps its picture also clears what the titles before it have set.
        if (title->m_bHaveHyperlink) m_bTitleMove = title->UpdateGif(Time::delta());
    }
    if (std::exchange(m_bTitleMove, false)) ++m_nSortVersion;
    // Counted moves lead to a sort only at the eleventh, while a new title is sorted in at once.
    if (m_bNeedSort || m_nSortVersion > 10) {
        m_nSortVersion = 0;
        CompareTitleByDist();
        if (std::exchange(m_bRebuildMesh, false)) PrepareRebuild();
    }
    for (int32_t i = 0; i < m_ValidTitles.size; ++i) {
        m_ValidTitles[i]->m_nBatcherIndex = i;
        InitTitleHUDMesh(m_ValidTitles[i]);
    }
    m_MeshRender.FillMesh();
}

void HUDTitleBatcher::CompareTitleByDist() {
    m_bNeedSort = false;
    auto compare = [](const HUDTitleInfo* later, const HUDTitleInfo* earlier) {
        return earlier->m_fDistToCamera < later->m_fDistToCamera ? -1 : 0;
    };
    if (!m_ValidTitles.Sort(compare)) return;
    for (int32_t i = m_ValidTitles.size; i-- > 0;) {
        // The indices are still those from before the sort. Every new order moves some title
        // towards the end: distances 5 and 9 become 9 and 5, and the title from index 0, now at 1,
        // asks for a rebuild.
        if (m_ValidTitles[i]->m_nBatcherIndex < i) m_bRebuildMesh = true;
        m_ValidTitles[i]->m_nBatcherIndex = i;
    }
}

void HUDTitleBatcher::PrepareRebuild() {
    m_MeshRender.FastClearVertex();
    for (HUDTitleInfo* title : m_ValidTitles) title->m_bInitHUDMesh = false;
}

void HUDTitleBatcher::InitTitleHUDMesh(HUDTitleInfo* title) {
    // A hidden title keeps its flags, so its quads are added by the first call after it is shown
    // again.
    if (title->m_bNeedHide || (title->m_bInitHUDMesh && !title->HasNewQuads())) return;
    title->m_bInitHUDMesh = true;
    title->PushToMesh(m_MeshRender);
}

void HUDTitleBatcher::OnAllFontChanged(UIFont* uiFont) {
    // Null entries are titles that were erased since the last UpdateLogic.
    for (int32_t i = 0; i < m_ValidTitles.size; ++i)    // by index, since scripts may add titles meanwhile
        if (m_ValidTitles[i]) m_ValidTitles[i]->RebuildCharUV();
    m_MeshRender.OnChangeFont(uiFont);
}

}
