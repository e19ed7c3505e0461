#include "engine/drawing/DrawQueue.h"

#include <algorithm>
#include <array>
#include <bit>
#include <tuple>

#include "engine/drawing/SortingGroup.h"
#include "engine/objects/Transform.h"

namespace Orvane {

namespace {
    constexpr int FIRST_TRANSPARENT = 2501, TRANSPARENT = 3000;
    constexpr size_t FIRST_PLACES = 256;    // a power of two

    uint32_t Sortable(float number) {    // an integer that sorts as the number does
        auto bits = std::bit_cast<uint32_t>(number);
        return bits ^ (bits >> 31 ? ~0u : 1u << 31);
    }

    uint64_t OrderOf(const auto& sorted, int queue) {    // of a renderer, or of a group of them
        uint64_t layer = uint64_t(std::clamp(sorted.sortingLayer, -32768, 32767) + 32768);
        uint64_t within = uint64_t(uint32_t(sorted.sortingOrder)) ^ 0x80000000u;    // negative ones come first
        return layer << 48 | within << 16 | uint64_t(queue);
    }

    // Planes of the view, the near one first: most of what is out of sight is behind it.
    class Frustum {
    public:
        explicit Frustum(const Camera& camera) : mPlanes(FrustumPlanes(camera)) {
            std::swap(mPlanes[0], mPlanes[4]);
            for (size_t i = 0; i < mPlanes.size(); ++i) mReach[i] = glm::abs(mPlanes[i].normal);
        }
        bool Sees(const RendererList::Box& box) const {
            for (size_t i = 0; i < mPlanes.size(); ++i)
                if (mPlanes[i].DistanceTo(box.center) < -glm::dot(mReach[i], box.extents)) return false;
            return true;
        }

