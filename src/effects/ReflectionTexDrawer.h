#pragma once
#include "base/Fields.h"
#include "effects/MirrorCamera.h"
#include "engine/objects/Behaviour.h"

namespace Orvane {

// Draws the scene's mirror image for its object in every frame, at any distance and picture quality. Scenes with this
// component need no ReflectionEffect.
class ReflectionTexDrawer : public Behaviour {
public:
    bool enable = true;
    float reflectionPlaneOffset = 0.1f;    // height of the mirror above its object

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
