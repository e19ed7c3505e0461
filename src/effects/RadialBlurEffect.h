#pragma once
#include "base/Fields.h"
#include "core/ResourceDefine.h"
#include "effects/PostEffect.h"

namespace Orvane::inline Effect {

// Blurs the picture along lines from its middle outwards.
class RadialBlurEffect : public SharedPostEffect<RadialBlurEffect> {
public:
    int32_t DownSampleNum = 1;                      // how often the picture is halved before it is blurred
    float SampleDist = 0.5f, SampleStrength = 3;    // 0: no blur

    // The values that all instances share, in the order of the fields; scripts set them.
    static inline int32_t ChangeValue = 1;
    static inline float ChangeValue2 = 0.5f, ChangeValue3 = 3;

    RadialBlurEffect() : SharedPostEffect(ResourceDefine::postEffectRadialBlurShader) {}
    auto Own() { return std::tie(DownSampleNum, SampleDist, SampleStrength); }
    static auto Shared() { return std::tie(ChangeValue, ChangeValue2, ChangeValue3); }
    void OnRenderImage(const Asset<RenderTexture>& source, const Asset<RenderTexture>& target) override;

    FIELDS(RadialBlurEffect, DownSampleNum, SampleDist, SampleStrength)
};

}
