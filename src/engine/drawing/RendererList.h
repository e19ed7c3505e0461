#pragma once
#include <vector>

#include "engine/drawing/Renderer.h"
#include "engine/objects/Instance.h"

namespace Orvane {

class SortingGroup;

// The active renderers as cameras look through them. What is asked of each of them lies side by side in plain arrays
// and is taken again only when it has moved or changed.
class RendererList {
public:
    // Where a renderer is in the world, and its layer as a bit. Of renderers out of sight nothing else is read.
    struct Box {
        Vector3 center;
        uint32_t layerBit = 0;
        Vector3 extents;
        float unused = 0;
    };
    struct Drawn {
        Matrix4 placement{1};
        const Mesh* mesh = nullptr;
        const Material* material = nullptr;            // its only one; null: it has none or several
        const SortingGroup* sortingGroup = nullptr;    // the outermost active one above it
        uint32_t meshVersion = 0;
        int32_t firstBone = -1;    // -1: it follows none
        uint32_t quads = 0;        // instead of a mesh
        uint8_t layer = 0;
        bool isMirrored = false, isStill = false;
    };
    const std::vector<Renderer*>& all() const { return mAll; }
    const std::vector<Box>& boxes() const { return mBoxes; }
    const std::vector<Drawn>& drawn() const { return mDrawn; }

    // Called before cameras draw: calls OnBeforeDrawing of the renderers that want it. Finish is called after the last
    // one.
    void Prepare();
    void Finish() { mIsPrepared = false; }
    bool isPrepared() const { return mIsPrepared; }
    void Refresh();    // brings the arrays up to date; called before each camera
    // Returns room for the matrices of a figure in this frame, to be filled before the next call. `first` becomes its
    // Instance::firstBone.
    std::span<BoneMatrix> AddBones(size_t count, int32_t& first);

private:
    friend class Renderer;
    void Add(Renderer& renderer);
    void Remove(Renderer& renderer);
    void Take(Renderer& renderer);

    std::vector<Renderer*> mAll;
    std::vector<Box> mBoxes;
    std::vector<Drawn> mDrawn;
    std::vector<Ref<Renderer>> mAsked;    // whose OnBeforeDrawing is called before the next frame
    std::vector<BoneMatrix> mBones;
    TransformWatch::List mMoved;
    bool mIsPrepared = false;
    uint32_t mPreparations = 0;
    uint64_t mMeshChanges = 0;    // Mesh::changes() when the meshes were last checked
};
inline RendererList& rendererList = *new RendererList;

}
