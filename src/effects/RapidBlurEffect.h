#pragma once
#include "base/Fields.h"
#include "core/ResourceDefine.h"
#include "effects/PostEffect.h"

namespace Orvane::inline Effect {

// Blurs the whole picture.
class RapidBlurEffect : public SharedPostEffect<RapidBlurEffect> {
public:
    int32_t DownSampleNum = 2;    // how often the picture is halved before
    float BlurSpreadSize = 3;     // in pixels of the whole picture
    int32_t BlurIterations = 3;
    float Brightness = 1;    // once for each iteration

    static inline int32_t ChangeValue = 2;    // the shared values, in the order of the fields
    static inline float ChangeValue2 = 3;
    static inline int32_t ChangeValue3 = 3;

    RapidBlurEffect() : SharedPostEffect(ResourceDefine::postEffectRapidBlurShader) {}
    auto Own() { return std::tie(DownSampleNum, BlurSpreadSize, BlurIterations); }
    static auto Shared() { return std::tie(ChangeValue, ChangeValue2, ChangeValue3); }
    void OnRenderImage(const Asset<RenderTexture>& source, const Asset<RenderTexture>& target) override;

    FIELDS(RapidBlurEffect, DownSampleNum, BlurSpreadSize, BlurIterations, Brightness)
};

}
