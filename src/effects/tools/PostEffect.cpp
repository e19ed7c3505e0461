/*
 * Corrects the colours of a camera's picture and then blurs it radially. For each picture
 * DeterminEndPhase names the last usable step, and OnRenderImage chooses a plain copy, one pass or
 * two. The materials are made in OnStart, and a step without a material counts as switched off.
 */
#include "effects/tools/PostEffect.h"

#include "engine/drawing/Graphics.h"

namespace Orvane::Editor {

namespace {
    Asset<Material> MakeMaterial(const char* shaderName) {
        auto shader = Shader::Find(shaderName);
        return shader ? Make<Material>(shader) : Asset<Material>();
    }
}

void PostEffect::OnStart() {
    mMaterialBCS = MakeMaterial("Orvane/ImageEffect/EditorBCS");
    mMaterialRadialBlur = MakeMaterial("Orvane/ImageEffect/EditorRadialBlur");
}

PostEffect::PostEffectPhase PostEffect::DeterminEndPhase() const {
    // Tested from the last step backwards: with both usable the answer is RadialBlur, so the
    // caller must still check for BCS itself.
    if (enableRadialBlur && mMaterialRadialBlur) return PostEffectPhase::RadialBlur;
    return enableBCS && mMaterialBCS ? PostEffectPhase::BCS : PostEffectPhase::None;
}

void PostEffect::OnRenderImage(const Asset<RenderTexture>& source, const Asset<RenderTexture>& target) {
    switch (DeterminEndPhase()) {
        case PostEffectPhase::None: return Graphics::Blit(source, target);
        case PostEffectPhase::BCS: return ProcessPostEffectBCS(source, target);
        case PostEffectPhase::RadialBlur: break;
    }
    if (!enableBCS || !mMaterialBCS) return ProcessPostEffectRadialBlur(source, target);
    // Two passes need a picture in between, as large as the source. It is borrowed for this call
    // and may only be released once the blur has read it.
    auto changed = RenderTexture::GetTemporary(source->width(), source->height());
    ProcessPostEffectBCS(source, changed);
    ProcessPostEffectRadialBlur(changed, target);
    RenderTexture::ReleaseTemporary(changed);
}

void PostEffect::ProcessPostEffectBCS(const Asset<RenderTexture>& source, const Asset<RenderTexture>& target) {
    mMaterialBCS->SetFloat("_Brightness", brightness);
    mMaterialBCS->SetFloat("_Contrast", contrast);
    mMaterialBCS->SetFloat("_Saturation", saturation);
    Graphics::Blit(source, target, mMaterialBCS);
}

void PostEffect::ProcessPostEffectRadialBlur(const Asset<RenderTexture>& source, const Asset<RenderTexture>& target) {
    mMaterialRadialBlur->SetFloat("_SampleDist", sampleDist);
    mMaterialRadialBlur->SetFloat("_SampleStrength", sampleStrength);
    Graphics::Blit(source, target, mMaterialRadialBlur);
}

}
