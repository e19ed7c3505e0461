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
    int16_t lightIndex = 0;    // the lightmap; below 0: none
    Vector4 param;             // scale and offset in it
};

// A thing of the scenery, as the chunk file has it.
struct ChunkObject {
    std::string parent;    // path of the object that it hangs under: "map/low/ground"
    std::string name;
    std::string prefab;         // the template; "": there is nothing to load
    Vector3 center, extents;    // its box in the world
    Vector3 pos, scale{1, 1, 1};
    Quaternion rotation;
    std::vector<std::optional<LightParam>> lights;    // for its renderers, depth first; empty ones keep their place
};

struct OctreeNode {
    static constexpr int MAX_DEPTH = 64;

    Vector3 center, size;
    std::vector<uint16_t> objects;                        // places in ChunkScene::items
    std::vector<std::unique_ptr<OctreeNode>> children;    // none, or eight, of which some may be missing
    OctreeNode* parent = nullptr;
    int32_t childIndex = 1;    // its place below the parent, from 1 on
    int32_t instance = 0;      // the places on the way from the root, as digits: 131
    bool processed = false;    // the streamer has decided about it in this pass

    Bounds bounds() const { return {center, size / 2.0f}; }
    bool hasAnyObjects() const;
    OctreeNode* getBrother() const;    // the next below the same parent; null: none
    Bounds getChildBound(int32_t index) const;
    OctreeNode& getChild(int32_t index);    // made when it is missing
    void Add(const Bounds& box, uint16_t index, float minsize);
    void GenerateUuid();
};

struct Octree {
    int32_t count = 0;    // objects in it
    float minsize = 0;    // no side of a node is below it
    std::unique_ptr<OctreeNode> rootNode;

    Octree() = default;
    Octree(const Vector3& center, const Vector3& size, float minsize);
    void AddObject(const ChunkObject& item, uint16_t index);    // logged when it doesn't fit into the root's box
};

IntersectResult boxContainsBox(const Bounds& box1, const Bounds& box2);    // In: the second lies inside the first

// The scenery of a scene ("Config/scene/NAME.bytes"), which is streamed instead of loaded with it. A file may hold 65,536
// objects.
class ChunkScene {
public:
    // Throws when the file is damaged. Of another version than 1 and 2 nothing but the head is read.
    static std::unique_ptr<ChunkScene> LoadScene(std::string_view bytes);
    std::string Write() const;    // as version 2

    std::string Magic = "chunk";
    int32_t Version = 2;
    std::string name;    // of the scene; "" in version 1
    Octree tree;
    std::vector<ChunkObject> items;
    std::vector<OctreeNode*> flattree;    // parents before their children

    void ConvertTree();    // fills flattree
};

}
