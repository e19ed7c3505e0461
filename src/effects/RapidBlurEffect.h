#pragma once
#include "base/Fields.h"
#include "core/ResourceDefine.h"
#include "effects/PostEffect.h"

namespace Orvane::inline Effect {

// Blurs the whole picture.
class RapidBlurEffect : public SharedPostEffect<RapidBlurEffect> {
public:
    int32_t DownSampleNum = 2;    // how often the picture is halved before it is blurred
    float BlurSpreadSize = 3;     // in pixels of the whole picture
    int32_t BlurIterations = 3;
    float Brightness = 1;    // factor for each iteration

    // The values that all instances share, in the order of the fields; scripts set them.
    static inline int32_t ChangeValue = 2;
    static inline float ChangeValue2 = 3;
    static inline int32_t ChangeValue3 = 3;

    RapidBlurEffect() : SharedPostEffect(ResourceDefine::postEffectRapidBlurShader) {}
    auto Own() { return std::tie(DownSampleNum, BlurSpreadSize, BlurIterations); }
    static auto Shared() { return std::tie(ChangeValue, ChangeValue2, ChangeValue3); }
    void OnRenderImage(const Asset<RenderTexture>& source, const Asset<RenderTexture>& target) override;

    FIELDS(RapidBlurEffect, DownSampleNum, BlurSpreadSize, BlurIterations, Brightness)
};

}
