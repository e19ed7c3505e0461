#include "effects/RadialBlurEffect.h"

#include "core/CommonHelper.h"
#include "engine/drawing/Graphics.h"

namespace Orvane::inline Effect {

void RadialBlurEffect::OnRenderImage(const Asset<RenderTexture>& source, const Asset<RenderTexture>& target) {
    if (!CurShader || SampleDist == 0 || SampleStrength == 0) return Graphics::Blit(source, target);
    static const PropertyId distance = "_SampleDist", strength = "_SampleStrength";
    const Asset<Material>& mat = material();
    mat->SetFloat(distance, SampleDist);
    mat->SetFloat(strength, SampleStrength);
    auto small = CommonHelper::GetTemporaryRenderTexture(source->width() >> DownSampleNum,
                                                         source->height() >> DownSampleNum, 0, PixelFormat::Rgba8);
    small->filter = Filter::Linear;
    Graphics::Blit(source, small);
    Graphics::Blit(small, target, mat, 0);
    RenderTexture::ReleaseTemporary(small);
}

}
