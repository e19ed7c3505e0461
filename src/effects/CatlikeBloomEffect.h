#pragma once
#include <vector>

#include "base/Fields.h"
#include "core/ResourceDefine.h"
#include "effects/PostEffect.h"
#include "engine/drawing/RenderTexture.h"

namespace Orvane {

class Camera;

inline namespace Effect {

    // Lets the objects on the layer "Bloom" glow. The main camera draws into a texture; after the camera of this
    // component has drawn, that texture is copied to the screen with the glow.
    class CatlikeBloomEffect : public SharedPostEffect<CatlikeBloomEffect> {
    public:
        int32_t iterations = 2;          // number of smaller pictures that are added up to the glow
        float downSampleScale = 0.5f;    // size of each of them, relative to the one before
        float threshold = 0;             // brightness from which pixels glow
        float intensity = 1;
        bool upSample = false;     // true: smoother, since the small pictures are added to the larger ones
        bool boxSample = false;    // true: smoother, since each pixel is the average of those around it

        // The values that all instances share, in the order of the fields; scripts set them.
        static inline int32_t ChangeValue = 2;
        static inline float ChangeValue2 = 0.5f, ChangeValue3 = 0, ChangeValue4 = 1;
        static inline bool ChangeValue5 = false, ChangeValue6 = false;

        CatlikeBloomEffect() : SharedPostEffect(ResourceDefine::postEffectCatlikeBloomShader) {}
        void OnAwake() override { mBloomCamera = {}; }    // a copy has its own
        void OnEnable() override { CheckBloomCamera(); }
        void OnDisable() override { DestroyBloomCamera(); }    // unlike PostEffect it keeps the material
        auto Own() { return std::tie(iterations, downSampleScale, threshold, intensity, upSample, boxSample); }
        static auto Shared() {
            return std::tie(ChangeValue, ChangeValue2, ChangeValue3, ChangeValue4, ChangeValue5, ChangeValue6);
        }
        void OnPostRender() override;

        void CheckBloomCamera();    // does nothing while the main camera has no texture
        void DestroyBloomCamera();

        FIELDS(CatlikeBloomEffect, iterations, downSampleScale, threshold, intensity, upSample, boxSample)

    private:
        void FillLevels(const RenderTexture& camera);

        // The smaller pictures, the largest first; only used while it draws.
        std::vector<Asset<RenderTexture>> mTempRTs;
        Asset<RenderTexture> mBloomRT;    // picture of the glowing objects
        Ref<Camera> mBloomCamera;
    };

}

}
