#pragma once
#include <cstdint>

#include "base/Task.h"
#include "engine/objects/SceneObject.h"
#include "scene/ChunkScene.h"

namespace Orvane {

// Column (x) and row (y) of a chunk.
struct IntPair {
    int32_t x = 0, y = 0;
    bool operator==(const IntPair&) const = default;
};

// A rectangle of chunks: the first column and row, and the number of columns and rows.
struct ChunkRect {
    int32_t x = 0, z = 0, sizeX = 0, sizeZ = 0;
    bool Overlap(const ChunkRect& other) const;    // an empty rectangle overlaps nothing
    bool Has(const IntPair& chunk) const {
        return chunk.x >= x && chunk.x < x + sizeX && chunk.y >= z && chunk.y < z + sizeZ;
    }
};

// One object of the scenery while its scene is loaded; see ChunkSystem.
struct SceneObjectEx {
    static inline float DestroyTime = 10;    // seconds after which a hidden instance is released

    SceneObjectEx(const ChunkObject& object, const ChunkRect& rect);

    const ChunkObject* objects;    // its record in the chunk file
    int32_t quality;               // the lowest picture quality that shows it: 0 low, 1 middle, 2 high
    Bounds bounds;
    ChunkRect chunkRect;    // the chunks that it covers
    Ref<SceneObject> instance;
    bool isloading = false;
    bool cancel = false;                            // release the instance as soon as it is loaded
    bool isHide = false;                            // the instance is hidden ...
    double hideTime = 0;                            // ... since then
    IntersectResult type = IntersectResult::Out;    // whether it is in view, from the current pass
    uint64_t cull = 0;                              // frame in which it was measured last
    float ratioHeight = 0, ratioWidth = 0;          // its share of the screen's height and width in that frame
    bool loadedOrInLoadList = false;                // it is in a loaded chunk, and loaded or in the load list
    uint32_t ticket = 0;                            // only the entry of the load list with this number is valid
};

}
