#pragma once
#include "base/Fields.h"
#include "core/ResourceDefine.h"
#include "effects/PostEffect.h"

namespace Orvane::inline Effect {

// A ripple runs over the picture, from a point outwards; again each time this is enabled.
class WaterWaveEffect : public SharedPostEffect<WaterWaveEffect> {
public:
    float DistanceFactor = 40, TimeFactor = 25,
          TotalFactor = 0.7f;    // how dense, how quick and how strong its waves are
    float WaveWidth = 0.4f;
    float WaveSpeed = 0.7f;                // heights of the picture a second
    double waveStartTime = 0;              // of the game
    Vector4 startPos{0.5f, 0.5f, 0, 0};    // from 0 to 1

    static inline float ChangeValue = 40, ChangeValue2 = 25, ChangeValue3 = 0.7f, ChangeValue4 = 0.4f,
                        ChangeValue5 = 0.7f;    // the shared values, in the order of the fields

    WaterWaveEffect() : SharedPostEffect(ResourceDefine::postEffectWaterWaveShader) {}
    void OnEnable() override;
    auto Own() { return std::tie(DistanceFactor, TimeFactor, TotalFactor, WaveWidth, WaveSpeed); }
    static auto Shared() { return std::tie(ChangeValue, ChangeValue2, ChangeValue3, ChangeValue4, ChangeValue5); }
    void OnRenderImage(const Asset<RenderTexture>& source, const Asset<RenderTexture>& target) override;

    FIELDS(WaterWaveEffect, DistanceFactor, TimeFactor, TotalFactor, WaveWidth, WaveSpeed, startPos)
};

}
