#include "effects/CatlikeBloomEffect.h"

#include <algorithm>
#include <cmath>

#include "engine/drawing/Camera.h"
#include "engine/drawing/Graphics.h"
#include "engine/objects/SceneObject.h"

namespace Orvane::inline Effect {

void CatlikeBloomEffect::CheckBloomCamera() {
    Camera* main = Camera::main();
    if (!main || !main->targetTexture) return;
    const RenderTexture& target = *main->targetTexture;
    if (!mBloomRT || mBloomRT->width() != target.width() || mBloomRT->height() != target.height()) {
        mBloomRT = Make<RenderTexture>(target.width(), target.height());
        mBloomRT->name = "Bloom RT";
        mBloomRT->Create();
    }
    if (mBloomCamera) return;
    mBloomCamera = SceneObject::Create("BloomCamera", &main->transform())->AddComponent<Camera>();
    mBloomCamera->set_enabled(false);
    mBloomCamera->CopyFrom(*main);
    mBloomCamera->targetTexture = {};    // it draws into the current target, which has the main camera's depth
    mBloomCamera->clearFlags = ClearFlags::Color;
    mBloomCamera->backgroundColor = {0, 0, 0, 0};
    mBloomCamera->cullingMask = LayerMask({"Bloom"});
}

void CatlikeBloomEffect::DestroyBloomCamera() {
    mBloomRT = {};
    if (!mBloomCamera) return;
    if (Camera* main = Camera::main()) main->cullingMask |= LayerMask({"Bloom"});
    DestroyNow(&mBloomCamera->object());
}

void CatlikeBloomEffect::FillLevels(const RenderTexture& camera) {
    mTempRTs.push_back(RenderTexture::GetTemporary(camera.width(), camera.height(), 16, camera.format()));
    for (int32_t i = 1; i <= iterations; ++i) {
        float scale = std::pow(downSampleScale, float(i));
        mTempRTs.push_back(RenderTexture::GetTemporary(int(float(camera.width()) * scale),
                                                       int(float(camera.height()) * scale), 0, camera.format()));
    }
}

void CatlikeBloomEffect::OnPostRender() {
    CheckBloomCamera();
    Camera* main = Camera::main();
    if (!CurShader || !mBloomCamera || !main || !main->targetTexture) return;
    static const PropertyId thresholdId = "_Threshold", sourceTex = "_SourceTex", bloomTex = "_BloomTex",
                            intensityId = "_Intensity";
    const Asset<Material>& mat = material();
    Asset<RenderTexture> picture = main->targetTexture;

    Graphics::SetTarget(mBloomRT, picture);
    mBloomCamera->set_projection(main->projection());
    mBloomCamera->Render();

    // The depth now only has the glowing objects, so the first picture gets only their pixels.
    FillLevels(*picture);
    mat->SetKeyword("BOXSAMPLE", boxSample);
    mat->SetFloat(thresholdId, threshold);
    Graphics::SetTarget(mTempRTs[0]);
    Graphics::Clear(true, true, {0, 0, 0, 1});
    Graphics::SetTarget(mTempRTs[0], picture);
    Graphics::BlitHere(picture, mat, 0);
    size_t last = mTempRTs.size() - 1;
    for (size_t i = 1; i <= last; ++i) Graphics::Blit(mTempRTs[i - 1], mTempRTs[i], mat, 1);
    if (upSample && last >= 2) {    // the second smallest picture is left out
        Graphics::Blit(mTempRTs[last], mTempRTs[last - 2], mat, 2);
        for (last -= 2; last > 0; --last) Graphics::Blit(mTempRTs[last], mTempRTs[last - 1], mat, 2);
    }

    mat->SetTexture(sourceTex, picture);
    mat->SetTexture(bloomTex, mBloomRT);
    mat->SetFloat(intensityId, intensity);
    Graphics::Blit(mTempRTs[last], {}, mat, 3);
    for (auto& level : mTempRTs) RenderTexture::ReleaseTemporary(level);
    mTempRTs.clear();
}

}
