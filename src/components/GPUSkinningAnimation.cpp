/*
 * Turns the motions of an Animator into a texture and a table of poses for drawing crowds. Prepare
 * fills mClips from the baker's plan, so lengths and frame counts are known at once, then starts
 * Bake, which waits for the baker and stores the exposed bones' poses and the texture. Both
 * address a clip by the same index, so mClips must keep the baker's order.
 */
#include "components/GPUSkinningAnimation.h"

#include "base/Numbers.h"
#include "core/LogHelper.h"
#include "engine/drawing/SkinnedMeshRenderer.h"
#include "engine/motion/Animator.h"
#include "engine/motion/ClipBaker.h"

namespace Orvane {

namespace {
    constexpr float RATE = 30;    // frames a second at which motions are baked

    // A column's length is the scale on its axis: (0, 2, 0) gives scale 2 and axis (0, 1, 0). A
    // column of length 0 isn't divided, as that would give NaN.
    BonePose PoseOf(const Matrix4& placement) {
        BonePose pose;
        pose.localPosition = Vector3(placement[3]);
        glm::mat3 axes(placement);
        for (int i = 0; i < 3; ++i) {
            pose.localScale[i] = glm::length(axes[i]);
            if (pose.localScale[i] > 0) axes[i] /= pose.localScale[i];
        }
        pose.localRotation = glm::normalize(glm::quat_cast(axes));
        return pose;
    }
}

// A looping clip isn't wrapped: with length 2 and 60 frames, time 2.5 gives 75. With
// WrapMode::Once, times from 2 on give 2 * 30 - 1 = 59.
int32_t GPUSkinningClip::FrameAt(float time) const {
    if (frames <= 0 || !(length > 0)) return 0;
    if (wrapMode != WrapMode::Loop && time >= length) return std::max(Truncate<int32_t>(length * RATE) - 1, 0);
    return Truncate<int32_t>(time / length * float(frames));
}

int32_t GPUSkinningAnimation::Find(std::string_view motion) const {
    // Goes backwards, so of several clips with one name the last is found.
    for (size_t i = mClips.size(); i-- > 0;)
        if (mClips[i].name == motion) return int32_t(i);
    return -1;
}

void GPUSkinningAnimation::Prepare() {
    // Set before the checks, so a failed set-up is logged once and not tried again.
    if (std::exchange(mIsPrepared, true)) return;
    auto* renderer = figure ? figure->root().GetComponentInChildren<SkinnedMeshRenderer>(true) : nullptr;
    auto* animator = motions ? motions->root().GetComponentInChildren<Animator>(true) : nullptr;
    if (!renderer || !renderer->sharedMesh || !animator || !animator->controller())
        return LogHelper::Error("The crowd " + name + " needs a figure with a skinned mesh, and motions.");
    std::vector<Asset<AnimationClip>> clips = animator->controller()->clips;
    mBones = int32_t(renderer->sharedMesh->bindPoses().size());
    for (auto& from : ClipBaker::Plan(clips, mBones)) {
        GPUSkinningClip& clip = mClips.emplace_back();
        clip.name = from.name;
        clip.length = from.length;
        clip.wrapMode = from.wrapMode == WrapMode::Loop ? WrapMode::Loop : WrapMode::Once;
        clip.frames = from.frames;
        clip.pixelSegmentation = from.firstPixel;
    }
    Bake(renderer->sharedMesh, renderer->bones, std::move(clips));
}

Task<> GPUSkinningAnimation::Bake(Asset<Mesh> mesh, std::vector<Ref<Transform>> bones,
                                  std::vector<Asset<AnimationClip>> clips) {
    std::vector<Matrix4> bindPoses = mesh->bindPoses();
    std::vector<std::optional<size_t>> exposed;
    for (auto& wanted : exposedBones) {
        size_t bone = 0;
        while (bone < bones.size() && (!bones[bone] || bones[bone]->object().name != wanted)) ++bone;
        bool isThere = bone < std::min(bones.size(), bindPoses.size()) && glm::determinant(bindPoses[bone]) != 0;
        if (!isThere) LogHelper::Warning("The crowd " + name + " has no bone " + wanted);
        exposed.push_back(isThere ? std::optional(bone) : std::nullopt);
    }
    // Stays empty if baking throws; then no poses are added and the texture stays null.
    BakedClips baked;
    try {
        baked = co_await ClipBaker::Bake(mesh, bones, std::move(clips), &figure->root().transform);
    } catch (const std::exception& error) {
        LogHelper::Error("The crowd " + name + " can't be baked: " + error.what());
    }
    // Poses lie by frame, then by exposed bone: with 3 exposed bones, bone 1 of frame 2 is at 2 *
    // 3 + 1 = 7. A missing bone gets a default pose to keep this spacing. Multiplying by the
    // inverse bind pose leaves the bone's own placement.
    for (size_t i = 0; i < baked.clips.size(); ++i)
        for (int frame = 0; frame < baked.clips[i].frames; ++frame)
            for (auto& bone : exposed)
                mClips[i].bonePoses.push_back(
                    bone ? PoseOf(baked.Pose(i, frame, int(*bone)) * glm::inverse(bindPoses[*bone])) : BonePose());
    mTexture = baked.texture;
}

}
