#include "components/BaseEffect.h"

#include <cmath>

#include "components/MaterialPreset.h"
#include "components/VxListener.h"
#include "components/VxMaterial.h"
#include "components/VxModel.h"
#include "context/GlobalContext.h"
#include "context/SceneHelper.h"
#include "core/CommonHelper.h"
#include "core/LogHelper.h"
#include "engine/drawing/Camera.h"
#include "engine/motion/Animation.h"
#include "engine/motion/Animator.h"
#include "engine/system/Time.h"
#include "platform/PerformManager.h"

namespace Orvane {

namespace {
    constexpr float GROUND_DISTANCE = 10;    // greatest distance over which a ground effect is moved to the ground

    // Skips components that were destroyed.
    template <class T, class F> void ForEach(std::vector<Ref<T>>& components, F&& call) {
        for (auto& component : components)
            if (component) call(*component);
    }

    void CountShown(int change) {
        if (GlobalContext::performManager) GlobalContext::performManager->EffectChange(change > 0);
    }
}

BaseEffect::BaseEffect(bool isPartEffect) : mIsPartEffect(isPartEffect) {}
BaseEffect::~BaseEffect() = default;

void BaseEffect::InitComponent() {
    mModel = Make<EffectModel>();
    if (!mIsPartEffect) return;
    mListener = Make<VxListener>();
    mMaterial = Make<VxMaterial>();
    mModel->AddEventListener(mListener.get());
    mMaterial->AddEventListener(mListener.get());
}

void BaseEffect::Begin(const std::string& assetPath, bool isGroundEffect, EffectType tag, int64_t id,
                       int64_t entityID) {
    mAssetPath = assetPath;
    mIsGroundEffect = isGroundEffect;
    mTag = tag;
    mEntityId = entityID;
    mModel->SetID(entityID);
    set_id(id);
}

void BaseEffect::Init() {
    mModel->onArrived = Bind<&BaseEffect::OnArrived>(this);
    mModel->Create();
    if (mMaterial) {
        mListener->Create();
        mMaterial->Create();
    }
    if (!mIsLoadWait) CreateByPath(mAssetPath);
}

// Resets everything to the state before Begin; only the lists keep their memory.
void BaseEffect::Uninit() {
    ScaleParticleCount(PerformManager::HIGH);    // the object goes back to the cache with all its particles
    ForEach(mParticleSystems, [](ParticleSystem& system) { system.Clear(false); });
    mStatus = Status::Initializing;
    mLife = mDuration = 0;
    mInHide = mIsHeroEffect = mHasObject = mHasFailed = false;
    mModel->Destroy();
    if (mMaterial) {
        mListener->Destroy();
        mMaterial->Destroy();
    }
    mBindRoleType = EffectBindRoleType::None;
    mIsBillboard = mIsFacePoint = false;
    mLoadCount = LOAD_DELAY;
    mLoadTimes = 0;
    mTagID = mSceneEffectTagID = mLayer = 0;
    mFacePoint = mOffsetPos = {};
    mSelfRotation = {};
    mPosTransform = mRotTransform = {};
    mParticleSystems.clear();
    mAnimations.clear();
    mAnimators.clear();
    mMainAnimation = {};
    VxObject::Uninit();
    EndLife();
}

void BaseEffect::OnArrived(SceneObject* object) {
    if (!object) return OnLoadError();
    mHasObject = true;
    mParticleSystems.clear();
    mAnimations.clear();
    mAnimators.clear();
    object->EachComponent([this](Component& component) {
        if (auto* particles = dynamic_cast<ParticleSystem*>(&component)) mParticleSystems.push_back(particles);
        else if (auto* animation = dynamic_cast<Animation*>(&component)) mAnimations.push_back(animation);
        else if (auto* animator = dynamic_cast<Animator*>(&component)) mAnimators.push_back(animator);
    });
    mMainAnimation = {};
    mQuality = -1;
    GetParticleSystemInfos();
    ScaleParticleCount(GlobalContext::performManager ? GlobalContext::performManager->GetQuality()
                                                     : int32_t(PerformManager::HIGH));
    StickToFloor();
    if (mMaterial) {
        object->tag = "VxMaterial";    // the owner's VxMaterial ignores objects with this tag
        ShowXray();
    }
    if (IsDestory()) return;
    Play();
    if (mTag == EffectType::MOVE_PLAY) Pause();
}

// The hero is visible through walls, and so are part effects on the hero; on others they have plain materials.
void BaseEffect::ShowXray() {
    auto apply = [this](int32_t effectType, ValueList shaderTypes, ValueList args) {
        mMaterial->SetShaderTypeFilters(shaderTypes);
        mMaterial->SetMaterialEffect(effectType, args);
    };
    if (!mIsHeroEffect) {
        apply(MaterialPreset::Player, {ShaderType::Xray}, {});
        apply(MaterialPreset::CharacterTransparent, {ShaderType::TransparentXray}, {});
        return apply(MaterialPreset::CharacterCubemap, {ShaderType::VxCharacterCubemapXray}, {});
    }
    Value color = std::make_shared<Color>(0.05f, 0.82f, 0.93f, 0.5f);
    apply(MaterialPreset::Xray, {ShaderType::VxCharacter, ShaderType::VxPlayer}, {color, 2.0f, 10.0f, false, true});
    apply(MaterialPreset::Xray, {ShaderType::VxCharacterTransparent}, {color, 2.0f, 10.0f, true, true});
    apply(MaterialPreset::CharacterCubemapXray, {ShaderType::VxCharacterCubemap}, {color, 2.0f, 10.0f, true});
}

void BaseEffect::OnLoadError() {
    if (mIsLoadWait) return;
    mHasFailed = true;
    Pause();
    End();
}

void BaseEffect::LoadCheck() {
    if (!mIsLoadWait || transform() || SceneHelper::IsLowState()) return;
    if (mLoadCount >= 0) {
        --mLoadCount;
        return;
    }
    mLoadCount = LOAD_DELAY * ++mLoadTimes;
    CreateByPath(mAssetPath);
}

void BaseEffect::Loop() {
    if (IsLost()) return End();
    LoadCheck();
    if (!IsPlaying()) return;
    if (Transform* own = transform()) {
        Camera* camera = mIsBillboard ? GlobalContext::mainCamera() : nullptr;
        if (camera) FaceToDirection(camera->transform().position() - own->position());
        if (mIsFacePoint) FaceToDirection(mFacePoint - own->position());
        if (mLayer != 0) CommonHelper::SetGOLayer(own, mLayer);
        AdjustPosRot();
    }
    if (mDuration <= 0) return;
    mLife -= Time::delta();
    if (mLife > 0) return;
    Pause();
    End();
}

void BaseEffect::AdjustPosRot() {
    Transform* own = transform();
    bool isFollowing =
        mBindRoleType == EffectBindRoleType::PosHorizontalRot || mBindRoleType == EffectBindRoleType::Pos;
    if (!own || !isFollowing) return;
    if (mPosTransform && own->parent())
        mModel->SetPosition(mPosTransform->position() + own->parent()->TransformVector(mOffsetPos), true);
    if (mRotTransform) SetRotation(mRotTransform->rotation() * mSelfRotation);
}

void BaseEffect::Play() {
    if (mInHide || IsLost()) return;
    mStatus = Status::Playing;
    if (!transform()) return SetActive(true);    // OnArrived plays it, maybe at once
    SetActive(true);
    ForEach(mParticleSystems, [](ParticleSystem& system) {
        system.simulationSpeed = 1;
        system.time = 0;
        system.Play(false);
    });
    ForEach(mAnimations, [](Animation& animation) {
        for (auto& state : animation.states) state.speed = 1;
        animation.Stop();
        animation.Play();
    });
    ForEach(mAnimators, [](Animator& animator) {
        animator.speed = 1;
        animator.Play({}, 0, 0);
    });
}

void BaseEffect::Pause() {
    if (!IsPlaying()) return;
    ForEach(mParticleSystems, [](ParticleSystem& system) { system.Stop(false); });
    ForEach(mAnimations, [](Animation& animation) {
        for (auto& state : animation.states) state.speed = 0;
    });
    ForEach(mAnimators, [](Animator& animator) { animator.speed = 0; });
    mStatus = Status::Paused;
}

void BaseEffect::Continue() {
    if (mStatus != Status::Paused || mInHide) return;
    SetActive(true);
    ForEach(mParticleSystems, [](ParticleSystem& system) { system.Play(false); });
    ForEach(mAnimations, [](Animation& animation) {
        for (auto& state : animation.states) state.speed = 1;
    });
    ForEach(mAnimators, [](Animator& animator) { animator.speed = 1; });
    mStatus = Status::Playing;
}

void BaseEffect::Stop() {
    Pause();
    End();
}

void BaseEffect::SetActive(bool value, bool) {
    if (!transform()) {
        if (value) return CreateByPath(mAssetPath);
        if (std::exchange(mIsActive, false)) CountShown(-1);    // the object was destroyed
        return;
    }
    if (value == mIsActive) return;
    CountShown(value ? 1 : -1);
    mIsActive = value;
    mModel->SetVisible(value);
}

bool BaseEffect::IsLost() const {
    if (mHasFailed || (mHasObject && !transform())) return true;
    // It hangs on a model that went back to the cache.
    return GlobalContext::poolParent && HangsOn(GlobalContext::poolParent->transform);
}

bool BaseEffect::HangsOn(const Transform& root) const {
    const Transform* place = transform() ? transform() : mPosTransform.get();
    return place && place->IsChildOf(root);
}

void BaseEffect::PlayMotion(const std::string& animName) {
    if (!transform()) return;
    if (!mMainAnimation) mMainAnimation = transform()->object().GetComponent<Animation>();
    if (mMainAnimation && mMainAnimation->Play(animName)) mMainAnimation->PlayQueued(DEFIND_MOTION);
}

void BaseEffect::GetParticleSystemInfos() {
    mParticleSystemInfos.resize(mParticleSystems.size());
    for (size_t i = 0; i < mParticleSystems.size(); ++i) {
        const ParticleSystem& system = *mParticleSystems[i];
        ParticleSystemInfo& info = mParticleSystemInfos[i];
        info.emitRateOverTime = system.rateOverTimeMultiplier;
        info.emitRateOverDist = system.rateOverDistanceMultiplier;
        info.maxParticles = float(system.maxParticles);
        info.bursts = system.bursts;
    }
}

// Always calculated from the original values. A burst keeps at least one particle at every quality.
void BaseEffect::ScaleParticleCount(int32_t quality) {
    if (quality == mQuality || mParticleSystems.empty()) return;
    if (mParticleSystems.size() != mParticleSystemInfos.size())
        return LogHelper::Error("mParticleSystems.Length != mParticleSystemInfos.Length");
    float part = quality == PerformManager::LOW   ? PERCENTAGE_LOW
                 : quality == PerformManager::MID ? PERCENTAGE_MID
                                                  : PERCENTAGE_HIGH;
    auto scaled = [=](float count) { return int32_t(std::ceil(part * count)); };
    for (size_t i = 0; i < mParticleSystems.size(); ++i) {
        if (!mParticleSystems[i]) continue;
        ParticleSystem& system = *mParticleSystems[i];
        const ParticleSystemInfo& info = mParticleSystemInfos[i];
        system.maxParticles = scaled(info.maxParticles);
        system.rateOverTimeMultiplier = part * info.emitRateOverTime;
        system.rateOverDistanceMultiplier = part * info.emitRateOverDist;
        for (size_t j = 0; j < std::min(info.bursts.size(), system.bursts.size()); ++j) {
            system.bursts[j].min = scaled(float(info.bursts[j].min));
            system.bursts[j].max = scaled(float(info.bursts[j].max));
        }
    }
    mQuality = quality;
}

Transform* BaseEffect::transform() const { return mModel->transform(); }
Vector3 BaseEffect::position() const { return mModel->position(); }
void BaseEffect::CreateByPath(const std::string& path) { mModel->ChangeModelByPath(path, false); }
void BaseEffect::Scale(float scaleFactor) {
    if (transform()) mModel->SetScale(scaleFactor);
}
void BaseEffect::SetBindRole(bool bind) { mModel->SetBindRole(bind); }
void BaseEffect::SetInitialParent(Transform* parent) { mModel->SetInitialParent(parent); }
void BaseEffect::SetIntialTransform(const Vector3& pos, const Quaternion& rot) {
    mModel->SetIntialTransform(pos, rot);
    StickToFloor();
}
void BaseEffect::StickToFloor() {
    if (Transform* own = mIsGroundEffect ? transform() : nullptr)
        own->set_position(CommonHelper::GetGroundPosition(own->position(), GROUND_DISTANCE));
}
void BaseEffect::SetRotation(const Quaternion& rotation, bool isAnim, float rotateSpeed) {
    mModel->SetRotation(rotation, isAnim, rotateSpeed);
}
void BaseEffect::FaceToDirection(const Vector3& direction, bool isAnim, float rotateSpeed) {
    mModel->FaceToDir(direction, isAnim, rotateSpeed);
}

}
