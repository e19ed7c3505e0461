#pragma once
#include <cstdint>
#include <string>
#include <utility>
#include <vector>

#include "base/Task.h"
#include "engine/drawing/RenderTexture.h"

namespace Orvane {

class BaseTween;
class Camera;
class Material;
class Renderer;
class SceneObject;

inline namespace Effect {
    class PostEffect;

    enum class ImageEffectType : int32_t {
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

    // Effects over the whole picture of the scene. The main camera draws into a texture, which a second camera, the
    // cover, shows between the scene and the widgets. The cover comes from a template. On dense screens the texture is
    // smaller than the screen; then the cover stays when an effect ends. It can also show a frozen picture. Each
    // request replaces the one before. An effect is shown at once, or as soon as the cover is loaded.
    class ScreenEffect : public Living {
    public:
        // Pixels an inch up to which the texture has the full size, by picture quality.
        static constexpr float LOW_DPI = 240, MID_DPI = 300, HIGH_DPI = 360;
        static constexpr float MIN_RESOLUTION_RATIO = 0.6f;

        ScreenEffect();
        void Init();    // called after a scene was loaded: finds the camera of the widgets
        void Uninit() { mEffectScripts.clear(); }
        void Loop();
        void Clear();    // called before the scene ends: the main camera draws to the screen again

        // `affectUI`: the widgets' camera also clears the screen.
        void EnableDummyImageEffect();    // shows the picture unchanged
        void EnableBCS(float brightness, float contrast, float saturation, bool affectUI);
        void EnableRadialBlur(float sampleDist, float sampleStrength, bool affectUI);
        void EnableBloom(float factor, bool affectUI);
        void EnableHDR(float exposure, float whitePoint, bool affectUI);
        void EnableWaterWave(bool affectUI);
        void DisableImageEffect();
        // Freezes the picture. `hideMainCamera` has no effect: the main camera always stops drawing meanwhile.
        void SetCustomEnable(bool enable, bool hideMainCamera);

        // Fades the main value of the current effect: the strength of a blur, the brightness. Does nothing until the
        // cover is loaded.
        void RunFadeTween(float fadeTime, bool isFadeIn);    // from 0 to the effect's value, or back
        void RunFadeTween(float fadeTime, float fromValue, float toValue);
        void ClearMatTween();

        const Asset<RenderTexture>& GetRenderTexture() const { return mRenderTexture; }
        float GetResolutionRatio() const;    // width of the texture, divided by that of the screen
        // `width` and `height` are those of the screen; afterwards they are those of the texture.
        static void GetRenderTextureSize(int32_t quality, int32_t& width, int32_t& height);
        static float GetDeviceDPI();    // 0: unknown

    private:
        using Values = std::vector<std::pair<const char*, float>>;
        void Enable(ImageEffectType type, const char* shader, Values values, const char* fadeParam = nullptr);
        void EnableImageEffectCover(bool enable);
        void CreateRenderTexture(int32_t quality);
        Task<> CheckImageEffectCamera();
        Task<> HideMainCamera();
        void SaveAndSetCullingMask(uint32_t cullingMask);
        void RestoreCullingMask();
        Asset<Material> GetImageEffectMaterial();
        void ShowCover();
        void Show();
        bool isBlackUntilCovered() const;
        void DrawBlack() const;

        Asset<RenderTexture> mRenderTexture;
        Ref<SceneObject> mCameraGO;    // the cover
        Ref<Renderer> mCoverRenderer;
        // The cover's components for effects that are components.
        std::vector<std::pair<ImageEffectType, Ref<PostEffect>>> mEffectScripts;
        int32_t mLoadNumber = 0;    // counts the loads of the cover; an older one is dropped
        bool mWaitLoad = false;

        ImageEffectType mCurType = ImageEffectType::None;
        const char* mCurShader;    // the shader's path, and its values
        Values mCurValues;
        const char* mCurFadeParam = nullptr;
        float mBloomFactor = 0;
        bool mAffectUI = false;
        bool mCameraGOActive = false;    // the cover must be shown

        bool mCustomEnable = false;      // the picture is frozen, or will be at the end of the frame
        bool mHideMainCamera = false;    // the picture is frozen and the main camera doesn't draw
        uint32_t mPreCullingMask = 0;    // the main camera's cullingMask before mHideMainCamera was set

        Ref<Camera> mUiCamera;
        std::vector<Ref<BaseTween>> mMatTweens;
        std::vector<std::string> mTweenMatParams;
        int32_t mCurQuality = 0;
        int32_t mCurScreenWidth = 0, mCurScreenHeight = 0;
    };
}

}
