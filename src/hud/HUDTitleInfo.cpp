/*
 * Ties a title to its entity, its script table and the meshes of its batcher. ApplyMove turns the
 * entity's position into a place before the UI camera, and m_bDirty forces that step when only
 * offset or scale has changed. m_bInitHUDMesh records whether the quads are in the meshes; hiding
 * and clearing reset it. OnRelease brings the title into a state in which HUDTitleRender can use
 * it again.
 */
#include "hud/HUDTitleInfo.h"

#include "context/GlobalContext.h"
#include "context/SceneHelper.h"
#include "core/LogHelper.h"
#include "data/EntityData.h"
#include "data/VectorData.h"
#include "engine/system/Time.h"
#include "hud/HUDPlacing.h"
#include "hud/HUDTitleBatcher.h"
#include "hud/HudSetting.h"
#include "hud/UIFont.h"
#include "script/ScriptState.h"

namespace Orvane {

void HUDTitleInfo::BindSelf(std::shared_ptr<ScriptTable> table) {
    // Emptied first, so that binding null also drops the function of the previous table.
    SyncData = {};
    if (table) SyncData = table->Get<Delegate<void(std::shared_ptr<ScriptTable>)>>("SyncData");
    entityHud = std::move(table);
}

void HUDTitleInfo::SetAtlasDirty() {
    if (entityHud) entityHud->Set("AtlasDirty", true);
}

void HUDTitleInfo::Rebuild(int32_t length) {
    // Only the first call sets the number of lines; later lengths are ignored. The entries stay
    // null until GetLine creates them.
    if (m_TitleLine.empty()) m_TitleLine.resize(size_t(std::max(length, 0)));
}

HUDTilteLine* HUDTitleInfo::GetLine(int32_t line) {
    if (line < 0 || size_t(line) >= m_TitleLine.size()) return nullptr;
    auto& record = m_TitleLine[size_t(line)];
    if (!record) record = Make<HUDTilteLine>();
    return record.get();
}

void HUDTitleInfo::ApplyMove(bool bCameraDirty, const Vector3& cameraPos, const Vector3&) {
    EntityData* data = SceneHelper::GetEntityData(EntityId);
    if (!data) return;
    Vector3 position = data->GetPosData()->GetPos() + Vector3(0, m_fOffsetY, 0);
    if (!bCameraDirty && !m_bDirty) {
        if (m_bInitHUDMesh && SqrLength(position - m_vPos) <= 1e-5f) return;
        if (m_pBatcher) m_pBatcher->m_bTitleMove = true;
        m_fLastMoveTime = Time::now();
    }
    m_bDirty = false;
    Camera *main = GlobalContext::mainCamera(), *ui = GlobalContext::mUiCamera.get();
    if (!main || !ui) return;
    Vector3 view = main->WorldToViewportPoint(position);
    // Depths beyond `far` and before `near` both become -1, so PlaceBeforeUiCamera has one value
    // for all points out of range.
    if (view.z > main->far || view.z < main->near) view.z = -1;
    m_vPos = PlaceBeforeUiCamera(view, *ui, cameraPos);
    if (!m_bNeedHide) ApplyScale();    // hidden quads follow when they are shown
}

void HUDTitleInfo::ShowTitle(bool bShow) {
    if (m_bNeedHide == !bShow) return;
    m_bNeedHide = !bShow;
    // Hiding takes effect at once, while showing merely clears the flag.
    if (m_bNeedHide) EraseSpriteFromMesh();
}

void HUDTitleInfo::SetOffsetY(float fOffsetY) {
    if (std::abs(fOffsetY - m_fOffsetY) > 1e-4f) m_bDirty = true;
    m_fOffsetY = fOffsetY;
}

void HUDTitleInfo::EraseSpriteFromMesh() {
    // A second call does nothing. The quads leave the mesh but stay in m_aSprite, ready to join
    // again.
    if (!std::exchange(m_bInitHUDMesh, false)) return;
    m_bNewQuads = true;
    for (int32_t i = m_aSprite.size; i-- > 0;) JoinMesh(m_aSprite[i], nullptr);
}

void HUDTitleInfo::RebuildCharUV() {
    if (m_aSprite.size == 0) return;
    try {
        // The script goes first, as it may change the lines; if it throws, the characters are
        // still updated.
        SyncData(entityHud);
    } catch (const std::exception& error) { LogHelper::Exception(error); }
    if (UIFont* font = HudSetting::Instance()->font()) RebuildChars(*font);
}

bool HUDTitleInfo::UpdateGif(float deltaTime) {
    return StepGifs(m_bInitHUDMesh && m_pBatcher ? &m_pBatcher->m_MeshRender : nullptr, false, deltaTime);
}

void HUDTitleInfo::ClearAll() {
    ClearSprite();
    m_bInitHUDMesh = false;
}

void HUDTitleInfo::Clear() {
    ClearAll();
    m_nBloodSpriteID = m_nLines = m_nStartLineIndex = m_nBloodIndex = m_nTitleNum = 0;
    m_fCurLineHeight = m_fCurLineWidth = m_fLineOffsetY = m_fOffsetY = 0;
    m_vPos = {0, 0, 0};
    SyncData = {};
    entityHud = nullptr;
}

void HUDTitleInfo::OnRelease() {
    Clear();
    m_bIsMain = m_bNeedHide = false;
    EntityId = 0;
}

}
