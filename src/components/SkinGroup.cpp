#include "components/SkinGroup.h"

#include "components/SkinManager.h"
#include "context/GlobalContext.h"
#include "core/LogHelper.h"
#include "core/MaterialTween.h"
#include "core/TweenManager.h"
#include "engine/system/Time.h"

namespace Orvane {

namespace {
    constexpr double KEEP_TIME = 28;    // seconds for which a batch without instances is kept
}

SkinComponentEx* SkinGroup::GetBatch(int32_t model, SceneObject& target) {
    auto found = mSkinInfos.find(model);
    if (found != mSkinInfos.end() && found->second->skin().mesh && found->second->anim()) return found->second.get();
    auto* skin = target.GetComponent<SkinComponent>();
    if (!skin || !skin->anim) return nullptr;
    if (skin->mesh) skin->mesh->Upload(true);
    if (found == mSkinInfos.end()) {
        found = mSkinInfos.emplace(model, GlobalContext::skinManager->SkinPools->Get()).first;
        found->second->Init(ShaderType::Default, mLayer, model);
    }
    // Again, since its bundle may have been unloaded meanwhile.
    found->second->Bind({skin->anim, skin->mesh, skin->material});
    return found->second.get();
}

SkinObject* SkinGroup::Register(int64_t entity, int32_t model, SceneObject* target) {
    if (!target || mEntitySkins.contains(entity)) return nullptr;
    SkinComponentEx* batch = GetBatch(model, *target);
    if (!batch) return nullptr;
    auto object = mObjectPool.Get();
    object->Reset();
    object->entityId = entity;
    object->model = model;
    object->transform = &target->transform;
    if (!batch->Add(object)) {
        mObjectPool.Release(object);
        return nullptr;
    }
    batch->releaseTime = 0;
    mEntitySkins[entity] = object;
    object->ConstructJoints(*batch->anim());
    if (batch->material()) object->TakeRim(*batch->material());
    return object.get();
}

bool SkinGroup::RemoveEntity(int64_t entity) {
    auto found = mEntitySkins.find(entity);
    if (found == mEntitySkins.end()) return false;
    auto object = found->second;
    mEntitySkins.erase(found);
    object->EndEffect();
    object->batch->Remove(*object);
    SkinComponentEx& batch = object->batch->GetExtra(ShaderType::Default);
    if (batch.TotalObjectCount() == 0) batch.releaseTime = Time::now() + KEEP_TIME;
    object->Reset();
    mObjectPool.Release(object);
    return true;
}

SkinObject* SkinGroup::FindObject(int64_t entity) const {
    auto found = mEntitySkins.find(entity);
    return found == mEntitySkins.end() ? nullptr : found->second.get();
}

SkinObject* SkinGroup::GetSkinObject(int64_t entity) const {
    SkinObject* object = FindObject(entity);
    if (!object || object->batch->type() == ShaderType::Default) return object;
    LogHelper::Error("can not find entity:" + std::to_string(entity));
    return nullptr;
}

const SkinComponentEx* SkinGroup::Find(int32_t model) const {
    auto found = mSkinInfos.find(model);
    return found == mSkinInfos.end() ? nullptr : found->second.get();
}

// Ends the instance's last effect first: otherwise its end would also end the new one.
void SkinGroup::Play(SkinObject& object, int32_t property, float from, float to, float duration, EaseType easeType) {
    object.EndEffect();
    auto tween =
        std::static_pointer_cast<GpuMaterialTween>(GlobalContext::tweenManager->CreateTween(TweenType::GpuMaterial));
    SkinManager* manager = GlobalContext::skinManager.get();
    tween->SetParam(object.entityId, property, from, to, duration, easeType);
    tween->onChanged = Bind<&SkinManager::UpdateMaterial>(manager);
    tween->onFinish = Bind<&SkinManager::ResetMaterial>(manager);
    object.effect = tween;
    object.runningEffect = tween.get();
    GlobalContext::tweenManager->ExecuteTween(tween);
}

bool SkinGroup::SetAlphaEffect(int64_t eid, float target, float duration) {
    SkinObject* object = FindObject(eid);
    if (!object) return false;
    SkinComponentEx& to = object->batch->GetExtra(ShaderType::PureTextureForceTransparent);
    if (object->batch != &to) object->batch->MoveObject(*object, to);
    object->alpha = 1;
    object->isFading = true;
    object->isFaded = false;
    Play(*object, SkinManager::shaderPropID_GPUAlpha, 1, target, duration, EaseType::OutCubic);
    return true;
}

bool SkinGroup::SetRimEffect(int64_t eid, const Color& color, float power, float intensity, float duration) {
    SkinObject* object = FindObject(eid);
    if (!object || object->isFading || object->isFaded) return false;    // an instance that fades doesn't flash
    SkinComponentEx& to = object->batch->GetExtra(ShaderType::Rim);
    if (object->batch != &to && !object->batch->MoveObject(*object, to)) return false;
    object->rimColor = color.ToVector();
    object->rimPower = power;
    object->rimIntensity = intensity;
    Play(*object, SkinManager::shaderPropID_GPURimIntensity, intensity, 0, duration, EaseType::Linear);
    return true;
}

bool SkinGroup::UpdateMaterial(int64_t entityId, int32_t propertyIndex, float value) {
    SkinObject* object = FindObject(entityId);
    if (!object) return false;
    if (propertyIndex == SkinManager::shaderPropID_GPURimIntensity) object->rimIntensity = value;
    else if (propertyIndex == SkinManager::shaderPropID_GPUAlpha) object->alpha = value;
    return true;
}

bool SkinGroup::ResetMaterial(int64_t entityId) {
    SkinObject* object = FindObject(entityId);
    if (!object) return false;
    object->EndEffect();
    if (std::exchange(object->isFading, false)) object->isFaded = object->alpha <= 0;
    SkinComponentEx& to = object->batch->GetExtra(ShaderType::Default);
    if (object->batch != &to) object->batch->MoveObject(*object, to);
    if (to.material()) object->TakeRim(*to.material());
    return true;
}

void SkinGroup::Update() {
    for (auto& [model, batch] : mSkinInfos) batch->Update();
}

void SkinGroup::DrawMonster(Camera& camera) {
    std::erase_if(mViews, [](const View& view) { return !view.camera; });
    auto view = std::find_if(mViews.begin(), mViews.end(), [&](auto& known) { return known.camera.get() == &camera; });
    if (view == mViews.end()) {
        view = mViews.insert(view, {&camera, Make<CommandBuffer>()});
        view->buffer->name = mName;
    }
    CommandBuffer& buffer = *view->buffer;
    buffer.Clear();
    camera.RemoveCommandBuffer(CameraEvent::BeforeTransparent, view->buffer);
    for (auto& [model, batch] : mSkinInfos) batch->Render(buffer, camera);
    if (!buffer.empty()) camera.AddCommandBuffer(CameraEvent::BeforeTransparent, view->buffer);
}

void SkinGroup::ClearViews() {
    for (auto& [camera, buffer] : mViews)
        if (camera) camera->RemoveCommandBuffer(CameraEvent::BeforeTransparent, buffer);
    mViews.clear();
}

void SkinGroup::UpdateCamera() {
    ClearViews();    // the old camera would go on drawing what it drew last
    for (auto& [model, batch] : mSkinInfos) batch->UpdateCamera();
}

void SkinGroup::DoClean() {
    ClearViews();
    while (!mEntitySkins.empty()) RemoveEntity(mEntitySkins.begin()->first);
    while (!mSkinInfos.empty()) ReleaseModelRes(mSkinInfos.begin()->first);
}

void SkinGroup::AddModelsTo(std::vector<int32_t>& models) const {
    for (auto& [model, batch] : mSkinInfos)
        if (std::find(models.begin(), models.end(), model) == models.end()) models.push_back(model);
}

bool SkinGroup::CheckRelease(int32_t model) {
    auto found = mSkinInfos.find(model);
    return found == mSkinInfos.end() || (found->second->releaseTime > 0 && found->second->releaseTime <= Time::now());
}

void SkinGroup::ReleaseModelRes(int32_t model) {
    auto found = mSkinInfos.find(model);
    if (found == mSkinInfos.end()) return;
    auto batch = found->second;
    mSkinInfos.erase(found);
    batch->Dispose();
    GlobalContext::skinManager->SkinPools->Release(batch);
}

}
