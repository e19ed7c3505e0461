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

// One event of the motion that is playing.
struct KeyData {
    KeyFrameType type{};
    float time = 0;        // seconds from the start of the motion
    bool check = false;    // it was posted in this play-through
    int32_t index = -1;    // index in its list of the action's row; -1: added with AddKeyFrame
};

// Plays the motions of an entity, and posts their key frames, ends and breaks (see ComEvent). What really plays them
// depends on the model: an instance in SkinManager, a MotionPlayer or an Animation.
class VxAnimation : public VxComponent {
public:
    VxAnimation() : VxComponent("animation") {}

    const std::string& motionName() const { return mMotionName; }
    float length() const { return mLength; }    // seconds of the current play-through
    // The model is animated also while no camera sees it.
    void set_alwaysActive(bool isAlways) { mAlwaysActive = isAlways; }
    virtual Task<> UpdateMotionData(std::string path, bool clearOld);
    virtual Task<> AddMixMotionFile(std::string path);
    virtual void ClearMixMotionFile() { mMixMotionPaths.clear(); }
    virtual void PlayExtraMotion(std::string path, std::string motionName, bool isCrossFade, int32_t loopCount);
    virtual void PlayMotion(std::string motionName, bool isCrossFade, int32_t loopCount);
    virtual bool IsHaveMotion(const std::string& motionName);
    virtual void ClearAnimation();
    virtual void AddKeyFrame(KeyFrameType type, float time, int32_t index);
    virtual void SetKeyData(const std::vector<KeyData>& list);    // the list is copied
    virtual void AppendMixMotion(std::string motionName);
    virtual void StopMixMotion();
    // Under this id it is registered with SkinManager.
    virtual void ChangeModel(int32_t modelId) { this->modelId = modelId; }
    // Played once the motions are loaded; replaceMotion if the model lacks waitMotion.
    virtual void SetWaitAndReplaceAnim(std::string waitMotion, std::string replaceMotion);

    float GetMotionLength(const std::string& name);                      // seconds; 0 without that motion
    bool OnUpdateOtherComponent(SceneObject* go, bool isModelChange);    // false if the object has an Animation
    bool LoadComplete(std::string path);

    void Init() override;
    void UnInit() override;
    void Loop() override;
    // Each loaded file is released when the component's life ends.
    Task<Asset<Template>> LoadGo(std::string path, int32_t priority,
                                 Delegate<void(Asset<Template>)> callback = {}) override;

protected:
    void OnUpdateComponent() override;
    void OnReleaseObject() override;

private:
    void OnModelVisible(int64_t isShown);
    void BindSkin(SceneObject& go);
    void CheckSkinLayer();    // the model may have got another layer
    void Leave();             // removes the instance from SkinManager
    Animator* FindAnimator(SceneObject& go) const;
    bool AddClips(Template& file);    // false if the file has no motions of the kind that the model plays
    void AddMixMotions();
    void CheckPlayWaitMotion();
    bool CheckPlayEnd() const;
    bool IsLooping() const;
    AnimationState* CurrentState() const;    // null: none, or SkinManager draws the model
    void TellMotionsReady();

    std::string mMotionName, mMixMotionName;    // the motion that plays, and the one that is blended into it
    float mLength = 0;
    float mProccess = 0;    // seconds of this play-through
    // For a motion that the model lacks: seconds after which it counts as ended; -1: the model has it.
    float mDurationTime = -1;
    int32_t mLoopCount = 0;
    uint32_t mPlays = 0;    // counts the motions that were started
    bool mAlwaysActive = false;
    int32_t modelId = 0;
    std::vector<KeyData> mKeyDatas;
    std::string waitLoadMotion, waitLoadReplaceMotion;

    std::string mMotionPath;           // the file of the model's motions
    std::string mCurLoadMotionPath;    // file whose motions the model has now
    std::string mExtraMotionPath;
    std::vector<std::string> mMixMotionPaths;
    OrderedMap<std::string, int32_t> mAniRefCountDic;    // how often each file was loaded; it is released as often

    Ref<SkinObject> mSkinObject;
    int32_t mSkinLayer = -1;    // layer for which SkinManager draws the model; -1: it doesn't
    bool mIsModelShown = true;
    Ref<MotionPlayer> mMotionPlayer;
    Ref<Animation> mAnimation;
    Ref<AnimationState> mCurrState;    // the playing state of mMotionPlayer or mAnimation
};

}
