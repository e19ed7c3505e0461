#include "engine/drawing/Mesh.h"

#include <algorithm>

#include "engine/drawing/Graphics.h"
#include "engine/drawing/GraphicsDevice.h"

namespace Orvane {

std::span<const uint32_t> Mesh::indices(size_t subMesh) const {
    return subMesh < mSubMeshes.size() ? std::span<const uint32_t>(mSubMeshes[subMesh].indices)
                                       : std::span<const uint32_t>();
}

Mesh::Topology Mesh::topology(size_t subMesh) const {
    return subMesh < mSubMeshes.size() ? mSubMeshes[subMesh].topology : TRIANGLES;
}

void Mesh::set_indices(std::span<const uint32_t> all, size_t subMesh, Topology topology) {
    if (subMesh >= mSubMeshes.size()) set_subMeshCount(subMesh + 1);
    SubMesh& part = mSubMeshes[subMesh];
    if (isReadable() && part.topology == topology && std::ranges::equal(part.indices, all)) return;
    part.topology = topology;
    Assign(part.indices, all, INDICES);
}

void Mesh::Changed(size_t channel) {
    mVersions[channel] = ++mVersion;
    mLostVertices = 0;    // with new content it is readable again
    sChanges += mTellsChanges;
}

void Mesh::AllChanged() {
    for (size_t channel = 0; channel < CHANNELS; ++channel) Changed(channel);
    mAreBoundsOld = true;
}

void Mesh::Clear() {
    mVertices.clear();
    mNormals.clear();
    mTangents.clear();
    mColors32.clear();
    mColors.clear();
    for (auto& uv : mUvs) uv.clear();
    mBoneWeights.clear();
    mBindPoses.clear();
    mSubMeshes.resize(1);
    mSubMeshes[0].indices.clear();
    mSubMeshes[0].topology = TRIANGLES;
    AllChanged();
}

const Bounds& Mesh::bounds() const {
    if (mAreBoundsOld) {
        mAreBoundsOld = false;
        mBounds = mVertices.empty() ? Bounds() : Bounds{mVertices[0], {}};
        Vector3 min = mBounds.center, max = min;
        for (const Vector3& v : mVertices) {
            min = glm::min(min, v);
            max = glm::max(max, v);
        }
        mBounds = Bounds::FromMinMax(min, max);
    }
    return mBounds;
}

void Mesh::RecalculateBounds() {
    if (!isReadable()) return;
    mAreBoundsOld = true;
    ++mVersion;
    sChanges += mTellsChanges;
}

const std::vector<Bounds>& Mesh::boneBounds() const {
    uint32_t version = std::max(mVersions[VERTICES], mVersions[BONES]);
    if (mBoneBoundsVersion == version || !isReadable()) return mBoneBounds;
    mBoneBoundsVersion = version;
    std::vector<bool> hasVertices(mBindPoses.size());
    mBoneBounds.assign(mBindPoses.size(), {});
    for (size_t i = 0; i < std::min(mVertices.size(), mBoneWeights.size()); ++i)
        for (size_t b = 0; b < 4; ++b) {
            size_t bone = mBoneWeights[i].bones[b];
            if (mBoneWeights[i].weights[b] <= 0 || bone >= mBoneBounds.size()) continue;
            if (hasVertices[bone]) mBoneBounds[bone].Encapsulate(mVertices[i]);
            else mBoneBounds[bone] = {mVertices[i], {}};
            hasVertices[bone] = true;
        }
    for (size_t bone = 0; bone < mBoneBounds.size(); ++bone)
        if (!hasVertices[bone]) mBoneBounds[bone].extents = Vector3(-1);
    return mBoneBounds;
}

void Mesh::RecalculateNormals() {
    std::vector<Vector3> normals(mVertices.size());
    for (auto& part : mSubMeshes) {
        if (part.topology != TRIANGLES) continue;
        for (size_t i = 0; i + 2 < part.indices.size(); i += 3) {
            uint32_t a = part.indices[i], b = part.indices[i + 1], c = part.indices[i + 2];
            if (std::max({a, b, c}) >= mVertices.size()) continue;
            // Larger triangles weigh more.
            Vector3 normal = glm::cross(mVertices[b] - mVertices[a], mVertices[c] - mVertices[a]);
            for (uint32_t corner : {a, b, c}) normals[corner] += normal;
        }
    }
    for (auto& normal : normals) normal = Normalized(normal);
    set_normals(normals);
}

void Mesh::Upload(bool noLongerReadable) {
    Graphics::device().Upload(*this);
    if (!noLongerReadable || !isReadable()) return;
    bounds();
    boneBounds();
    mLostVertices = mVertices.size();
    FreeMemory();
}

void Mesh::FreeMemory() {
    mVertices = {};
    mNormals = {};
    mTangents = {};
    mColors32 = {};
    mColors = {};
    mUvs = {};
    for (auto& part : mSubMeshes) part.indices = {};
}

void Mesh::OnUnload() {
    FreeMemory();
    mBoneWeights = {};
    mBindPoses = {};
    gpu.reset();
}

namespace {
    // Adds a part's channel to the whole; missing values become `none`, but a channel that no part has stays empty.
    template <class T> void Append(std::vector<T>& all, const std::vector<T>& part, size_t before, size_t count,
                                   const T& none, size_t total) {
        if (part.empty() && all.empty()) return;
        all.reserve(total);
        all.resize(before, none);
        all.insert(all.end(), part.begin(), part.begin() + std::ptrdiff_t(std::min(part.size(), count)));
        all.resize(before + count, none);
    }
}

void Mesh::Combine(std::span<const Part> parts, bool merge, bool applyTransforms) {
    auto forEachList = [](Mesh& a, Mesh& b, auto&& call) {
        call(a.mVertices, b.mVertices);
        call(a.mNormals, b.mNormals);
        call(a.mTangents, b.mTangents);
        call(a.mColors32, b.mColors32);
        for (size_t i = 0; i < a.mUvs.size(); ++i) call(a.mUvs[i], b.mUvs[i]);
        call(a.mBoneWeights, b.mBoneWeights);
        call(a.mBindPoses, b.mBindPoses);
        call(a.mSubMeshes, b.mSubMeshes);
    };
    Mesh whole;    // in the memory that this one had, unless it is a part itself
    bool isPart = std::any_of(parts.begin(), parts.end(), [&](const Part& part) { return part.mesh.get() == this; });
    forEachList(whole, *this, [&](auto& list, auto& own) {
        if (!isPart) list.swap(own);
        list.clear();
    });
    const Mesh* last = nullptr;
    size_t before = 0, firstBone = 0;    // of the current mesh
    size_t total = 0, bones = 0;         // at most
    for (const Part& part : parts) {
        total += part.mesh ? part.mesh->vertexCount() : 0;
        bones += part.mesh ? part.mesh->mBindPoses.size() : 0;
    }
    whole.mBindPoses.reserve(bones);
    for (const Part& part : parts) {
        const Mesh* mesh = part.mesh.get();
        if (!mesh || !mesh->isReadable() || part.subMesh >= mesh->subMeshCount()) continue;
        bool isNew = mesh != last || part.subMesh == 0;    // else one more sub-mesh of the same thing
        if (isNew || applyTransforms) {
            before = whole.mVertices.size();
            size_t count = mesh->vertexCount();
            Append(whole.mVertices, mesh->mVertices, before, count, Vector3(), total);
            Append(whole.mNormals, mesh->mNormals, before, count, Vector3(), total);
            Append(whole.mTangents, mesh->mTangents, before, count, Vector4(), total);
            std::vector<Color32> colors(mesh->mColors.begin(), mesh->mColors.end());
            Append(whole.mColors32, mesh->mColors.empty() ? mesh->mColors32 : colors, before, count, Color32(), total);
            for (size_t i = 0; i < mUvs.size(); ++i)
                Append(whole.mUvs[i], mesh->mUvs[i], before, count, Vector2(), total);
            if (isNew) {
                firstBone = whole.mBindPoses.size();
                whole.mBindPoses.insert(whole.mBindPoses.end(), mesh->mBindPoses.begin(), mesh->mBindPoses.end());
                last = mesh;
            }
            Append(whole.mBoneWeights, mesh->mBoneWeights, before, count, BoneWeight(), total);
            for (size_t i = before; firstBone > 0 && i < whole.mBoneWeights.size(); ++i)
                for (auto& bone : whole.mBoneWeights[i].bones) bone += uint32_t(firstBone);
        }
        if (applyTransforms) {
            glm::mat3 turned = glm::transpose(glm::inverse(glm::mat3(part.transform)));
            for (size_t i = before; i < whole.mVertices.size(); ++i)
                whole.mVertices[i] = TransformPoint(part.transform, whole.mVertices[i]);
            for (size_t i = before; i < whole.mNormals.size(); ++i)
                whole.mNormals[i] = Normalized(turned * whole.mNormals[i]);
            for (size_t i = before; i < whole.mTangents.size(); ++i) {
                Vector4& tangent = whole.mTangents[i];
                tangent = Vector4(Normalized(TransformVector(part.transform, Vector3(tangent))), tangent.w);
            }
        }
        if (!merge || whole.mSubMeshes.empty()) whole.mSubMeshes.push_back({{}, mesh->topology(part.subMesh)});
        auto& indices = whole.mSubMeshes.back().indices;
        indices.reserve(indices.size() + mesh->indices(part.subMesh).size());
        for (uint32_t index : mesh->indices(part.subMesh)) indices.push_back(uint32_t(before) + index);
    }
    if (whole.mSubMeshes.empty()) whole.mSubMeshes.resize(1);
    forEachList(*this, whole, [](auto& own, auto& list) { own.swap(list); });
    mColors.clear();
    AllChanged();
}

}
