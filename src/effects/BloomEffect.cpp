#include "effects/BloomEffect.h"

#include "engine/drawing/Graphics.h"

namespace Orvane::inline Effect {

void BloomEffect::OnRenderImage(const Asset<RenderTexture>& source, const Asset<RenderTexture>& target) {
    if (!CurShader) return Graphics::Blit(source, target);
    static const PropertyId threshold = "_colorThreshold", offsets = "_offsets", blurred = "_BlurTex",
                            color = "_bloomColor", factor = "_bloomFactor";
    const Asset<Material>& mat = material();
    int width = source->width() >> DownSampleNum, height = source->height() >> DownSampleNum;
    auto a = RenderTexture::GetTemporary(width, height, 0, source->format());
    auto b = RenderTexture::GetTemporary(width, height, 0, source->format());
    Graphics::Blit(source, a);
    mat->SetVector(threshold, ColorThreshold.ToVector());
    Graphics::Blit(a, b, mat, 0);
    mat->SetVector(offsets, {0, SamplerScale, 0, 0});
    Graphics::Blit(b, a, mat, 1);
    mat->SetVector(offsets, {SamplerScale, 0, 0, 0});
    Graphics::Blit(a, b, mat, 1);
    mat->SetTexture(blurred, b);
    mat->SetVector(color, BloomColor.ToVector());
    mat->SetFloat(factor, BloomFactor);
    Graphics::Blit(source, target, mat, 2);
    RenderTexture::ReleaseTemporary(a);
    RenderTexture::ReleaseTemporary(b);
}

}
