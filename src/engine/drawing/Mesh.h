#pragma once
#include <array>
#include <span>
#include <vector>

#include "engine/drawing/Texture.h"
#include "engine/objects/Asset.h"

namespace Orvane {

// Vertices, and the triangles between them. A triangle is seen from the side on which it runs clockwise. A mesh whose
// indices name missing vertices is logged and not drawn.
class Mesh : public Resource {
public:
    enum Topology : uint8_t { TRIANGLES, LINES, LINE_STRIP, POINTS };

    size_t vertexCount() const { return isReadable() ? mVertices.size() : mLostVertices; }
    const std::vector<Vector3>& vertices() const { return mVertices; }
    const std::vector<Vector3>& normals() const { return mNormals; }
    const std::vector<Vector4>& tangents() const { return mTangents; }
    const std::vector<Color32>& colors32() const { return mColors32; }
    const std::vector<Color>& colors() const { return mColors; }
    const std::vector<Vector2>& uv(int channel = 0) const { return mUvs.at(size_t(channel)); }    // channels 0 to 3

    // Straight from the caller's memory; the vector's capacity stays, so that refilling allocates nothing. Channels
    // that are shorter than the vertices read as 0 (colours as white) past their end.
    void set_vertices(std::span<const Vector3> all) {
        Assign(mVertices, all, VERTICES);
        mAreBoundsOld = true;
    }
    void set_normals(std::span<const Vector3> all) { Assign(mNormals, all, NORMALS); }
    void set_tangents(std::span<const Vector4> all) { Assign(mTangents, all, TANGENTS); }
    void set_colors32(std::span<const Color32> all) {
        Assign(mColors32, all, COLORS);
        mColors.clear();
    }
    void set_colors(std::span<const Color> all) {
        Assign(mColors, all, COLORS);
        mColors32.clear();
    }
    void set_uv(std::span<const Vector2> all, int channel = 0) {
        Assign(mUvs.at(size_t(channel)), all, UV + size_t(channel));
    }

    // For a mesh that follows bones: up to four of them pull at each vertex, and each bone has the matrix that leads
    // from the mesh to it in the pose in which both were made. They stay readable after any Upload.
    struct BoneWeight {
        std::array<uint32_t, 4> bones{};
        std::array<float, 4> weights{};
    };
    const std::vector<BoneWeight>& boneWeights() const { return mBoneWeights; }
    const std::vector<Matrix4>& bindPoses() const { return mBindPoses; }
    void set_boneWeights(std::span<const BoneWeight> all) { Assign(mBoneWeights, all, BONES); }
    void set_bindPoses(std::span<const Matrix4> all) { Assign(mBindPoses, all, BONES); }

    size_t subMeshCount() const { return mSubMeshes.size(); }
    void set_subMeshCount(size_t count) {
        if (mSubMeshes.size() == count) return;
        mSubMeshes.resize(count);
        Changed(INDICES);
    }
    std::span<const uint32_t> indices(size_t subMesh = 0) const;
    Topology topology(size_t subMesh = 0) const;
    void set_indices(std::span<const uint32_t> all, size_t subMesh = 0, Topology topology = TRIANGLES);

    void Clear();                                // no vertices, one empty sub-mesh
    void MarkDynamic() { mIsDynamic = true; }    // it will change often
    bool isDynamic() const { return mIsDynamic; }

    const Bounds& bounds() const;    // of the vertices, unless they were set
    void RecalculateBounds();
    const std::vector<Bounds>& boneBounds() const;    // of the vertices at which each bone pulls; extents < 0: none
    void RecalculateNormals();

    // Hands it to the device now. No longer readable: frees the memory here, only the bounds stay.
    void Upload(bool noLongerReadable = false);
    bool isReadable() const { return mLostVertices == 0; }

    struct Part {
        Asset<Mesh> mesh;
        size_t subMesh = 0;
        Matrix4 transform{1};
    };
    // Becomes all parts together, in one sub-mesh or in one for each. Parts without a readable mesh are left out. The
    // bones of each mesh follow those of the one before.
    void Combine(std::span<const Part> parts, bool merge = true, bool applyTransforms = true);

    static Asset<Mesh> Cube();      // side 1, around the origin
    static Asset<Mesh> Quad();      // side 1, seen from -z
    static Asset<Mesh> Sphere();    // diameter 1
    static Asset<Mesh> Plane();     // 10 by 10, seen from above

    mutable std::unique_ptr<GpuObject> gpu;
    uint32_t version() const { return mVersion; }    // a higher one after each change

    // What can change on its own: the device takes only that again. UV has four channels.
    enum Channel { VERTICES, NORMALS, TANGENTS, COLORS, UV, BONES = UV + 4, INDICES, CHANNELS };
    static uint64_t changes() { return sChanges; }    // how often any mesh has changed for which TellChanges was called
    void TellChanges() const { mTellsChanges = true; }
    // version() at the last change of the channel.
    uint32_t version(size_t channel) const { return mVersions[channel]; }

private:
    template <class T> void Assign(std::vector<T>& to, std::span<const T> from, size_t channel) {
        to.assign(from.begin(), from.end());
        Changed(channel);
    }
    void Changed(size_t channel);
    void AllChanged();
    void FreeMemory();
    void OnUnload() override;

    struct SubMesh {
        std::vector<uint32_t> indices;
        Topology topology = TRIANGLES;
    };
    std::vector<Vector3> mVertices, mNormals;
    std::vector<Vector4> mTangents;
    std::vector<Color32> mColors32;
    std::vector<Color> mColors;
    std::array<std::vector<Vector2>, 4> mUvs;
    std::vector<BoneWeight> mBoneWeights;
    std::vector<Matrix4> mBindPoses;
    std::vector<SubMesh> mSubMeshes{1};
    mutable Bounds mBounds;
    mutable bool mAreBoundsOld = true;
    bool mIsDynamic = false;
    size_t mLostVertices = 0;    // how many there were before the memory was freed
    static inline uint64_t sChanges = 0;
    mutable bool mTellsChanges = false;
    mutable std::vector<Bounds> mBoneBounds;
    mutable uint32_t mBoneBoundsVersion = 0;
    uint32_t mVersion = 0;
    std::array<uint32_t, CHANNELS> mVersions{};
};

}
