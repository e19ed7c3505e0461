#pragma once
#include <vector>

#include "base/Value.h"
#include "effects/MirrorCamera.h"

namespace Orvane {

class MeshRenderer;
class SceneObject;

inline namespace Effect {

    // Draws the mirror image for lakes and polished floors: objects with the tag "Reflector". One of them gives the
    // height of the mirror. It is drawn while the camera is near any of them, and never at the lowest picture quality.
    class ReflectionEffect : public Living {
    public:
        static constexpr float AUTO_ENABLE_DIST = 20, AUTO_DISABLE_DIST = 40;

        void Init();    // called after a scene was loaded
        void Uninit();
        void OnLateLoop();
        void Clear();    // called before the scene ends
        // False: off until another reflector is loaded or the scene changes. True: on while a reflector is near.
        void EnableRlectionTex(bool enable);

        bool isEnabled() const { return mEnabled; }

    private:
        struct Reflector {
            Ref<MeshRenderer> renderer;
            bool isNear = false;    // whether it was near when it was checked last
            Bounds bounds;          // in the world, calculated when it was first at its place
            bool isParked;          // it isn't at its place yet: ChunkSystem hides objects far away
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
        Ref<SceneObject> mReflectionGO;    // the reflector that gives the height of the mirror
        Ref<Camera> mMainCamera;
        bool mEnabled = false;
        bool isRegEvent = false;
        std::vector<Reflector> mReflectors;
    };

}

}
