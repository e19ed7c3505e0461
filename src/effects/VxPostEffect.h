#pragma once
#include <string>
#include <vector>

#include "base/Fields.h"
#include "engine/drawing/Material.h"
#include "engine/drawing/RenderTexture.h"
#include "engine/objects/Behaviour.h"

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
        // Density, speed and strength of the ripples.
        float distanceFactor = 40, timeFactor = 25, totalFactor = 0.7f;
        float waveWidth = 0.4f, waveSpeed = 0.7f;    // in heights of the picture, and heights a second
        Vector2 startPos{0.5f, 0.5f};                // in the picture, from 0 to 1

        static WaterWaveParams Default() { return {}; }
        FIELDS(WaterWaveParams, enable, distanceFactor, timeFactor, totalFactor, waveWidth, waveSpeed, startPos)
    };

    struct BloomParams {
        bool enable = false;
        int32_t iterations = 2;    // number of smaller pictures that are added up to the glow
        // Size of the first picture relative to the camera's, and of each further one relative to the one before.
        float startDownSampleScale = 0.25f, downSampleScale = 0.5f;
        float threshold = 0.2f;    // brightness from which pixels glow
        float intensity = 0.8f;
        bool upSample = false;     // true: smoother, since the small pictures are added to the larger ones
        bool boxSample = false;    // true: smoother, since each pixel is the average of those around it

        static BloomParams Default() { return {}; }
        FIELDS(BloomParams, enable, iterations, startDownSampleScale, downSampleScale, threshold, intensity, upSample,
               boxSample)
    };

    // Radial blur, water wave and glow over the picture of its camera, drawn in one pass. Objects whose shader has the
    // tag "Bloom" glow. If the camera draws to the screen, it is given a texture, which is copied to the screen
    // afterwards; if it has a texture of its own, that one is changed.
    class VxPostEffect : public Behaviour {
    public:
        RadialBlurParams radialBlurParams;
        WaterWaveParams waterWaveParams;
        BloomParams bloomParams;

        void EnableBloom(bool enable) { bloomParams.enable = enable; }
        bool IsAnyPostEffectEnabled() const {
            return radialBlurParams.enable || waterWaveParams.enable || bloomParams.enable;
        }
        // The camera draws into this texture from now on. The caller keeps the texture.
        void SetCameraRT(const Asset<RenderTexture>& texture);
        const Asset<RenderTexture>& cameraRT() const { return mCameraRT; }

        void OnAwake() override;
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
        double mWaveStartTime = 0;    // game time in seconds
        // The smaller pictures, the largest first; only used while it draws.
        std::vector<Asset<RenderTexture>> mBloomTempRTs;
        bool mIsBloomLoaded = false;    // true also if the shader is missing, so that it is loaded once
        bool mIsBlitToScreen = true;
        bool mIsExternalRT = false;
    };

    class VxPostEffectShare : public VxPostEffect {};

}

}
