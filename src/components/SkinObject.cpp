/*
 * Holds what one instance plays and how it looks, and places the joint objects under its model
 * from baked poses. ConstructJoints has to run before UpdateJoints, which relies on the joints
 * standing in the order of exposedBones. EndEffect stops the flash or fade; Reset leaves that to
 * it.
 */
#include "components/SkinObject.h"

#include "components/SkinComponentEx.h"
#include "context/GlobalContext.h"
#include "core/CommonHelper.h"
#include "core/TweenManager.h"
#include "engine/objects/SceneObject.h"

namespace Orvane {

void SkinObject::Reset() {
    batch = nullptr;
    transform = {};
    visible = true;
    isHidden = isFading = isFaded = false;
    clipIndex = lastClipIndex = -1;
    time = lastPlayedTime = 0;
    frame = 0;
    crossFadeTime = crossFadeProgress = 0;
    rimColor = {};
    rimPower = rimIntensity = 0;
    alpha = 1;
    joints.clear();
    // Frame -1 differs from frame 0, so the next UpdateJoints places the joints even if clipIndex
    // is -1.
    jointClip = jointFrame = -1;
}

void SkinObject::TakeRim(const Material& material) {
    if (material.Has("_RimColor")) rimColor = material.GetVector("_RimColor");
    if (material.Has("_RimPower")) rimPower = material.GetFloat("_RimPower");
    if (material.Has("_RimIntensity")) rimIntensity = material.GetFloat("_RimIntensity");
}

void SkinObject::ConstructJoints(const GPUSkinningAnimation& animation) {
    for (auto& name : animation.exposedBones) {
        Transform* joint = CommonHelper::FindChild(transform.get(), name);
        if (!joint) {
            joint = &SceneObject::Create(name, transform.get())->transform;
            joint->object().set_layer(transform->object().layer());
        }
        // The baked poses are relative to the model's root, so a bone found deeper down is moved
        // directly under it.
        if (joint->parent() != transform.get()) joint->SetParent(transform.get());
        joint->set_localPosition({});
        joint->set_localRotation({});
        joint->set_localScale({1, 1, 1});
        joints.push_back(joint);
    }
}

void SkinObject::UpdateJoints(const GPUSkinningClip& clip) {
    if (joints.empty() || (jointClip == clipIndex && jointFrame == frame) || !transform) return;
    // With 3 joints, frame 4 begins at pose 12 and needs poses 12 to 14.
    size_t first = size_t(frame) * joints.size();
    if (first + joints.size() > clip.bonePoses.size()) return;    // the motions aren't baked yet
    jointClip = clipIndex;
    jointFrame = frame;
    for (size_t i = 0; i < joints.size(); ++i) {
        if (!joints[i]) continue;
        const BonePose& pose = clip.bonePoses[first + i];
        joints[i]->set_localPosition(pose.localPosition);
        joints[i]->set_localRotation(pose.localRotation);
        joints[i]->set_localScale(pose.localScale);
    }
}

void SkinObject::EndEffect() {
    // runningEffect turns false when the tween ends, so only one that still runs is handed back.
    if (runningEffect && GlobalContext::tweenManager) GlobalContext::tweenManager->CollectTween(effect);
    effect = nullptr;
    runningEffect = {};
}

GPUSkinningClip* SkinObject::GetPlayingClip() const {
    return batch && batch->anim() ? batch->anim()->Clip(clipIndex) : nullptr;
}

}
