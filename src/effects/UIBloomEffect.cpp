#include "effects/UIBloomEffect.h"

#include "core/CommonHelper.h"
#include "effects/PrePassCamera.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Graphics.h"
#include "engine/objects/SceneObject.h"
#include "resources/ResourceHelper.h"

namespace Orvane::inline Effect {

namespace {
    constexpr const char* bloomShadeShaderPath = "Shader/Orvane/Scene/Fx/BloomShadeTex.shader";
}

// A copy loads the shader, too, since each releases it once.
void UIBloomEffect::OnAwake() {
    mBloomObjShader = {};
    mIsLoading = false;
}

void UIBloomEffect::OnStart() {
    PostEffect::OnStart();
    mCamera = object().GetComponent<Camera>();
}

void UIBloomEffect::OnDestroy() {
    if (mBloomObjShader) ResourceHelper::Release(bloomShadeShaderPath);
}

Task<> UIBloomEffect::LoadShader(std::string shaderPath) {
    mIsLoading = true;
    mBloomObjShader = co_await ResourceHelper::LoadResourceAsync<Shader>(shaderPath);
}

void UIBloomEffect::OnRenderImage(const Asset<RenderTexture>& source, const Asset<RenderTexture>& target) {
    if (!mIsLoading) LoadShader(bloomShadeShaderPath);
    if (!CurShader || !mCamera || !mBloomObjShader) return Graphics::Blit(source, target);
    static const PropertyId threshold = "_LuminanceThreshold", offsets = "_offsets", color = "_BloomColor",
                            blurred = "_BlurTex", mask = "_MaskTex";
    const Asset<Material>& mat = material();
    int width = source->width() >> downSample, height = source->height() >> downSample;
    auto a = CommonHelper::GetTemporaryRenderTexture(width, height, 0, PixelFormat::Rgba8);
    auto b = RenderTexture::GetTemporary(width, height);
    mat->SetFloat(threshold, luminanceThreshold);
    Graphics::Blit(source, a, mat, 0);
    for (int32_t i = 0; i < iterations; ++i) {
        float reach = 1 + blurSpread * float(i);
        mat->SetVector(offsets, {0, reach, 0, 0});
        Graphics::Blit(a, b, mat, 1);
        mat->SetVector(offsets, {reach, 0, 0, 0});
        Graphics::Blit(b, a, mat, 1);
    }
    mat->SetColor(color, bloomColor);
    mat->SetTexture(blurred, a);

    auto glowing =
        CommonHelper::GetTemporaryRenderTexture(mCamera->pixelWidth(), mCamera->pixelHeight(), 16, PixelFormat::Rgba8);
    Camera* camera = GetPrePassCamera(*mCamera);
    camera->targetTexture = glowing;
    camera->RenderWithShader(mBloomObjShader, "Bloom");
    camera->targetTexture = {};
    mat->SetTexture(mask, glowing);
    Graphics::Blit(source, target, mat, 2);
    RenderTexture::ReleaseTemporary(a);
    RenderTexture::ReleaseTemporary(b);
    RenderTexture::ReleaseTemporary(glowing);
}

}
