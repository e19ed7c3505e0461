#pragma once
#include "base/Fields.h"
#include "core/ResourceDefine.h"
#include "effects/PostEffect.h"

namespace Orvane::inline Effect {

// Lets pixels that are brighter than a threshold glow beyond their edges.
class BloomEffect : public SharedPostEffect<BloomEffect> {
public:
    int32_t DownSampleNum = 5;    // how often the picture is halved before it is blurred
    Color ColorThreshold{0, 0, 0, 1};
    Color BloomColor;
    float BloomFactor = 0.5f;
    int32_t SamplerScale = 1;    // width of the glow in pixels of the small picture

    // The values that all instances share, in the order of the fields; scripts set them.
    static inline int32_t ChangeValue = 5;
    static inline Color ChangeValue2, ChangeValue3;
    static inline float ChangeValue4 = 0.5f;

    BloomEffect() : SharedPostEffect(ResourceDefine::postEffectBloomShader) {}
    auto Own() { return std::tie(DownSampleNum, ColorThreshold, BloomColor, BloomFactor); }
    static auto Shared() { return std::tie(ChangeValue, ChangeValue2, ChangeValue3, ChangeValue4); }
    void OnRenderImage(const Asset<RenderTexture>& source, const Asset<RenderTexture>& target) override;

    FIELDS(BloomEffect, DownSampleNum, ColorThreshold, BloomColor, BloomFactor, SamplerScale)
};

}
