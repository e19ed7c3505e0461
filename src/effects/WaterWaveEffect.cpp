/*
 * Turns the time since enabling into the distance a ripple has run, and passes it with the
 * settings to a full-screen material. Without a shader the picture is copied unchanged.
 */
#include "effects/WaterWaveEffect.h"

#include "engine/drawing/Graphics.h"
#include "engine/system/Time.h"

namespace Orvane::inline Effect {

void WaterWaveEffect::OnEnable() { waveStartTime = Time::now(); }

void WaterWaveEffect::OnRenderImage(const Asset<RenderTexture>& source, const Asset<RenderTexture>& target) {
    if (!CurShader) return Graphics::Blit(source, target);
    static const PropertyId distance = "_distanceFactor", time = "_timeFactor", total = "_totalFactor",
                            width = "_waveWidth", reached = "_curWaveDis", start = "_startPos";
    const Asset<Material>& mat = material();
    mat->SetFloat(distance, DistanceFactor);
    mat->SetFloat(time, TimeFactor);
    mat->SetFloat(total, TotalFactor);
    mat->SetFloat(width, WaveWidth);
    // The front moves at constant speed: 2 seconds after enabling, at 0.7, it is 1.4 heights away.
    mat->SetFloat(reached, float(Time::now() - waveStartTime) * WaveSpeed);
    mat->SetVector(start, startPos);
    Graphics::Blit(source, target, mat);
}

}
