#include "effects/ReflectionTexDrawer.h"

#include "core/LogHelper.h"
#include "engine/drawing/Camera.h"
#include "engine/objects/SceneObject.h"

namespace Orvane {

namespace {
    constexpr const char* WATER_TAG = "Reflection";
}

void ReflectionTexDrawer::OnUpdate() {
    if (!enable) return;
    CheckReflectionGO();
    Camera* camera = CheckCamera();
    if (mReflectionGO && camera)
        mMirror.Render(*camera, *camera, mReflectionGO->transform.position().y + reflectionPlaneOffset);
}

void ReflectionTexDrawer::EnableRlectionTex(bool isOn) {
    enable = isOn;
    CheckReflectionGO();
}

void ReflectionTexDrawer::Clear() {
    mMirror.Clear();
    CheckReflectionGO();
}

void ReflectionTexDrawer::CheckReflectionGO() {
    if (object().tag != WATER_TAG) object().tag = WATER_TAG;
    if (!mReflectionGO) mReflectionGO = SceneObject::FindWithTag(WATER_TAG);
}

Camera* ReflectionTexDrawer::CheckCamera() {
    if (mMainCamera) return mMainCamera.get();
    mMainCamera = Camera::main();
    for (size_t i = 0; !mMainCamera && i < Camera::all().size(); ++i)
        if (Camera::all()[i]->object().layer() != Layer("UI")) mMainCamera = Camera::all()[i];
    if (!mMainCamera) LogHelper::Error("场景中没有摄像机, 请先加上摄像机.");
    return mMainCamera.get();
}

}
