/*
 * Keeps the titles by id, reuses released ones and draws them through one command buffer attached
 * to the UI camera. Each title belongs to the static or the dynamic batcher and changes sides
 * according to how long it has stood still. UpdateLogic watches the main camera, updates bubbles
 * and batchers, and records the buffer again if something has set m_bMeshDirty. That flag is
 * shared: opening or closing windows, releasing titles and switching batchers set it, and
 * FillMeshRender is called when it is found set.
 */
#include "hud/HUDTitleRender.h"

#include "base/Text.h"
#include "context/EventDispatcher.h"
#include "context/GlobalContext.h"
#include "context/SceneHelper.h"
#include "core/LogHelper.h"
#include "data/EntityData.h"
#include "data/VectorData.h"
#include "engine/drawing/Graphics.h"
#include "engine/system/Time.h"
#include "hud/HUDNumberRender.h"
#include "hud/HUDTalkRender.h"
#include "hud/HudSetting.h"
#include "hud/UIFont.h"

namespace Orvane {

HUDTitleInfo* HUDTitleRender::RegisterTitle(int64_t eid, float fOffsetY, bool bIsMain, Transform*) {
    if (!std::exchange(initialized, true)) OnScreenSizeChanged();
    // An entity has at most one title. If it is known already, the offset and bIsMain passed here
    // are ignored.
    if (HUDTitleInfo* known = GetTitle(eid)) return known;
    EntityData* data = SceneHelper::GetEntityData(eid);
    if (!data) return nullptr;

    std::shared_ptr<HUDTitleInfo> title = m_FreeTitles.Pop();
    if (!title) title = Make<HUDTitleInfo>();
    title->EntityId = title->m_nTitleID = eid;
    title->m_vPos = data->GetPosData()->GetPos();
    title->m_fOffsetY = fOffsetY;
    // A title from the pool still has the scale and batcher of its last use, so they are set anew
    // here.
    title->m_fScale = 1;
    title->m_fDistToCamera = 0;
    title->m_bIsMain = bIsMain;
    title->m_pBatcher = bIsMain ? &m_StaticBatcher : &m_DynamicBatcher;
    title->m_fLastMoveTime = Time::now();
    m_HudTitles[eid] = title;
    title->m_pBatcher->PushTitle(title.get());
    SubscribeFont();
    if (Camera* ui = GlobalContext::mUiCamera.get())
        title->ApplyMove(true, ui->transform().position(), ui->transform().forward());
    return title.get();
}

void HUDTitleRender::ReleaseTitle(int64_t nTitleID) {
    auto* found = m_HudTitles.Find(nTitleID);
    if (!found) {
        m_StaticBatcher.EraseTitle(nTitleID);
        m_DynamicBatcher.EraseTitle(nTitleID);
        return;
    }
    // This copy keeps the title alive after it is removed from the map, until the pool takes it.
    std::shared_ptr<HUDTitleInfo> title = *found;
    if (title->m_nTitleID != nTitleID) return LogHelper::Error("can not release title");
    // The batcher has to let go before the title is reset and pooled, or its list would hold a
    // title that is free for another entity.
    if (title->m_pBatcher) title->m_pBatcher->EraseTitle(title.get());
    title->OnRelease();
    title->EndLife();
    m_HudTitles.Remove(nTitleID);
    m_FreeTitles.Add(std::move(title));
    m_bMeshDirty = true;
}

HUDTitleInfo* HUDTitleRender::GetTitle(int64_t nTitleID) const {
    auto* found = m_HudTitles.Find(nTitleID);
    return found ? found->get() : nullptr;
}

void HUDTitleRender::SetTitleActive(int64_t eid, bool isShow) {
    if (HUDTitleInfo* title = GetTitle(eid)) title->ShowTitle(isShow);
}

float HUDTitleRender::GetTitleOffsetY(int64_t entityId) const {
    HUDTitleInfo* title = GetTitle(entityId);
    return title ? title->m_fOffsetY : 0;
}

void HUDTitleRender::OnOpenUI() {
    m_bOpenUI = true;
    // Emptied at once, so that the camera that holds the buffer draws no titles even before the
    // next update.
    if (m_cmdBuffer) m_cmdBuffer->Clear();
    m_bMeshDirty = true;
}

void HUDTitleRender::OnCloseUI() {
    m_bOpenUI = false;
    m_bMeshDirty = true;
}

void HUDTitleRender::OnAtlasSizeChange(UITexAtlas*) {
    for (size_t i = 0; i < m_HudTitles.size(); ++i) m_HudTitles.At(i).second->SetAtlasDirty();
}

void HUDTitleRender::Clear() {
    while (!m_HudTitles.empty()) {
        auto [id, title] = m_HudTitles.At(0);
        // ReleaseTitle refuses a title whose id differs from its key. It would then remain first
        // in the map and this loop would never end.
        title->m_nTitleID = id;    // scripts may have changed it
        ReleaseTitle(id);
    }
    HUDNumberRender::Instance()->Release();
    m_DynamicBatcher.m_MeshRender.Release();
    m_StaticBatcher.m_MeshRender.Release();
    if (m_cmdBuffer) m_cmdBuffer->Clear();
    m_bMeshDirty = true;    // record again: the bubbles stay
    // The bubbles depend on the same font callback, so it is removed only when none are left.
    // Resetting the flag lets SubscribeFont add it again.
    if (!m_bInitFontCallback || !HUDTalkRender::Instance()->IsEmpty()) return;
    m_bInitFontCallback = false;
    Font::textureRebuilt.Remove(Bind<&HUDTitleRender::OnAllFontChanged>(this));
}

void HUDTitleRender::SubscribeFont() {
    if (!std::exchange(m_bInitFontCallback, true))
        Font::textureRebuilt.Add(Bind<&HUDTitleRender::OnAllFontChanged>(this));
}

void HUDTitleRender::OnAllFontChanged(Font* font) {
    UIFont* first = HudSetting::Instance()->font();
    // Other fonts rebuild their textures too; only the HUD's font matters here.
    if (!font || !first || first->dynamicFont().get() != font) return;
    m_StaticBatcher.OnAllFontChanged(first);
    m_DynamicBatcher.OnAllFontChanged(first);
    HUDTalkRender::Instance()->OnAllFontChanged(first);
}

void HUDTitleRender::OnScreenSizeChanged() {
    if (GlobalContext::eventDispatcher)
        GlobalContext::eventDispatcher->Execute(VxEventType::OnScreenSizeChange, ValueList{});
}

void HUDTitleRender::UpdateLogic() {
    Camera *main = GlobalContext::mainCamera(), *ui = GlobalContext::mUiCamera.get();
    if (!main || !ui) return;
    const Transform& eye = main->transform();
    Vector3 position = eye.position(), angles = eye.localEulerAngles();
    // The lengths are squared, so 1e-6 means a change of 0.001. Smaller steps don't update the
    // stored values, so a slow drift adds up until it counts.
    if (SqrLength(position - m_vLastCameraPos) > 1e-6f || SqrLength(angles - m_vLastEulerAngles) > 1e-6f) {
        m_vLastCameraPos = position;
        m_vLastEulerAngles = angles;
        // Titles change batchers only after the camera has rested for more than two seconds.
        // SwitchDynamieStatic restarts this time, so it runs again after another two.
        m_fLastCheckMoveTime = Time::now();
    } else if (Time::now() > m_fLastCheckMoveTime + 2) SwitchDynamieStatic();

    Vector3 uiPosition = ui->transform().position();
    auto& talks = *HUDTalkRender::Instance();
    talks.UpdateLogic(uiPosition);
    m_StaticBatcher.UpdateLogic(uiPosition);
    m_DynamicBatcher.UpdateLogic(uiPosition);
    // The buffer has commands but no camera holds it, for example because that camera is gone; it
    // must be attached to the present one.
    bool isCameraGone = m_cmdBuffer && !m_cmdBuffer->empty() && !m_renderCameara;
    if (talks.IsMeshDirty() || m_StaticBatcher.m_MeshRender.m_bMeshDirty ||
        m_DynamicBatcher.m_MeshRender.m_bMeshDirty || m_bOpenUI != m_bOldOpenUI || isCameraGone)
        m_bMeshDirty = true;
    m_bOldOpenUI = m_bOpenUI;
    if (std::exchange(m_bMeshDirty, false)) FillMeshRender();
}

void HUDTitleRender::SwitchDynamieStatic() {
    m_fLastCheckMoveTime = Time::now();
    for (size_t i = 0; i < m_HudTitles.size(); ++i) {
        HUDTitleInfo* title = m_HudTitles.At(i).second.get();
        if (title->m_bIsMain || !SceneHelper::GetEntityData(title->EntityId)) continue;
        if (!title->m_pBatcher) {
            title->m_pBatcher = &m_StaticBatcher;
            m_StaticBatcher.PushTitle(title);
            // Font changes reach titles through their batchers, so one without a batcher may have
            // outdated texture coordinates.
            title->RebuildCharUV();
            continue;
        }
        double still = Time::now() - title->m_fLastMoveTime;
        bool isStatic = title->m_pBatcher->m_bStatic;
        // A static title that moved 0.4 seconds ago becomes dynamic, and a dynamic one that has
        // stood for 1.5 seconds becomes static. At exactly 1 both stay.
        if (isStatic ? still >= 1 : still <= 1) continue;
        // It must leave the old list while m_pBatcher still points there, or both batchers would
        // hold it.
        title->m_pBatcher->EraseTitle(title);
        title->m_pBatcher = isStatic ? &m_DynamicBatcher : &m_StaticBatcher;
        title->m_pBatcher->SwitchPushTitle(title);
        m_bMeshDirty = true;
    }
}

void HUDTitleRender::FillMeshRender() {
    if (!m_cmdBuffer) {
        m_cmdBuffer = std::make_shared<CommandBuffer>();
        m_cmdBuffer->name = "HudTitleRender";
    }
    // Detached before it is recorded again, so that it is never attached twice or left on a former
    // camera.
    if (m_renderCameara) m_renderCameara->RemoveCommandBuffer(CameraEvent::BeforeTransparent, m_cmdBuffer);
    m_renderCameara = nullptr;
    m_cmdBuffer->Clear();
    if (m_bOpenUI) return;
    m_DynamicBatcher.m_MeshRender.RenderTo(*m_cmdBuffer);
    m_StaticBatcher.m_MeshRender.RenderTo(*m_cmdBuffer);
    HUDTalkRender::Instance()->TryRenderTalk(*m_cmdBuffer);
    // Without a UI camera the recorded commands stay in the buffer, where Render can execute them.
    if (m_cmdBuffer->empty() || !GlobalContext::mUiCamera) return;
    m_renderCameara = GlobalContext::mUiCamera;
    m_renderCameara->AddCommandBuffer(CameraEvent::BeforeTransparent, m_cmdBuffer);
}

void HUDTitleRender::Render() {
    if (std::exchange(m_bMeshDirty, false)) FillMeshRender();
    if (m_cmdBuffer && !m_cmdBuffer->empty()) Graphics::Execute(*m_cmdBuffer);
}

}
