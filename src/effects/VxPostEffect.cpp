#include "effects/VxPostEffect.h"

#include <cmath>
#include <utility>

#include "context/GlobalContext.h"
#include "effects/PostEffect.h"
#include "effects/PrePassCamera.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Graphics.h"
#include "engine/objects/SceneObject.h"
#include "engine/system/Time.h"
#include "resources/ResLoaderMgr.h"

namespace Orvane::inline Effect {

namespace {
    constexpr const char* megaShaderPath = "Shader/Orvane/PostEffect/PostEffectMega.shader";
    constexpr const char* bloomShaderPath = "Shader/Orvane/PostEffect/PostEffectBloom.shader";
    constexpr const char* bloomObjectShaderPath = "Shader/Orvane/Scene/Fx/BloomObject.shader";
}

// The camera's texture.

// A copy must not change the original's cameras.
void VxPostEffect::OnAwake() {
    mCamera = mPrePassCamera = {};
    mMegaMat = {};
}

void VxPostEffect::OnEnable() {
    if (!mCamera) mCamera = object().GetComponent<Camera>();
    if (!mMegaMat) mMegaMat = MakeMaterial(megaShaderPath);
    GetOrCreateCameraRT();
}

void VxPostEffect::OnDisable() {
    if (!mIsExternalRT) DestroyCameraRT();
}

void VxPostEffect::SetCameraRT(const Asset<RenderTexture>& texture) {
    mCameraRT = texture;
    mIsExternalRT = true;
}

void VxPostEffect::GetOrCreateCameraRT() {
    if (!mCamera) return;
    mIsBlitToScreen = !mCamera->targetTexture;
    if (mIsExternalRT) return;
    if (!mIsBlitToScreen) {
        mCameraRT = mCamera->targetTexture;
        return;
    }
    int width = mCamera->pixelWidth(), height = mCamera->pixelHeight();
    if (mCameraRT && mCameraRT->width() == width && mCameraRT->height() == height) return;
    mCameraRT = Make<RenderTexture>(width, height, 16);
    mCameraRT->name = "PostEffect RT(" + mCamera->object().name + ")";
}

void VxPostEffect::DestroyCameraRT() {
    if (mIsBlitToScreen && mCamera && mCamera->targetTexture == mCameraRT) mCamera->targetTexture = {};
    mCameraRT = {};
}

void VxPostEffect::DestroyPrePassCamera() {
    if (mPrePassCamera) DestroyNow(&mPrePassCamera->object());
}

// Called in each frame.

void VxPostEffect::OnPreRender() {
    GetOrCreateCameraRT();    // the size of the screen or the camera's texture may have changed
    if (mCamera) mCamera->targetTexture = mCameraRT;
}

void VxPostEffect::OnPostRender() {
    if (!mCamera || !mCameraRT) return;
    if (mMegaMat) {
        SetRadialBlur();
        SetWaterWave();
        SetBloom();
    }
    if (mIsBlitToScreen) {
        mCamera->targetTexture = {};
        Graphics::Blit(mCameraRT, {}, mMegaMat, mMegaMat ? 0 : -1);
    } else if (IsAnyPostEffectEnabled() && mMegaMat) {
        auto copy = RenderTexture::GetTemporary(mCameraRT->width(), mCameraRT->height(), 0, mCameraRT->format());
        Graphics::Blit(mCameraRT, copy, mMegaMat, 1);
        Graphics::Blit(copy, mCameraRT, mMegaMat, 0);
        RenderTexture::ReleaseTemporary(copy);
    }
}

Asset<Material> VxPostEffect::MakeMaterial(const char* shaderPath) {
    auto shader = LoadShader(shaderPath);
    return shader ? Make<Material>(shader) : Asset<Material>();
}

void VxPostEffect::SetRadialBlur() {
    static const PropertyId distance = "_RB_SampleDist", strength = "_RB_SampleStrength";
    mMegaMat->SetKeyword("RADIAL_BLUR", radialBlurParams.enable);
    if (!radialBlurParams.enable) return;
    mMegaMat->SetFloat(distance, radialBlurParams.sampleDist);
    mMegaMat->SetFloat(strength, radialBlurParams.sampleStrength);
}

void VxPostEffect::SetWaterWave() {
    static const PropertyId start = "_WW_StartPos", distance = "_WW_DistanceFactor", time = "_WW_TimeFactor",
                            total = "_WW_TotalFactor", width = "_WW_WaveWidth", reached = "_WW_CurWaveDis";
    const WaterWaveParams& wave = waterWaveParams;
    if (wave.enable && !mMegaMat->IsKeywordEnabled("WATER_WAVE")) mWaveStartTime = Time::now();
    mMegaMat->SetKeyword("WATER_WAVE", wave.enable);
    if (!wave.enable) return;
    mMegaMat->SetVector(start, {wave.startPos.x, wave.startPos.y, 0, 0});
    mMegaMat->SetFloat(distance, wave.distanceFactor);
    mMegaMat->SetFloat(time, wave.timeFactor);
    mMegaMat->SetFloat(total, wave.totalFactor);
    mMegaMat->SetFloat(width, wave.waveWidth);
    mMegaMat->SetFloat(reached, float(Time::now() - mWaveStartTime) * wave.waveSpeed);
}

void VxPostEffect::SetBloom() {
    static const PropertyId cameraTex = "_CameraTex", threshold = "_BloomThreshold", intensity = "_BloomIntensity",
                            bloomTex = "_BloomTex";
    const BloomParams& bloom = bloomParams;
    mMegaMat->DisableKeyword("BLOOM");
    if (!bloom.enable) return;
    if (!std::exchange(mIsBloomLoaded, true)) {
        mBloomMat = MakeMaterial(bloomShaderPath);
        mBloomObjShader = LoadShader(bloomObjectShaderPath);
    }
    if (!mBloomMat || !mBloomObjShader) return;

    int width = int(bloom.startDownSampleScale * float(mCameraRT->width()));
    int height = int(bloom.startDownSampleScale * float(mCameraRT->height()));
    auto& levels = mBloomTempRTs;
    levels.push_back(RenderTexture::GetTemporary(width, height, 16, mCameraRT->format()));
    for (int32_t i = 1; i <= bloom.iterations; ++i) {
        float scale = std::pow(bloom.downSampleScale, float(i));
        int levelWidth = int(float(width) * scale), levelHeight = int(float(height) * scale);
        if (levelWidth < 2 || levelHeight < 2) break;
        levels.push_back(RenderTexture::GetTemporary(levelWidth, levelHeight, 0, mCameraRT->format()));
    }

    size_t last = levels.size() - 1;
    if (last > 0) {
        Shader::globals.SetTexture(cameraTex, mCameraRT);
        if (!mPrePassCamera) mPrePassCamera = GetPrePassCamera(*mCamera);
        mPrePassCamera->set_projection(mCamera->projection());
        mPrePassCamera->targetTexture = levels[0];
        mPrePassCamera->RenderWithShader(mBloomObjShader, "Bloom");
        mPrePassCamera->targetTexture = {};
        Shader::globals.Remove(cameraTex);

        mBloomMat->SetKeyword("BOXSAMPLE", bloom.boxSample);
        mBloomMat->SetFloat(threshold, bloom.threshold);
        for (size_t i = 1; i <= last; ++i) Graphics::Blit(levels[i - 1], levels[i], mBloomMat, i == 1 ? 0 : 1);
        for (; bloom.upSample && last > 1; --last) Graphics::Blit(levels[last], levels[last - 1], mBloomMat, 2);
        mMegaMat->EnableKeyword("BLOOM");
        mMegaMat->SetFloat(intensity, bloom.intensity);
        mMegaMat->SetTexture(bloomTex, levels[last]);
    }
    for (auto& level : levels) RenderTexture::ReleaseTemporary(level);
    levels.clear();
}

}
