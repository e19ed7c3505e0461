#pragma once
#include <string>
#include <vector>

#include "base/Value.h"
#include "base/Vector.h"
#include "components/VxEffect.h"
#include "core/VxObject.h"
#include "data/BuffConfig.h"
#include "engine/drawing/ParticleSystem.h"

namespace Orvane {

class Animation;
class Animator;
class EffectModel;
class VxListener;
class VxMaterial;

// Original values of a particle system, before ScaleParticleCount reduced them.
struct ParticleSystemInfo {
    float emitRateOverTime = 0, emitRateOverDist = 0;    // factors of its emission
    float maxParticles = 0;
    std::vector<ParticleSystem::Burst> bursts;
};

// One effect in the world: an object with particles, trails and motions, made from a row of "effect". A VxEffect calls
// Begin, Init, Play, then Loop in each frame, and Uninit once it has ended; afterwards the object is used for another
// effect.
class BaseEffect : public VxObject {
public:
    static constexpr int32_t LOAD_DELAY = 15;    // frames before a delayed load; each further attempt waits longer
    // Share of the particles at each picture quality.
    static constexpr float PERCENTAGE_HIGH = 1, PERCENTAGE_MID = 0.8f, PERCENTAGE_LOW = 0.6f;
    // Motion that is played after one that PlayMotion has started.
    static constexpr const char* DEFIND_MOTION = "stand_fight";

    enum class Status { Initializing, Playing, Paused, ToBeDestroyed };

    explicit BaseEffect(bool isPartEffect);
    ~BaseEffect() override;
    void Construct() { InitComponent(); }
    void Begin(const std::string& assetPath, bool isGroundEffect, EffectType tag, int64_t id, int64_t entityID);

    void Init() override;
    void Uninit() override;
    void Loop() override;
    void LateLoop() override {}
    // Shows or hides it; the first call with true also loads the object.
    void SetActive(bool value, bool isForce = false) override;
    virtual void InitComponent();

    void Play();        // starts it from the beginning; does nothing while its owner is hidden, or if IsLost()
    void Pause();       // stops new particles
    void Continue();    // does nothing while its owner is hidden
    void Stop();        // ends it
    bool IsPlaying() const { return mStatus == Status::Playing; }
    bool IsDestory() const { return mStatus == Status::ToBeDestroyed; }
    bool IsPartEffect() const { return mIsPartEffect; }
    // Its object, or what it hangs on, was destroyed or can't be loaded: it will never be visible again.
    bool IsLost() const;
    bool HangsOn(const Transform& root) const;    // true if it hangs below `root`, or will once its object is loaded
    void PlayMotion(const std::string& animName);
    void ScaleParticleCount(int32_t quality);    // a PerformManager::QualityType

    // The object.
    Transform* transform() const;    // null until it is loaded
    Vector3 position() const;
    void CreateByPath(const std::string& path);
    void Scale(float scaleFactor);    // does nothing until it is loaded
    void SetBindRole(bool bind);
    void SetInitialParent(Transform* parent);
    // Relative to the parent; a ground effect is then moved down to the ground.
    void SetIntialTransform(const Vector3& pos, const Quaternion& rot);
    void SetRotation(const Quaternion& rotation, bool isAnim = false, float rotateSpeed = 0);
    void FaceToDirection(const Vector3& direction, bool isAnim = false, float rotateSpeed = 0);
    void AdjustPosRot();    // moves it to the transforms that it follows

    int64_t entityId() const { return mEntityId; }    // id of its owner; 0: it belongs to the scene
    int32_t effectID() const { return mEffectID; }
    void set_effectID(int32_t id) { mEffectID = id; }
    int32_t sceneEffectTagID() const { return mSceneEffectTagID; }
    void SetSceneEffectTagID(int32_t tagID) { mSceneEffectTagID = tagID; }
    EffectType GetTag() const { return mTag; }
    int32_t GetTagID() const { return mTagID; }    // a number with which its owner finds it again
    void SetTagID(int32_t tagID) { mTagID = tagID; }
    void SetDuration(float duration) { mDuration = mLife = duration; }    // in seconds; 0: no limit
    void SetHide(bool isHidden) { mInHide = isHidden; }                   // whether its owner is hidden
    void SetSelfRotation(const Quaternion& rotation) { mSelfRotation = rotation; }
    void SetPosTranform(Transform* source) { mPosTransform = source; }
    void SetRotTranform(Transform* source) { mRotTransform = source; }
    void SetOffsetPos(const Vector3& offset) { mOffsetPos = offset; }    // relative to its parent
    void SetLayout(int32_t layer) { mLayer = layer; }    // layer of its object while it plays; 0: isn't changed
    void set_bindRoleType(EffectBindRoleType type) { mBindRoleType = type; }
    void set_isBillboard(bool isBillboard) { mIsBillboard = isBillboard; }
    void set_isFacePoint(bool isFacePoint) { mIsFacePoint = isFacePoint; }
    void set_facePoint(const Vector3& point) { mFacePoint = point; }
    void set_isHeroEffect(bool isHeroEffect) { mIsHeroEffect = isHeroEffect; }
    void set_isLoadWait(bool isLoadWait) { mIsLoadWait = isLoadWait; }

protected:
    std::shared_ptr<EffectModel> mModel;
    std::shared_ptr<VxMaterial> mMaterial;    // only for part effects, see IsPartEffect
    std::shared_ptr<VxListener> mListener;    // bus that connects the material with the model
    std::string mAssetPath;
    int64_t mEntityId = 0;
    Status mStatus = Status::Initializing;
    float mLife = 0, mDuration = 0;    // remaining seconds, and seconds in all
    int32_t mLoadCount = LOAD_DELAY;
    int32_t mLoadTimes = 0;
    bool mInHide = false;
    bool mIsGroundEffect = false;    // moved down to the ground when it is loaded
    bool mIsPartEffect = false;      // part of a figure's look, such as a glowing weapon
    bool mIsLoadWait = false;
    bool mIsBillboard = false, mIsFacePoint = false;
    bool mIsHeroEffect = false;
    EffectType mTag = EffectType::DEFAULT;
    int32_t mTagID = 0, mEffectID = 0, mSceneEffectTagID = 0;
    EffectBindRoleType mBindRoleType = EffectBindRoleType::None;
    Vector3 mFacePoint, mOffsetPos;
    Quaternion mSelfRotation;
    Ref<Transform> mPosTransform, mRotTransform;    // transforms whose position and rotation it follows
    int32_t mLayer = 0;
    std::vector<Ref<ParticleSystem>> mParticleSystems;
    std::vector<ParticleSystemInfo> mParticleSystemInfos;    // one for each element of mParticleSystems
    std::vector<Ref<Animation>> mAnimations;
    std::vector<Ref<Animator>> mAnimators;
    Ref<Animation> mMainAnimation;
    int32_t mQuality = -1;    // quality of the last ScaleParticleCount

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
    bool mHasObject = false;    // the object was loaded; transform() is null again if it was destroyed
    bool mHasFailed = false;    // the object can't be loaded
};

}
