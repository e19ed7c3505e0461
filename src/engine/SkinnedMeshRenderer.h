#pragma once
#include "engine/Renderer.h"
#include "engine/Transform.h"

namespace Orvane {

// A mesh that follows bones. Without weights, or where a bone is missing, it stands where its object is.
class SkinnedMeshRenderer : public Renderer {
public:
    Asset<Mesh> sharedMesh;
    std::vector<Ref<Transform>> bones;    // in the order of the mesh's bind poses
    Ref<Transform> rootBone;
    bool updateWhenOffscreen = false;    // bounds that follow every vertex, not only the first bone

    const Mesh* Shape() const override;
    const Matrix4& Placement() const override;
    Bounds bounds() const override;

    template <class F> static void Fields(F& field) {
        Renderer::Fields(field);
        field("mesh", &SkinnedMeshRenderer::sharedMesh);
        field("bones", &SkinnedMeshRenderer::bones);
        field("rootBone", &SkinnedMeshRenderer::rootBone);
        field("updateWhenOffscreen", &SkinnedMeshRenderer::updateWhenOffscreen);
    }

    SkinnedMeshRenderer() = default;
    SkinnedMeshRenderer(const SkinnedMeshRenderer& other)
        : Renderer(other),
          sharedMesh(other.sharedMesh),
          bones(other.bones),
          rootBone(other.rootBone),
          updateWhenOffscreen(other.updateWhenOffscreen) {}

private:
    bool IsSkinned() const { return sharedMesh && !sharedMesh->boneWeights().empty(); }
    Matrix4 BoneMatrix(size_t bone) const;    // from the mesh to the world
    bool HasMoved() const;
    void Skin() const;

    mutable std::shared_ptr<Mesh> mSkinned;    // in the world, as the bones stood last
    mutable std::vector<Matrix4> mMatrices;
    mutable std::vector<Vector3> mVertices, mNormals;
    mutable std::vector<Vector4> mTangents;
    mutable int mMeshId = 0;
    mutable uint32_t mMeshVersion = 0;
};

}
