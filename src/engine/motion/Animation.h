#pragma once
#include "engine/motion/MotionMixer.h"

namespace Orvane {

// Plays motions by name on the bones below its object. With a clip it begins by itself.
class Animation : public MotionMixer {
public:
    Asset<AnimationClip> clip;    // what Play() plays
    bool playAutomatically = true;
    CullingMode cullingType = CullingMode::AlwaysAnimate;

    void AddClip(const Asset<AnimationClip>& clip, std::string_view name);    // replaces one of that name
    void RemoveClip(std::string_view name);

    // False when there is no such motion. The others stop, or fade out. One that plays already goes on from where it
    // is: Rewind or Stop it first to see it from the beginning.
    bool Play();
    bool Play(std::string_view name);
    bool CrossFade(std::string_view name, float seconds = 0.3f);
    bool PlayQueued(std::string_view name);    // plays it when all others have ended
    void Rewind(std::string_view name);
    void Stop(std::string_view name);
    void Stop();

    // For sources, which name files of motions: see AnimationClip::FindAll. A missing one leaves a state without a
    // clip.
    Value clips() const { return {}; }
    void set_clips(const Value& paths);

    template <class F> static void Fields(F& field) {
        field("clips", &Animation::clips, &Animation::set_clips);
        field("clip", &Animation::clip);
        field("playAutomatically", &Animation::playAutomatically);
        field("cullingType", &Animation::cullingType);
    }

protected:
    void OnActive() override;
    CullingMode Culling() const override { return cullingType; }
};

}
