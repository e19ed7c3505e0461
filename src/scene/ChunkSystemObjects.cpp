#include <algorithm>
#include <cmath>

#include "base/Text.h"
#include "context/EventDispatcher.h"
#include "context/GlobalContext.h"
#include "core/GlobalConstant.h"
#include "core/LogHelper.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/MeshRenderer.h"
#include "engine/objects/Frame.h"
#include "engine/objects/Scenes.h"
#include "engine/system/Time.h"
#include "resources/ResourceHelper.h"
#include "scene/ChunkSystem.h"

namespace Orvane {

namespace {
    Transform* FindBelow(SceneObject& at, const std::vector<std::string>& names, size_t level) {
        if (at.name != names[level]) return nullptr;
        if (level + 1 == names.size()) return &at.transform;
        for (Transform* child : at.transform.children())
            if (Transform* found = FindBelow(child->object(), names, level + 1)) return found;
        return nullptr;
    }

    void ApplyLights(SceneObject& at, const std::vector<std::optional<LightParam>>& lights, size_t& next) {
        if (auto* renderer = at.GetComponent<MeshRenderer>()) {
            if (next < lights.size() && lights[next]) {
                renderer->lightmapIndex = std::max<int>(lights[next]->lightIndex, -1);
                renderer->lightmapScaleOffset = lights[next]->param;
            }
            ++next;
        }
        for (Transform* child : at.transform.children()) ApplyLights(child->object(), lights, next);
    }
}

bool ChunkRect::Overlap(const ChunkRect& other) const {
    if (sizeX <= 0 || sizeZ <= 0 || other.sizeX <= 0 || other.sizeZ <= 0) return false;
    return x < other.x + other.sizeX && other.x < x + sizeX && z < other.z + other.sizeZ && other.z < z + sizeZ;
}

SceneObjectEx::SceneObjectEx(const ChunkObject& object, const ChunkRect& rect)
    : objects(&object),
      quality(Contains(object.parent, "map/high")  ? 2
              : Contains(object.parent, "map/mid") ? 1
                                                   : 0),
      bounds{object.center, object.extents},
      chunkRect(rect) {}

ChunkSystem::Screen::Screen(const Camera& camera)
    : worldToClip(camera.projection() * camera.worldToCamera()),
      width(float(camera.pixelWidth())),
      height(float(camera.pixelHeight())) {}

void ChunkSystem::Cull(SceneObjectEx& object) {
    if (object.cull == uint64_t(Time::frame())) return;
    object.cull = uint64_t(Time::frame());
    mScreen.Measure(object);
}

void ChunkSystem::Screen::Measure(SceneObjectEx& object) const {
    float minX = width, minY = height, maxX = 0, maxY = 0;
    for (int i = 0; i < 8; ++i) {
        Vector3 side(i & 1 ? 1 : -1, i & 2 ? 1 : -1, i & 4 ? 1 : -1);
        Vector4 clip = worldToClip * Vector4(object.bounds.center + object.bounds.extents * side, 1);
        float x = (clip.x / clip.w + 1) / 2 * width, y = (clip.y / clip.w + 1) / 2 * height;
        if (clip.w < 0) x = -x, y = -y;
        x = std::clamp(x, 0.0f, width);
        y = std::clamp(y, 0.0f, height);
        minX = std::min(minX, x);
        minY = std::min(minY, y);
        maxX = std::max(maxX, x);
        maxY = std::max(maxY, y);
    }
    object.ratioWidth = std::abs(maxX - minX) / width;
    object.ratioHeight = std::abs(maxY - minY) / height;
}

bool ChunkSystem::IsSmall(const SceneObjectEx& object) const {
    return object.ratioHeight < heightPixRatio && object.ratioWidth < widthPixRatio;
}

bool ChunkSystem::Refresh(SceneObjectEx& object) {
    if (object.isloading) {
        if (object.type != IntersectResult::Out) object.cancel = false;    // the object is wanted again
        return false;
    }
    if (object.type == IntersectResult::Out) {
        if (object.instance && !object.chunkRect.Overlap(mChunkRectNeedLoad)) Destroy(object, false);
        return false;
    }
    if (object.instance && !object.isHide) return false;
    if (!object.instance && loadingCount >= loadingLimit) return false;
    Cull(object);
    if (IsSmall(object)) return false;
    if (object.instance) {
        ShowObject(object);
        return false;
    }
    Load(mWorld, &object);
    return true;
}

void ChunkSystem::ShowObject(SceneObjectEx& object) {
    if (!object.isHide) return;
    if (object.instance) object.instance->transform.set_position(object.objects->pos);
    object.isHide = false;
    object.hideTime = 0;
}

void ChunkSystem::Destroy(SceneObjectEx& object, bool force) {
    if (!object.instance) {
        if (object.isloading) object.cancel = true;
        return;
    }
    if (!force && !object.isHide) {
        object.instance->transform.set_position(GlobalConstant::InVisiblePosition);
        object.isHide = true;
        object.hideTime = Time::now();
    } else if (force || object.hideTime + SceneObjectEx::DestroyTime < Time::now()) {
        ResourceHelper::ReleaseGameObject(object.instance.get());
        object.instance = {};
        object.isHide = false;
        object.hideTime = 0;
    }
}

Task<Ref<SceneObject>> ChunkSystem::Make(std::shared_ptr<SceneObjectEx> object) {
    struct Loading {
        SceneObjectEx& object;
        ~Loading() { object.isloading = false; }
    } loading{*object};
    object->isloading = true;
    object->cancel = false;
    Ref<SceneObject> made;
    try {
        made = co_await ResourceHelper::resLoader->LoadGameObjectAsync(
            object->objects->prefab, GlobalConstant::InVisiblePosition, Quaternion(), nullptr);
    } catch (const std::exception&) { LogHelper::Exception(std::current_exception()); }
    if (made && object->cancel) ResourceHelper::ReleaseGameObject(std::exchange(made, {}).get());
    co_return made;
}

Task<> ChunkSystem::Load(WorldPtr world, SceneObjectEx* object) {
    if (object->objects->prefab.empty()) co_return;
    Ref<SceneObject> made;
    {
        struct InFlight {
            InFlight() { ++loadingCount; }
            ~InFlight() { --loadingCount; }
        } inFlight;
        made = co_await Make({world, object});
    }
    if (!made) co_return;
    object->instance = made;
    object->isHide = false;    // the hidden instance before it may have been destroyed with its scene
    ApplyObject(*world, *object);
    GlobalContext::eventDispatcher->Execute(VxEventType::OnSceneChunkGOLoaded, ValueList{Value(made)});
}

void ChunkSystem::ApplyObject(const World& world, SceneObjectEx& object) {
    const ChunkObject& record = *object.objects;
    Transform& at = object.instance->transform;
    at.SetParent(GetParent(world, record.parent), true);
    at.set_position(record.pos);
    at.set_rotation(record.rotation);
    at.set_localScale(record.scale);
    size_t next = 0;
    ApplyLights(*object.instance, record.lights, next);
}

Transform* ChunkSystem::GetParent(const World& world, const std::string& path) {
    if (auto* known = cacheParent.Find(path); known && *known) return known->get();
    Scene* scene = Scenes::Find(world.scene->name);
    std::vector<std::string> names = Split(path, "/");
    if (!scene || names.empty()) return nullptr;
    for (Transform* root : scene->roots())
        if (Transform* found = FindBelow(root->object(), names, 0)) {
            cacheParent.Set(path, found);
            return found;
        }
    return nullptr;
}

void ChunkSystem::Release(World& world) {
    for (auto& object : world.objects) {
        Destroy(object, true);
        object.loadedOrInLoadList = false;
    }
}

void ChunkSystem::Clear() {
    if (mWorld) Release(*mWorld);
    mLoadedChunks.clear();
    mSceneGOLoadList.clear();
    mLoadListHead = 0;
    cacheParent.clear();
    mCenterChunkPos = NOWHERE;
}

void ChunkSystem::ClearScene() {
    Clear();
    mWorld = nullptr;
}

}