    private:
        std::array<Plane, 6> mPlanes;
        std::array<Vector3, 6> mReach;
    };
}

bool DrawQueue::Group::operator==(const Group& other) const {
    auto key = [](const Group& g) {
        return std::tie(g.mesh, g.material, g.order, g.alone, g.subMesh, g.lightmap, g.isMirrored, g.isSkinned,
                        g.layer);
    };
    return key(*this) == key(other);
}

void DrawQueue::Fill(const Camera& camera, const Matrix4& worldToCamera, const Shader* shader, std::string_view tag) {
    mOpaque.clear();
    mTransparent.clear();
    mGroups.clear();
    mPlaces.assign(std::max(mPlaces.size(), FIRST_PLACES), 0);
    mLast = 0;
    mShader = shader;
    mTag = tag;
    mIsOfCasters = shader && shader->name == "Orvane/ShadowCaster";
    mWorldToCamera = worldToCamera;
    mEye = Vector3(glm::inverse(worldToCamera)[3]);
    mIsOrthographic = camera.orthographic;
    Frustum frustum(camera);
    const auto& boxes = rendererList.boxes();
    for (size_t i = 0; i < boxes.size(); ++i) {
        if (!(boxes[i].layerBit & camera.cullingMask) || !frustum.Sees(boxes[i])) continue;
        const RendererList::Drawn& drawn = rendererList.drawn()[i];
        if (!drawn.mesh && !drawn.quads) continue;
        if (mIsOfCasters && !rendererList.all()[i]->castsShadows) continue;
        float distance = DistanceTo(boxes[i].center);
        if (drawn.material) {
            Add(i, 0, drawn.material, distance);
            continue;
        }
        const auto& materials = rendererList.all()[i]->sharedMaterials();
        for (size_t m = 0; m < materials.size(); ++m)
            if (materials[m]) Add(i, m, materials[m].get(), distance);
    }
    Sort(mOpaque, true);
    Sort(mTransparent, false);
}

float DrawQueue::DistanceTo(const Vector3& point) const {
    return mIsOrthographic ? -TransformPoint(mWorldToCamera, point).z : Distance(point, mEye);
}

void DrawQueue::Add(size_t index, size_t number, const Material* material, float distance) {
    const Renderer& renderer = *rendererList.all()[index];
    const RendererList::Drawn& drawn = rendererList.drawn()[index];
    int queue = material->renderQueue();
    Group group;
    bool isOpaque = queue < FIRST_TRANSPARENT;
    group.order =
        drawn.sortingGroup ? OrderOf(*drawn.sortingGroup, isOpaque ? queue : TRANSPARENT) : OrderOf(renderer, queue);
    group.material = material;
    group.mesh = drawn.mesh;
    group.alone = renderer.properties.empty() && material->enableInstancing ? nullptr : &renderer;
    group.subMesh = drawn.mesh ? uint32_t(std::min(number, drawn.mesh->subMeshCount() - 1)) : 0;
    group.lightmap = renderer.lightmapIndex;
    group.isMirrored = drawn.isMirrored;
    group.isSkinned = drawn.firstBone >= 0;
    if (!drawn.mesh) group.layer = drawn.layer;
    uint32_t place = FindGroup(group, renderer, number);
    if (mGroups[place].isLeftOut) return;
    if (!isOpaque && drawn.sortingGroup) distance = DistanceTo(drawn.sortingGroup->transform().position());
    uint32_t depth = Sortable(distance);
    (isOpaque ? mOpaque : mTransparent).push_back({isOpaque ? depth : ~depth, place, uint32_t(index)});
}

uint32_t DrawQueue::FindGroup(Group& group, const Renderer& renderer, size_t material) {
    if (mLast < mGroups.size() && mGroups[mLast] == group) return mLast;
    auto hash = [](const Group& g) {
        auto bits = reinterpret_cast<uintptr_t>(g.mesh) * 31 + reinterpret_cast<uintptr_t>(g.material) +
                    reinterpret_cast<uintptr_t>(g.alone) * 7 + g.order * 3 + g.subMesh + g.isMirrored;
        return size_t(bits * 0x9E3779B97F4A7C15u >> 32);
    };
    auto find = [&](const Group& g) {    // its place in mPlaces, or the free one where it belongs
        size_t at = hash(g) & (mPlaces.size() - 1);
        while (mPlaces[at] && !(mGroups[mPlaces[at] - 1] == g)) at = (at + 1) & (mPlaces.size() - 1);
        return at;
    };
    size_t at = find(group);
    if (mPlaces[at]) return mLast = mPlaces[at] - 1;
    if ((mGroups.size() + 1) * 2 > mPlaces.size()) {
        mPlaces.assign(mPlaces.size() * 2, 0);
        for (uint32_t i = 0; i < mGroups.size(); ++i) mPlaces[find(mGroups[i])] = i + 1;
        at = find(group);
    }
    // The list may still know what was unloaded since. All of a group share their mesh and their material.
    const Material& used = *group.material;
    group.isLeftOut = renderer.sharedMaterials()[material].get() != &used || !used.shader() ||
                      renderer.Shape() != group.mesh ||
                      (mShader && !mTag.empty() && used.shader()->Tag(mTag) != mShader->Tag(mTag));
    mLast = uint32_t(mGroups.size());
    mGroups.push_back(group);
    mPlaces[at] = mLast + 1;
    return mLast;
}

// Groups are ranked first, so that each item has one number to be sorted by: the rank, then the distance.
void DrawQueue::Sort(std::vector<Item>& items, bool isOpaque) {
    if (items.size() < 2) return;
    auto isBefore = [&](uint32_t a, uint32_t b) {
        auto key = [&](const Group& g) {
            return std::tuple(g.order, g.material->id(), g.mesh ? g.mesh->id() : 0, g.subMesh, g.lightmap, g.isMirrored,
                              g.isSkinned, g.alone != nullptr, g.layer);
        };
        if (!isOpaque || mGroups[a].order != mGroups[b].order) return mGroups[a].order < mGroups[b].order;
        return key(mGroups[a]) < key(mGroups[b]);
    };
    mByRank.clear();
    for (uint32_t i = 0; i < mGroups.size(); ++i)
        if (!mGroups[i].isLeftOut) mByRank.push_back(i);
    std::sort(mByRank.begin(), mByRank.end(), isBefore);
    mRanks.resize(mGroups.size());
    uint64_t rank = 0;
    for (size_t i = 0; i < mByRank.size(); ++i) {
        if (i > 0 && isBefore(mByRank[i - 1], mByRank[i])) ++rank;
        mRanks[mByRank[i]] = rank << 32;
    }
    for (Item& item : items) item.key |= mRanks[item.group];
    SortByKey(items);

    for (size_t i = 0, end; i < items.size(); i = end) {
        for (end = i + 1; end < items.size() && items[end].key == items[i].key;) ++end;
        if (end > i + 1)
            std::sort(items.begin() + std::ptrdiff_t(i), items.begin() + std::ptrdiff_t(end),
                      [&](const Item& a, const Item& b) { return SettleTie(a, b); });
    }
}

// Among those that are equally far, groups stay together and their members keep their own order; else the older one is
// first.
bool DrawQueue::SettleTie(const Item& a, const Item& b) const {
    auto key = [&](const Item& item) {
        const Renderer& renderer = *rendererList.all()[item.index];
        const SortingGroup* group = rendererList.drawn()[item.index].sortingGroup;
        const Group& own = mGroups[item.group];
        uint64_t order = group ? OrderOf(renderer, own.material->renderQueue()) : 0;
        uint32_t depth = group ? Sortable(DistanceTo(rendererList.boxes()[item.index].center)) : 0;
        return std::tuple(group ? group->number() : 0, order, ~depth, renderer.mTurn.number, own.subMesh);
    };
    return key(a) < key(b);
}

// Byte by byte, from the lowest: no comparisons, whose outcome the processor can't guess.
void DrawQueue::SortByKey(std::vector<Item>& items) {
    if (items.size() < 128)
        return std::sort(items.begin(), items.end(), [](const Item& a, const Item& b) { return a.key < b.key; });
    std::array<std::array<uint32_t, 256>, 8> counts{};
    for (const Item& item : items)
        for (size_t byte = 0; byte < 8; ++byte) ++counts[byte][item.key >> byte * 8 & 255];
    mSorted.resize(items.size());
    for (size_t byte = 0; byte < 8; ++byte) {
        if (counts[byte][items[0].key >> byte * 8 & 255] == items.size()) continue;    // the same in all
        uint32_t at = 0;
        for (uint32_t& count : counts[byte]) at += std::exchange(count, at);
        for (const Item& item : items) mSorted[counts[byte][item.key >> byte * 8 & 255]++] = item;
        items.swap(mSorted);
    }
}

}
