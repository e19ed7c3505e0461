#pragma once
#include "engine/motion/AnimatorController.h"
#include "engine/motion/MotionMixer.h"

namespace Orvane {

class MotionPlayer;

// Plays the motions of its controller, beginning with the first, on the bones below its object; or lends these bones to
// a MotionPlayer.
class Animator : public MotionMixer {
public:
    float speed = 1;    // 0 pauses, also what a MotionPlayer plays on it
    CullingMode cullingMode = CullingMode::AlwaysAnimate;

    const Asset<AnimatorController>& controller() const { return mController; }
    void set_controller(const Asset<AnimatorController>& controller);    // begins with its first motion

    // Plays the motion of that name (empty: the current one) from `normalizedTime` on, a part of its length. -1: from
    // its beginning, unless it is playing. There is one layer, 0.
    void Play(std::string_view state = {}, int layer = 0, float normalizedTime = -1);
    std::vector<Asset<AnimationClip>> CurrentClips(int layer) const;    // of the motions that are seen now
    void Rebind();    // after the bones have changed: finds them anew and begins with the first motion

    Value clips() const { return {}; }
    void set_clips(const Value& paths);    // for sources: makes a controller, see AnimationClip::FindAll

    template <class F> static void Fields(F& field) {
        field("clips", &Animator::clips, &Animator::set_clips);
        field("speed", &Animator::speed);
        field("cullingMode", &Animator::cullingMode);
    }

protected:
    void OnActive() override;
    SceneObject* Moved() const override;
    float Speed() const override { return speed; }
    CullingMode Culling() const override { return cullingMode; }

private:
    friend class MotionPlayer;
    Asset<AnimatorController> mController;
    Uncopied<Ref<AnimationState>> mCurrent;
    Uncopied<Ref<MotionPlayer>> mPlayer;    // moves the bones in its place; null: nobody does
};

}
