/*
 * Splits skinned instances over two groups by layer and passes calls that name an entity or model
 * to the first group with an answer. Init has to come first, since it makes the groups and looks
 * up the shader property ids. Loop then updates the groups, and every 180th call also releases
 * unused batches and expired spare objects. Two pools beside the groups hold those spares: Recycle
 * fills them, Reuse empties them, and SetPersistModels decides which models are persistent.
 */
#include "components/SkinManager.h"

#include <algorithm>

#include "context/EventDispatcher.h"
#include "context/GlobalContext.h"
#include "context/SceneHelper.h"
#include "core/GlobalConstant.h"
#include "engine/drawing/Camera.h"
#include "engine/physics/NavAgent.h"
#include "engine/system/Time.h"
#include "resources/ResourceHelper.h"

namespace Orvane {

namespace {
    // At 60 frames a second, 180 calls of Loop put 3 s between two clean-ups.
    constexpr int32_t LOOPS_TO_RELEASE = 180;
    // A lower bound: an expired spare stays, and Reuse may still take it, until the next
    // ReleaseUnused.
    constexpr double SPARE_TIME = 30;    // seconds
}

void SkinManager::Init() {
    const std::pair<int32_t*, const char*> names[] = {
        {&shaderPropID_GPUSkinning_TextureMatrix, "_GPUSkinning_TextureMatrix"},
        {&shaderPropID_GPUSkinning_TextureSize_NumPixelsPerFrame, "_GPUSkinning_TextureSize_NumPixelsPerFrame"},
        {&shaderPorpID_GPUSkinning_FrameIndex_PixelSegmentation, "_GPUSkinning_FrameIndex_PixelSegmentation"},
        {&shaderPorpID_GPUSkinning_FrameIndex_PixelSegmentation_Blend_CrossFade,
         "_GPUSkinning_FrameIndex_PixelSegmentation_Blend_CrossFade"},
        {&shaderPropID_GPURimColor, "_RimColor"},
        {&shaderPropID_GPURimPower, "_RimPower"},
        {&shaderPropID_GPURimIntensity, "_RimIntensity"},
        {&shaderPropID_GPUAlpha, "_Alpha"}};
    for (auto& [id, name] : names) *id = PropertyId(name).id;
    // Uninit cleans the groups but keeps them in the list, so a second Init without this would add
    // them twice.
    mSkinGroups.clear();
    mSkinGroups.emplace_back("MonsterRender", Layer("Entity"));
    mSkinGroups.emplace_back("MonsterRenderRT", Layer("ModelRT"));
    LimitMax = int32_t(CommandBuffer::MAX_INSTANCES);
    InvisibleMatrix = Trs(GlobalConstant::InVisiblePosition, {}, {});
    GlobalContext::eventDispatcher->Register(VxEventType::OnRoleRemove, Bind<&SkinManager::OnRoleRemove>(this));
    GlobalContext::eventDispatcher->Register(VxEventType::OnMainCameraUpdated,
                                             Bind<&SkinManager::OnMainCameraChanged>(this));
}

void SkinManager::Uninit() {
    DoClean();
    // At shutdown the dispatcher may be gone already; the batches are released before this check,
    // so that happens in both cases.
    if (!GlobalContext::eventDispatcher) return;
    GlobalContext::eventDispatcher->UnRegister(VxEventType::OnRoleRemove, Bind<&SkinManager::OnRoleRemove>(this));
    GlobalContext::eventDispatcher->UnRegister(VxEventType::OnMainCameraUpdated,
                                               Bind<&SkinManager::OnMainCameraChanged>(this));
}

void SkinManager::DoClean() {
    for (auto& group : mSkinGroups) group.DoClean();
}

void SkinManager::OnMainCameraChanged(ValueList) {
    for (auto& group : mSkinGroups) group.UpdateCamera();
}

void SkinManager::Loop() {
    for (auto& group : mSkinGroups) group.Update();
    if (++mReleaseCount < LOOPS_TO_RELEASE) return;
    mReleaseCount = 0;
    ReleaseUnused();
}

void SkinManager::ReleaseUnused() {
    mModels.clear();
    for (auto& group : mSkinGroups) group.AddModelsTo(mModels);
    // A model is released in all groups or in none: one group that still needs it keeps it in the
    // others too.
    for (int32_t model : mModels)
        if (std::ranges::all_of(mSkinGroups, [&](auto& group) { return group.CheckRelease(model); }))
            for (auto& group : mSkinGroups) group.ReleaseModelRes(model);
    for (auto& [model, spares] : mCommonPools)
        std::erase_if(spares, [](const ModelPair& spare) {
            // An object recycled at game time 100 has releaseTime 130 and goes in the first pass
            // at 130 or later. If it was destroyed in the meantime, just its entry is dropped.
            if (spare.releaseTime > Time::now()) return false;
            if (spare.gameObject) ResourceHelper::ReleaseGameObject(spare.gameObject.get());
            return true;
        });
    // Reuse can leave a model with an empty list. Persistent pools keep theirs, because the entry
    // itself marks the model as persistent.
    std::erase_if(mCommonPools, [](auto& pool) { return pool.second.empty(); });
}

// Asks the groups in order for the first answer that isn't null or false.
template <class F> auto SkinManager::FirstOf(F&& ask) const {
    // The search ends at the first answer, so an action such as SetAlphaEffect reaches no group
    // after the one that accepts it.
    for (auto& group : mSkinGroups)
        if (auto answer = ask(const_cast<SkinGroup&>(group))) return answer;
    // decltype doesn't run its operand, so this works without groups too; the result is nullptr
    // for a pointer and false for a bool.
    return decltype(ask(const_cast<SkinGroup&>(mSkinGroups[0])))();
}

SkinObject* SkinManager::Register(int64_t entity, int32_t model, SceneObject* target, int32_t layer) {
    SkinObject* made = FirstOf(
        [&](SkinGroup& group) { return group.layer() == layer ? group.Register(entity, model, target) : nullptr; });
    if (made) onlyOne = made;
    return made;
}

void SkinManager::RemoveEntity(int64_t entity) {
    FirstOf([&](SkinGroup& group) { return group.RemoveEntity(entity); });
}

SkinObject* SkinManager::GetSkinObject(int64_t entity) {
    return FirstOf([&](SkinGroup& group) { return group.GetSkinObject(entity); });
}

GPUSkinningClip* SkinManager::PlayAnimation(SkinObject* obj, const std::string& motion, float fadeLength) {
    return obj && obj->batch ? obj->batch->PlayAnimation(*obj, motion, fadeLength) : nullptr;
}

void SkinManager::PlayAnimation(int64_t entityId, const std::string& motion, float fade) {
    PlayAnimation(GetSkinObject(entityId), motion, fade);
}

GPUSkinningAnimation* SkinManager::GetAnimation(int32_t model) const {
    return FirstOf([&](SkinGroup& group) {
        auto* batch = group.Find(model);
        return batch ? batch->skin().anim.get() : nullptr;
    });
}

GPUSkinningClip* SkinManager::GetClip(int32_t model, int32_t clipIndex) const {
    auto* animation = GetAnimation(model);
    return animation ? animation->Clip(clipIndex) : nullptr;
}

GPUSkinningClip* SkinManager::GetClip(int32_t model, const std::string& motion) const {
    auto* animation = GetAnimation(model);
    return animation ? animation->Clip(animation->Find(motion)) : nullptr;
}

bool SkinManager::SetAlphaEffect(int64_t eid, float target, float duration) {
    return FirstOf([&](SkinGroup& group) { return group.SetAlphaEffect(eid, target, duration); });
}

bool SkinManager::SetRimEffect(int64_t eid, float r, float g, float b, float power, float intensity, float duration) {
    return FirstOf(
        [&](SkinGroup& group) { return group.SetRimEffect(eid, Color(r, g, b, 1), power, intensity, duration); });
}

void SkinManager::UpdateMaterial(int64_t entityId, int32_t propertyIndex, float value) {
    FirstOf([&](SkinGroup& group) { return group.UpdateMaterial(entityId, propertyIndex, value); });
}

void SkinManager::ResetMaterial(int64_t entityId) {
    FirstOf([&](SkinGroup& group) { return group.ResetMaterial(entityId); });
}

void SkinManager::DrawMonster(Camera* camera) {
    if (!camera) return;
    for (auto& group : mSkinGroups) group.DrawMonster(*camera);
}

void SkinManager::DrawMonsterRT() {
    // The list holds references that turn false when their camera is destroyed. This is the one
    // place where cameras leave it, as there is no call to unregister them.
    std::erase_if(mCameras, [](auto& camera) { return !camera; });
    for (size_t i = mCameras.size(); i-- > 0;) DrawMonster(mCameras[i].get());
}

void SkinManager::RegisterCamera(Camera* camera) { mCameras.push_back(camera); }

bool SkinManager::Recycle(int32_t model, SceneObject* object) {
    if (!object || !object->GetComponent<SkinComponent>()) return false;
    auto persistent = mPersistPools.find(model);
    if (persistent != mPersistPools.end()) persistent->second.push_back(object);
    else mCommonPools[model].push_back({object, Time::now() + SPARE_TIME});
    GlobalContext::AssignModelRoot(&object->transform);
    // Reuse undoes none of this: whoever takes the object has to switch its agent on and set its
    // parent and position.
    if (auto* agent = object->GetComponent<NavAgent>()) agent->set_enabled(false);
    object->transform.set_position(GlobalConstant::InVisiblePosition);
    return true;
}

SceneObject* SkinManager::Reuse(int32_t model) {
    auto takeFirst = [](auto& pools, int32_t key, auto toObject) -> SceneObject* {
        auto pool = pools.find(key);
        while (pool != pools.end() && !pool->second.empty()) {
            // Takes the oldest spare, in a copy because erase destroys the entry. Destroyed
            // objects are dropped on the way: from [gone, A, B] it returns A and leaves [B].
            Ref<SceneObject> object = toObject(pool->second.front());
            pool->second.erase(pool->second.begin());
            if (object) return object.get();
        }
        return nullptr;
    };
    if (auto* object = takeFirst(mPersistPools, model, [](auto& spare) { return spare; })) return object;
    // Also needed for persistent models: spares recycled before the model became persistent are
    // still in the common pool.
    return takeFirst(mCommonPools, model, [](auto& spare) { return spare.gameObject; });
}

std::vector<int32_t> SkinManager::SetPersistModels(std::vector<int32_t> models) {
    std::vector<int32_t> dropped;
    for (auto& [model, spares] : mPersistPools)
        if (std::ranges::find(models, model) == models.end()) dropped.push_back(model);
    // Erasing inside the loop above would invalidate its iterator.
    for (int32_t model : dropped) {
        for (auto& spare : mPersistPools[model])
            if (spare) ResourceHelper::ReleaseGameObject(spare.get());
        mPersistPools.erase(model);
    }
    // Makes an entry for new models and leaves existing ones as they are. With 1 and 2 persistent,
    // a call with {2, 3} returns {1}, keeps the spares of 2 and starts an empty pool for 3.
    for (int32_t model : models) mPersistPools[model];
    return dropped;
}

void SkinManager::AddEntity() {
    GlobalContext::modelParent = SceneObject::Find("Models");
    if (!GlobalContext::modelParent) {
        GlobalContext::modelParent = SceneObject::Create("Models");
        // Done before the scene is loaded, so that the root outlives the change of scenes.
        KeepAcrossScenes(GlobalContext::modelParent.get());
    }
    SceneHelper::LoadWithMonster(1109101);
    if (Camera::main()) return;
    auto* eye = SceneObject::Create("Main Camera");
    eye->tag = "MainCamera";
    eye->AddComponent<Camera>()->depth = 20;
}

void SkinManager::PlayAni() { PlayAnimation(onlyOne.get(), motion, 0); }
void SkinManager::NextFrame() { ++onlyOne->frame; }
void SkinManager::PrevFrame() { --onlyOne->frame; }

}
