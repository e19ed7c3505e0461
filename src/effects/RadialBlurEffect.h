#pragma once
#include "base/Fields.h"
#include "core/ResourceDefine.h"
#include "effects/PostEffect.h"

namespace Orvane::inline Effect {

// Blurs the picture along the ways out of its middle. All instances show the values of the one that started last.
class RadialBlurEffect : public PostEffect {
public:
    int32_t DownSampleNum = 1;                      // how often the picture is halved before
    float SampleDist = 0.5f, SampleStrength = 3;    // 0: no blur

    static inline int32_t ChangeValue = 1;    // the shared values, in the order of the fields
    static inline float ChangeValue2 = 0.5f, ChangeValue3 = 3;

    RadialBlurEffect() : PostEffect(ResourceDefine::postEffectRadialBlurShader) {}
    void OnStart() override;
    void OnUpdate() override;
    void OnValidate();    // its values were edited: they are the shared ones from now on
    void OnRenderImage(const Asset<RenderTexture>& source, const Asset<RenderTexture>& target) override;

    FIELDS(RadialBlurEffect, DownSampleNum, SampleDist, SampleStrength)
};

}
