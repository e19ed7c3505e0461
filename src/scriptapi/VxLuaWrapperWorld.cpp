// The main camera, touches and sounds, as scripts steer them.
#include "context/GlobalContext.h"
#include "core/LogHelper.h"
#include "engine/Camera.h"
#include "engine/Transform.h"
#include "scene/SceneManager.h"
#include "scriptapi/VxLuaWrapper.h"

namespace Orvane {

void VxLuaWrapper::UpdateCamera(float cx, float cy, float cz, bool updateRot, float qx, float qy, float qz, float qw) {
    Camera* camera = GlobalContext::mainCamera();
    if (!camera) return LogHelper::Warning("camera is null !!");
    camera->transform().set_position({cx, cy, cz});
    if (updateRot) camera->transform().set_rotation({qw, qx, qy, qz});
}

void VxLuaWrapper::TouchScene(float x, float y, float z) { GlobalContext::sceneManager->TouchScene({x, y, z}); }
void VxLuaWrapper::TouchLock(bool isLocked) { GlobalContext::sceneManager->TouchLock(isLocked); }

void VxLuaWrapper::AudioPlayAndStop(int32_t audioType, int32_t soundId, bool bStop) {
    SceneManager& scene = *GlobalContext::sceneManager.get();
    if (audioType == 0) scene.SendEvent(MgrEvent::OnPlayLoginBgm, int64_t(soundId));
    else if (bStop) scene.SendEvent(MgrEvent::OnStopSource, int64_t(audioType));
    else if (soundId != 0) scene.SendEvent(MgrEvent::OnPlaySource, audioType, soundId);
}

}
