#pragma once
#include <map>
#include <vector>

#include "engine/objects/Behaviour.h"

namespace Orvane {

class Animation;
class Animator;
class ParticleSystem;
class TrailRenderer;

// Shows an effect at any moment, for previews in an editor. Once started, only Sample moves the objects below its own.
class EditorEffect : public Behaviour {
public:
    void OnStart() override { CollectComponents(); }

    void CollectComponents();    // collects the parts; further calls do nothing
    // Finds the time at which each part begins, since motions may switch on objects below them. Further calls do
    // nothing.
    void CalcOffsetTime();
    // `enableOffsetTime`: the time of each part counts from its own beginning.
    void Sample(float time, bool animOnly, bool enableOffsetTime);
    float GetDuration();    // seconds of the longest motion or particle system
    void Scale(float scaleFactor);
    void ScaleTransform(float scaleFactor);
    void ScaleTrails(float scaleFactor);

private:
    struct Part {
        Ref<Component> component;
        Ref<ParticleSystem> particles;    // null: the part has motions
        float offset = 0;                 // seconds until the part begins
        bool isFound = false;             // `offset` is known
        bool isResolved = false;          // `offset` was found in an earlier round of CalcOffsetTime
    };
    bool IsUnderResolved(const Part& part) const;
    static void SampleMotions(const Part& part, float time);

    std::vector<Part> mParts;    // animations, animators and particle systems
    std::vector<Ref<TrailRenderer>> mTrails;
    bool mIsCollected = false;
    bool mIsCalculated = false;
};

}
