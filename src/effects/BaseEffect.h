#pragma once
#include <string>
#include <vector>

#include "base/Value.h"
#include "base/Vector.h"
#include "components/VxEffect.h"
#include "core/VxObject.h"
#include "data/BuffConfig.h"
#include "engine/ParticleSystem.h"

namespace Orvane {

class Animation;
class Animator;
class EffectModel;
class VxListener;
class VxMaterial;

// What a particle system was made with, before the quality took from it.
struct ParticleSystemInfo {
    float emitRateOverTime = 0, emitRateOverDist = 0;    // the multipliers of its emission
    float maxParticles = 0;
    std::vector<ParticleSystem::Burst> bursts;
};

// One effect in the world: an object of particles, trails and motions, made from a row of "effect". A VxEffect calls Begin,
// Init, Play and then Loop in each frame, and Uninit once it has ended; then another effect can begin in its place.
class BaseEffect : public VxObject {
public:
    static constexpr int32_t LOAD_DELAY = 15;    // loops before the first delayed load; each later one waits longer
    static constexpr float PERCENTAGE_HIGH = 1, PERCENTAGE_MID = 0.8f, PERCENTAGE_LOW = 0.6f;    // of the particles
    static constexpr const char* DEFIND_MOTION = "stand_fight";    // follows a motion that it was told to play

    enum class Status { Initializing, Playing, Paused, ToBeDestroyed };

    explicit BaseEffect(bool isPartEffect);
    ~BaseEffect() override;
    void Construct() { InitComponent(); }
    void Begin(const std::string& assetPath, bool isGroundEffect, EffectType tag, int64_t id, int64_t entityID);

    void Init() override;
    void Uninit() override;
    void Loop() override;
    void LateLoop() override {}
    void SetActive(bool value, bool isForce = false) override;    // the first time it also loads the object
    virtual void InitComponent();

    void Play();        // from the beginning; nothing while its owner is hidden, or when it is lost
    void Pause();       // no new particles
    void Continue();    // nothing while its owner is hidden
    void Stop();        // it has ended
    bool IsPlaying() const { return mStatus == Status::Playing; }
    bool IsDestory() const { return mStatus == Status::ToBeDestroyed; }
    bool IsPartEffect() const { return mIsPartEffect; }
    bool IsLost() const;    // its object, or what it hung on, is gone or can't be had: it never shows again
    bool HangsOn(const Transform& root) const;    // or will, once its object has come
    void PlayMotion(const std::string& animName);
    void ScaleParticleCount(int32_t quality);    // PerformManager::QualityType

    // Its object.
    Transform* transform() const;    // null before it is loaded
    Vector3 position() const;
    void CreateByPath(const std::string& path);
    void Scale(float scaleFactor);    // nothing before it is loaded
    void SetBindRole(bool bind);
    void SetInitialParent(Transform* parent);
    void SetIntialTransform(const Vector3& pos, const Quaternion& rot);    // below that parent; then onto the ground
    void SetRotation(const Quaternion& rotation, bool isAnim, float rotateSpeed);
    void FaceToDirection(const Vector3& direction, bool isAnim, float rotateSpeed);
    void AdjustPosRot();    // to the transforms that it follows

    int64_t entityId() const { return mEntityId; }    // of its owner; 0: of the scene
    int32_t effectID() const { return mEffectID; }
    void set_effectID(int32_t id) { mEffectID = id; }
    int32_t sceneEffectTagID() const { return mSceneEffectTagID; }
    void SetSceneEffectTagID(int32_t tagID) { mSceneEffectTagID = tagID; }
    EffectType GetTag() const { return mTag; }
    int32_t GetTagID() const { return mTagID; }    // a number of its owner's, to find it again
    void SetTagID(int32_t tagID) { mTagID = tagID; }
    void SetDuration(float duration) { mDuration = mLife = duration; }    // seconds; 0: no limit
    void SetHide(bool isHidden) { mInHide = isHidden; }                   // its owner is hidden
    void SetSelfRotation(const Quaternion& rotation) { mSelfRotation = rotation; }
    void SetPosTranform(Transform* source) { mPosTransform = source; }
    void SetRotTranform(Transform* source) { mRotTransform = source; }
    void SetOffsetPos(const Vector3& offset) { mOffsetPos = offset; }    // in the space of its parent
    void SetLayout(int32_t layer) { mLayer = layer; }                    // kept on its object while it plays; 0: none
    void set_bindRoleType(EffectBindRoleType type) { mBindRoleType = type; }
    void set_isBillboard(bool isBillboard) { mIsBillboard = isBillboard; }
    void set_isFacePoint(bool isFacePoint) { mIsFacePoint = isFacePoint; }
    void set_facePoint(const Vector3& point) { mFacePoint = point; }
    void set_isHeroEffect(bool isHeroEffect) { mIsHeroEffect = isHeroEffect; }
    void set_isLoadWait(bool isLoadWait) { mIsLoadWait = isLoadWait; }

protected:
    std::shared_ptr<EffectModel> mModel;
    std::shared_ptr<VxMaterial> mMaterial;    // of a part of a character's look; others have none
    std::shared_ptr<VxListener> mListener;    // by which the material hears of the model
    std::string mAssetPath;
    int64_t mEntityId = 0;
    Status mStatus = Status::Initializing;
    float mLife = 0, mDuration = 0;    // seconds that are left, and in all
    int32_t mLoadCount = LOAD_DELAY;
    int32_t mLoadTimes = 0;
    bool mInHide = false;
    bool mIsGroundEffect = false;    // put onto the ground when it is loaded
    bool mIsPartEffect = false;      // part of a character's look
    bool mIsLoadWait = false;
    bool mIsBillboard = false, mIsFacePoint = false;
    bool mIsHeroEffect = false;
    EffectType mTag = EffectType::DEFAULT;
    int32_t mTagID = 0, mEffectID = 0, mSceneEffectTagID = 0;
    EffectBindRoleType mBindRoleType = EffectBindRoleType::None;
    Vector3 mFacePoint, mOffsetPos;
    Quaternion mSelfRotation;
    Ref<Transform> mPosTransform, mRotTransform;    // what it follows
    int32_t mLayer = 0;
    std::vector<Ref<ParticleSystem>> mParticleSystems;
    std::vector<ParticleSystemInfo> mParticleSystemInfos;    // one for each
    std::vector<Ref<Animation>> mAnimations;
    std::vector<Ref<Animator>> mAnimators;
    Ref<Animation> mMainAnimation;
    int32_t mQuality = -1;    // of the last ScaleParticleCount

private:
    void OnArrived(SceneObject* object);
    void OnLoadError();
    void LoadCheck();
    void GetParticleSystemInfos();
    void ShowXray();
    void StickToFloor();
    void End() {
        SetActive(false);
        mStatus = Status::ToBeDestroyed;
    }
    bool mHasObject = false;    // it has arrived; transform() is null again once others have destroyed it
    bool mHasFailed = false;    // it can't be had
};

}
