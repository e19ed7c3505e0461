#pragma once
#include "base/Fields.h"
#include "engine/drawing/Material.h"
#include "engine/objects/Behaviour.h"

namespace Orvane::Editor {

// Brightness, contrast, saturation and a radial blur for the picture of its camera, for previews.
class PostEffect : public Behaviour {
public:
    enum class PostEffectPhase : int32_t { None, BCS, RadialBlur };

    bool enableBCS = false, enableRadialBlur = false;
    float brightness = 1, contrast = 1, saturation = 1;
    float sampleDist = 0.6f, sampleStrength = 2;

    void OnStart() override;
    void OnRenderImage(const Asset<RenderTexture>& source, const Asset<RenderTexture>& target) override;
    PostEffectPhase DeterminEndPhase() const;    // the last phase that is switched on

    FIELDS(PostEffect, enableBCS, enableRadialBlur, brightness, contrast, saturation, sampleDist, sampleStrength)

private:
    void ProcessPostEffectBCS(const Asset<RenderTexture>& source, const Asset<RenderTexture>& target);
    void ProcessPostEffectRadialBlur(const Asset<RenderTexture>& source, const Asset<RenderTexture>& target);

    Asset<Material> mMaterialBCS, mMaterialRadialBlur;
};

}
