#include "scene/ChunkSystem.h"

#include <algorithm>
#include <cmath>

#include "context/AppMgr.h"
#include "context/EventDispatcher.h"
#include "context/GlobalContext.h"
#include "context/Whereabouts.h"
#include "core/GlobalConstant.h"
#include "engine/drawing/Camera.h"
#include "engine/system/Time.h"
#include "platform/PerformManager.h"
#include "resources/ParamConfigHelper.h"

namespace Orvane {

namespace {
    constexpr int32_t LIMITS[] = {128, 256, 512};    // frameCalcLimit by picture quality: low, middle, high
    // The camera moved by so many units or turned by so many degrees: a new pass begins.
    constexpr float MOVED = 2, TURNED = 5;
    constexpr int32_t MAX_LOAD_RANGE = 50;    // chunks; more cost whole seconds

    bool IsNeighbour(const IntPair& a, const IntPair& b) {
        if (a.x == INT_MAX || a.y == INT_MAX || b.x == INT_MAX || b.y == INT_MAX) return false;
        return std::abs(a.x - b.x) < 2 && std::abs(a.y - b.y) < 2;
    }
    IntersectResult Contains(std::span<const Plane> planes, const Bounds& box) {
        auto result = IntersectResult::In;
        for (auto& plane : planes) {
            float center = plane.DistanceTo(box.center), reach = glm::dot(glm::abs(plane.normal), box.extents);
            if (center + reach < 0) return IntersectResult::Out;
            if (center - reach < 0) result = IntersectResult::Partial;
        }
        return result;
    }
}

void ChunkSystem::Init() {
    set_enabled(false);
    mQuality = GlobalContext::performManager->GetQualityInSetting();
    auto take = [](const char* name, float& value) {
        if (float given = ParamConfigHelper::GetFloat(name); given != 0) value = given;
    };
    take("heightPixRatio", heightPixRatio);
    take("widthPixRatio", widthPixRatio);
    take("unloadPixRatio", unloadPixRatio);
    if (int32_t seconds = ParamConfigHelper::GetInt("destroyTime", 0)) SceneObjectEx::DestroyTime = float(seconds);
    GlobalContext::eventDispatcher->Register(VxEventType::OnQualityyChange, Bind<&ChunkSystem::OnQualityyChange>(this));
}

void ChunkSystem::Uninit() {
    if (GlobalContext::eventDispatcher)
        GlobalContext::eventDispatcher->UnRegister(VxEventType::OnQualityyChange,
                                                   Bind<&ChunkSystem::OnQualityyChange>(this));
}

void ChunkSystem::SetChunkLoadParams(Transform* cameraTransform, float viewDist, int32_t loadRange) {
    if (cameraTransform) {
        mCameraTransform = cameraTransform;
        mChunkLoadCamera = cameraTransform->object().GetComponent<Camera>();
    }
    if (viewDist > 0) mViewDist = viewDist;
    loadRange = std::min(loadRange, MAX_LOAD_RANGE);
    if (loadRange <= 0 || loadRange == mLoadRange) return;
    mLoadRange = loadRange;
    mIsLoadRangeChanged = true;
}

void ChunkSystem::Loop() {
    if (!Whereabouts::player().isHeroShown() || GlobalContext::appMgr->isPauseLoop()) return;
    if (!GlobalConstant::NEW_SCENE_CHUNK || !mChunkLoadCamera || !mWorld) return;
    mScreen = Screen(*mChunkLoadCamera);
    UpdateCenterChunkPos();
    UpdateGOLoading();
    if (Time::now() - frustumUpdateTime >= 0.1) {
        frustumUpdateTime = Time::now();
        if (IsDataDirty()) {
            ApplyFrustum();
            needReset = true;
            if (state == QueryState::None || state == QueryState::Finished) ResetState();
        }
    }
    StepPass();
}

IntPair ChunkSystem::ChunkOf(const Vector3& point) {
    auto number = [](float x) {
        float chunk = std::floor(x / CHUNK_SIZE);
        return std::isnan(chunk) ? 0 : int32_t(std::clamp(chunk, -20000.0f, 20000.0f));
    };
    return {number(point.x), number(point.z)};
}

void ChunkSystem::UpdateCenterChunkPos() {
    if (!mCameraTransform) return;
    IntPair center = ChunkOf(mCameraTransform->position() + mCameraTransform->forward() * mViewDist);
    if (center == mCenterChunkPos) return;
    UpdateChunkLoading(std::exchange(mCenterChunkPos, center));
}

void ChunkSystem::UpdateChunkLoading(const IntPair& lastCenter) {
    if (mCenterChunkPos == NOWHERE) return;
    static auto& load = *new std::vector<IntPair>;
    static auto& unload = *new std::vector<IntPair>;
    GetCurrentChunks(lastCenter, load, unload);
    for (auto& chunk : unload) UnloadChunk(chunk);
    for (auto& chunk : load) LoadChunk(chunk);
}

void ChunkSystem::GetCurrentChunks(const IntPair& last, std::vector<IntPair>& load, std::vector<IntPair>& unload) {
    const int32_t range = mLoadRange;
    const IntPair center = mCenterChunkPos;
    load.clear();
    unload.clear();
    auto add = [](std::vector<IntPair>& list, IntPair chunk) {
        if (!std::ranges::count(list, chunk)) list.push_back(chunk);
    };
    if (mIsLoadRangeChanged || !IsNeighbour(center, last)) {
        std::vector<IntPair> square;    // sorted by distance from the centre
        for (int32_t i = 0; i <= range; ++i)
            for (int32_t j = -i; j <= i; ++j)
                for (int32_t k = -i; k <= i; ++k)
                    if (std::abs(k) == i || std::abs(j) == i) square.push_back({center.x + k, center.y + j});
        for (size_t i = mLoadedChunks.size(); i-- > 0;)
            if (!std::ranges::count(square, mLoadedChunks[i])) unload.push_back(mLoadedChunks[i]);
        for (auto& chunk : square)
            if (!std::ranges::count(mLoadedChunks, chunk)) load.push_back(chunk);
    } else {
        int32_t dx = center.x - last.x, dy = center.y - last.y;
        for (int32_t i = -range; i <= range && dx != 0; ++i) {
            add(unload, {last.x - dx * range, last.y + i});
            add(load, {center.x + dx * range, center.y + i});
        }
        for (int32_t i = -range; i <= range && dy != 0; ++i) {
            add(unload, {last.x + i, last.y - dy * range});
            add(load, {center.x + i, center.y + dy * range});
        }
    }
    mChunkRectNeedLoad = {center.x - range, center.y - range, 2 * range + 1, 2 * range + 1};
    mIsLoadRangeChanged = false;
}

template <class F> void ChunkSystem::ForObjectsOf(const IntPair& chunk, F&& each) {
    auto found = mWorld->chunks.find(chunk);
    if (found != mWorld->chunks.end())
        for (SceneObjectEx* object : found->second) each(*object);
    for (SceneObjectEx* object : mWorld->wide)
        if (object->chunkRect.Has(chunk)) each(*object);
}

void ChunkSystem::LoadChunk(const IntPair& chunk) {
    bool isEmpty = true;
    ForObjectsOf(chunk, [&](SceneObjectEx& object) {
        isEmpty = false;
        if (object.quality > mQuality || object.loadedOrInLoadList) return;
        object.loadedOrInLoadList = true;
        if (object.instance && object.instance->activeInHierarchy()) ShowObject(object);
        else mSceneGOLoadList.push_back({&object, ++object.ticket});
    });
    if (!isEmpty) mLoadedChunks.push_back(chunk);
}

void ChunkSystem::UnloadChunk(const IntPair& chunk) {
    ForObjectsOf(chunk, [&](SceneObjectEx& object) {
        if (object.chunkRect.Overlap(mChunkRectNeedLoad)) return;
        ++object.ticket;    // makes its entry in the load list invalid
        object.loadedOrInLoadList = false;
        if (object.instance) Refresh(object);
    });
    std::erase(mLoadedChunks, chunk);
}

void ChunkSystem::UpdateGOLoading() {
    if (GlobalContext::performManager->IsLowFps() || loadingCount >= loadingLimit) return;
    for (int32_t left = MAX_LOAD_COUNT_PER_FRAME; left > 0 && mLoadListHead < mSceneGOLoadList.size();) {
        Queued next = mSceneGOLoadList[mLoadListHead++];
        if (next.ticket != next.object->ticket) continue;
        --left;
        if (next.object->isloading) next.object->cancel = false;
        else if (!next.object->instance) Load(mWorld, next.object);
    }
    if (mLoadListHead < mSceneGOLoadList.size() / 2) return;
    mSceneGOLoadList.erase(mSceneGOLoadList.begin(), mSceneGOLoadList.begin() + std::ptrdiff_t(mLoadListHead));
    mLoadListHead = 0;
}

// True if the camera has moved, also if its position isn't finite.
bool ChunkSystem::IsDataDirty() const {
    const Transform& camera = mChunkLoadCamera->transform();
    Vector3 way = camera.position() - cameraLastPosition;
    float turn = std::acos(std::clamp(glm::dot(camera.forward(), cameraLastForward), -1.0f, 1.0f)) * DEGREES;
    return !(SqrLength(way) < MOVED * MOVED && turn < TURNED);
}

void ChunkSystem::ApplyFrustum() {
    cameraLastPosition = mChunkLoadCamera->transform().position();
    cameraLastForward = mChunkLoadCamera->transform().forward();
    planes = FrustumPlanes(*mChunkLoadCamera);
}

void ChunkSystem::ResetState() {
    for (OctreeNode* node : mWorld->scene->flattree) node->processed = false;
    for (auto& object : mWorld->objects) {
        object.cull = 0;
        object.type = object.quality > mQuality ? IntersectResult::Out : IntersectResult::Partial;
    }
    state = QueryState::Octree;
    mCursor = 0;
    needReset = false;
    ApplyFrustum();
}

void ChunkSystem::StepPass() {
    switch (state) {
        case QueryState::None: return;
        case QueryState::Octree: return StepOctree();
        case QueryState::Object: return StepObjects();
        case QueryState::ObjectSync: return StepSync();
        case QueryState::Finished:
            UnloadObjects();
            if (needReset) ResetState();
            return;
    }
}

// Sets whether the objects of a node are in view. If the node is wholly inside or outside, this holds for all nodes
// below it.
void ChunkSystem::TraceNode(World& world, OctreeNode& node, std::span<const Plane> planes) {
    node.processed = true;
    IntersectResult result = Contains(planes, node.bounds());
    if (result == IntersectResult::Partial) return;
    thread_local std::vector<OctreeNode*> below;
    below.assign(1, &node);
    while (!below.empty()) {
        OctreeNode* next = below.back();
        below.pop_back();
        next->processed = true;
        for (uint16_t index : next->objects) world.objects[index].type = result;
        for (auto& child : next->children)
            if (child) below.push_back(child.get());
    }
}

void ChunkSystem::StepOctree() {
    auto& nodes = mWorld->scene->flattree;
    for (int32_t traced = 0; mCursor < nodes.size() && traced < frameCalcLimit; ++mCursor) {
        if (nodes[mCursor]->processed) continue;
        TraceNode(*mWorld, *nodes[mCursor], planes);
        ++traced;
    }
    if (mCursor < nodes.size()) return;
    state = QueryState::Object;
    mCursor = 0;
}

void ChunkSystem::StepObjects() {
    auto& objects = mWorld->objects;
    size_t end = std::min(objects.size(), mCursor + WALK_LIMIT);
    for (int32_t tested = 0; mCursor < end && tested < frameCalcLimit; ++mCursor) {
        SceneObjectEx& object = objects[mCursor];
        if (object.type != IntersectResult::Partial || object.quality > mQuality) continue;
        if (!IsInside(planes, object.bounds)) object.type = IntersectResult::Out;
        ++tested;
    }
    if (mCursor < objects.size()) return;
    state = QueryState::ObjectSync;
    mCursor = 0;
}

void ChunkSystem::StepSync() {
    auto& objects = mWorld->objects;
    size_t end = std::min(objects.size(), mCursor + WALK_LIMIT);
    size_t measured = 0;
    for (int32_t started = 0; mCursor < end && started < frameCalcLimit; ++mCursor) {
        SceneObjectEx& object = objects[mCursor];
        bool isWanted = object.type != IntersectResult::Out;
        if (isWanted && object.quality > mQuality) continue;
        bool isMissing = isWanted && !object.isloading && (!object.instance || object.isHide);
        if (isMissing && ++measured > MEASURE_LIMIT) return;
        if (isMissing && !object.instance && loadingCount >= loadingLimit && !needReset) {
            Cull(object);
            if (!IsSmall(object)) return;    // it is loaded once another load has ended
        }
        started += Refresh(object);
    }
    if (mCursor < objects.size()) return;
    state = QueryState::Finished;
    mCursor = 0;
}

void ChunkSystem::UnloadObjects() {
    auto& objects = mWorld->objects;
    size_t end = std::min(objects.size(), mCursor + size_t(frameCalcLimit));
    for (; mCursor < end; ++mCursor) {
        SceneObjectEx& object = objects[mCursor];
        if (object.type == IntersectResult::Out) {
            Refresh(object);
        } else if (object.instance && !object.chunkRect.Overlap(mChunkRectNeedLoad)) {
            Cull(object);
            if (object.ratioHeight < unloadPixRatio && object.ratioWidth < unloadPixRatio) Destroy(object, false);
        }
    }
}

void ChunkSystem::OnQualityyChange(int64_t qua) {
    if (qua == mQuality) return;
    mQuality = int32_t(std::clamp<int64_t>(qua, 0, 2));
    frameCalcLimit = LIMITS[mQuality];
    mLoadedChunks.clear();
    mSceneGOLoadList.clear();
    mLoadListHead = 0;
    if (!mWorld) return;
    for (auto& object : mWorld->objects) object.loadedOrInLoadList = false;
    UpdateChunkLoading(NOWHERE);
    for (auto& object : mWorld->objects) {
        if (object.quality <= mQuality || (!object.instance && !object.isloading)) continue;
        object.loadedOrInLoadList = false;
        Destroy(object, true);
    }
    needReset = true;    // objects that this quality shows may be in view
}

}
