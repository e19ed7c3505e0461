#pragma once
#include <vector>

#include "base/OrderedMap.h"
#include "components/VxComponent.h"
#include "data/KeyFrameType.h"

namespace Orvane {

class Animation;
class Animator;
class MotionPlayer;
struct AnimationState;
struct SkinObject;

// A moment of the motion that is playing.
struct KeyData {
    KeyFrameType type{};
    float time = 0;        // seconds from the start of the motion
    bool check = false;    // it has been told in this play-through
    int32_t index = -1;    // in its list of the action's row; -1: added one by one
};

// Plays the motions of an entity, and tells when their key frames, ends and breaks come (ComEvent). Behind it stands what
// the model has: a place in a crowd (SkinManager), a MotionPlayer, or an Animation.
class VxAnimation : public VxComponent {
public:
    VxAnimation() : VxComponent("animation") {}

    const std::string& motionName() const { return mMotionName; }
    float length() const { return mLength; }                              // seconds of the current play-through
    void set_alwaysActive(bool isAlways) { mAlwaysActive = isAlways; }    // it moves also out of sight
    virtual Task<> UpdateMotionData(std::string path, bool clearOld);
    virtual Task<> AddMixMotionFile(std::string path);
    virtual void ClearMixMotionFile() { mMixMotionPaths.clear(); }
    virtual void PlayExtraMotion(std::string path, std::string motionName, bool isCrossFade, int32_t loopCount);
    virtual void PlayMotion(std::string motionName, bool isCrossFade, int32_t loopCount);
    virtual bool IsHaveMotion(const std::string& motionName);
    virtual void ClearAnimation();
    virtual void AddKeyFrame(KeyFrameType type, float time, int32_t index);
    virtual void SetKeyData(const std::vector<KeyData>& list);    // copies them
    virtual void AppendMixMotion(std::string motionName);
    virtual void StopMixMotion();
    virtual void ChangeModel(int32_t modelId) { this->modelId = modelId; }    // for its place in a crowd
    virtual void SetWaitAndReplaceAnim(std::string waitMotion,
                                       std::string replaceMotion);    // once the motions are there

    float GetMotionLength(const std::string& name);                      // seconds; 0 without that motion
    bool OnUpdateOtherComponent(SceneObject* go, bool isModelChange);    // false: the object has an Animation
    bool LoadComplete(std::string path);

    void Init() override;
    void UnInit() override;
    void Loop() override;
    // Each file that has come is released when the component's life ends.
    Task<Asset<Template>> LoadGo(std::string path, int32_t priority,
                                 Delegate<void(Asset<Template>)> callback = {}) override;

protected:
    void OnUpdateComponent() override;
    void OnReleaseObject() override;

private:
    void OnModelVisible(int64_t isShown);
    void BindSkin(SceneObject& go);
    void Leave();    // the crowd
    Animator* FindAnimator(SceneObject& go) const;
    bool AddClips(Template& file);    // false: it has no motions for what plays them here
    void CheckPlayWaitMotion();
    bool CheckPlayEnd() const;
    bool IsLooping() const;
    AnimationState* CurrentState() const;    // null: none, or the model is in a crowd
    void TellMotionsReady();

    std::string mMotionName, mMixMotionName;    // playing, and on top of it
    float mLength = 0;
    float mProccess = 0;         // seconds of this play-through
    float mDurationTime = -1;    // seconds after which a motion ends that the model lacks; -1: none
    int32_t mLoopCount = 0;
    uint32_t mPlays = 0;    // motions begun so far
    bool mAlwaysActive = false;
    int32_t modelId = 0;
    std::vector<KeyData> mKeyDatas;
    std::string waitLoadMotion, waitLoadReplaceMotion;

    std::string mMotionPath;           // the file of the model's motions
    std::string mCurLoadMotionPath;    // whose motions are there
    std::string mExtraMotionPath;
    std::vector<std::string> mMixMotionPaths;
    OrderedMap<std::string, int32_t> mAniRefCountDic;    // how often each file has come

    Ref<SkinObject> mSkinObject;
    bool mIsModelShown = true;
    Ref<MotionPlayer> mMotionPlayer;
    Ref<Animation> mAnimation;
    Ref<AnimationState> mCurrState;    // of either
};

}
