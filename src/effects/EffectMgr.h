#pragma once
#include "components/VxEffect.h"
#include "effects/ReflectionEffect.h"
#include "effects/SceneMaskEffect.h"
#include "effects/ScreenEffect.h"
#include "scene/BaseMgr.h"

namespace Orvane {

class BaseTween;
class SequenceTween;

inline namespace Game {

    // What is seen in a scene and belongs to no entity: effects at a place, among them the mark of a touch on the ground;
    // effects over the whole picture, some of them for a time; the mask. It outlives a change of scene. Between OnUninit
    // and the next OnInit there are none, and requests do nothing.
    class EffectMgr : public BaseMgr {
    public:
        enum class ScreenEffectType : int32_t {
            None,
            WhiteScreen,
            RadialBlur,
            Bloom,
            WaterWave
        };    // of OnSceneEffect

        explicit EffectMgr(SceneManager& sceneMgr) : BaseMgr(sceneMgr, "EffectMgr") {}

        void OnInit() override;
        void OnUninit() override;
        void OnLoop() override;
        void OnLateLoop() override;
        void OnBefore() override { Clear(); }
        void OnAfter() override;

        // Effects at a place.
        // `effectId` is a row of "effect"; null when it has none. With `useCache` one of that id that still plays moves
        // here. A rotation without x, y and z leaves the row's own.
        BaseEffect* PlaySceneEffect(int32_t effectId, const Vector3& position, int32_t sceneEffectTagID, bool useCache,
                                    bool isLoadWait, const Quaternion& rotation);
        void RemoveSceneEffect(int32_t effectConfigId, int32_t sceneEffectTagId);
        void RemoveSceneEffect(int64_t effectObjId);
        void SetAllSceneEffectHide(bool hide);

        // Effects over the picture: until another one, or for so many seconds of real time. Those for a time end whatever
        // is shown then.
        void DisableImageEffect();
        void EnableBCS(float brightness, float contrast, float saturation);
        void EnableRadialBlur(float sampleDist, float sampleStrength);
        void EnableBloom(float factor);
        void EnableWaterWave();
        void EnableHDR(float exposure, float whitePoint);
        void EnableWhiteScreen(float time);                                                  // 0: stays
        void EnableRadialBlur(float persistTime, float sampleDist, float sampleStrength);    // 0: stays
        void EnableBloom(float persistTime, float factor);
        void EnableWaterWave(float persistTime);
        void ScreenEffectFadeIn(float time);                             // from black
        void SetCustomScreenEffect(bool enable, bool hideMainCamera);    // freezes the picture
        Asset<RenderTexture> GetRenderTexture() const;                   // of the scene; null: none
        float GetResolutionRatio() const;

        void PlaySceneMaskEffect(float fadeInTime, float persistTime, float fadeOutTime);
        void StopSceneMaskEffect();

        void EnableBulletTime(float persistTime, float timeScale);    // a scale of 0 changes nothing
        void SetTimeScale(float scale);

    private:
        static int32_t TOUCH_EFFECT();    // the row of "effect" that marks a touch
        void Clear();

        void OnWhiteScreen(ValueList args);            // {float seconds}
        void OnRadialBlur(ValueList args);             // {float seconds, float distance, float strength}
        void OnTouchGround(ValueList args);            // {Vector3 point}
        void OnTouchStop(ValueList args);              // {}
        void OnSceneEffect(ValueList args);            // {ScreenEffectType, float, float, float}
        void OnEnableReflectionTex(ValueList args);    // {bool}

        // Steps of the tweens.
        void DelegateScreenEffectFadeIn(ValueList args);    // {float seconds}
        void DelegateDisableImageEffect(ValueList args);
        void DeleageRunFadeInTween(ValueList args);     // {float seconds}
        void DeleageRunFadeOutTween(ValueList args);    // {float seconds}
        void DelegateOnBulletTimeFinish(ValueList args);
        void DisableAfter(float time);

        int64_t mTouchEffectId = 0;    // of the mark that was shown last
        std::shared_ptr<VxEffect> mEffectCom;
        std::shared_ptr<ScreenEffect> mScreenEffect;
        std::shared_ptr<SceneMaskEffect> mSceneMaskEffect;
        std::shared_ptr<ReflectionEffect> mReflectionEffect;
        bool mIsBulletTime = false;    // and a tween is to end it
    };

}

}
