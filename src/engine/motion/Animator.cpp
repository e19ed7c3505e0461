#include "engine/motion/Animator.h"

#include "engine/motion/MotionPlayer.h"

namespace Orvane {

void Animator::OnActive() {
    if (!IsPlaying()) Play();
}

void Animator::set_controller(const Asset<AnimatorController>& controller) {
    Halt();
    states.clear();
    mCurrent = nullptr;
    mController = controller;
    if (!controller) return;
    for (auto& clip : controller->clips)
        if (clip) Add(clip, clip->name);
    if (isActive()) Play();
}

void Animator::set_clips(const Value& paths) {
    auto controller = Make<AnimatorController>();
    for (auto& [name, clip] : AnimationClip::FindAll(paths))
        if (clip) controller->clips.push_back(clip);
    set_controller(controller);
}

void Animator::Play(std::string_view name, int layer, float normalizedTime) {
    if (layer != 0 || states.empty()) return;
    AnimationState* state = !name.empty() ? Find(name) : mCurrent ? mCurrent.get() : &states.front();
    if (!state) return;
    if (normalizedTime >= 0) state->time = normalizedTime * state->length();
    Start(*state, 0);
    mCurrent = state;
}

std::vector<Asset<AnimationClip>> Animator::CurrentClips(int layer) const {
    std::vector<Asset<AnimationClip>> clips;
    if (layer == 0 && mCurrent && mCurrent->clip) clips.push_back(mCurrent->clip);
    return clips;
}

void Animator::Rebind() {
    if (auto* skeleton = object().GetComponent<Skeleton>()) skeleton->Rebind();
    Halt();
    mCurrent = nullptr;
    if (isActive()) Play();
}

SceneObject* Animator::Moved() const { return mPlayer && mPlayer->isActive() ? nullptr : &object(); }

}
