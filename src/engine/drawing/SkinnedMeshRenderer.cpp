#include "engine/drawing/SkinnedMeshRenderer.h"

#include "engine/drawing/RendererList.h"
#include "engine/objects/Fetch.h"

namespace Orvane {

Matrix4 SkinnedMeshRenderer::BoneMatrix(const std::vector<Matrix4>& bindPoses, size_t bone) const {
    const Transform* place = bone < bones.size() && bone < bindPoses.size() ? bones[bone].get() : nullptr;
    return place ? place->localToWorld() * bindPoses[bone] : transform().localToWorld();
}

bool SkinnedMeshRenderer::OnBeforeDrawing() {
    mShown = sharedMesh;
    mFirstBone = -1;
    if (!IsSkinned()) return true;
    for (auto& bone : bones) Fetch(bone.get());
    const auto& bindPoses = sharedMesh->bindPoses();
    std::span<Orvane::BoneMatrix> matrices = rendererList.AddBones(bindPoses.size() + 1, mFirstBone);
    for (size_t i = 0; i < matrices.size(); ++i) {    // one more for vertices that name a bone beyond the last
        Matrix4 rows = glm::transpose(BoneMatrix(bindPoses, i));
        matrices[i] = {rows[0], rows[1], rows[2]};
    }
    return true;
}

Bounds SkinnedMeshRenderer::bounds() const {
    if (!sharedMesh) return {transform().position(), {}};
    if (!IsSkinned()) return sharedMesh->bounds().Transformed(transform().localToWorld());
    const auto& bindPoses = sharedMesh->bindPoses();
    Bounds bounds = sharedMesh->bounds().Transformed(BoneMatrix(bindPoses, 0));
    if (!updateWhenOffscreen) {
        Vector3 min = bounds.min(), max = bounds.max();
        for (auto& bone : bones) {
            if (!bone) continue;
            Vector3 position = bone->position();
            min = glm::min(min, position);
            max = glm::max(max, position);
        }
        return Bounds::FromMinMax(min, max);
    }
    const auto& parts = sharedMesh->boneBounds();
    bool isFirst = true;
    for (size_t i = 0; i < parts.size(); ++i) {
        if (parts[i].extents.x < 0) continue;
        Bounds part = parts[i].Transformed(BoneMatrix(bindPoses, i));
        if (std::exchange(isFirst, false)) bounds = part;
        else bounds.Encapsulate(part);
    }
    return bounds;
}

}
