#pragma once
#include <list>
#include <string_view>
#include <vector>

#include "engine/motion/AnimationState.h"
#include "engine/objects/Stepped.h"

namespace Orvane {

// Whether bones move while no camera sees the figure. The time of the motions runs on in all three.
enum class CullingMode : uint8_t { AlwaysAnimate, BasedOnRenderers, CullCompletely };

// What the three players of motions share: their states, and how several at a time make one pose. It is stepped between
// the updates and the late updates.
class MotionMixer : public Stepped<MotionMixer, Frame::MOTIONS> {
public:
    std::list<AnimationState> states;    // in the order in which they were added

    AnimationState* Find(std::string_view name);
    bool IsPlaying() const { return !mPlaying.empty(); }
    bool IsPlaying(std::string_view name) const;

protected:
    MotionMixer() = default;
    MotionMixer(const MotionMixer& other);    // a copy plays nothing yet
    void OnActiveChanged() override;

    AnimationState& Add(const Asset<AnimationClip>& clip, std::string_view name);    // replaces one of that name
    void Remove(AnimationState& state);
    // Fades in over `seconds` and the others out. One that plays already goes on from where it is.
    void Start(AnimationState& state, float seconds);
    void Queue(AnimationState& state);    // starts it as soon as all that plays has ended
    void Halt(AnimationState& state);     // stops it and sets its time to 0
    void Halt();                          // stops all

    virtual void OnActive() {}
    virtual SceneObject* Moved() const { return &object(); }    // whose bones it moves; null: none now
    virtual float Speed() const { return 1; }
    virtual CullingMode Culling() const = 0;

private:
    friend Stepped;
    struct Playing {
        Ref<AnimationState> state;
        float fade = 0;    // how its weight changes in a second
        float shownTime = -1, shownShare = 0;
    };
    void Step();
    void Begin(AnimationState& state, float seconds);
    void Advance(float seconds);
    void Show(SceneObject& figure);
    bool IsInSight() const;
    void End();

    std::vector<Playing> mPlaying;
    std::vector<Ref<AnimationState>> mQueue;
    Ref<Skeleton> mSkeleton;    // of the figure that it moves, or has moved last
    float mHeld = 0;            // weight of the pose that the last motion has left, which fades out
    float mHeldFade = 0;        // how much of mHeld goes in a second
};

}
