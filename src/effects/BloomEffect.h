#pragma once
#include "base/Fields.h"
#include "core/ResourceDefine.h"
#include "effects/PostEffect.h"

namespace Orvane::inline Effect {

// What is brighter than a threshold glows beyond its edges.
class BloomEffect : public SharedPostEffect<BloomEffect> {
public:
    int32_t DownSampleNum = 5;    // the glow is painted on a picture that was halved so often
    Color ColorThreshold{0, 0, 0, 1};
    Color BloomColor;
    float BloomFactor = 0.5f;
    int32_t SamplerScale = 1;    // how far the glow reaches, in pixels of the small picture

    static inline int32_t ChangeValue = 5;    // the shared values, in the order of the fields
    static inline Color ChangeValue2, ChangeValue3;
    static inline float ChangeValue4 = 0.5f;

    BloomEffect() : SharedPostEffect(ResourceDefine::postEffectBloomShader) {}
    auto Own() { return std::tie(DownSampleNum, ColorThreshold, BloomColor, BloomFactor); }
    static auto Shared() { return std::tie(ChangeValue, ChangeValue2, ChangeValue3, ChangeValue4); }
    void OnRenderImage(const Asset<RenderTexture>& source, const Asset<RenderTexture>& target) override;

    FIELDS(BloomEffect, DownSampleNum, ColorThreshold, BloomColor, BloomFactor, SamplerScale)
};

}
