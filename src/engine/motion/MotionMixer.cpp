#include "engine/motion/MotionMixer.h"

#include <algorithm>
#include <cmath>

#include "engine/drawing/Camera.h"
#include "engine/system/Time.h"

namespace Orvane {

namespace {
    constexpr float EXACT = 3600;    // seconds: a loop's time begins anew before it becomes too coarse

    // The views of all cameras, taken when first asked for in a frame.
    const std::vector<std::array<Plane, 6>>& Views() {
        static auto& views = *new std::vector<std::array<Plane, 6>>;
        static int64_t frame = -1;
        if (std::exchange(frame, Time::frame()) == Time::frame()) return views;
        views.clear();
        for (Camera* camera : Camera::all()) views.push_back(FrustumPlanes(*camera));
        return views;
    }
}

MotionMixer::MotionMixer(const MotionMixer& other) : Stepped(other), states(other.states) {
    for (auto& state : states) state.time = state.weight = 0;
}

void MotionMixer::OnActiveChanged() {
    Stepped::OnActiveChanged();
    if (isActive()) OnActive();
}

AnimationState* MotionMixer::Find(std::string_view name) {
    auto found = std::find_if(states.begin(), states.end(), [&](auto& state) { return state.name == name; });
    return found == states.end() ? nullptr : &*found;
}

bool MotionMixer::IsPlaying(std::string_view name) const {
    return std::any_of(mPlaying.begin(), mPlaying.end(),
                       [&](auto& playing) { return playing.state && playing.state->name == name; });
}

AnimationState& MotionMixer::Add(const Asset<AnimationClip>& clip, std::string_view name) {
    AnimationState* state = Find(name);
    if (!state) {
        state = &states.emplace_back();
        state->name = name;
    }
    state->clip = clip;
    state->links = {};
    return *state;
}

void MotionMixer::Remove(AnimationState& state) {
    Halt(state);
    std::erase_if(states, [&](auto& known) { return &known == &state; });
}

void MotionMixer::Start(AnimationState& state, float seconds) {
    mQueue.clear();
    Begin(state, seconds);
}

void MotionMixer::Queue(AnimationState& state) { mQueue.push_back(&state); }

void MotionMixer::Begin(AnimationState& state, float seconds) {
    bool isSeen = std::any_of(mPlaying.begin(), mPlaying.end(),
                              [](auto& playing) { return playing.state && playing.state->weight > 0; });
    if (seconds > 0 && !isSeen) {    // fade out the pose that the last motion has left
        auto* skeleton = Moved() ? Moved()->GetComponent<Skeleton>() : nullptr;
        mHeld = skeleton && skeleton->Hold() ? 1 : 0;
    }
    if (!(seconds > 0) || (!isSeen && mHeld == 0)) {
        for (auto& playing : mPlaying)
            if (playing.state && playing.state.get() != &state) playing.state->time = playing.state->weight = 0;
        mPlaying.assign(1, {&state});
        state.weight = 1;
        mHeld = 0;
        return;
    }
    mHeldFade = mHeld / seconds;
    for (size_t i = mPlaying.size(); i-- > 0;) {
        AnimationState* other = mPlaying[i].state.get();
        if (!other) continue;
        if (other != &state && other->weight == 0) Halt(*other);    // begun in this frame: there is nothing to fade
        else mPlaying[i].fade = -other->weight / seconds;
    }
    auto own =
        std::find_if(mPlaying.begin(), mPlaying.end(), [&](auto& playing) { return playing.state.get() == &state; });
    if (own == mPlaying.end()) own = mPlaying.insert(own, {&state});
    own->fade = (1 - state.weight) / seconds;
}

void MotionMixer::Halt(AnimationState& state) {
    std::erase_if(mPlaying, [&](auto& playing) { return playing.state.get() == &state; });
    state.time = state.weight = 0;
}

void MotionMixer::Halt() {
    mQueue.clear();
    while (!mPlaying.empty()) {
        if (auto* state = mPlaying.back().state.get()) state->time = state->weight = 0;
        mPlaying.pop_back();
    }
}

void MotionMixer::Step() {
    std::erase_if(mPlaying, [](auto& playing) { return !playing.state; });
    if (mPlaying.empty() && mQueue.empty()) return;
    Advance(Time::delta() * Speed());
    if (SceneObject* figure = Moved()) Show(*figure);
    End();
}

// Scripts set the speeds, perhaps by a division by 0: what plays then waits for a better one.
void MotionMixer::Advance(float seconds) {
    if (!std::isfinite(seconds)) return;
    mHeld = std::max(mHeld - mHeldFade * seconds, 0.0f);
    for (auto& [state, fade, shownTime, shownShare] : mPlaying) {
        state->weight = std::clamp(state->weight + fade * seconds, 0.0f, 1.0f);
        if (std::isfinite(state->speed)) state->time += seconds * state->speed;
        if (state->wrap() == WrapMode::Loop && std::abs(state->time) > EXACT) state->time = state->shownTime();
    }
}

void MotionMixer::Show(SceneObject& figure) {
    if (!mSkeleton || &mSkeleton->object() != &figure) mSkeleton = &Skeleton::Of(figure);
    float whole = mHeld;
    for (auto& playing : mPlaying) whole += playing.state->weight;
    if (!(whole > 0)) return;

    bool isNew = mSkeleton->UpdateBones();
    // A motion that ends now sets its last pose even out of sight, since the figure keeps it when it is seen again.
    bool isEnding =
        std::any_of(mPlaying.begin(), mPlaying.end(), [](auto& playing) { return playing.state->HasEnded(); });
    if (Culling() != CullingMode::AlwaysAnimate && !isEnding && !IsInSight()) {
        for (auto& playing : mPlaying) playing.shownTime = -1;
        return;
    }
    for (auto& playing : mPlaying) {
        float time = playing.state->shownTime(), share = playing.state->weight / whole;
        isNew |= time != playing.shownTime || share != playing.shownShare;
        playing.shownTime = time;
        playing.shownShare = share;
    }
    if (!isNew) return;
    mSkeleton->Begin();
    if (mHeld > 0) mSkeleton->AddHeld(mHeld / whole);
    for (auto& [state, fade, time, share] : mPlaying)
        if (state->clip && state->clip->tracks() && share > 0)
            mSkeleton->Add(*state->clip->tracks(), state->links, time, share);
    mSkeleton->Show();
}

bool MotionMixer::IsInSight() const {
    Vector3 center = mSkeleton->transform().position();
    float reach = mSkeleton->reach();
    return reach > 0 && std::any_of(Views().begin(), Views().end(), [&](auto& planes) {
               return std::all_of(planes.begin(), planes.end(),
                                  [&](const Plane& plane) { return plane.DistanceTo(center) >= -reach; });
           });
}

void MotionMixer::End() {
    bool hasEnded = false;
    std::erase_if(mPlaying, [&](auto& playing) {
        auto& state = *playing.state;
        bool isOver = playing.fade < 0 ? state.weight == 0 : state.HasEnded();
        hasEnded |= isOver && playing.fade >= 0;
        if (isOver) state.time = state.weight = 0;
        return isOver;
    });
    bool isFree = std::all_of(mPlaying.begin(), mPlaying.end(), [](auto& playing) { return playing.fade < 0; });
    if (hasEnded && isFree) {    // the figure keeps this pose: what was fading out doesn't come back
        for (auto& playing : mPlaying) playing.state->time = playing.state->weight = 0;
        mPlaying.clear();
    }
    while (isFree && !mQueue.empty()) {
        auto next = mQueue.front();
        mQueue.erase(mQueue.begin());
        if (!next) continue;
        Begin(*next, 0);
        break;
    }
}

}
