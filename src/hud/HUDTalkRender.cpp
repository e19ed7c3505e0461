/*
 * Keeps the bubbles of talking entities. ShowTalk fills a bubble, taken from the pool if there is
 * one, and puts it at the end of m_TalkList. UpdateLogic then places, animates and fills the
 * bubbles, while TryRenderTalk records them and takes expired ones back into the pool.
 * m_bMeshDirty links the two: changes set it, and TryRenderTalk clears it as soon as it begins.
 */
#include "hud/HUDTalkRender.h"

#include "context/GlobalContext.h"
#include "context/SceneHelper.h"
#include "data/EntityData.h"
#include "data/VectorData.h"
#include "engine/drawing/Camera.h"
#include "engine/objects/SceneObject.h"
#include "engine/system/Time.h"
#include "hud/HUDTalk.h"
#include "hud/HUDTitleRender.h"
#include "hud/HudSetting.h"
#include "hud/HudTitleAttribute.h"

namespace Orvane {

void HUDTalkRender::ShowTalk(int64_t entityId, const std::string& szTalk, float fOffsetY, float fShowTime,
                             int32_t nColorIndex, Transform*, int32_t nFontIndex) {
    // Comes before the checks, so the entity's old bubble is erased even if no new one can be
    // shown.
    EraseTalk(entityId);
    auto& setting = *HudSetting::Instance();
    EntityData* data = SceneHelper::GetEntityData(entityId);
    if (!data || setting.TalkTitle.empty() || !setting.font(nFontIndex)) return;

    std::shared_ptr<HUDTalk> talk;
    if (m_TalkPool.empty()) talk = Make<HUDTalk>();
    else {
        talk = m_TalkPool.front();
        m_TalkPool.erase(m_TalkPool.begin());
    }
    talk->EntityId = entityId;
    talk->m_vPos = data->GetPosData()->GetPos();
    talk->m_fOffsetY = setting.TalkOffsetY + fOffsetY;
    talk->m_fStartTime = Time::now();
    // A time of 0.5 is below 1 and gives TalkShowTime; 3 gives 3 seconds.
    talk->m_fEndTime = Time::now() + (fShowTime < 1 ? setting.TalkShowTime : fShowTime);
    if (Camera* main = GlobalContext::mainCamera()) {
        Vector3 anchor = talk->m_vPos + Vector3(0, talk->m_fOffsetY, 0);
        // Depth along the view direction, not the straight distance: with the camera at the origin
        // looking along z, an anchor at (3, 0, 10) gives 10.
        talk->m_fDistToCamera = std::abs(glm::dot(main->transform().position() - anchor, main->transform().forward()));
    }
    if (Camera* ui = GlobalContext::mUiCamera.get()) talk->CheckPos(ui->transform().position());
    m_TalkList.push_back(talk);
    m_bMeshDirty = true;
    HUDTitleRender::Instance()->SubscribeFont();
    talk->ShowTalk(szTalk, nColorIndex, nFontIndex);
}

void HUDTalkRender::EraseTalk(int64_t entityId) {
    // The entry itself stays in m_TalkList until TryRenderTalk finds its end time passed.
    for (auto& talk : m_TalkList)
        if (talk->EntityId == entityId) talk->Erase();
    m_bMeshDirty = true;
}

void HUDTalkRender::HideAllTalk() {
    m_bHideAllTalk = true;
    for (auto& talk : m_TalkList) talk->Erase();
    if (!m_TalkList.empty()) m_bMeshDirty = true;
}

void HUDTalkRender::ShowAllTalk() {
    m_bHideAllTalk = false;
    m_bMeshDirty = true;
}

void HUDTalkRender::UpdateLogic(const Vector3& uiCameraPos) {
    for (size_t i = m_TalkList.size(); i-- > 0;) {
        HUDTalk& talk = *m_TalkList[i];
        if (Time::now() > talk.m_fEndTime) {
            // An expired bubble that has no quads left doesn't ask for another recording.
            if (talk.m_aSprite.size > 0) m_bMeshDirty = true;
            talk.Erase();
        }
        talk.CheckPos(uiCameraPos);
        talk.UpdateGif(Time::delta());
        talk.FillMesh();
        if (talk.m_MeshRender.m_bMeshDirty && !m_bHideAllTalk) m_bMeshDirty = true;
    }
}

bool HUDTalkRender::TryRenderTalk(CommandBuffer& buffer) {
    m_bMeshDirty = false;
    // While all bubbles are hidden, expired ones wait in the list and don't return to the pool.
    if (m_bHideAllTalk) return false;
    // Backwards, so that removing an entry doesn't shift those still to be checked.
    for (size_t i = m_TalkList.size(); i-- > 0;) {
        if (Time::now() <= m_TalkList[i]->m_fEndTime) continue;
        m_TalkList[i]->Erase();
        m_TalkList[i]->m_MeshRender.Release();
        m_TalkPool.push_back(std::move(m_TalkList[i]));
        m_TalkList.erase(m_TalkList.begin() + std::ptrdiff_t(i));
    }
    size_t before = buffer.size();
    for (auto& talk : m_TalkList) talk->Render(buffer);
    return buffer.size() > before;
}

void HUDTalkRender::OnAllFontChanged(UIFont* font) {
    for (auto& talk : m_TalkList) talk->RebuildCharUV(font);
    m_bMeshDirty = true;
}

}
