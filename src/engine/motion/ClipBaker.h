#pragma once
#include <string>
#include <vector>

#include "base/Task.h"
#include "engine/drawing/Mesh.h"
#include "engine/drawing/Texture2D.h"
#include "engine/motion/AnimationClip.h"
#include "engine/objects/Transform.h"

namespace Orvane {

// The motions of a crowd, as the pose of each bone at each thirtieth of a second. A pose is the matrix that leads from
// the mesh, as it was made, to where that bone carries it in the space of the model.
struct BakedClips {
    struct Clip {
        std::string name;
        float length = 0;    // seconds
        WrapMode wrapMode = WrapMode::Once;
        int frames = 0;
        int firstPixel = 0;    // the pixel in the texture where its first pose begins
    };
    std::vector<Clip> clips;
    // RgbaFloat: the upper three rows of each matrix, one pixel a row; bone after bone, frame after frame, clip after
    // clip. A frame may go on in the next line of pixels.
    Asset<Texture2D> texture;    // null when there is nothing to bake
    int bones = 0;
    std::vector<Matrix4> poses;    // the same matrices, for things that a bone carries

    const Matrix4& Pose(size_t clip, int frame, int bone) const {
        return poses[size_t(clips[clip].firstPixel / 3 + frame * bones + bone)];
    }
};

// Shaders for crowds declare what the engine's GLSL needs to stand each instance in its pose:
//     keywords GPUSKIN
//     texture _GPUSkinning_TextureMatrix
//     vector _GPUSkinning_TextureSize_NumPixelsPerFrame                              # width, height, bones * 3
//     instanced vector _GPUSkinning_FrameIndex_PixelSegmentation                     # frame, clip's first pixel, layer
//     instanced vector _GPUSkinning_FrameIndex_PixelSegmentation_Blend_CrossFade     # of the clip before, progress
class ClipBaker {
public:
    // The clips that Bake will return for these motions, without waiting for it. Motions without tracks are left out.
    static std::vector<BakedClips::Clip> Plan(const std::vector<Asset<AnimationClip>>& clips, int bones);

    // Works in the background. `bones` are those that the mesh follows, as in a SkinnedMeshRenderer; they are somewhere
    // below the model. None of these objects is moved.
    static Task<BakedClips> Bake(Asset<Mesh> mesh, std::vector<Ref<Transform>> bones,
                                 std::vector<Asset<AnimationClip>> clips, Ref<Transform> model);
};

}
