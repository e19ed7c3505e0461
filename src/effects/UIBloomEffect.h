#pragma once
#include "base/Fields.h"
#include "base/Task.h"
#include "core/ResourceDefine.h"
#include "effects/PostEffect.h"

namespace Orvane {

class Camera;

inline namespace Effect {

    // What is bright glows, but only on objects whose shader has the tag "Bloom".
    class UIBloomEffect : public PostEffect {
    public:
        int32_t iterations = 3;
        float blurSpread = 0.3f;    // by which each iteration reaches farther, in pixels of the small picture
        int32_t downSample = 1;     // how often the picture is halved before
        float luminanceThreshold = 0.8f;
        Color bloomColor;

        UIBloomEffect() : PostEffect(ResourceDefine::postEffectUIBloomShader) {}
        void OnStart() override;
        void OnDestroy() override;
        void OnRenderImage(const Asset<RenderTexture>& source, const Asset<RenderTexture>& target) override;

        FIELDS(UIBloomEffect, iterations, blurSpread, downSample, luminanceThreshold, bloomColor)

    private:
        Task<> LoadShader(std::string shaderPath);

        Ref<Camera> mCamera;
        Asset<Shader> mBloomObjShader;    // of the mask
        bool mIsLoading = false;          // or it has loaded, or never will
    };

}

}
