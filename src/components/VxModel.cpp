#include "components/VxModel.h"

#include <cmath>

#include "components/VxListener.h"
#include "context/EventDispatcher.h"
#include "context/GlobalContext.h"
#include "core/CommonHelper.h"
#include "engine/drawing/SkinnedMeshRenderer.h"
#include "engine/drawing/TrailRenderer.h"
#include "engine/physics/NavAgent.h"
#include "engine/system/Time.h"

namespace Orvane {

namespace {
    constexpr float NO_LENGTH = 1e-10f;    // squared length below which a direction counts as zero

    bool IsSame(const Quaternion& a, const Quaternion& b) {
        return a.x == b.x && a.y == b.y && a.z == b.z && a.w == b.w;
    }

    // Makes `child` a child of `parent`, at its origin and with scale 1.
    void Hang(Transform& child, Transform* parent) {
        child.SetParent(parent, true);
        child.set_localPosition({});
        child.set_localRotation({});
        child.set_localScale({1, 1, 1});
    }
}

Vector3 VxModel::position() const { return mTransform ? mTransform->position() : mCurPos; }
Vector3 VxModel::forward() const { return mTransform ? Normalized(mTransform->forward()) : Vector3(); }
Quaternion VxModel::rotation() const { return mTransform ? mTransform->rotation() : Quaternion(); }
Vector3 VxModel::TransformDirection(const Vector3& dir) const {
    return mTransform ? mTransform->TransformDirection(dir) : Vector3();
}

Transform* VxModel::GetBone(EffectLocType effectType) const {
    switch (effectType) {
        case EffectLocType::Back: return mBackBoneTrans.get();
        case EffectLocType::Head: return mHeadBoneTrans.get();
        case EffectLocType::LeftHand: return mLeftHandBoneTrans.get();
        case EffectLocType::RightHand: return mRightHandBoneTrans.get();
        case EffectLocType::LeftWeapon: return mLeftWeaponTrans.get();
        case EffectLocType::RightWeapon: return mRightWeaponTrans.get();
        case EffectLocType::Hips: return mHipsBoneTrans.get();
        default: return transform();
    }
}

void VxModel::Init() {
    isUninit = false;
    AddEvent(ComEvent::LOAD_COMPLETE, Bind<&VxModel::LoadComplete>(this));
}

void VxModel::UnInit() {
    RemoveEvent(ComEvent::LOAD_COMPLETE, Bind<&VxModel::LoadComplete>(this));
    DestroyOriginGameObject();
    mOriginGOPrefabPath.clear();
    isUninit = true;
    mCurPos = {};
    isNeedFixRotation = false;
    rotateSpeed = 5;
    mLayer = 0;
    mShadowType = ShadowType::None;
    mIsVisible = true;
    mCloseShadow = false;
    mWaitSetScale = 0;
}

void VxModel::ChangeModelByPath(const std::string& path, bool isNeedGenerateMesh) {
    if (path.empty()) return;
    mWaitSetScale = 0;
    if (mTransform) {
        mCurPos = mTransform->position();
        mInitialRot = mTransform->rotation();
    }
    this->isNeedGenerateMesh = isNeedGenerateMesh;
    if (path == mOriginGOPrefabPath) return;
    DestroyOriginGameObject();
    mOriginGOPrefabPath = path;
    LoadOriginGameObject();
}

void VxModel::LoadOriginGameObject() {
    int32_t index = ++loadIndex;
    std::string path = mOriginGOPrefabPath;
    LoadGoInstance(path, Delegate<void(SceneObject*)>(
                             [this, path, index](SceneObject* go) { OnLoaded(go, path, index); }, life()));
}

void VxModel::DestroyOriginGameObject() {
    if (mOriginGameObject) SendEvent(ComEvent::MODEL_RELEASE_EVENT, int64_t(0));
    BeforeReturn();
    if (mOriginGameObject) DestroyObj(mOriginGOPrefabPath, mOriginGameObject.get());
    if (mShadowObj) DestroyObj(SHADOW_PATH, mShadowObj.get());
    mOriginGameObject = mShadowObj = {};
    mTransform = {};
    for (auto* point : {&mBackBoneTrans, &mHeadBoneTrans, &mLeftHandBoneTrans, &mRightHandBoneTrans, &mHipsBoneTrans,
                        &mLeftWeaponTrans, &mRightWeaponTrans})
        *point = {};
    mRender = {};
    mRenders.clear();
}

void VxModel::OnLoaded(SceneObject* go, const std::string& path, int32_t index) {
    if (index != loadIndex || isUninit) {
        if (go) DestroyObj(path, go);
        return;
    }
    if (!go) {
        GlobalContext::eventDispatcher->Execute(VxEventType::OnResourceLoadedError, int64_t(id()), path);
        SendEvent(ComEvent::LOAD_NULL_ERROR, int64_t(0));
        if (index == loadIndex && !isUninit) OnArrived(nullptr);
        return;
    }
    // A listener may ask for another model: then the rest is left out.
    auto isCurrent = [&] { return index == loadIndex && !isUninit && mOriginGameObject; };
    mOriginGameObject = go;
    mTransform = &go->transform;
    if (!go->activeSelf()) go->SetActive(true);
    UpdateLayer(mLayer);
    ValueList args;
    if (mListener) args.push_back(go);
    SendEvent(ComEvent::MODEL_CREATED_EVENT, args);
    if (!isCurrent()) return;
    if (mWaitSetScale != 0) SetScale(mWaitSetScale);
    UpdateParent();
    AfterCreateGameObject();
    if (!isCurrent()) return;
    UpdatePosRot();
    CollectComponent(false);
    CreateShadowImage();
    SetVisible(false);
    if (isCurrent()) SendEvent(ComEvent::MODEL_CHANGE_EVENT, args);
    if (isCurrent()) OnArrived(go);
}

bool VxModel::LoadComplete(std::string path) {
    if (path == mOriginGOPrefabPath) {
        if (!mOriginGameObject) LoadOriginGameObject();
        return true;
    }
    if (path == SHADOW_PATH) CreateShadowImage();
    return false;
}

void VxModel::SetInitialParent(Transform* parent) {
    mParentTrans = parent;
    UpdateParent();
}

void VxModel::UpdateParent() {
    if (!mTransform) return;
    if (!mParentTrans) return SetParent(mTransform.get());
    Vector3 scale = mTransform->localScale();
    Hang(*mTransform, mParentTrans.get());
    mTransform->set_localScale(scale);
}

void VxModel::UpdatePosRot() {
    if (!mTransform) return;
    auto* agent = mOriginGameObject->GetComponent<NavAgent>();
    bool isWalking = agent && agent->enabled();
    if (isWalking) agent->set_enabled(false);
    mTransform->set_position(mParentTrans ? mCurPos + mParentTrans->position() : mCurPos);
    mTransform->set_rotation(mInitialRot);
    if (isWalking) agent->set_enabled(true);
}

void VxModel::SetIntialTransform(const Vector3& pos, const Quaternion& rot) {
    mCurPos = pos;
    mInitialRot = rot;
    UpdatePosRot();
}

void VxModel::SetPosition(const Vector3& pos, bool) {
    if (mTransform) mTransform->set_position(pos);
    mCurPos = pos;
}

void VxModel::SetScale(float scaleFactor) {
    if (mTransform) mTransform->set_localScale(Vector3(scaleFactor));
    mWaitSetScale = mTransform ? 0 : scaleFactor;
}

void VxModel::SetRotation(const Quaternion& rotation, bool isAnim, float rotateSpeed) {
    mInitialRot = rotation;
    isNeedFixRotation = isAnim;
    if (isAnim) {
        targetRotation = rotation;
        this->rotateSpeed = rotateSpeed;
    } else if (mTransform) {
        mTransform->set_rotation(rotation);
    }
}

void VxModel::FaceToPoint(const Vector3& worldPoint, bool isAnim, float rotateSpeed) {
    if (!mTransform) return;
    Vector3 way = worldPoint - mTransform->position();
    way.y = 0;
    if (SqrLength(way) >= 0.01f) SetRotation(LookRotation(way), isAnim, rotateSpeed);
}

void VxModel::FaceToDir(const Vector3& uiDirection, bool isAnim, float rotateSpeed) {
    Vector3 way(uiDirection.x, 0, uiDirection.z);
    if (SqrLength(way) >= NO_LENGTH) SetRotation(LookRotation(way), isAnim, rotateSpeed);
}

void VxModel::Loop() {
    if (!isNeedFixRotation || !mTransform) return;
    Quaternion current = mTransform->rotation();
    if (IsSame(current, targetRotation)) {
        isNeedFixRotation = false;
        return;
    }
    float dot = std::abs(glm::dot(current, targetRotation));
    float angle = dot > 0.999999f ? 0 : 2 * std::acos(std::min(dot, 1.0f)) * DEGREES;
    float t = angle == 0 ? 1 : std::min(1.0f, rotateSpeed * Time::delta() / angle);
    // The shorter way round.
    Quaternion target = glm::dot(current, targetRotation) < 0 ? -targetRotation : targetRotation;
    Quaternion next = glm::normalize(current * (1 - t) + target * t);
    isNeedFixRotation = !IsSame(next, current);
    mTransform->set_rotation(next);
    mInitialRot = next;
}

void VxModel::CollectComponent(bool needHideWeaponEff) {
    if (mOriginGameObject) {
        mRender = mOriginGameObject->GetComponentInChildren<SkinnedMeshRenderer>();
        mRenders.clear();
        for (auto* renderer : mOriginGameObject->GetComponentsInChildren<Renderer>()) mRenders.push_back(renderer);
    }
    mBackBoneTrans = GenTransByBone("backBone", "Bip001 Spine");
    mHeadBoneTrans = GenTransByBone("headBone", "Bip001 Head");
    mLeftHandBoneTrans = GenTransByBone("leftHandBone", "Bip001 L Hand");
    mRightHandBoneTrans = GenTransByBone("rightHandBone", "Bip001 R Hand");
    mHipsBoneTrans = GenTransByBone("hipsBone", "Bip001 Hips");
    mLeftWeaponTrans = GenTransByBone("", "effect2");
    mRightWeaponTrans = GenTransByBone("", "effect1");
    for (auto* weapon : {&mLeftWeaponTrans, &mRightWeaponTrans})
        if (*weapon) (*weapon)->object().SetActive(!needHideWeaponEff);
}

void VxModel::UpdatePartState(bool active) {
    for (auto* point : {&mBackBoneTrans, &mHeadBoneTrans, &mLeftHandBoneTrans, &mRightHandBoneTrans, &mHipsBoneTrans,
                        &mLeftWeaponTrans, &mRightWeaponTrans})
        if (*point) (*point)->object().SetActive(active);
}

Transform* VxModel::GenTransByBone(const std::string& partName, const std::string& boneName) {
    Transform* root = GetBoneRootTransfrom();
    Transform* bone = root ? CommonHelper::FindChild(root, boneName) : nullptr;
    return bone && !partName.empty() ? HolderAt(*bone, partName) : bone;
}

Transform* VxModel::HolderAt(Transform& bone, const std::string& name) {
    if (Transform* known = bone.Find(name)) return known;
    SceneObject* holder = SceneObject::Create(name, &bone);
    holder->set_layer(bone.object().layer());
    return &holder->transform;
}

void VxModel::EnableRenderer(bool isShow) {
    for (auto& renderer : mRenders) {
        // An effect that hung on the model may have gone back to the cache, and on to another entity.
        if (!renderer || !mTransform || !renderer->transform().IsChildOf(*mTransform)) continue;
        if (auto* trail = isShow ? dynamic_cast<TrailRenderer*>(renderer.get()) : nullptr) {
            trail->Clear();    // otherwise the trail would begin where it was hidden
            trail->set_enabled(false);
        }
        renderer->set_enabled(isShow);
    }
}

bool VxModel::SetVisible(bool isShow) {
    if (!mOriginGameObject) return false;
    mIsVisible = isShow;
    EnableRenderer(isShow);
    SendEvent(ComEvent::MODEL_VISIBLE_EVENT, int64_t(isShow));
    return true;
}

void VxModel::UpdateLayer(int32_t layer) {
    if (layer <= 0) return;
    mLayer = layer;
    if (mTransform) CommonHelper::SetGOLayer(mTransform.get(), layer);
}

void VxModel::CreateShadowImage() {
    if (!mOriginGameObject) return;
    if (mRender && mShadowType != ShadowType::Light) {
        mRender->castsShadows = mRender->receivesShadows = false;
        mRender->usesLightProbes = mRender->usesReflectionProbes = mRender->skinnedMotionVectors = false;
    }
    if (mShadowType == ShadowType::Image && !mShadowObj)
        LoadGoInstance(SHADOW_PATH, Bind<&VxModel::OnShadowLoaded>(this), 0);
}

void VxModel::OnShadowLoaded(SceneObject* go) {
    if (!go) return;
    if (!mTransform || isUninit || mShadowObj) return DestroyObj(SHADOW_PATH, go);
    mShadowObj = go;
    go->SetActive(true);
    for (auto* renderer : go->GetComponentsInChildren<Renderer>())
        renderer->set_enabled(true);    // the former owner may have hidden them
    Hang(go->transform, mTransform.get());
}

void VxModel::SetShadowVisible(bool visible) {
    if (!mShadowObj) return;
    if (mCloseShadow || mIsShutDownShadow) visible = false;
    if (mShadowObj->activeSelf() == visible) return;
    mShadowObj->SetActive(visible);
    for (auto* renderer : mShadowObj->GetComponentsInChildren<Renderer>())
        renderer->set_enabled(true);    // they may have been hidden with those of the model
}

}
