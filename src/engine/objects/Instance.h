#pragma once
#include <array>
#include <cstdint>

#include "base/Vector.h"

namespace Orvane {

// From a mesh in its first pose to the world, for what follows one bone: the three rows that matter.
using BoneMatrix = std::array<Vector4, 3>;

// Where and how a mesh is drawn once. The shaders' channels at the top of BuiltinShaders.cpp read it.
struct Instance {
    Matrix4 placement{1};
    Vector4 lightmapScaleOffset{1, 1, 0, 0};
    int32_t layer = 0;        // 32 more for one that receives no shadows
    int32_t firstBone = 0;    // its matrices among those of GraphicsDevice::SetBones, for a mesh that follows bones
    int32_t unused[2] = {};
};

}
