#pragma once
#include <string>
#include <vector>

#include "base/Fields.h"
#include "engine/Behaviour.h"
#include "engine/Material.h"
#include "engine/RenderTexture.h"

namespace Orvane {

class Camera;

inline namespace Effect {

    struct RadialBlurParams {
        bool enable = false;
        float sampleDist = 0.5f, sampleStrength = 2;

        static RadialBlurParams Default() { return {}; }
        FIELDS(RadialBlurParams, enable, sampleDist, sampleStrength)
    };

    struct WaterWaveParams {
        bool enable = false;
        float distanceFactor = 40, timeFactor = 25,
              totalFactor = 0.7f;                    // how dense, how quick and how strong waves are
        float waveWidth = 0.4f, waveSpeed = 0.7f;    // in heights of the picture, and those a second
        Vector2 startPos{0.5f, 0.5f};                // from 0 to 1

        static WaterWaveParams Default() { return {}; }
        FIELDS(WaterWaveParams, enable, distanceFactor, timeFactor, totalFactor, waveWidth, waveSpeed, startPos)
    };

    struct BloomParams {
        bool enable = false;
        int32_t iterations = 2;    // how many smaller pictures the glow is spread over
        float startDownSampleScale = 0.25f, downSampleScale = 0.5f;    // of the first, and of each by the one before
        float threshold = 0.2f;                                        // what is darker doesn't glow
        float intensity = 0.8f;
        bool upSample = false;     // smoother: the small pictures are added to the large ones
        bool boxSample = false;    // smoother: each pixel is the mean of those around it

        static BloomParams Default() { return {}; }
        FIELDS(BloomParams, enable, iterations, startDownSampleScale, downSampleScale, threshold, intensity, upSample,
               boxSample)
    };

    // Blur, ripple and glow over the picture of its camera, all in one drawing. The objects whose shader has the tag "Bloom"
    // glow. A camera of the screen draws into a texture from here, which is then brought to the screen; one that has a
    // texture gets that reworked.
    class VxPostEffect : public Behaviour {
    public:
        RadialBlurParams radialBlurParams;
        WaterWaveParams waterWaveParams;
        BloomParams bloomParams;

        void EnableBloom(bool enable) { bloomParams.enable = enable; }
        bool IsAnyPostEffectEnabled() const {
            return radialBlurParams.enable || waterWaveParams.enable || bloomParams.enable;
        }
        // The camera draws into that one from now on; whoever gives it keeps it.
        void SetCameraRT(const Asset<RenderTexture>& texture);
        const Asset<RenderTexture>& cameraRT() const { return mCameraRT; }

        void OnEnable() override;
        void OnDisable() override;
        void OnDestroy() override { DestroyPrePassCamera(); }
        void OnPreRender() override;
        void OnPostRender() override;

        FIELDS(VxPostEffect, radialBlurParams, waterWaveParams, bloomParams)

    private:
        void GetOrCreateCameraRT();
        void DestroyCameraRT();
        void DestroyPrePassCamera();
        static Asset<Material> MakeMaterial(const char* shaderPath);
        void SetRadialBlur();
        void SetWaterWave();
        void SetBloom();

        Ref<Camera> mCamera, mPrePassCamera;
        Asset<RenderTexture> mCameraRT;
        Asset<Material> mMegaMat, mBloomMat;
        Asset<Shader> mBloomObjShader;
        double mWaveStartTime = 0;                          // of the game
        std::vector<Asset<RenderTexture>> mBloomTempRTs;    // while it draws: the large one first
        bool mIsBlitToScreen = true;
        bool mIsExternalRT = false;
    };

    class VxPostEffectShare : public VxPostEffect {};

}

}
