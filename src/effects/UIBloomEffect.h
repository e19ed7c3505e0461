#pragma once
#include "base/Fields.h"
#include "base/Task.h"
#include "core/ResourceDefine.h"
#include "effects/PostEffect.h"

namespace Orvane {

class Camera;

inline namespace Effect {

    // Lets bright pixels glow, but only on objects whose shader has the tag "Bloom".
    class UIBloomEffect : public PostEffect {
    public:
        int32_t iterations = 3;
        float blurSpread = 0.3f;    // pixels of the small picture by which each iteration reaches farther
        int32_t downSample = 1;     // how often the picture is halved before it is blurred
        float luminanceThreshold = 0.8f;
        Color bloomColor;

        UIBloomEffect() : PostEffect(ResourceDefine::postEffectUIBloomShader) {}
        void OnAwake() override;
        void OnStart() override;
        void OnDestroy() override;
        void OnRenderImage(const Asset<RenderTexture>& source, const Asset<RenderTexture>& target) override;

        FIELDS(UIBloomEffect, iterations, blurSpread, downSample, luminanceThreshold, bloomColor)

    private:
        Task<> LoadShader(std::string shaderPath);

        Ref<Camera> mCamera;
        Asset<Shader> mBloomObjShader;    // shader that draws the glowing objects, as a mask
        bool mIsLoading = false;          // the shader is loading, is loaded, or can't be loaded
    };

}

}
