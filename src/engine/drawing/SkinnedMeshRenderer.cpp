#include "engine/drawing/SkinnedMeshRenderer.h"

#include "engine/drawing/RendererList.h"

namespace Orvane {

Matrix4 SkinnedMeshRenderer::BoneMatrix(size_t bone) const {
    const auto& poses = sharedMesh->bindPoses();
    if (bone >= bones.size() || bone >= poses.size() || !bones[bone]) return transform().localToWorld();
    return bones[bone]->localToWorld() * poses[bone];
}

bool SkinnedMeshRenderer::OnBeforeDrawing() {
    mShown = sharedMesh;
    mFirstBone = -1;
    if (!IsSkinned()) return true;
    size_t count = sharedMesh->bindPoses().size();
    std::span<Orvane::BoneMatrix> matrices = rendererList.AddBones(count + 1, mFirstBone);
    for (size_t i = 0; i <= count; ++i) {    // one more for vertices that name a bone beyond the last
        Matrix4 rows = glm::transpose(BoneMatrix(i));
        matrices[i] = {rows[0], rows[1], rows[2]};
    }
    return true;
}

Bounds SkinnedMeshRenderer::bounds() const {
    if (!sharedMesh) return {transform().position(), {}};
    if (!IsSkinned()) return sharedMesh->bounds().Transformed(transform().localToWorld());
    Bounds bounds = sharedMesh->bounds().Transformed(BoneMatrix(0));
    if (!updateWhenOffscreen) {
        for (auto& bone : bones)
            if (bone) bounds.Encapsulate(bone->position());
        return bounds;
    }
    const auto& parts = sharedMesh->boneBounds();
    bool isFirst = true;
    for (size_t i = 0; i < parts.size(); ++i) {
        if (parts[i].extents.x < 0) continue;
        Bounds part = parts[i].Transformed(BoneMatrix(i));
        if (std::exchange(isFirst, false)) bounds = part;
        else bounds.Encapsulate(part);
    }
    return bounds;
}

}
