#pragma once
#include "components/VxEffect.h"
#include "context/BaseMgr.h"
#include "effects/ReflectionEffect.h"
#include "effects/SceneMaskEffect.h"
#include "effects/ScreenEffect.h"

namespace Orvane {

class BaseTween;
class SequenceTween;

inline namespace Game {

    // Effects of the scene that belong to no entity: effects at a place, among them the mark of a touch on the ground;
    // effects over the whole picture; the mask. It is kept when the scene changes. Between OnUninit and the next OnInit
    // it has none of them, and requests do nothing.
    class EffectMgr : public BaseMgr {
    public:
        // First argument of the event OnSceneEffect; scripts use the numbers.
        enum class ScreenEffectType : int32_t { None = 0, WhiteScreen = 1, RadialBlur = 2, Bloom = 3, WaterWave = 4 };

        explicit EffectMgr(SceneManager& sceneMgr) : BaseMgr(sceneMgr, "EffectMgr") {}

        void OnInit() override;
        void OnUninit() override;
        void OnLoop() override;
        void OnLateLoop() override;
        void OnBefore() override { Clear(); }
        void OnAfter() override;

        // Effects at a place. `effectId` is a row of "effect"; the result is null without such a row. With `useCache`
        // an effect of this id that is still playing is moved here instead. If x, y and z of the rotation are 0, the
        // row's own rotation is used.
        BaseEffect* PlaySceneEffect(int32_t effectId, const Vector3& position, int32_t sceneEffectTagID, bool useCache,
                                    bool isLoadWait, const Quaternion& rotation);
        void RemoveSceneEffect(int32_t effectConfigId, int32_t sceneEffectTagId);
        void RemoveSceneEffect(int64_t effectObjId);
        void SetAllSceneEffectHide(bool hide);

        // Effects over the whole picture. Each lasts until the next one, or for the given seconds of real time. When
        // that time is over, the effect that is shown then ends, whichever it is.
        void DisableImageEffect();
        void EnableBCS(float brightness, float contrast, float saturation);
        void EnableRadialBlur(float sampleDist, float sampleStrength);
        void EnableBloom(float factor);
        void EnableWaterWave();
        void EnableHDR(float exposure, float whitePoint);
        void EnableWhiteScreen(float time);                                                  // 0: no time limit
        void EnableRadialBlur(float persistTime, float sampleDist, float sampleStrength);    // 0: no time limit
        void EnableBloom(float persistTime, float factor);
        void EnableWaterWave(float persistTime);
        void ScreenEffectFadeIn(float time);                             // fades the picture in from black
        void SetCustomScreenEffect(bool enable, bool hideMainCamera);    // enable: the picture stays as it is
        // The texture into which the scene is drawn; null: it is drawn to the screen.
        Asset<RenderTexture> GetRenderTexture() const;
        float GetResolutionRatio() const;

        void PlaySceneMaskEffect(float fadeInTime, float persistTime, float fadeOutTime);
        void StopSceneMaskEffect();

        // Slows the game down for this time; a scale of 0 does nothing.
        void EnableBulletTime(float persistTime, float timeScale);
        void SetTimeScale(float scale);

    private:
        static int32_t TOUCH_EFFECT();    // row of "effect" that marks a touch
        void Clear();

        void OnWhiteScreen(ValueList args);            // {float seconds}
        void OnRadialBlur(ValueList args);             // {float seconds, float distance, float strength}
        void OnTouchGround(ValueList args);            // {Vector3 point}
        void OnTouchStop(ValueList args);              // {}
        void OnSceneEffect(ValueList args);            // {ScreenEffectType, float, float, float}
        void OnEnableReflectionTex(ValueList args);    // {bool}

        // Called by the tweens.
        void DelegateScreenEffectFadeIn(ValueList args);    // {float seconds}
        void DelegateDisableImageEffect(ValueList args);
        void DeleageRunFadeInTween(ValueList args);     // {float seconds}
        void DeleageRunFadeOutTween(ValueList args);    // {float seconds}
        void DelegateOnBulletTimeFinish(ValueList args);
        void DisableAfter(float time);

        int64_t mTouchEffectId = 0;    // id of the mark that was shown last
        std::shared_ptr<VxEffect> mEffectCom;
        std::shared_ptr<ScreenEffect> mScreenEffect;
        std::shared_ptr<SceneMaskEffect> mSceneMaskEffect;
        std::shared_ptr<ReflectionEffect> mReflectionEffect;
        bool mIsBulletTime = false;    // the game is slowed down until a tween ends it
    };

}

}
