#include "engine/SkinnedMeshRenderer.h"

namespace Orvane {

Matrix4 SkinnedMeshRenderer::BoneMatrix(size_t bone) const {
    const auto& poses = sharedMesh->bindPoses();
    if (bone >= bones.size() || bone >= poses.size() || !bones[bone]) return transform().localToWorld();
    return bones[bone]->localToWorld() * poses[bone];
}

const Matrix4& SkinnedMeshRenderer::Placement() const {
    static const Matrix4 world(1);
    return IsSkinned() ? world : Renderer::Placement();
}

Bounds SkinnedMeshRenderer::bounds() const {
    if (!sharedMesh) return {transform().position(), {}};
    if (!IsSkinned()) return sharedMesh->bounds().Transformed(transform().localToWorld());
    if (updateWhenOffscreen) return Shape()->bounds();
    Bounds bounds = sharedMesh->bounds().Transformed(BoneMatrix(0));
    for (auto& bone : bones)
        if (bone) bounds.Encapsulate(bone->position());
    return bounds;
}

const Mesh* SkinnedMeshRenderer::Shape() const {
    if (!IsSkinned()) return sharedMesh.get();
    if (HasMoved()) Skin();
    return mSkinned.get();
}

bool SkinnedMeshRenderer::HasMoved() const {
    const Mesh& mesh = *sharedMesh;
    bool hasMoved = !mSkinned || mMeshId != mesh.id() || mMeshVersion != mesh.version();
    mMatrices.resize(std::max<size_t>(mesh.bindPoses().size(), 1));
    for (size_t i = 0; i < mMatrices.size(); ++i) {
        Matrix4 matrix = BoneMatrix(i);
        hasMoved |= matrix != mMatrices[i];
        mMatrices[i] = matrix;
    }
    return hasMoved;
}

void SkinnedMeshRenderer::Skin() const {
    const Mesh& mesh = *sharedMesh;
    if (!mSkinned || mMeshId != mesh.id() || mMeshVersion != mesh.version()) {
        mMeshId = mesh.id();
        mMeshVersion = mesh.version();
        mSkinned = Make<Mesh>();
        mSkinned->name = mesh.name;
        mSkinned->MarkDynamic();
        mSkinned->set_subMeshCount(mesh.subMeshCount());
        for (size_t i = 0; i < mesh.subMeshCount(); ++i) mSkinned->set_indices(mesh.indices(i), i, mesh.topology(i));
        for (int i = 0; i < 4; ++i) mSkinned->set_uv(mesh.uv(i), i);
        if (!mesh.colors().empty()) mSkinned->set_colors(mesh.colors());
        else mSkinned->set_colors32(mesh.colors32());
    }
    size_t count = mesh.vertexCount(), normals = std::min(count, mesh.normals().size()),
           tangents = std::min(count, mesh.tangents().size());
    mVertices.resize(count);
    mNormals.resize(normals);
    mTangents.resize(tangents);
    Matrix4 own = transform().localToWorld();
    for (size_t i = 0; i < count; ++i) {
        Matrix4 matrix(0);
        float sum = 0;
        if (i < mesh.boneWeights().size()) {
            const Mesh::BoneWeight& pull = mesh.boneWeights()[i];
            for (size_t b = 0; b < 4; ++b) {
                if (pull.weights[b] <= 0) continue;
                matrix += (pull.bones[b] < mMatrices.size() ? mMatrices[pull.bones[b]] : own) * pull.weights[b];
                sum += pull.weights[b];
            }
        }
        if (sum <= 0) matrix = own;
        else if (std::abs(sum - 1) > 1e-3f) matrix /= sum;
        mVertices[i] = TransformPoint(matrix, mesh.vertices()[i]);
        if (i < normals) mNormals[i] = Normalized(TransformVector(matrix, mesh.normals()[i]));
        if (i < tangents)
            mTangents[i] =
                Vector4(Normalized(TransformVector(matrix, Vector3(mesh.tangents()[i]))), mesh.tangents()[i].w);
    }
    mSkinned->set_vertices(mVertices);
    mSkinned->set_normals(mNormals);
    mSkinned->set_tangents(mTangents);
}

}
