#pragma once
#include <string>
#include <vector>

#include "base/Task.h"
#include "engine/bundles/Template.h"
#include "engine/drawing/Mesh.h"
#include "engine/drawing/Texture2D.h"
#include "engine/motion/AnimationClip.h"

namespace Orvane {

// Position, rotation and scale of a bone in its model.
struct BonePose {
    Vector3 localPosition;
    Quaternion localRotation;
    Vector3 localScale{1, 1, 1};
};

// One motion of a GPUSkinningAnimation.
struct GPUSkinningClip : Living {
    std::string name;
    float length = 0;                      // seconds
    WrapMode wrapMode = WrapMode::Once;    // Once or Loop
    int32_t frames = 0;
    int32_t pixelSegmentation = 0;    // index of its first pixel in the texture
    // For each frame one pose for each exposed bone; empty until the motions are baked.
    std::vector<BonePose> bonePoses;

    int32_t FrameAt(float time) const;    // may be greater than the last frame
};

// The motions of one model, baked into a texture from which the shader reads the bones: so many instances are drawn in
// one call. Baked when the first instance is registered. Its source:
class GPUSkinningAnimation : public Resource {
public:
    Asset<Template> figure;                   // the model: its first skinned mesh and that mesh's bones are used
    Asset<Template> motions;                  // a template whose Animator has the motions
    std::vector<std::string> exposedBones;    // bones for which each instance has an object, on which effects can hang

    void Prepare();    // reads the clips; the texture is baked in the next frames
    const std::vector<GPUSkinningClip>& clips() const { return mClips; }
    int32_t Find(std::string_view motion) const;    // index of the clip, -1: no such motion
    GPUSkinningClip* Clip(int32_t index) {
        return size_t(index) < mClips.size() ? &mClips[size_t(index)] : nullptr;
    }                                                               // null: no such clip
    const Asset<Texture2D>& texture() const { return mTexture; }    // null until it is baked
    int32_t bones() const { return mBones; }

    template <class F> static void Fields(F& field) {
        field("figure", &GPUSkinningAnimation::figure);
        field("motions", &GPUSkinningAnimation::motions);
        field("exposedBones", &GPUSkinningAnimation::exposedBones);
    }

private:
    Task<> Bake(Asset<Mesh> mesh, std::vector<Ref<Transform>> bones, std::vector<Asset<AnimationClip>> clips);

    bool mIsPrepared = false;
    std::vector<GPUSkinningClip> mClips;
    Asset<Texture2D> mTexture;
    int32_t mBones = 0;
};

}
