#pragma once
#include "engine/motion/Animator.h"

namespace Orvane {

// Plays motions on the bones of an animator, in place of its controller. Unless an animator is set, it takes the first
// on its object or below.
class MotionPlayer : public MotionMixer {
public:
    // Its speed and culling mode hold for these motions, too.
    const Ref<Animator>& animator() const { return mAnimator; }
    void set_animator(const Ref<Animator>& animator);

    AnimationState* Create(const Asset<AnimationClip>& clip);    // a state named as the clip; null without one
    void Destroy(std::string_view name);

    // The others stop, or fade out within `fade` seconds. One that plays already goes on from where it is: set its time
    // to 0 to see it from the beginning.
    void Play(AnimationState* state, float fade = 0);
    void Stop(std::string_view name);
    void Stop();

    template <class F> static void Fields(F& field) {
        field("animator", &MotionPlayer::animator, &MotionPlayer::set_animator);
    }

    void OnAwake() override;

protected:
    SceneObject* Moved() const override;
    float Speed() const override;
    CullingMode Culling() const override;

private:
    Ref<Animator> mAnimator;
};

}
