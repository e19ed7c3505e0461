#pragma once
#include <vector>

#include "base/Value.h"
#include "effects/MirrorCamera.h"

namespace Orvane {

class MeshRenderer;
class SceneObject;

inline namespace Effect {

    // Lakes and polished floors mirror the scene. They are the objects tagged "Reflector"; one of them says how high the
    // mirror lies. It is drawn while the view is near any of them, and never at the lowest quality.
    class ReflectionEffect : public Living {
    public:
        static constexpr float AUTO_ENABLE_DIST = 20, AUTO_DISABLE_DIST = 40;

        void Init();    // a scene has come
        void Uninit();
        void OnLateLoop();
        void Clear();    // the scene goes
        // Off: until another reflector loads or the scene changes. On: as long as one is near.
        void EnableRlectionTex(bool enable);

        bool isEnabled() const { return mEnabled; }
        const Asset<RenderTexture>& texture() const { return mMirror.texture(); }

    private:
        struct Reflector {
            Ref<MeshRenderer> renderer;
            bool isNear = false;    // when it was asked last
            Bounds bounds;          // in the world, when it was first seen at its place
            bool isParked;          // it waits elsewhere until its part of the world is shown
        };
        void OnSceneChunkGOLoaded(ValueList args);    // {SceneObject}
        void GetAllReflectorMeshRenderers();
        void ProcessReflectorGO(SceneObject& object);
        void CheckReflectionGO();
        void CheckParked();
        void UpdateAutoEnable();
        void RenderReflectionTex();
        Camera* ViewCamera();
        Camera* CheckMainCamera();

        MirrorCamera mMirror{0.6f};
        Ref<SceneObject> mReflectionGO;    // its height is the mirror's
        Ref<Camera> mMainCamera;
        bool mEnabled = false;
        bool isRegEvent = false;
        std::vector<Reflector> mReflectors;
    };

}

}
