#pragma once
#include "base/Fields.h"
#include "core/ResourceDefine.h"
#include "effects/PostEffect.h"

namespace Orvane::inline Effect {

// A circular wave that runs over the picture from a point outwards. It starts again each time this component is
// enabled.
class WaterWaveEffect : public SharedPostEffect<WaterWaveEffect> {
public:
    float DistanceFactor = 40, TimeFactor = 25, TotalFactor = 0.7f;    // density, speed and strength of the ripples
    float WaveWidth = 0.4f;                                            // in heights of the picture
    float WaveSpeed = 0.7f;                                            // in heights of the picture a second
    double waveStartTime = 0;                                          // game time in seconds
    Vector4 startPos{0.5f, 0.5f, 0, 0};                                // in the picture, from 0 to 1

    // The values that all instances share, in the order of the fields; scripts set them.
    static inline float ChangeValue = 40, ChangeValue2 = 25, ChangeValue3 = 0.7f, ChangeValue4 = 0.4f,
                        ChangeValue5 = 0.7f;

    WaterWaveEffect() : SharedPostEffect(ResourceDefine::postEffectWaterWaveShader) {}
    void OnEnable() override;
    auto Own() { return std::tie(DistanceFactor, TimeFactor, TotalFactor, WaveWidth, WaveSpeed); }
    static auto Shared() { return std::tie(ChangeValue, ChangeValue2, ChangeValue3, ChangeValue4, ChangeValue5); }
    void OnRenderImage(const Asset<RenderTexture>& source, const Asset<RenderTexture>& target) override;

    FIELDS(WaterWaveEffect, DistanceFactor, TimeFactor, TotalFactor, WaveWidth, WaveSpeed, startPos)
};

}
