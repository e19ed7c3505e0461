#pragma once
#include <cstdint>
#include <string>
#include <utility>
#include <vector>

#include "base/Task.h"
#include "engine/RenderTexture.h"

namespace Orvane {

class BaseTween;
class Camera;
class Material;
class Renderer;
class SceneObject;

inline namespace Effect {
    class PostEffect;

    enum class ScreenEffectType : int32_t {
        None,
        RadialBlur,
        GrayScale,
        BCS,    // brightness, contrast, saturation
        BrightGrayRadialBlur,
        BrokenGlass,
        GaussianBlur,
        HDR,
        Bloom,
        WaterWave
    };

    // Effects over the whole picture of the scene: the main camera draws into a texture, and a cover, a camera with a
    // surface that comes from a template, shows that between the scene and the interface. On dense screens the texture is
    // smaller than the screen; then the cover stays when an effect ends. It can also show the last picture, frozen.
    //
    // Each request replaces the one before. It shows at once, or as soon as the cover has loaded.
    class ScreenEffect : public Living {
    public:
        static constexpr float LOW_DPI = 240, MID_DPI = 300, HIGH_DPI = 360;    // up to there the texture is full-size
        static constexpr float MIN_RESOLUTION_RATIO = 0.6f;

        ScreenEffect();
        void Init();    // a scene has come: finds the camera of the interface
        void Uninit() { mEffectScripts.clear(); }
        void Loop();
        void Clear();    // the scene goes: the main camera draws to the screen again

        // `affectUI`: the interface's camera clears the screen, too.
        void EnableDummyImageEffect();    // the picture as it is
        void EnableBCS(float brightness, float contrast, float saturation, bool affectUI);
        void EnableRadialBlur(float sampleDist, float sampleStrength, bool affectUI);
        void EnableBloom(float factor, bool affectUI);
        void EnableHDR(float exposure, float whitePoint, bool affectUI);
        void EnableWaterWave(bool affectUI);
        void DisableImageEffect();
        // The last picture stays, and the main camera rests, whatever `hideMainCamera` says.
        void SetCustomEnable(bool enable, bool hideMainCamera);

        // Fades what the current effect is led by: the strength of a blur, the brightness. Nothing before the cover is there.
        void RunFadeTween(float fadeTime, bool isFadeIn);    // from 0 to its value, or back
        void RunFadeTween(float fadeTime, float fromValue, float toValue);
        void ClearMatTween();

        const Asset<RenderTexture>& GetRenderTexture() const { return mRenderTexture; }
        float GetResolutionRatio() const;    // the width of what the main camera draws into, by that of the screen
        static void GetRenderTextureSize(int32_t quality, int32_t& width,
                                         int32_t& height);    // of a screen of that size
        static float GetDeviceDPI();                          // 0: unknown
        ScreenEffectType curType() const { return mCurType; }

    private:
        using Values = std::vector<std::pair<const char*, float>>;
        void Enable(ScreenEffectType type, const char* shader, Values values, const char* fadeParam = nullptr);
        void EnableImageEffectCover(bool enable);
        void CreateRenderTexture(int32_t quality);
        Task<> CheckImageEffectCamera();
        Task<> HideMainCamera();
        void SaveAndSetCullingMask(uint32_t cullingMask);
        void RestoreCullingMask();
        Asset<Material> GetImageEffectMaterial();
        void ShowCover();
        void Show();

        Asset<RenderTexture> mRenderTexture;
        Ref<SceneObject> mCameraGO;    // the cover
        Ref<Renderer> mCoverRenderer;
        std::vector<std::pair<ScreenEffectType, Ref<PostEffect>>> mEffectScripts;    // on the cover's camera
        int32_t mLoadNumber = 0;                                                     // of the cover's last load
        bool mWaitLoad = false;

        ScreenEffectType mCurType = ScreenEffectType::None;
        const char* mCurShader;    // its path, and what it is given
        Values mCurValues;
        const char* mCurFadeParam = nullptr;
        float mBloomFactor = 0;
        bool mAffectUI = false;
        bool mCameraGOActive = false;    // the cover has to be on

        bool mCustomEnable = false;      // the picture is frozen, or about to be
        bool mHideMainCamera = false;    // it is
        uint32_t mPreCullingMask = 0;    // the main camera's, until then

        Ref<Camera> mUiCamera;
        std::vector<Ref<BaseTween>> mMatTweens;
        std::vector<std::string> mTweenMatParams;
        int32_t mCurQuality = 0;
        int32_t mCurScreenWidth = 0, mCurScreenHeight = 0;
    };
}

}
