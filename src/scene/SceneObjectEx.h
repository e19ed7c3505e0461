#pragma once
#include <cstdint>

#include "base/Task.h"
#include "engine/SceneObject.h"
#include "scene/ChunkScene.h"

namespace Orvane {

// A column (x) and a row (y) of chunks.
struct IntPair {
    int32_t x = 0, y = 0;
    bool operator==(const IntPair&) const = default;
};

// Chunks side by side: the first column and row, and how many there are.
struct ChunkRect {
    int32_t x = 0, z = 0, sizeX = 0, sizeZ = 0;
    bool Overlap(const ChunkRect& other) const;    // an empty one overlaps nothing
    bool Has(const IntPair& chunk) const {
        return chunk.x >= x && chunk.x < x + sizeX && chunk.y >= z && chunk.y < z + sizeZ;
    }
};

// A thing of the scenery while its scene is loaded.
struct SceneObjectEx {
    static inline float DestroyTime = 10;    // seconds that a parked instance stays

    SceneObjectEx(const ChunkObject& object, const ChunkRect& rect);

    const ChunkObject* objects;    // what the file says of it
    int32_t quality;               // the lowest level that shows it: 0 low, 1 mid, 2 high
    Bounds bounds;
    ChunkRect chunkRect;    // the chunks that it covers
    Ref<SceneObject> instance;
    bool isloading = false;
    bool cancel = false;                            // what the load brings is to be released
    bool isHide = false;                            // the instance is parked out of sight ...
    double hideTime = 0;                            // ... since then
    IntersectResult type = IntersectResult::Out;    // in the current pass
    uint64_t cull = 0;                              // the frame of the last measurement
    float ratioHeight = 0, ratioWidth = 0;          // its share of the screen then
    bool loadedOrInLoadList = false;                // a wanted chunk has taken it
    uint32_t ticket = 0;                            // of its newest place in the load list; older ones don't count
};

}
