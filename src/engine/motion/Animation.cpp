#include "engine/motion/Animation.h"

namespace Orvane {

void Animation::OnActive() {
    if (playAutomatically && !IsPlaying()) Play();
}

void Animation::AddClip(const Asset<AnimationClip>& clip, std::string_view name) { Add(clip, name); }

void Animation::RemoveClip(std::string_view name) {
    if (auto* state = Find(name)) Remove(*state);
}

bool Animation::Play() {
    if (!clip) return false;
    auto* state = Find(clip->name);
    Start(state ? *state : Add(clip, clip->name), 0);
    return true;
}

bool Animation::Play(std::string_view name) { return CrossFade(name, 0); }

bool Animation::CrossFade(std::string_view name, float seconds) {
    auto* state = Find(name);
    if (state) Start(*state, seconds);
    return state;
}

bool Animation::PlayQueued(std::string_view name) {
    auto* state = Find(name);
    if (state) Queue(*state);
    return state;
}

void Animation::Rewind(std::string_view name) {
    if (auto* state = Find(name)) state->time = 0;
}

void Animation::Stop(std::string_view name) {
    if (auto* state = Find(name)) Halt(*state);
}

void Animation::Stop() { Halt(); }

void Animation::set_clips(const Value& paths) {
    for (auto& [name, clip] : AnimationClip::FindAll(paths)) Add(clip, name);
}

}
