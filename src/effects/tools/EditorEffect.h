#pragma once
#include <map>
#include <vector>

#include "engine/Behaviour.h"

namespace Orvane {

class Animation;
class Animator;
class ParticleSystem;
class TrailRenderer;

// Shows an effect as it is at any moment, for previews: from its start on only Sample moves what is below its object.
class EditorEffect : public Behaviour {
public:
    void OnStart() override { CollectComponents(); }

    void CollectComponents();    // once
    // Once: finds when each part begins, since motions may switch on what is below them.
    void CalcOffsetTime();
    // `enableOffsetTime`: each part counts from its own beginning.
    void Sample(float time, bool animOnly, bool enableOffsetTime);
    float GetDuration();    // seconds, of the longest motion or particle system
    void Scale(float scaleFactor);
    void ScaleTransform(float scaleFactor);
    void ScaleTrails(float scaleFactor);

private:
    struct Part {
        Ref<Component> component;
        Ref<ParticleSystem> particles;    // none: it has motions
        float offset = 0;                 // seconds until it begins
        bool isFound = false;             // the offset
        bool isResolved = false;          // found in an earlier round
    };
    bool IsUnderResolved(const Part& part) const;
    static void SampleMotions(const Part& part, float time);

    std::vector<Part> mParts;    // animations, animators, particle systems
    std::vector<Ref<TrailRenderer>> mTrails;
    bool mIsCollected = false;
    bool mIsCalculated = false;
};

}
