#pragma once
#include "base/Fields.h"
#include "core/ResourceDefine.h"
#include "effects/PostEffect.h"

namespace Orvane::inline Effect {

// Blurs the picture along the ways out of its middle.
class RadialBlurEffect : public SharedPostEffect<RadialBlurEffect> {
public:
    int32_t DownSampleNum = 1;                      // how often the picture is halved before
    float SampleDist = 0.5f, SampleStrength = 3;    // 0: no blur

    static inline int32_t ChangeValue = 1;    // the shared values, in the order of the fields
    static inline float ChangeValue2 = 0.5f, ChangeValue3 = 3;

    RadialBlurEffect() : SharedPostEffect(ResourceDefine::postEffectRadialBlurShader) {}
    auto Own() { return std::tie(DownSampleNum, SampleDist, SampleStrength); }
    static auto Shared() { return std::tie(ChangeValue, ChangeValue2, ChangeValue3); }
    void OnRenderImage(const Asset<RenderTexture>& source, const Asset<RenderTexture>& target) override;

    FIELDS(RadialBlurEffect, DownSampleNum, SampleDist, SampleStrength)
};

}
