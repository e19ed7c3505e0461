#pragma once
#include <string>
#include <vector>

#include "base/Task.h"
#include "engine/AnimationClip.h"
#include "engine/Mesh.h"
#include "engine/Template.h"
#include "engine/Texture2D.h"

namespace Orvane {

// Where a bone stands in its model.
struct BonePose {
    Vector3 localPosition;
    Quaternion localRotation;
    Vector3 localScale{1, 1, 1};
};

// A motion of a crowd.
struct GPUSkinningClip : Living {
    std::string name;
    float length = 0;                      // seconds
    WrapMode wrapMode = WrapMode::Once;    // Once or Loop
    int32_t frames = 0;
    int32_t pixelSegmentation = 0;      // where its frames begin in the texture
    std::vector<BonePose> bonePoses;    // frame by frame, one for each exposed bone; none before they are baked

    int32_t FrameAt(float time) const;    // may be past the last one
};

// The motions of one kind of figure, baked for crowds when the first of them comes. In sources:
//     {"type": "GPUSkinningAnimation", "figure": "Assets/.../boar.prefab", "motions": "Assets/.../motion.prefab",
//      "exposedBones": ["Bip001 Head"]}
class GPUSkinningAnimation : public Resource {
public:
    Asset<Template> figure;                   // its first skinned mesh and the bones that this follows
    Asset<Template> motions;                  // whose animator has them
    std::vector<std::string> exposedBones;    // each instance has an object that goes with them, for effects

    void Prepare();    // the clips are known after it, their texture some frames later
    const std::vector<GPUSkinningClip>& clips() const { return mClips; }
    int32_t Find(std::string_view motion) const;    // its number; -1: there is none
    GPUSkinningClip* Clip(int32_t index) {
        return size_t(index) < mClips.size() ? &mClips[size_t(index)] : nullptr;
    }                                                               // null: there is none
    const Asset<Texture2D>& texture() const { return mTexture; }    // null: not baked yet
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
