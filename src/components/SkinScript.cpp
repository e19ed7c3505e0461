#include "components/SkinScript.h"

#include "components/SkinManager.h"
#include "engine/Camera.h"
#include "script/ScriptState.h"

namespace Orvane {

void RegisterSkinForScripts() {
    Class<SkinManager>("Orvane.SkinManager")
        .Method<&SkinManager::AddEntity>("AddEntity")
        .Method<&SkinManager::PlayAni>("PlayAni")
        .Method<&SkinManager::NextFrame>("NextFrame")
        .Method<&SkinManager::PrevFrame>("PrevFrame")
        .Method<&SkinManager::Recycle>("Recycle")
        .Method<&SkinManager::Reuse>("Reuse")
        .Method<&SkinManager::SetPersistModels>("SetPersistModels")
        .Method<&SkinManager::DrawMonster>("DrawMonster")
        .Method<&SkinManager::DoClean>("DoClean")
        .Method<&SkinManager::GetSkinObject>("GetSkinObject")
        .Method<&SkinManager::Register>("Register")
        .Method<As<GPUSkinningClip*(SkinObject*, const std::string&, float)>(&SkinManager::PlayAnimation)>(
            "PlayAnimation")
        .Method<As<void(int64_t, const std::string&, float)>(&SkinManager::PlayAnimation)>("PlayAnimation")
        .Method<&SkinManager::GetAnimation>("GetAnimation")
        .Method<As<GPUSkinningClip*(int32_t, int32_t) const>(&SkinManager::GetClip)>("GetClip")
        .Method<As<GPUSkinningClip*(int32_t, const std::string&) const>(&SkinManager::GetClip)>("GetClip")
        .Method<&SkinManager::SetAlphaEffect>("SetAlphaEffect")
        .Method<&SkinManager::SetRimEffect>("SetRimEffect")
        .Method<&SkinManager::RemoveEntity>("RemoveEntity")
        .Method<&SkinManager::UpdateMaterial>("UpdateMaterial")
        .Method<&SkinManager::ResetMaterial>("ResetMaterial")
        .Method<&SkinManager::DrawMonsterRT>("DrawMonsterRT")
        .Method<&SkinManager::RegisterCamera>("RegisterCamera")
        .Field<&SkinManager::onlyOne>("onlyOne")
        .Field<&SkinManager::motion>("motion")
        .Field<&SkinManager::shaderPropID_GPUSkinning_TextureMatrix>("shaderPropID_GPUSkinning_TextureMatrix")
        .Field<&SkinManager::shaderPropID_GPUSkinning_TextureSize_NumPixelsPerFrame>(
            "shaderPropID_GPUSkinning_TextureSize_NumPixelsPerFrame")
        .Field<&SkinManager::shaderPorpID_GPUSkinning_FrameIndex_PixelSegmentation>(
            "shaderPorpID_GPUSkinning_FrameIndex_PixelSegmentation")
        .Field<&SkinManager::shaderPorpID_GPUSkinning_FrameIndex_PixelSegmentation_Blend_CrossFade>(
            "shaderPorpID_GPUSkinning_FrameIndex_PixelSegmentation_Blend_CrossFade")
        .Field<&SkinManager::shaderPropID_GPURimColor>("shaderPropID_GPURimColor")
        .Field<&SkinManager::shaderPropID_GPURimPower>("shaderPropID_GPURimPower")
        .Field<&SkinManager::shaderPropID_GPURimIntensity>("shaderPropID_GPURimIntensity")
        .Field<&SkinManager::shaderPropID_GPUAlpha>("shaderPropID_GPUAlpha")
        .Field<&SkinManager::LimitMax>("LimitMax")
        .Field<&SkinManager::InvisibleMatrix>("InvisibleMatrix");
}

}
