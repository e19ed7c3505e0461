#include "engine/drawing/RendererList.h"

#include "engine/drawing/Graphics.h"
#include "engine/drawing/GraphicsDevice.h"
#include "engine/drawing/SortingGroup.h"
#include "engine/objects/Fetch.h"
#include "engine/objects/SceneObject.h"
#include "engine/system/Log.h"

namespace Orvane {

void RendererList::Add(Renderer& renderer) {
    renderer.mIndex = mAll.size();
    mAll.push_back(&renderer);
    mBoxes.emplace_back();
    mDrawn.emplace_back().isStill = true;
    mAsked.push_back(&renderer);
    renderer.Watch(renderer.transform());
}

void RendererList::Remove(Renderer& renderer) {
    renderer.Unwatch();
    size_t i = renderer.mIndex;
    mAll[i] = mAll.back();
    mAll[i]->mIndex = i;
    mBoxes[i] = mBoxes.back();
    mDrawn[i] = mDrawn.back();
    mAll.pop_back();
    mBoxes.pop_back();
    mDrawn.pop_back();
}

void RendererList::Prepare() {
    mIsPrepared = true;
    ++mPreparations;
    mBones.clear();
    size_t kept = 0;
    for (size_t i = 0; i < mAsked.size(); ++i) {    // those that become active meanwhile, too
        if (i + FETCH_AHEAD < mAsked.size()) Fetch(mAsked[i + FETCH_AHEAD].get());
        Ref<Renderer> renderer = mAsked[i];
        if (!renderer || !renderer->isActive()) continue;
        if (std::exchange(renderer->mTurn.asked, mPreparations) == mPreparations) continue;    // was off and on again
        bool wantsMore = true;
        Guard([&] { wantsMore = renderer->OnBeforeDrawing(); });
        if (!renderer || !renderer->isActive()) continue;
        mDrawn[renderer->mIndex].isStill = !wantsMore;
        if (!wantsMore) continue;
        renderer->Changed();
        mAsked[kept++] = renderer;
    }
    mAsked.resize(kept);
    Graphics::device().SetBones(mBones);
}

std::span<BoneMatrix> RendererList::AddBones(size_t count, int32_t& first) {
    first = int32_t(mBones.size());
    mBones.resize(mBones.size() + count);
    return {&mBones[size_t(first)], count};
}

void RendererList::Refresh() {
    TransformWatch::TakeMoved(mMoved, [this](TransformWatch& watch) { Take(static_cast<Renderer&>(watch)); });
    if (mMeshChanges == Mesh::changes()) return;
    mMeshChanges = Mesh::changes();
    for (size_t i = 0; i < mAll.size(); ++i)
        if (mDrawn[i].isStill && mDrawn[i].mesh && mDrawn[i].mesh->version() != mDrawn[i].meshVersion) Take(*mAll[i]);
}

void RendererList::Take(Renderer& renderer) {
    Drawn& drawn = mDrawn[renderer.mIndex];
    drawn.mesh = renderer.Shape();
    drawn.quads = drawn.mesh ? 0 : uint32_t(renderer.QuadCount());
    if (drawn.mesh) drawn.meshVersion = drawn.mesh->version();
    if (drawn.mesh && drawn.isStill) drawn.mesh->TellChanges();
    drawn.sortingGroup = nullptr;
    if (SortingGroup::count() > 0)
        for (const Transform* at = &renderer.transform(); at; at = at->parent())
            if (auto* group = at->object().GetComponent<SortingGroup>(); group && group->isActive())
                drawn.sortingGroup = group;
    drawn.placement = renderer.Placement();
    drawn.isMirrored = glm::determinant(glm::mat3(drawn.placement)) < 0;
    drawn.firstBone = renderer.FirstBone();
    drawn.layer = uint8_t(renderer.object().layer());
    const auto& materials = renderer.sharedMaterials();
    drawn.material = materials.size() == 1 ? materials[0].get() : nullptr;
    Bounds bounds = renderer.bounds();
    mBoxes[renderer.mIndex] = {bounds.center, 1u << drawn.layer, bounds.extents};
}

}
