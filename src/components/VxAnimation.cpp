#include "components/VxAnimation.h"

#include <algorithm>

#include "components/SkinManager.h"
#include "components/VxListener.h"
#include "context/GlobalContext.h"
#include "core/LogHelper.h"
#include "engine/motion/Animation.h"
#include "engine/motion/MotionPlayer.h"
#include "engine/system/Time.h"
#include "resources/ResourceHelper.h"

namespace Orvane {

namespace {
    constexpr float FADE_TIME = 0.3f;    // seconds

    bool WarnOfNoPath(const std::string& path) {
        if (path.empty()) LogHelper::Warning("VxAnimation motion path is null !!   please check the config !!");
        return path.empty();
    }

    int32_t SkinLayerOf(const SceneObject& go) { return go.layer() != 0 ? go.layer() : Layer("ModelRT"); }

    SceneObject* FindTagged(const Transform& from, std::string_view tag) {
        for (Transform* child : from.children()) {
            if (child->object().tag == tag) return &child->object();
            if (SceneObject* found = FindTagged(*child, tag)) return found;
        }
        return nullptr;
    }
}

void VxAnimation::Init() {
    AddEvent(ComEvent::LOAD_COMPLETE, Bind<&VxAnimation::LoadComplete>(this));
    AddEvent(ComEvent::MODEL_VISIBLE_EVENT, Bind<&VxAnimation::OnModelVisible>(this));
}

void VxAnimation::UnInit() {
    set_inHide(true);
    RemoveEvent(ComEvent::LOAD_COMPLETE, Bind<&VxAnimation::LoadComplete>(this));
    RemoveEvent(ComEvent::MODEL_VISIBLE_EVENT, Bind<&VxAnimation::OnModelVisible>(this));
    OnReleaseObject();
    for (auto& [path, count] : mAniRefCountDic)
        for (int32_t i = 0; i < count; ++i) ResourceHelper::Release(path);
    mAniRefCountDic.clear();
    mKeyDatas.clear();
    mMixMotionPaths.clear();
    for (auto* text :
         {&mExtraMotionPath, &mMotionPath, &mMotionName, &mMixMotionName, &waitLoadMotion, &waitLoadReplaceMotion})
        text->clear();
    mProccess = mLength = 0;
    mLoopCount = 0;
    mDurationTime = -1;
    mIsModelShown = true;
    mAlwaysActive = false;
}

Task<Asset<Template>> VxAnimation::LoadGo(std::string path, int32_t priority,
                                          Delegate<void(Asset<Template>)> callback) {
    Asset<Template> file = co_await VxComponent::LoadGo(path, priority);
    if (file) ++mAniRefCountDic[path];
    callback(file);
    co_return file;
}

// Choosing what plays the motions.

void VxAnimation::OnModelVisible(int64_t isShown) {
    mIsModelShown = isShown != 0;
    if (mSkinObject) mSkinObject->isHidden = !mIsModelShown;
}

void VxAnimation::BindSkin(SceneObject& go) {
    Leave();
    mSkinLayer = SkinLayerOf(go);
    mSkinObject = GlobalContext::skinManager->Register(id(), modelId, &go, mSkinLayer);
    if (mSkinObject) mSkinObject->isHidden = !mIsModelShown;
}

void VxAnimation::CheckSkinLayer() {
    if (mSkinLayer < 0 || !mOriginGameObject || SkinLayerOf(*mOriginGameObject) == mSkinLayer) return;
    int32_t clip = mSkinObject ? mSkinObject->clipIndex : -1;
    float time = mSkinObject ? mSkinObject->time : 0;
    BindSkin(*mOriginGameObject);
    if (!mSkinObject) return;
    mSkinObject->clipIndex = clip;    // the motion goes on
    mSkinObject->time = time;
}

void VxAnimation::Leave() {
    if (mSkinObject && GlobalContext::skinManager) GlobalContext::skinManager->RemoveEntity(mSkinObject->entityId);
    mSkinObject = {};
    mSkinLayer = -1;
}

Animator* VxAnimation::FindAnimator(SceneObject& go) const {
    Ref<Animator> known = mMotionPlayer ? mMotionPlayer->animator() : nullptr;
    // Only if it belongs to this model: a mount has an Animator of its own.
    if (known && known->transform().IsChildOf(go.transform)) return known.get();
    SceneObject* figure = FindTagged(go.transform, "Player");
    if (!figure) figure = &go.transform.GetChild(0)->object();
    Animator* animator = figure->GetComponent<Animator>();
    return animator ? animator : go.GetComponent<Animator>();
}

bool VxAnimation::OnUpdateOtherComponent(SceneObject* go, bool isModelChange) {
    if (!go) return true;
    mOriginGameObject = go;
    mTransform = &go->transform;
    if (go->GetComponent<SkinComponent>()) return BindSkin(*go), true;
    Leave();
    mAnimation = go->GetComponent<Animation>();
    if (mAnimation || go->transform.childCount() == 0) return false;
    Animator* animator = FindAnimator(*go);
    if (!animator) return false;
    if (isModelChange) mMotionPlayer = {};
    if (!mMotionPlayer) mMotionPlayer = go->GetOrAddComponent<MotionPlayer>();
    if (!mMotionPlayer->animator() || isModelChange) mMotionPlayer->set_animator(animator);
    mMotionPlayer->set_enabled(true);
    if (mAlwaysActive) animator->cullingMode = CullingMode::AlwaysAnimate;
    animator->set_enabled(true);
    animator->Rebind();
    return true;
}

void VxAnimation::OnUpdateComponent() {
    mMotionPlayer = {};
    mCurrState = {};
    if (!OnUpdateOtherComponent(mOriginGameObject.get(), false)) {
        mMotionPlayer = {};
        mAnimation = mOriginGameObject->GetOrAddComponent<Animation>();
        mAnimation->set_enabled(true);
        mAnimation->cullingType = inView() ? CullingMode::AlwaysAnimate : CullingMode::BasedOnRenderers;
    }
    Life life = this->life();
    if (!mMotionPath.empty()) ClearAnimation();    // otherwise it plays the model's own motions
    UpdateMotionData(mMotionPath, true);
    if (life.IsOver() || mSkinObject) return;
    AddMixMotions();
    if (!mAnimation) return;
    PlayMotion(mMotionName, false, 1);
    if (!mExtraMotionPath.empty()) PlayExtraMotion(mExtraMotionPath, mMotionName, true, 0);
}

// The object goes back to the cache: motions that were added for this entity are removed, since their files may be
// unloaded.
void VxAnimation::OnReleaseObject() {
    Leave();
    if (!mMotionPath.empty()) ClearAnimation();
    if (mAnimation) mAnimation->cullingType = CullingMode::BasedOnRenderers;
    if (mMotionPlayer) {
        mMotionPlayer->Stop();
        while (!mMotionPlayer->states.empty()) mMotionPlayer->Destroy(std::string(mMotionPlayer->states.front().name));
    }
    mAnimation = {};
    mMotionPlayer = {};
    mCurrState = {};
    mCurLoadMotionPath.clear();
}

// Loading motions, and playing them.

void VxAnimation::TellMotionsReady() { SendEvent(ComEvent::MOTION_LOAD_COMPELTE, int64_t(1)); }

Task<> VxAnimation::UpdateMotionData(std::string path, bool clearOld) {
    mMotionPath = path;
    if (path.empty()) mCurLoadMotionPath.clear();
    else if (!mSkinObject) {
        if (!mAnimation && !mMotionPlayer) co_return;    // there is no model yet
        if (mAnimation) mAnimation->Stop();
        if (!mAnimation || path != mCurLoadMotionPath || mAnimation->states.empty()) {
            if (clearOld && mAnimation && !mCurLoadMotionPath.empty()) {
                ClearAnimation();
                AddMixMotions();
            }
            Ref<SceneObject> object = mOriginGameObject;
            Asset<Template> file = co_await LoadGo(path, 0);
            // Another file was asked for, or the model has changed.
            if (path != mMotionPath || !object || object != mOriginGameObject) co_return;
            if (file && AddClips(*file)) mCurLoadMotionPath = path;
        }
    }
    Life life = this->life();
    CheckPlayWaitMotion();
    if (!life.IsOver()) TellMotionsReady();
}

bool VxAnimation::AddClips(Template& file) {
    if (mAnimation) {
        auto* from = file.root().GetComponent<Animation>();
        if (!from) return false;
        for (auto& state : from->states) {
            if (state.clip) mAnimation->AddClip(state.clip, state.clip->name);
            else LogHelper::Error("clip is null:objName:" + mOriginGameObject->name + " aniName:" + state.name);
        }
        return true;
    }
    auto* from = file.root().GetComponent<Animator>();
    if (!mMotionPlayer || !from || !from->controller()) return false;
    for (auto& clip : from->controller()->clips) mMotionPlayer->Create(clip);
    return true;
}

Task<> VxAnimation::AddMixMotionFile(std::string path) {
    if (WarnOfNoPath(path)) co_return;
    if (std::ranges::find(mMixMotionPaths, path) == mMixMotionPaths.end()) mMixMotionPaths.push_back(path);
    Asset<Template> file = co_await LoadGo(path, 0);
    if (!file || !AddClips(*file)) co_return;
    if (!mMixMotionName.empty()) AppendMixMotion(mMixMotionName);
    if (!mMotionName.empty()) PlayMotion(mMotionName, false, 1);
}

void VxAnimation::AddMixMotions() {
    for (auto& path : std::vector(mMixMotionPaths)) AddMixMotionFile(path);
}

bool VxAnimation::LoadComplete(std::string path) {
    if (path == mMotionPath) UpdateMotionData(path, false);
    else if (std::ranges::find(mMixMotionPaths, path) != mMixMotionPaths.end()) {
        AddMixMotionFile(path);
        std::erase(mMixMotionPaths, path);
    } else if (path == mExtraMotionPath) PlayExtraMotion(mExtraMotionPath, mMotionName, false, 1);
    else return false;
    return true;
}

void VxAnimation::ClearAnimation() {
    if (!mAnimation) return;
    mAnimation->Stop();
    while (!mAnimation->states.empty()) mAnimation->RemoveClip(std::string(mAnimation->states.front().name));
    mCurLoadMotionPath.clear();
}

void VxAnimation::SetWaitAndReplaceAnim(std::string waitMotion, std::string replaceMotion) {
    waitLoadMotion = std::move(waitMotion);
    waitLoadReplaceMotion = std::move(replaceMotion);
}

void VxAnimation::CheckPlayWaitMotion() {
    std::string wait = std::exchange(waitLoadMotion, {}), replace = std::exchange(waitLoadReplaceMotion, {});
    if (wait.empty()) wait = mMotionName;
    else if (!IsHaveMotion(wait) && !replace.empty() && IsHaveMotion(replace)) wait = replace;
    PlayMotion(wait, false, 1);    // one that the model lacks ends after a second
}

bool VxAnimation::IsHaveMotion(const std::string& motionName) {
    if (mSkinObject) return mSkinObject->batch->anim() && mSkinObject->batch->anim()->Find(motionName) >= 0;
    if (mMotionPlayer && mMotionPlayer->Find(motionName)) return true;
    return mAnimation && !motionName.empty() && mAnimation->Find(motionName);
}

float VxAnimation::GetMotionLength(const std::string& name) {
    if (mSkinObject && IsHaveMotion(name)) {
        auto* animation = mSkinObject->batch->anim();
        return animation->Clip(animation->Find(name))->length;
    }
    if (auto* state = mMotionPlayer ? mMotionPlayer->Find(name) : nullptr) return state->length();
    auto* state = mAnimation && !name.empty() ? mAnimation->Find(name) : nullptr;
    return state ? state->length() : 0;
}

void VxAnimation::PlayMotion(std::string motionName, bool isCrossFade, int32_t loopCount) {
    if (motionName.empty()) return;
    if (!mMotionName.empty() && mMotionName != motionName && !CheckPlayEnd()) {
        Life life = this->life();
        SendEvent(ComEvent::MOTION_BREAK_EVENT, std::string(mMotionName));
        if (life.IsOver()) return;
    }
    mMotionName = motionName;
    ++mPlays;
    float fadeTime = isCrossFade ? FADE_TIME : 0;
    if (mSkinObject) {
        auto* clip = GlobalContext::skinManager->PlayAnimation(mSkinObject.get(), motionName, fadeTime);
        if (!clip) {
            if (!mSkinObject->GetPlayingClip()) mDurationTime = 1;
            return;
        }
        mProccess = 0;
        mLoopCount = loopCount;
        mDurationTime = -1;
        mLength = clip->length;
        return;
    }
    if (!mAnimation && !mMotionPlayer) return;
    AnimationState* state = mAnimation ? mAnimation->Find(motionName) : mMotionPlayer->Find(motionName);
    if (!state || (!mAnimation && !state->clip)) {
        mDurationTime = 1;
        return;
    }
    mDurationTime = -1;
    mLoopCount = loopCount;
    mLength = state->length() * float(mLoopCount);
    mProccess = 0;
    mCurrState = state;
    if (mAnimation) {
        mAnimation->Stop(motionName);
        mAnimation->CrossFade(motionName, fadeTime);
    } else {
        mMotionPlayer->Stop();
        mMotionPlayer->Play(state, fadeTime);
    }
}

void VxAnimation::PlayExtraMotion(std::string path, std::string motionName, bool isCrossFade, int32_t loopCount) {
    if (WarnOfNoPath(path) || motionName.empty()) return;
    mMotionName = motionName;
    mExtraMotionPath = path;
    if (loopCount > 0) mLoopCount = loopCount;
    if (!IsHaveMotion(motionName)) AddMixMotionFile(path);
    PlayMotion(motionName, isCrossFade, loopCount);
}

void VxAnimation::AppendMixMotion(std::string motionName) {
    mMixMotionName = motionName;
    if (!mAnimation) return;
    mAnimation->Rewind(motionName);
    mAnimation->CrossFade(motionName, FADE_TIME);
}

void VxAnimation::StopMixMotion() {
    if (!mAnimation || mMixMotionName.empty()) return;
    mAnimation->Stop(mMixMotionName);
    mMixMotionName.clear();
}

// Key frames, and the end of a motion.

void VxAnimation::AddKeyFrame(KeyFrameType type, float time, int32_t index) {
    mKeyDatas.push_back({type, time, false, index});
}

void VxAnimation::SetKeyData(const std::vector<KeyData>& list) {
    mKeyDatas = list;
    mProccess = 0;
}

AnimationState* VxAnimation::CurrentState() const {
    return !mSkinObject && mCurrState && mCurrState->clip ? mCurrState.get() : nullptr;
}

bool VxAnimation::IsLooping() const {
    if (auto* clip = mSkinObject ? mSkinObject->GetPlayingClip() : nullptr) return clip->wrapMode == WrapMode::Loop;
    auto* state = CurrentState();
    return state && state->wrap() == WrapMode::Loop;
}

bool VxAnimation::CheckPlayEnd() const {
    if (auto* clip = mSkinObject ? mSkinObject->GetPlayingClip() : nullptr)
        return clip->wrapMode == WrapMode::Loop ? mProccess >= mLength : mSkinObject->time >= clip->length;
    if (auto* state = CurrentState()) {
        switch (state->wrap()) {
            case WrapMode::ClampForever: return state->normalizedTime() > 1;
            case WrapMode::Once: return mProccess > 0 && state->normalizedTime() == 0;
            case WrapMode::Loop: return mProccess >= mLength;
            default: return false;
        }
    }
    return mDurationTime > 0 && mDurationTime <= mProccess;
}

void VxAnimation::Loop() {
    CheckSkinLayer();
    Life life = this->life();
    const uint32_t plays = mPlays;
    bool isOver = CheckPlayEnd();
    // A motion that doesn't loop posts its end in each frame, but its key frames only once.
    bool beginsAnew = isOver && IsLooping();
    mProccess += Time::delta();
    for (size_t i = 0; i < mKeyDatas.size(); ++i) {    // listeners may replace the list
        if (mLength > 0 && mKeyDatas[i].time > mLength) mKeyDatas[i].time = mLength - 0.0001f;
        if (!mKeyDatas[i].check && mProccess >= mKeyDatas[i].time) {
            mKeyDatas[i].check = true;
            SendEvent(ComEvent::MOTION_KEY_EVENT, int64_t(mKeyDatas[i].type), mKeyDatas[i].index);
            if (life.IsOver() || plays != mPlays) return;    // another motion has begun
        }
        if (beginsAnew && i < mKeyDatas.size()) mKeyDatas[i].check = false;
    }
    if (!isOver) return;
    SendEvent(ComEvent::MOTION_PLAY_END_EVENT, std::string(mMotionName));
    // Set after the event: a listener that plays another motion mustn't get MOTION_BREAK_EVENT for this one.
    mProccess = 0;
}

}
