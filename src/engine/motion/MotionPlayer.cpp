#include "engine/motion/MotionPlayer.h"

namespace Orvane {

void MotionPlayer::OnAwake() {
    if (!mAnimator) set_animator(object().GetComponentInChildren<Animator>(true));
}

void MotionPlayer::set_animator(const Ref<Animator>& animator) {
    if (mAnimator && mAnimator->mPlayer.get() == this) mAnimator->mPlayer = nullptr;
    mAnimator = animator;
    if (animator && IsPlaying()) animator->mPlayer = this;
}

AnimationState* MotionPlayer::Create(const Asset<AnimationClip>& clip) {
    return clip ? &Add(clip, clip->name) : nullptr;
}

void MotionPlayer::Destroy(std::string_view name) {
    if (auto* state = Find(name)) Remove(*state);
}

void MotionPlayer::Play(AnimationState* state, float fade) {
    if (!state) return;
    if (mAnimator) mAnimator->mPlayer = this;
    Start(*state, fade);
}

void MotionPlayer::Stop(std::string_view name) {
    if (auto* state = Find(name)) Halt(*state);
}

void MotionPlayer::Stop() { Halt(); }

SceneObject* MotionPlayer::Moved() const { return mAnimator && mAnimator->isActive() ? &mAnimator->object() : nullptr; }
float MotionPlayer::Speed() const { return mAnimator ? mAnimator->speed : 1; }
CullingMode MotionPlayer::Culling() const { return mAnimator ? mAnimator->cullingMode : CullingMode::AlwaysAnimate; }

}
