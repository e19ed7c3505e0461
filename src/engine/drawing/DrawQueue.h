#pragma once
#include <string_view>
#include <vector>

#include "engine/drawing/Camera.h"
#include "engine/drawing/RendererList.h"

namespace Orvane {

// What one camera sees, in the order in which it is drawn: opaque things with equal ones together, near before far;
// then transparent ones from far to near. Its memory is kept, so that nothing is allocated.
class DrawQueue {
public:
    // Things that one call can draw, if they follow each other.
    struct Group {
        uint64_t order = 0;    // sorting layer, order in it, queue
        const Material* material = nullptr;
        const Mesh* mesh = nullptr;         // null: quads
        const Renderer* alone = nullptr;    // the only one in it, since it has values of its own
        uint32_t subMesh = 0;
        int32_t lightmap = -1;
        bool isMirrored = false, isSkinned = false;
        uint8_t layer = 0;         // only for quads: meshes have theirs in their Instance
        bool isLeftOut = false;    // has nothing to draw any more, or isn't asked for
        bool operator==(const Group& other) const;
    };
    struct Item {
        uint64_t key;
        uint32_t group, index;    // in mGroups; of the renderer in rendererList
    };

    // `shader`, unless it is null, is used instead of the materials' own. With a tag, only what has a material whose own
    // shader has the same value for it is seen.
    void Fill(const Camera& camera, const Matrix4& worldToCamera, const Shader* shader, std::string_view tag);
    const std::vector<Item>& opaque() const { return mOpaque; }
    const std::vector<Item>& transparent() const { return mTransparent; }
    bool isOfCasters() const { return mIsOfCasters; }    // it holds only what throws shadows, for the ShadowMap
    const Group& GroupOf(const Item& item) const { return mGroups[item.group]; }

private:
    void Add(size_t index, size_t number, const Material* material, float distance);
    uint32_t FindGroup(Group& group, const Renderer& renderer, size_t material);
    void Sort(std::vector<Item>& items, bool isOpaque);
    void SortByKey(std::vector<Item>& items);
    bool SettleTie(const Item& a, const Item& b) const;
    float DistanceTo(const Vector3& point) const;

    Matrix4 mWorldToCamera{1};
    Vector3 mEye;
    bool mIsOrthographic = false;
    const Shader* mShader = nullptr;
    std::string_view mTag;
    bool mIsOfCasters = false;
    std::vector<Item> mOpaque, mTransparent, mSorted;
    std::vector<Group> mGroups;
    std::vector<uint32_t> mPlaces;    // finds groups by their hash: index in mGroups + 1; 0: free
    uint32_t mLast = 0;               // the group that was found last
    std::vector<uint32_t> mByRank;
    std::vector<uint64_t> mRanks;
};

}
