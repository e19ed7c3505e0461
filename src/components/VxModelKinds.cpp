#include "components/VxListener.h"
#include "components/VxModel.h"
#include "core/CommonHelper.h"
#include "engine/drawing/ParticleSystem.h"
#include "engine/drawing/Renderer.h"
#include "engine/motion/Animation.h"

namespace Orvane {

void BulletModel::AfterCreateGameObject() {
    for (auto* particles : mOriginGameObject->GetComponentsInChildren<ParticleSystem>()) {
        particles->time = 0;    // it may come from the pool
        particles->Play(false);
    }
    for (auto* animation : mOriginGameObject->GetComponentsInChildren<Animation>()) animation->Play();
    SendEvent(ComEvent::MODEL_RENDER_EVENT, int64_t(0));
}

void BulletModel::UnInit() {
    if (mOriginGameObject) {
        for (auto* particles : mOriginGameObject->GetComponentsInChildren<ParticleSystem>()) particles->Stop();
        for (auto* animation : mOriginGameObject->GetComponentsInChildren<Animation>()) animation->Stop();
    }
    VxModel::UnInit();
}

void EffectModel::CollectComponent(bool) {
    if (!mOriginGameObject) return;
    mRenders.clear();
    mOriginGameObject->EachComponent([this](Component& component) {
        if (auto* renderer = dynamic_cast<Renderer*>(&component)) mRenders.push_back(renderer);
    });
    auto* animation = mOriginGameObject->GetComponent<Animation>();
    if (animation && !animation->enabled()) animation->set_enabled(true);
}

void EffectModel::UpdatePosRot() {
    if (!mTransform) return;
    mTransform->set_localPosition(mCurPos);
    mTransform->set_localRotation(mInitialRot);
}

void EffectModel::SetPosition(const Vector3& pos, bool isWorld) {
    if (mTransform) isWorld ? mTransform->set_position(pos) : mTransform->set_localPosition(pos);
    mCurPos = pos;
}

void EffectModel::UpdateLayer(int32_t) {
    if (mParentTrans && mTransform) CommonHelper::SetGOLayer(mTransform.get(), mParentTrans->object().layer());
}

void EffectModel::SetInitialParent(Transform* parent) {
    VxModel::SetInitialParent(parent);
    UpdateLayer(0);
}

void EffectModel::AfterCreateGameObject() {
    UpdateLayer(0);
    SendEvent(ComEvent::MODEL_RENDER_EVENT, int64_t(0));
}

void EffectModel::UnInit() {
    // The object goes back to the cache and must be visible for its next owner.
    for (auto& renderer : mRenders)
        if (renderer) renderer->set_enabled(true);
    if (mOriginGameObject) mOriginGameObject->SetActive(false);    // or its trails follow it to the cache's far place
    VxModel::UnInit();
    mInitialRot = {};
    mBindRole = false;
}

}
