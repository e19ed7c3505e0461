/*
 * Makes the instances, clips, pool and manager usable from scripts. RegisterSkinForScripts
 * describes each class by a chain of fields, properties and methods, and the small functions above
 * it adapt values that scripts see in another form, such as an enum as a number. The strings are
 * the names that scripts use, so changing one breaks those scripts, while a C++ member can be
 * renamed if its string stays.
 */
#include "components/SkinScript.h"

#include "components/SkinManager.h"
#include "engine/drawing/Camera.h"
#include "script/ScriptState.h"

namespace Orvane {

namespace {
    using SkinPool = ObjectPool<SkinComponentEx>;

    // Returns a shared owner, so a script can go on using a pool that SetPool has since replaced.
    std::shared_ptr<SkinPool> PoolOf(SkinManager* skins) { return skins->SkinPools; }
    void SetPool(SkinManager* skins, std::shared_ptr<SkinPool> pool) {
        // Null is ignored, so a script can't leave the manager without a pool.
        if (pool) skins->SkinPools = std::move(pool);
    }
    // The comparison's bool becomes 1 for Loop and 0 for each other mode.
    int32_t WrapModeOf(GPUSkinningClip* clip) { return clip->wrapMode == WrapMode::Loop; }
    std::vector<GPUSkinningClip*> ClipsOf(GPUSkinningAnimation* animation) {
        std::vector<GPUSkinningClip*> clips;
        // Clip answers null past the last index, which ends the loop: with 3 clips, indexes 0 to 2
        // are added and Clip(3) stops it. The list is built anew on each read of clips, so a
        // script should read it once before a loop.
        for (int32_t i = 0; auto* clip = animation->Clip(i); ++i) clips.push_back(clip);
        return clips;
    }
}

void RegisterSkinForScripts() {
    Class<GPUSkinningClip>("Orvane.GPUSkinningClip")
        .Field<&GPUSkinningClip::name>("name")
        .Field<&GPUSkinningClip::length>("length")
        .Property<&WrapModeOf>("wrapMode");    // 0: once, 1: loop
    Class<GPUSkinningAnimation>("Orvane.GPUSkinningAnimation").Property<&ClipsOf>("clips");
    // batch, the cross-fade and the effect aren't offered here. playingClip is worked out from
    // clipIndex on each read and is null without a batch.
    Class<SkinObject>("Orvane.SkinObject")
        .Field<&SkinObject::entityId>("entityId")
        .Field<&SkinObject::model>("model")
        .Field<&SkinObject::transform>("transform")
        .Field<&SkinObject::joints>("joints")
        .Field<&SkinObject::visible>("visible")
        .Property<&SkinObject::GetPlayingClip>("playingClip")
        .Field<&SkinObject::clipIndex>("clipIndex")
        .Field<&SkinObject::time>("time")
        .Field<&SkinObject::frame>("frame")
        .Field<&SkinObject::rimPower>("rimPower")
        .Field<&SkinObject::rimIntensity>("rimIntensity")
        .Field<&SkinObject::alpha>("alpha");
    Class<SkinPool>("Orvane.SkinPool")
        .Method<&SkinPool::Get>("Get")
        .Method<&SkinPool::Release>("Release")
        .Property<&SkinPool::countAll>("countAll")
        .Property<&SkinPool::countActive>("countActive")
        .Property<&SkinPool::countInactive>("countInactive");
    // As picks one overload by its full signature, const included, because the bare name would be
    // ambiguous. Both overloads then share a script name and the arguments decide: PlayAnimation
    // takes a SkinObject or an entity id first, GetClip an index or a motion name second. The
    // shader ids, LimitMax and InvisibleMatrix are static, so Field gets a plain address for them.
    // No value is read here, so this may run before Init fills them in.
    Class<SkinManager>("Orvane.SkinManager")
        .Method<&SkinManager::AddEntity>("AddEntity")
        .Method<&SkinManager::PlayAni>("PlayAni")
        .Method<&SkinManager::NextFrame>("NextFrame")
        .Method<&SkinManager::PrevFrame>("PrevFrame")
        .Method<&SkinManager::Recycle>("Recycle(model, object)")
        .Method<&SkinManager::Reuse>("Reuse")
        .Method<&SkinManager::SetPersistModels>("SetPersistModels")
        .Method<&SkinManager::DrawMonster>("DrawMonster")
        .Method<&SkinManager::DoClean>("DoClean")
        .Method<&SkinManager::GetSkinObject>("GetSkinObject")
        .Method<&SkinManager::Register>("Register(entity, model, target, layer)")
        .Method<As<GPUSkinningClip*(SkinObject*, const std::string&, float)>(&SkinManager::PlayAnimation)>(
            "PlayAnimation")
        .Method<As<void(int64_t, const std::string&, float)>(&SkinManager::PlayAnimation)>(
            "PlayAnimation(entityId, motion, fade)")
        .Method<&SkinManager::GetAnimation>("GetAnimation")
        .Method<As<GPUSkinningClip*(int32_t, int32_t) const>(&SkinManager::GetClip)>("GetClip(model, clipIndex)")
        .Method<As<GPUSkinningClip*(int32_t, const std::string&) const>(&SkinManager::GetClip)>(
            "GetClip(model, motion)")
        .Method<&SkinManager::SetAlphaEffect>("SetAlphaEffect(eid, target, duration)")
        .Method<&SkinManager::SetRimEffect>("SetRimEffect(eid, r, g, b, power, intensity, duration)")
        .Method<&SkinManager::RemoveEntity>("RemoveEntity")
        .Method<&SkinManager::UpdateMaterial>("UpdateMaterial(entityId, propertyIndex, value)")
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
        .Field<&SkinManager::InvisibleMatrix>("InvisibleMatrix")
        .Property<&PoolOf, &SetPool>("SkinPools");
}

}
