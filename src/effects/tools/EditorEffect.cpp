/*
 * Poses an effect at a requested moment instead of letting it play. The parts are collected once
 * and their own playback is stopped; Sample then sets the motions and after them the particles.
 * Called with offsets for a time above zero, it first scans a timeline of 20 seconds for the
 * moment at which each part becomes active, and subtracts that moment from the part's time.
 */
#include "effects/tools/EditorEffect.h"

#include <algorithm>

#include "core/CommonHelper.h"
#include "engine/drawing/ParticleSystem.h"
#include "engine/drawing/TrailRenderer.h"
#include "engine/motion/Animation.h"
#include "engine/motion/AnimationClip.h"
#include "engine/motion/Animator.h"
#include "engine/objects/SceneObject.h"

namespace Orvane {

void EditorEffect::CollectComponents() {
    if (std::exchange(mIsCollected, true)) return;
    for (auto* animation : object().GetComponentsInChildren<Animation>(true)) {
        animation->set_enabled(false);
        mParts.push_back({animation, {}});
    }
    for (auto* animator : object().GetComponentsInChildren<Animator>(true)) {
        animator->set_enabled(false);
        mParts.push_back({animator, {}});
    }
    for (auto* particles : object().GetComponentsInChildren<ParticleSystem>(true)) {
        particles->Pause(false);
        mParts.push_back({particles, particles});
    }
    for (auto* trail : object().GetComponentsInChildren<TrailRenderer>(true)) mTrails.push_back(trail);
}

void EditorEffect::SampleMotions(const Part& part, float time) {
    SceneObject& moved = part.component->object();
    // The clamp holds the first pose before the part begins and the last one after the clip ends.
    for (auto& clip : CommonHelper::GetAnimationClips(moved))
        if (clip) clip->Sample(moved, std::clamp(time, 0.0f, clip->length));
}

void EditorEffect::Sample(float time, bool animOnly, bool enableOffsetTime) {
    CollectComponents();
    if (time > 0 && enableOffsetTime) CalcOffsetTime();
    for (const Part& part : mParts)
        if (part.component && !part.particles) SampleMotions(part, time - part.offset);
    for (const Part& part : mParts)
        if (part.particles && !animOnly) part.particles->Simulate(std::max(time - part.offset, 0.0f), false);
}

// True if the time of the nearest parent with motions is known from an earlier round, or if there is no such parent.
bool EditorEffect::IsUnderResolved(const Part& part) const {
    // The walk begins at the parent, so motions on the part's own object don't hold it back.
    const Transform* at = part.component->transform().parent();
    while (at && !at->object().GetComponent<Animation>() && !at->object().GetComponent<Animator>()) at = at->parent();
    if (!at) return true;
    return std::any_of(mParts.begin(), mParts.end(), [&](const Part& other) {
        return other.isResolved && !other.particles && other.component && &other.component->transform() == at;
    });
}

void EditorEffect::CalcOffsetTime() {
    // The flag is set before the search because the search calls Sample with offsets enabled,
    // which comes back here and would otherwise recurse without end.
    if (std::exchange(mIsCalculated, true)) return;
    constexpr float STEP = 0.033333335f, LONGEST = 20;
    // A child's beginning depends on its parent's offset, so a round only settles parts whose
    // nearest moving parent was settled before: three nested levels take three rounds. A round
    // that finds nothing new ends the search, and parts that were not found keep offset 0.
    for (bool hasGrown = true; hasGrown;) {
        hasGrown = false;
        for (float time = 0; time <= LONGEST; time += STEP) {
            Sample(time, true, true);
            for (Part& part : mParts) {
                if (part.isFound || !part.component || !part.component->object().activeInHierarchy()) continue;
                if (!IsUnderResolved(part)) continue;
                // The first step that shows the object active is its beginning. If a parent
                // switches it on at about 1 second, sampling at 1.5 shows it at about 0.5.
                part.offset = time;
                part.isFound = hasGrown = true;
            }
        }
        // Copied only after the whole scan, so no part relies on a parent whose offset changed
        // during the same round.
        for (Part& part : mParts) part.isResolved = part.isFound;
        if (std::all_of(mParts.begin(), mParts.end(), [](const Part& part) { return part.isResolved; })) return;
    }
}

float EditorEffect::GetDuration() {
    CollectComponents();
    float longest = 0;
    for (const Part& part : mParts) {
        if (part.particles) longest = std::max(longest, part.particles->duration);
        else if (part.component)
            for (auto& clip : CommonHelper::GetAnimationClips(part.component->object()))
                if (clip) longest = std::max(longest, clip->length);
    }
    return longest;
}

// Does nothing until the parts are collected.
void EditorEffect::Scale(float scaleFactor) {
    if (mIsCollected) ScaleTransform(scaleFactor);
}

void EditorEffect::ScaleTransform(float scaleFactor) {
    transform().set_localScale(transform().localScale() * scaleFactor);
}

// Multiplies the current widths, so calls add up: 2 and then 0.5 restores them.
void EditorEffect::ScaleTrails(float scaleFactor) {
    for (auto& trail : mTrails) {
        if (!trail) continue;
        trail->startWidth *= scaleFactor;
        trail->endWidth *= scaleFactor;
    }
}

}
