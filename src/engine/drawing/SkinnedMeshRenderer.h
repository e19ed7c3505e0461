#pragma once
#include "engine/drawing/Renderer.h"
#include "engine/objects/Transform.h"

namespace Orvane {

// A mesh that follows bones. Without weights, or where a bone is missing, it stands where its object is.
class SkinnedMeshRenderer : public Renderer {
public:
    Asset<Mesh> sharedMesh;
    std::vector<Ref<Transform>> bones;    // in the order of the mesh's bind poses
    Ref<Transform> rootBone;
    bool updateWhenOffscreen = false;    // bounds that follow every vertex, not only the first bone
    bool skinnedMotionVectors = true;    // kept for scripts: nothing reads motion vectors yet

    bool OnBeforeDrawing() override;    // the shader turns the vertices; here only its matrices are made
    const Mesh* Shape() const override { return mShown.get(); }
    Bounds bounds() const override;
    int32_t FirstBone() const override { return mFirstBone; }

    template <class F> static void Fields(F& field) {
        Renderer::Fields(field);
        field("mesh", &SkinnedMeshRenderer::sharedMesh);
        field("bones", &SkinnedMeshRenderer::bones);
        field("rootBone", &SkinnedMeshRenderer::rootBone);
        field("updateWhenOffscreen", &SkinnedMeshRenderer::updateWhenOffscreen);
        field("skinnedMotionVectors", &SkinnedMeshRenderer::skinnedMotionVectors);
    }

private:
    bool IsSkinned() const { return sharedMesh && !sharedMesh->boneWeights().empty(); }
    Matrix4 BoneMatrix(const std::vector<Matrix4>& bindPoses, size_t bone) const;    // from the mesh to the world

    Uncopied<Asset<Mesh>> mShown;    // what is drawn in this frame; null: nothing
    int32_t mFirstBone = -1;
};

}
