#include "effects/BaseEffect.h"

#include "components/VxListener.h"
#include "components/VxMaterial.h"
#include "components/VxModel.h"
#include "engine/Animation.h"
#include "engine/Animator.h"
#include "engine/TrailRenderer.h"

namespace Orvane {

BaseEffect::BaseEffect(std::string assetPath, bool isGroundEffect, bool isPartEffect, EffectType tag, int64_t id,
                       bool isLoadWait, int64_t entityID)
    : mAssetPath(std::move(assetPath)),
      mEntityId(entityID),
      mIsGroundEffect(isGroundEffect),
      mIsPartEffect(isPartEffect),
      mIsLoadWait(isLoadWait),
      mTag(tag) {
    set_id(id);
}
BaseEffect::~BaseEffect() = default;

void BaseEffect::InitComponent() {
    mModel = Make<EffectModel>();
    mModel->SetID(mEntityId);
    mListener = Make<VxListener>();
    mModel->AddEventListener(mListener.get());
    if (!mIsPartEffect) return;
    mMaterial = Make<VxMaterial>();
    mMaterial->AddEventListener(mListener.get());
}

void BaseEffect::Init() {}
void BaseEffect::Uninit() { VxObject::Uninit(); }
void BaseEffect::Loop() {}
void BaseEffect::SetActive(bool, bool) {}
void BaseEffect::Play() { mStatus = Status::Playing; }
void BaseEffect::Pause() {}
void BaseEffect::Continue() {}
void BaseEffect::Stop() { mStatus = Status::ToBeDestroyed; }
void BaseEffect::AdjustPosRot() {}

Transform* BaseEffect::transform() const { return mModel->transform(); }
Vector3 BaseEffect::position() const { return mModel->position(); }
void BaseEffect::CreateByPath(std::string path) { mModel->ChangeModelByPath(std::move(path), false); }
void BaseEffect::Scale(float scaleFactor) {
    if (transform()) mModel->SetScale(scaleFactor);
}
void BaseEffect::SetBindRole(bool bind) { mModel->SetBindRole(bind); }
void BaseEffect::SetInitialParent(Transform* parent) { mModel->SetInitialParent(parent); }
void BaseEffect::SetIntialTransform(const Vector3& pos, const Quaternion& rot) { mModel->SetIntialTransform(pos, rot); }
void BaseEffect::SetRotation(const Quaternion& rotation, bool isAnim, float rotateSpeed) {
    mModel->SetRotation(rotation, isAnim, rotateSpeed);
}
void BaseEffect::FaceToDirection(const Vector3& direction, bool isAnim, float rotateSpeed) {
    mModel->FaceToDir(direction, isAnim, rotateSpeed);
}

}
