#pragma once
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "base/Life.h"
#include "base/Vector.h"

namespace Orvane {

enum class IntersectResult : int32_t { Out, In, Partial };

struct LightParam {
    int16_t lightIndex = 0;    // number of the lightmap; below 0: none
    Vector4 param;             // scale (x, y) and offset (z, w) in the lightmap
};

// One object of the scenery, as stored in the chunk file.
struct ChunkObject {
    std::string parent;    // path of its parent object: "map/low/ground"
    std::string name;
    std::string prefab;         // path of the template; "": there is nothing to load
    Vector3 center, extents;    // its box in the world
    Vector3 pos, scale{1, 1, 1};
    Quaternion rotation;
    // One for each of its renderers, depth first; no value: the renderer has no lightmap.
    std::vector<std::optional<LightParam>> lights;
};

struct OctreeNode {
    static constexpr int MAX_DEPTH = 64;

    Vector3 center, size;
    std::vector<uint16_t> objects;                        // indices into ChunkScene::items
    std::vector<std::unique_ptr<OctreeNode>> children;    // empty, or eight elements, of which some may be null
    OctreeNode* parent = nullptr;
    int32_t childIndex = 1;    // its number among its parent's children, from 1
    int32_t instance = 0;      // the child numbers on the way from the root, as digits: 131
    bool processed = false;    // ChunkSystem has handled it in this pass

    Bounds bounds() const { return {center, size / 2.0f}; }
    bool hasAnyObjects() const;
    OctreeNode* getBrother() const;    // the next child of the same parent; null: none
    Bounds getChildBound(int32_t index) const;
    OctreeNode& getChild(int32_t index);    // created if it is missing
    void Add(const Bounds& box, uint16_t index, float minsize);
    void GenerateUuid();
};

struct Octree {
    int32_t count = 0;    // number of objects in the tree
    float minsize = 0;    // smallest side of a node
    std::unique_ptr<OctreeNode> rootNode;

    Octree() = default;
    Octree(const Vector3& center, const Vector3& size, float minsize);
    // Logs an error if the object isn't inside the root's box.
    void AddObject(const ChunkObject& item, uint16_t index);
};

IntersectResult boxContainsBox(const Bounds& box1, const Bounds& box2);    // In: box2 lies inside box1

// The scenery of a scene, stored in "Config/scene/NAME.bytes". ChunkSystem loads it in pieces while the player moves. A
// file may have 65,536 objects.
class ChunkScene {
public:
    // Throws if the file is damaged. Of versions other than 1 and 2 only the header is read.
    static std::unique_ptr<ChunkScene> LoadScene(std::string_view bytes);
    std::string Write() const;    // the bytes of a file of version 2

    std::string Magic = "chunk";
    int32_t Version = 2;
    std::string name;    // name of the scene; "" in version 1
    Octree tree;
    std::vector<ChunkObject> items;
    std::vector<OctreeNode*> flattree;    // parents before their children

    void ConvertTree();    // fills flattree
};

}
