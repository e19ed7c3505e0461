#pragma once
#include "base/Fields.h"
#include "core/ResourceDefine.h"
#include "effects/PostEffect.h"

namespace Orvane::inline Effect {

// What is brighter than a threshold glows beyond its edges. All instances show the values of the one that started last.
class BloomEffect : public PostEffect {
public:
    int32_t DownSampleNum = 5;    // the glow is painted on a picture that was halved so often
    Color ColorThreshold{0, 0, 0, 1};
    Color BloomColor;
    float BloomFactor = 0.5f;
    int32_t SamplerScale = 1;    // how far the glow reaches, in pixels of the small picture

    static inline int32_t ChangeValue = 5;    // the shared values, in the order of the fields
    static inline Color ChangeValue2, ChangeValue3;
    static inline float ChangeValue4 = 0.5f;

    BloomEffect() : PostEffect(ResourceDefine::postEffectBloomShader) {}
    void OnStart() override;
    void OnUpdate() override;
    void OnValidate();    // its values were edited: they are the shared ones from now on
    void OnRenderImage(const Asset<RenderTexture>& source, const Asset<RenderTexture>& target) override;

    FIELDS(BloomEffect, DownSampleNum, ColorThreshold, BloomColor, BloomFactor, SamplerScale)
};

}
