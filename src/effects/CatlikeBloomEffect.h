#pragma once
#include <vector>

#include "base/Fields.h"
#include "core/ResourceDefine.h"
#include "effects/PostEffect.h"
#include "engine/RenderTexture.h"

namespace Orvane {

class Camera;

inline namespace Effect {

    // The objects on the layer "Bloom" glow. The main camera draws into a texture; once the camera of this component has
    // drawn, the screen shows that texture with the glow.
    class CatlikeBloomEffect : public SharedPostEffect<CatlikeBloomEffect> {
    public:
        int32_t iterations = 2;          // how many smaller pictures the glow is spread over
        float downSampleScale = 0.5f;    // of each of them, by the one before
        float threshold = 0;             // what is darker doesn't glow
        float intensity = 1;
        bool upSample = false;     // smoother: the small pictures are added to the large ones
        bool boxSample = false;    // smoother: each pixel is the mean of those around it

        static inline int32_t ChangeValue = 2;    // the shared values, in the order of the fields
        static inline float ChangeValue2 = 0.5f, ChangeValue3 = 0, ChangeValue4 = 1;
        static inline bool ChangeValue5 = false, ChangeValue6 = false;

        CatlikeBloomEffect() : SharedPostEffect(ResourceDefine::postEffectCatlikeBloomShader) {}
        void OnEnable() override { CheckBloomCamera(); }
        void OnDisable() override { DestroyBloomCamera(); }    // the material stays
        auto Own() { return std::tie(iterations, downSampleScale, threshold, intensity, upSample, boxSample); }
        static auto Shared() {
            return std::tie(ChangeValue, ChangeValue2, ChangeValue3, ChangeValue4, ChangeValue5, ChangeValue6);
        }
        void OnPostRender() override;

        void CheckBloomCamera();    // nothing while the main camera has no texture
        void DestroyBloomCamera();

        FIELDS(CatlikeBloomEffect, iterations, downSampleScale, threshold, intensity, upSample, boxSample)

    private:
        void FillLevels(const RenderTexture& camera);

        std::vector<Asset<RenderTexture>> mTempRTs;    // while it draws: the large one first
        Asset<RenderTexture> mBloomRT;                 // the glowing objects
        Ref<Camera> mBloomCamera;
    };

}

}
