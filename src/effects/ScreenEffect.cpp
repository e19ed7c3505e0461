#include "effects/ScreenEffect.h"

#include <algorithm>
#include <cmath>

#include "base/Text.h"
#include "context/GlobalContext.h"
#include "core/EffectHelper.h"
#include "core/LogHelper.h"
#include "core/ResourceDefine.h"
#include "effects/BloomEffect.h"
#include "effects/PostEffect.h"
#include "effects/WaterWaveEffect.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Graphics.h"
#include "engine/drawing/Renderer.h"
#include "engine/objects/JavaBridge.h"
#include "engine/objects/SceneObject.h"
#include "engine/system/App.h"
#include "engine/system/Device.h"
#include "engine/system/Quality.h"
#include "engine/system/Screen.h"
#include "engine/system/Waits.h"
#include "platform/PerformManager.h"
#include "resources/ResLoaderMgr.h"
#include "resources/ResourceHelper.h"

namespace Orvane::inline Effect {

namespace {
    float AndroidDensity() {
        try {
            JavaObject metrics = JavaObject::Class("android.util.DisplayMetrics").Call<JavaObject>("new");
            JavaObject::CurrentActivity()
                .Call<JavaObject>("getWindowManager")
                .Call<JavaObject>("getDefaultDisplay")
                .Call("getMetrics", {metrics.handle()});
            auto read = [&](const char* field) { return Value(metrics.Call<std::string>(field)).ToFloat(); };
            return (read("xdpi") + read("ydpi")) * 0.5f;
        } catch (const std::exception&) { return 0; }
    }
}

ScreenEffect::ScreenEffect() : mCurShader(ResourceDefine::imageEffectNoneShader) { CreateRenderTexture(mCurQuality); }

void ScreenEffect::Init() {
    SceneObject* camera = SceneObject::Find("UICamera");
    mUiCamera = camera ? camera->GetComponent<Camera>() : nullptr;
}

void ScreenEffect::Loop() {
    DrawBlack();
    if (mCurScreenWidth == Screen::width() && mCurScreenHeight == Screen::height()) return;
    CreateRenderTexture(mCurQuality);
    mCurScreenWidth = Screen::width();
    mCurScreenHeight = Screen::height();
}

void ScreenEffect::Clear() {
    mCustomEnable = mHideMainCamera = false;
    RestoreCullingMask();
    mCurType = ImageEffectType::None;
    mCurShader = ResourceDefine::imageEffectNoneShader;
    mCurValues.clear();
    mCurFadeParam = nullptr;
    mCameraGOActive = false;
    Show();
    ++mLoadNumber;    // drops a cover that is still loading
    mWaitLoad = false;
    if (mCameraGO) ResourceHelper::ReleaseGameObject(mCameraGO.get());
    mCameraGO = {};
    mCoverRenderer = {};
}

// The texture.

float ScreenEffect::GetDeviceDPI() {
    if (App::platform == Platform::Android) return AndroidDensity();
    return Device::screenDensity == 0 ? 300 : Device::screenDensity;
}

void ScreenEffect::GetRenderTextureSize(int32_t quality, int32_t& width, int32_t& height) {
    float fullSize = quality == PerformManager::LOW ? LOW_DPI : quality == PerformManager::MID ? MID_DPI : HIGH_DPI;
    float density = GetDeviceDPI();
    float ratio = density > 0 ? std::clamp(fullSize / density, MIN_RESOLUTION_RATIO, 1.0f) : 1;
    width = int32_t(std::floor(ratio * float(width)));
    height = int32_t(std::floor(ratio * float(height)));
}

void ScreenEffect::CreateRenderTexture(int32_t quality) {
    int32_t width = Screen::width(), height = Screen::height();
    GetRenderTextureSize(quality, width, height);
    Asset<RenderTexture> old = mRenderTexture;
    if (!old || old->width() != width || old->height() != height) {
        mRenderTexture = Make<RenderTexture>(width, height, 24, PixelFormat::Rgba8, Quality::antiAliasing);
        mRenderTexture->name = "ScreenEffect RT";
        mRenderTexture->Create();
        // The frozen picture isn't drawn again, so it is copied.
        if (mHideMainCamera && old) Graphics::Blit(old, mRenderTexture);
    }
    Camera* main = GlobalContext::mainCamera();
    if (main && old && main->targetTexture == old) main->targetTexture = mRenderTexture;
    if (auto material = GetImageEffectMaterial()) material->set_mainTexture(mRenderTexture);
    LogHelper::Info(
        Format("Resolution Ratio = {0:F2}({1} / {2})", float(width) / float(Screen::width()), width, Screen::width()));
}

float ScreenEffect::GetResolutionRatio() const {
    Camera* main = GlobalContext::mainCamera();
    bool isCovered = main && mRenderTexture && main->targetTexture == mRenderTexture;
    return isCovered ? float(mRenderTexture->width()) / float(Screen::width()) : 1;
}

// The cover.

Task<> ScreenEffect::CheckImageEffectCamera() {
    if (mCameraGO || mWaitLoad) co_return;
    int32_t number = ++mLoadNumber;
    mWaitLoad = true;
    Ref<SceneObject> cover = co_await ResourceHelper::LoadGameObjectAsync(ResourceDefine::imageEffectCameraPath);
    if (number != mLoadNumber) {
        if (cover) ResourceHelper::ReleaseGameObject(cover.get());
        co_return;
    }
    mWaitLoad = false;
    if (!cover) co_return ShowCover();    // without a cover the scene stays visible
    mCameraGO = cover;
    mCoverRenderer = cover->GetComponentInChildren<Renderer>(true);
    mEffectScripts = {{ImageEffectType::Bloom, cover->AddComponent<BloomEffect>()},
                      {ImageEffectType::WaterWave, cover->AddComponent<WaterWaveEffect>()}};
    for (auto& [type, effect] : mEffectScripts) effect->set_enabled(false);
    Show();
    if (mCustomEnable) HideMainCamera();
}

void ScreenEffect::EnableImageEffectCover(bool enable) {
    if (!GlobalContext::mainCamera()) return;
    mCameraGOActive = enable;
    CheckImageEffectCamera();
}

// A fade from black begins while its cover is still loading.
bool ScreenEffect::isBlackUntilCovered() const {
    return mWaitLoad && mCameraGOActive && mCurType == ImageEffectType::BCS && mCurValues.front().second <= 0;
}

// Clears the screen to black in this frame, below the widgets. The main camera draws into the texture meanwhile.
void ScreenEffect::DrawBlack() const {
    if (!isBlackUntilCovered()) return;
    Graphics::DrawFirst([] {
        Graphics::SetTarget({});
        Graphics::Clear(true, true, {0, 0, 0, 1});
    });
}

// Sets the cameras and the cover as the last request wants them.
void ScreenEffect::ShowCover() {
    bool isShown = mCameraGOActive && mCameraGO;
    Camera* main = GlobalContext::mainCamera();
    if (main && !mHideMainCamera)
        main->targetTexture = isShown || isBlackUntilCovered() ? mRenderTexture : Asset<RenderTexture>();
    DrawBlack();
    if (mAffectUI && mUiCamera) {
        if (!isShown) mUiCamera->targetTexture = {};
        mUiCamera->clearFlags = isShown ? ClearFlags::Color : ClearFlags::Depth;
        if (isShown) mUiCamera->backgroundColor = {0, 0, 0, 0};
    }
    if (!mCameraGO) return;
    for (auto& [type, effect] : mEffectScripts) {
        if (!effect) continue;
        if (auto* bloom = dynamic_cast<BloomEffect*>(effect.get()); bloom && mCurType == type)
            bloom->BloomFactor = mBloomFactor;
        effect->set_enabled(mCameraGOActive && mCurType == type);
    }
    mCameraGO->SetActive(mCameraGOActive);
}

// Calls ShowCover, and gives the cover's material the shader and values of the effect. Running fades end.
void ScreenEffect::Show() {
    ClearMatTween();
    ShowCover();
    auto material = GetImageEffectMaterial();
    if (!material) return;
    if (auto shader = LoadShader(mCurShader)) material->set_shader(shader);
    material->set_mainTexture(mRenderTexture);
    for (auto& [name, value] : mCurValues) material->SetFloat(name, value);
    if (mCurFadeParam) mTweenMatParams.push_back(mCurFadeParam);
}

Asset<Material> ScreenEffect::GetImageEffectMaterial() {
    if (!mCoverRenderer) return {};
    if (!mCoverRenderer->sharedMaterial()) {
        auto shader = LoadShader(ResourceDefine::dummyShader);
        if (!shader) return {};
        auto made = Make<Material>(shader);
        made->name = "ScreenEffect";
        mCoverRenderer->set_sharedMaterial(made);
    }
    return mCoverRenderer->sharedMaterial();
}

// The effects.

void ScreenEffect::Enable(ImageEffectType type, const char* shader, Values values, const char* fadeParam) {
    mCurType = type;
    mCurShader = shader;
    mCurValues = std::move(values);
    mCurFadeParam = fadeParam;
    EnableImageEffectCover(true);
    Show();
}

void ScreenEffect::EnableDummyImageEffect() {
    Enable(ImageEffectType::None, ResourceDefine::imageEffectNoneShader, {});
}

void ScreenEffect::EnableBCS(float brightness, float contrast, float saturation, bool affectUI) {
    mAffectUI = affectUI;
    Enable(ImageEffectType::BCS, ResourceDefine::imageEffectBCSShader,
           {{"_Brightness", brightness}, {"_Contrast", contrast}, {"_Saturation", saturation}}, "_Brightness");
}

void ScreenEffect::EnableRadialBlur(float sampleDist, float sampleStrength, bool affectUI) {
    mAffectUI = affectUI;
    Enable(ImageEffectType::RadialBlur, ResourceDefine::imageEffectRadialBlurShader,
           {{"_SampleDist", sampleDist}, {"_SampleStrength", sampleStrength}}, "_SampleStrength");
}

void ScreenEffect::EnableHDR(float exposure, float whitePoint, bool affectUI) {
    mAffectUI = affectUI;
    Enable(ImageEffectType::HDR, ResourceDefine::imageEffectHDRShader,
           {{"_Exposure", exposure}, {"_WhitePoint", whitePoint}});
}

void ScreenEffect::EnableBloom(float factor, bool affectUI) {
    mAffectUI = affectUI;
    mBloomFactor = factor;
    Enable(ImageEffectType::Bloom, ResourceDefine::imageEffectNoneShader, {});
}

void ScreenEffect::EnableWaterWave(bool affectUI) {
    mAffectUI = affectUI;
    Enable(ImageEffectType::WaterWave, ResourceDefine::imageEffectNoneShader, {});
}

void ScreenEffect::DisableImageEffect() {
    mCurType = ImageEffectType::None;
    mCurShader = ResourceDefine::imageEffectNoneShader;
    mCurValues.clear();
    mCurFadeParam = nullptr;
    if (!mCustomEnable) EnableImageEffectCover(mRenderTexture->width() != Screen::width());
    Show();
}

// The frozen picture. Fades continue on it.

void ScreenEffect::SetCustomEnable(bool enable, bool) {
    mCustomEnable = enable;
    if (enable) {
        EnableImageEffectCover(true);
        ShowCover();
        if (mCameraGO) HideMainCamera();
        return;
    }
    mHideMainCamera = false;
    RestoreCullingMask();
    if (mCurType == ImageEffectType::None) DisableImageEffect();
    else ShowCover();
}

// Waits until the picture that is frozen has been drawn.
Task<> ScreenEffect::HideMainCamera() {
    co_await EndOfFrame();
    if (!mCustomEnable || mHideMainCamera) co_return;
    mHideMainCamera = true;
    SaveAndSetCullingMask(0);
}

void ScreenEffect::SaveAndSetCullingMask(uint32_t cullingMask) {
    Camera* main = GlobalContext::mainCamera();
    if (!main) return;
    main->targetTexture = {};
    if (main->cullingMask != 0) mPreCullingMask = main->cullingMask;
    main->cullingMask = cullingMask;
}

void ScreenEffect::RestoreCullingMask() {
    Camera* main = GlobalContext::mainCamera();
    if (main && main->cullingMask == 0) main->cullingMask = mPreCullingMask;
}

// Fades.

void ScreenEffect::RunFadeTween(float fadeTime, bool isFadeIn) {
    auto material = GetImageEffectMaterial();
    if (!material || mTweenMatParams.empty()) return;
    float value = material->GetFloat(mTweenMatParams.front());
    RunFadeTween(fadeTime, isFadeIn ? 0 : value, isFadeIn ? value : 0);
}

void ScreenEffect::RunFadeTween(float fadeTime, float fromValue, float toValue) {
    auto material = GetImageEffectMaterial();
    if (mCurType == ImageEffectType::None || !material) return;
    for (auto& name : mTweenMatParams) {
        auto tween = EffectHelper::CreateTween<MaterialTween>();
        tween->SetParam(material, name, fromValue, toValue, fadeTime, EaseType::Linear);
        mMatTweens.push_back(tween.get());
        EffectHelper::ExecuteTween(tween);
    }
}

void ScreenEffect::ClearMatTween() {
    mTweenMatParams.clear();
    for (auto& tween : mMatTweens)
        if (tween) tween->Stop();
    mMatTweens.clear();
}

}
