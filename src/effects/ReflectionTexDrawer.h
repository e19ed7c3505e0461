#pragma once
#include "base/Fields.h"
#include "effects/MirrorCamera.h"
#include "engine/Behaviour.h"

namespace Orvane {

// Its object mirrors the scene in every frame, at any distance and quality. Scenes with this don't need a ReflectionEffect.
class ReflectionTexDrawer : public Behaviour {
public:
    bool enable = true;
    float reflectionPlaneOffset = 0.1f;    // the mirror lies that much above its object

    void OnUpdate() override;
    void OnDestroy() override { mMirror.Clear(); }
    void EnableRlectionTex(bool enable);
    void Clear();

    FIELDS(ReflectionTexDrawer, enable, reflectionPlaneOffset)

private:
    void CheckReflectionGO();
    Camera* CheckCamera();

    MirrorCamera mMirror{1};
    Ref<SceneObject> mReflectionGO;
    Ref<Camera> mMainCamera;
};

}
