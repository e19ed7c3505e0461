#include "effects/RapidBlurEffect.h"

#include <cmath>

#include "engine/drawing/Graphics.h"

namespace Orvane::inline Effect {

void RapidBlurEffect::OnRenderImage(const Asset<RenderTexture>& source, const Asset<RenderTexture>& target) {
    if (!CurShader) return Graphics::Blit(source, target);
    static const PropertyId spread = "_DownSampleValue", brightness = "_Brightness";
    const Asset<Material>& mat = material();
    float size = std::ldexp(BlurSpreadSize, -DownSampleNum);
    int width = source->width() >> DownSampleNum, height = source->height() >> DownSampleNum;
    auto a = RenderTexture::GetTemporary(width, height, 0, source->format());
    auto b = RenderTexture::GetTemporary(width, height, 0, source->format());
    source->filter = a->filter = Filter::Linear;
    mat->SetFloat(spread, size);
    Graphics::Blit(source, a, mat, 0);
    for (int32_t i = 0; i < BlurIterations; ++i) {
        mat->SetFloat(spread, size + float(i));
        mat->SetFloat(brightness, 1);
        Graphics::Blit(a, b, mat, 1);
        mat->SetFloat(brightness, Brightness);
        Graphics::Blit(b, a, mat, 2);
    }
    Graphics::Blit(a, target);
    RenderTexture::ReleaseTemporary(a);
    RenderTexture::ReleaseTemporary(b);
}

}
