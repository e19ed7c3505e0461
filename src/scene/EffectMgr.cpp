#include "scene/EffectMgr.h"

#include "components/BaseEffect.h"
#include "context/GlobalContext.h"
#include "core/CommonHelper.h"
#include "core/EffectHelper.h"
#include "engine/objects/SceneObject.h"
#include "engine/system/Time.h"
#include "resources/ConfigHelper.h"
#include "resources/ParamConfigHelper.h"
#include "scene/SceneManager.h"

namespace Orvane::inline Game {

namespace {
    constexpr float BLUR_FADE = 0.1f;    // seconds in which a blur begins, and ends
    float First(const ValueList& args) { return args.empty() ? 0 : args[0].ToFloat(); }
}

int32_t EffectMgr::TOUCH_EFFECT() {
    static const int32_t effectId = ParamConfigHelper::GetInt("clickGroundEffect", 0);
    return effectId;
}

void EffectMgr::OnInit() {
    mScreenEffect = Make<ScreenEffect>();
    mEffectCom = Make<VxEffect>();
    mSceneMaskEffect = Make<SceneMaskEffect>();
    mSceneMaskEffect->Init();
    mReflectionEffect = Make<ReflectionEffect>();
    mReflectionEffect->Init();
    sceneMgr.AddEvent(MgrEvent::OnWhiteScreen, Bind<&EffectMgr::OnWhiteScreen>(this));
    sceneMgr.AddEvent(MgrEvent::OnRadialBlur, Bind<&EffectMgr::OnRadialBlur>(this));
    sceneMgr.AddEvent(MgrEvent::OnTouchGround, Bind<&EffectMgr::OnTouchGround>(this));
    sceneMgr.AddEvent(MgrEvent::OnTouchStop, Bind<&EffectMgr::OnTouchStop>(this));
    sceneMgr.AddEvent(MgrEvent::OnSceneEffect, Bind<&EffectMgr::OnSceneEffect>(this));
    sceneMgr.AddEvent(MgrEvent::OnEnableReflectionTex, Bind<&EffectMgr::OnEnableReflectionTex>(this));
}

void EffectMgr::OnUninit() {
    sceneMgr.RemoveEvent(MgrEvent::OnWhiteScreen, Bind<&EffectMgr::OnWhiteScreen>(this));
    sceneMgr.RemoveEvent(MgrEvent::OnRadialBlur, Bind<&EffectMgr::OnRadialBlur>(this));
    sceneMgr.RemoveEvent(MgrEvent::OnTouchGround, Bind<&EffectMgr::OnTouchGround>(this));
    sceneMgr.RemoveEvent(MgrEvent::OnTouchStop, Bind<&EffectMgr::OnTouchStop>(this));
    sceneMgr.RemoveEvent(MgrEvent::OnSceneEffect, Bind<&EffectMgr::OnSceneEffect>(this));
    sceneMgr.RemoveEvent(MgrEvent::OnEnableReflectionTex, Bind<&EffectMgr::OnEnableReflectionTex>(this));
    Clear();
    if (mScreenEffect) mScreenEffect->Uninit();
    if (mSceneMaskEffect) mSceneMaskEffect->Uninit();
    if (mReflectionEffect) mReflectionEffect->Uninit();
    mScreenEffect = nullptr;
    mSceneMaskEffect = nullptr;
    mReflectionEffect = nullptr;
    mEffectCom = nullptr;
}

void EffectMgr::OnLoop() {
    if (mEffectCom) mEffectCom->Loop();
    if (mScreenEffect) mScreenEffect->Loop();
    if (mSceneMaskEffect) mSceneMaskEffect->Loop();
}

void EffectMgr::OnLateLoop() {
    if (mReflectionEffect) mReflectionEffect->OnLateLoop();
}

void EffectMgr::OnAfter() {
    if (mScreenEffect) mScreenEffect->Init();
    if (mSceneMaskEffect) mSceneMaskEffect->Init();
    if (mReflectionEffect) mReflectionEffect->Init();
}

// The scene's effects return their objects first; all other effects below the root belong to entities and are
// destroyed.
void EffectMgr::Clear() {
    mTouchEffectId = 0;
    // The tween that would end it was removed with the scene.
    if (std::exchange(mIsBulletTime, false)) Time::scale = 1;
    if (mEffectCom) mEffectCom->RemoveAll();
    if (GlobalContext::effectParent) CommonHelper::DestroyChildren(&GlobalContext::effectParent->transform, false);
    if (mScreenEffect) mScreenEffect->Clear();
    if (mSceneMaskEffect) mSceneMaskEffect->Clear();
    if (mReflectionEffect) mReflectionEffect->Clear();
}

// Effects at a place.

BaseEffect* EffectMgr::PlaySceneEffect(int32_t effectId, const Vector3& position, int32_t sceneEffectTagID,
                                       bool useCache, bool isLoadWait, const Quaternion& rotation) {
    FlxMap row = ConfigHelper::GetFlxConfig("effect", effectId);
    if (row.length() == 0 || !mEffectCom) return nullptr;
    FlxMap model = ConfigHelper::GetFlxConfig("model", row["modelId"].AsInt());
    if (model.length() == 0) return nullptr;
    BaseEffect* effect = mEffectCom->AddEffect(ConfigHelper::GetModelPath(model), row, useCache, isLoadWait, false);
    if (!effect) return nullptr;
    effect->SetSceneEffectTagID(sceneEffectTagID);
    effect->SetBindRole(row["bindRoleType"].AsInt() != 0);
    effect->SetInitialParent(GlobalContext::effectParent ? &GlobalContext::effectParent->transform : nullptr);
    effect->SetIntialTransform(position, FromEuler(row["selfRot"].AsVector().ToVector3()));
    if (rotation.x != 0 || rotation.y != 0 || rotation.z != 0) effect->SetRotation(rotation);
    return effect;
}

void EffectMgr::RemoveSceneEffect(int32_t effectConfigId, int32_t sceneEffectTagId) {
    if (mEffectCom) mEffectCom->RemoveSceneEffect(effectConfigId, sceneEffectTagId);
}
void EffectMgr::RemoveSceneEffect(int64_t effectObjId) {
    if (mEffectCom) mEffectCom->RemoveById(effectObjId);
}
void EffectMgr::SetAllSceneEffectHide(bool hide) {
    if (mEffectCom) mEffectCom->set_inHide(hide);
}

void EffectMgr::OnTouchGround(ValueList args) {
    auto* point = args.empty() ? nullptr : args[0].As<Vector3>();
    if (!point) return;
    OnTouchStop({});
    BaseEffect* effect = PlaySceneEffect(TOUCH_EFFECT(), *point, 0, true, false, Quaternion());
    if (effect) mTouchEffectId = effect->id();
}

void EffectMgr::OnTouchStop(ValueList) {
    if (mTouchEffectId > 0 && mEffectCom) mEffectCom->Remove(mTouchEffectId);
}

// Effects over the whole picture.

void EffectMgr::DisableImageEffect() {
    if (mScreenEffect) mScreenEffect->DisableImageEffect();
}
void EffectMgr::EnableBCS(float brightness, float contrast, float saturation) {
    if (mScreenEffect) mScreenEffect->EnableBCS(brightness, contrast, saturation, false);
}
void EffectMgr::EnableRadialBlur(float sampleDist, float sampleStrength) {
    if (mScreenEffect) mScreenEffect->EnableRadialBlur(sampleDist, sampleStrength, false);
}
void EffectMgr::EnableBloom(float factor) {
    if (mScreenEffect) mScreenEffect->EnableBloom(factor, false);
}
void EffectMgr::EnableWaterWave() {
    if (mScreenEffect) mScreenEffect->EnableWaterWave(false);
}
void EffectMgr::EnableHDR(float exposure, float whitePoint) {
    if (mScreenEffect) mScreenEffect->EnableHDR(exposure, whitePoint, false);
}

void EffectMgr::DisableAfter(float time) {
    if (time <= 0) return;
    auto sequence = EffectHelper::CreateTween<SequenceTween>();
    sequence->AppendInterval(time);
    sequence->AppendCallback(Bind<&EffectMgr::DelegateDisableImageEffect>(this), {});
    EffectHelper::ExecuteTween(sequence);
}

void EffectMgr::EnableWhiteScreen(float time) {
    EnableBCS(5, 0.5f, 0);
    DisableAfter(time);
}
void EffectMgr::EnableBloom(float persistTime, float factor) {
    EnableBloom(factor);
    DisableAfter(persistTime);
}
void EffectMgr::EnableWaterWave(float persistTime) {
    EnableWaterWave();
    DisableAfter(persistTime);
}

void EffectMgr::EnableRadialBlur(float persistTime, float sampleDist, float sampleStrength) {
    EnableRadialBlur(sampleDist, sampleStrength);
    if (persistTime < 2 * BLUR_FADE) return DisableAfter(persistTime);
    auto sequence = EffectHelper::CreateTween<SequenceTween>();
    auto fade = [&](Delegate<void(ValueList)> step) {
        auto both = EffectHelper::CreateTween<ParallelTween>();
        both->AppendOneParamCallback(std::move(step), BLUR_FADE);
        both->AppendInterval(BLUR_FADE);
        sequence->Append(both);
    };
    fade(Bind<&EffectMgr::DeleageRunFadeInTween>(this));
    sequence->AppendInterval(persistTime - 2 * BLUR_FADE);
    fade(Bind<&EffectMgr::DeleageRunFadeOutTween>(this));
    sequence->AppendCallback(Bind<&EffectMgr::DelegateDisableImageEffect>(this), {});
    EffectHelper::ExecuteTween(sequence);
}

void EffectMgr::ScreenEffectFadeIn(float time) {
    EnableBCS(0, 1, 1);
    auto sequence = EffectHelper::CreateTween<SequenceTween>();
    sequence->AppendOneParamCallback(Bind<&EffectMgr::DelegateScreenEffectFadeIn>(this), time);
    sequence->AppendInterval(time);
    sequence->AppendCallback(Bind<&EffectMgr::DelegateDisableImageEffect>(this), {});
    EffectHelper::ExecuteTween(sequence);
}

void EffectMgr::DelegateScreenEffectFadeIn(ValueList args) {
    if (mScreenEffect) mScreenEffect->RunFadeTween(First(args), 0.0f, 1.0f);
}
void EffectMgr::DelegateDisableImageEffect(ValueList) { DisableImageEffect(); }
void EffectMgr::DeleageRunFadeInTween(ValueList args) {
    if (mScreenEffect) mScreenEffect->RunFadeTween(First(args), true);
}
void EffectMgr::DeleageRunFadeOutTween(ValueList args) {
    if (mScreenEffect) mScreenEffect->RunFadeTween(First(args), false);
}

void EffectMgr::SetCustomScreenEffect(bool enable, bool hideMainCamera) {
    if (mScreenEffect) mScreenEffect->SetCustomEnable(enable, hideMainCamera);
}
Asset<RenderTexture> EffectMgr::GetRenderTexture() const {
    return mScreenEffect ? mScreenEffect->GetRenderTexture() : Asset<RenderTexture>();
}
float EffectMgr::GetResolutionRatio() const { return mScreenEffect ? mScreenEffect->GetResolutionRatio() : 1; }

void EffectMgr::OnWhiteScreen(ValueList args) { EnableWhiteScreen(First(args)); }
void EffectMgr::OnRadialBlur(ValueList args) {
    if (args.size() >= 3) EnableRadialBlur(args[0].ToFloat(), args[1].ToFloat(), args[2].ToFloat());
}

void EffectMgr::OnSceneEffect(ValueList args) {
    args.resize(4);
    float a = args[1].ToFloat(), b = args[2].ToFloat(), c = args[3].ToFloat();
    switch (ScreenEffectType(args[0].ToInt())) {
        case ScreenEffectType::None: return DisableImageEffect();
        case ScreenEffectType::WhiteScreen: return EnableWhiteScreen(a);
        case ScreenEffectType::RadialBlur: return EnableRadialBlur(a, b, c);
        case ScreenEffectType::Bloom: return EnableBloom(a, b);
        case ScreenEffectType::WaterWave: return EnableWaterWave(a);
    }
}

void EffectMgr::OnEnableReflectionTex(ValueList args) {
    if (mReflectionEffect && !args.empty()) mReflectionEffect->EnableRlectionTex(args[0].ToBool());
}

void EffectMgr::PlaySceneMaskEffect(float fadeInTime, float persistTime, float fadeOutTime) {
    if (mSceneMaskEffect) mSceneMaskEffect->Play(fadeInTime, persistTime, fadeOutTime);
}
void EffectMgr::StopSceneMaskEffect() {
    if (mSceneMaskEffect) mSceneMaskEffect->Stop();
}

// Speed of the game.

void EffectMgr::EnableBulletTime(float persistTime, float timeScale) {
    if (timeScale == 0) return;
    Time::scale = timeScale;
    if (persistTime <= 0) return;
    auto sequence = EffectHelper::CreateTween<SequenceTween>();
    sequence->AppendInterval(persistTime);
    sequence->AppendCallback(Bind<&EffectMgr::DelegateOnBulletTimeFinish>(this), {});
    EffectHelper::ExecuteTween(sequence);
    mIsBulletTime = true;
}
void EffectMgr::DelegateOnBulletTimeFinish(ValueList) {
    mIsBulletTime = false;
    Time::scale = 1;
}
void EffectMgr::SetTimeScale(float scale) { Time::scale = scale; }

}
