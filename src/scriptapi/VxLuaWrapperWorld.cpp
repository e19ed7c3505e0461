// VxLuaWrapper: the main camera, touches, sounds and effects.
#include "context/GlobalContext.h"
#include "core/CommonHelper.h"
#include "core/LogHelper.h"
#include "core/Setting.h"
#include "effects/VxPostEffect.h"
#include "engine/drawing/Camera.h"
#include "engine/objects/SceneObject.h"
#include "engine/physics/Physics.h"
#include "engine/system/Settings.h"
#include "engine/widgets/RectTransform.h"
#include "resources/ConfigHelper.h"
#include "scene/SceneManager.h"
#include "script/ScriptRun.h"
#include "script/ScriptState.h"
#include "scriptapi/VxLuaHelper.h"
#include "scriptapi/VxLuaWrapper.h"

namespace Orvane {

void VxLuaWrapper::UpdateCamera(float cx, float cy, float cz, bool updateRot, float qx, float qy, float qz, float qw) {
    Camera* camera = GlobalContext::mainCamera();
    if (!camera) return LogHelper::Warning("camera is null !!");
    camera->transform().set_position({cx, cy, cz});
    if (updateRot) camera->transform().set_rotation({qw, qx, qy, qz});
}

void VxLuaWrapper::TouchScene(float x, float y, float z) { GlobalContext::sceneManager->TouchScene({x, y, z}); }

void VxLuaWrapper::LerpCameraRot(float qx, float qy, float qz, float qw, float time) {
    Camera* camera = GlobalContext::mainCamera();
    if (!camera) return;
    Quaternion from = camera->transform().rotation(), to(qw, qx, qy, qz);
    if (glm::dot(from, to) < 0) to = -to;    // the shorter way round
    time = std::clamp(time, 0.0f, 1.0f);
    camera->transform().set_rotation(glm::normalize(from * (1 - time) + to * time));
}

void VxLuaWrapper::SetChunkLoadParams(const Ref<Transform>& cameraTransform, float viewDist, int32_t loadRange) {
    GlobalContext::sceneManager->SetChunkLoadParams(cameraTransform.get(), viewDist, loadRange);
}

void VxLuaWrapper::SetGOLayer(SceneObject* gameObject, const std::string& layerName) {
    CommonHelper::SetGOLayer(&gameObject->transform, Layer(layerName));
}

bool VxLuaWrapper::GetRaycastHitPos(const Vector3& origin, const Vector3& direction, const Value&, float maxDistance,
                                    int32_t layerMask, float& hitPosX, float& hitPosY, float& hitPosZ) {
    auto hit = Physics::Raycast({origin, direction}, maxDistance, uint32_t(layerMask));
    Vector3 point = hit ? hit->point : Vector3();
    hitPosX = point.x, hitPosY = point.y, hitPosZ = point.z;
    return hit.has_value();
}

bool VxLuaHelper::PointIsRight(float x, float y, float z, float x1, float y1, float z1) {
    Camera* camera = GlobalContext::mainCamera();
    if (!camera) return false;
    Vector3 right = camera->transform().right(), eye = camera->transform().position();
    auto along = [&](const Vector3& point) { return right.x * glm::dot(point - eye, right); };
    return along({x, y, z}) > along({x1, y1, z1});
}

Bounds VxLuaHelper::GetScrollBound(Transform* scrollRt, RectTransform* rt,
                                   const std::shared_ptr<ScriptTable>& worldCorners) {
    Vector3 corners[4], min(1e10f), max(-1e10f);
    rt->GetWorldCorners(corners);
    for (int32_t i = 0; i < 4; ++i) {
        worldCorners->Set(i + 1, corners[i]);
        Vector3 local = scrollRt->InverseTransformPoint(corners[i]);
        min = glm::min(min, local);
        max = glm::max(max, local);
    }
    return Bounds::FromMinMax(min, max);
}

void VxLuaWrapper::CheckRow(std::string_view table, int64_t key) {
    if (key != 0 && ConfigHelper::GetFlxConfig(table, key).length() == 0)
        LogHelper::Warning(Format("{0}there is no row {1} in the table {2}", ScriptRun::Where(), key, table));
}

namespace {
    void PlayOrStop(MgrEvent play, int32_t audioType, int32_t soundId, bool bStop) {
        SceneManager& scene = *GlobalContext::sceneManager;
        if (audioType == 0) scene.SendEvent(MgrEvent::OnPlayLoginBgm, int64_t(soundId));
        else if (bStop) scene.SendEvent(MgrEvent::OnStopSource, int64_t(audioType));
        else if (soundId != 0) scene.SendEvent(play, audioType, soundId);
    }
}

void VxLuaWrapper::AudioPlayAndStop(int32_t audioType, int32_t soundId, bool bStop) {
    if (!bStop) CheckRow("sound", soundId);
    PlayOrStop(MgrEvent::OnPlaySource, audioType, soundId, bStop);
}
void VxLuaWrapper::AudioPlayAndStopAsync(int32_t audioType, int32_t soundId, bool bStop) {
    if (!bStop) CheckRow("sound", soundId);
    PlayOrStop(MgrEvent::OnPlaySourceAsync, audioType, soundId, bStop);
}
void VxLuaWrapper::TurnOffBgm(bool isOff) {
    if (Settings::GetInt(Setting::IS_OPEN_VOICE, 1) == 1)
        GlobalContext::sceneManager->SendEvent(MgrEvent::OnMusicChange, int64_t(isOff ? 0 : 1));
}

void VxLuaWrapper::SetScreenEffect(int32_t effectType, float param1, float param2, float param3) {
    GlobalContext::sceneManager->SendEvent(MgrEvent::OnSceneEffect, ValueList{effectType, param1, param2, param3});
}
void VxLuaWrapper::EnableReflectionTex(bool enable) {
    GlobalContext::sceneManager->SendEvent(MgrEvent::OnEnableReflectionTex, ValueList{enable});
}
void VxLuaWrapper::EnableModelRTBloom(const Ref<Camera>& modelRTCamera, bool enable) {
    if (!modelRTCamera) return;
    SceneObject& object = modelRTCamera->object();
    auto* effect = enable ? object.GetOrAddComponent<VxPostEffect>() : object.GetComponent<VxPostEffect>();
    if (effect) effect->EnableBloom(enable);
}
int64_t VxLuaWrapper::AddEffectToScene(int32_t effectId, float x, float y, float z, int32_t sceneEffectTagID,
                                       bool isLoadWait) {
    CheckRow("effect", effectId);
    return GlobalContext::sceneManager->PlaySceneEffect(effectId, {x, y, z}, sceneEffectTagID, true, isLoadWait,
                                                        Quaternion());
}

}
