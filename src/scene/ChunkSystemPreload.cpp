#include <cmath>

#include "base/Text.h"
#include "context/EventDispatcher.h"
#include "context/GlobalContext.h"
#include "context/PlayerInfo.h"
#include "context/SceneHelper.h"
#include "core/GlobalConstant.h"
#include "core/LogHelper.h"
#include "engine/drawing/Camera.h"
#include "engine/objects/TextAsset.h"
#include "engine/system/Background.h"
#include "engine/system/Time.h"
#include "engine/system/Waits.h"
#include "resources/ResourceHelper.h"
#include "resources/VersionMgr.h"
#include "scene/ChunkSystem.h"
#include "scene/SceneManager.h"

namespace Orvane {

namespace {
    constexpr int64_t MOST_CHUNKS = 256;    // objects that cover more chunks are in World::wide
    constexpr size_t PIECE = 2 << 20;       // bytes of a file that are copied in one frame

    ChunkRect RectOf(const ChunkObject& object) {
        IntPair first = ChunkSystem::ChunkOf(object.center - object.extents);
        IntPair last = ChunkSystem::ChunkOf(object.center + object.extents);
        return {first.x, first.y, last.x - first.x + 1, last.y - first.y + 1};
    }
}

// Runs in the background.
ChunkSystem::WorldPtr ChunkSystem::Read(std::string bytes, const std::string& sceneName) {
    WorldPtr world(new World, [](World* last) { RunInBackground([last] { delete last; }); });
    world->scene = ChunkScene::LoadScene(bytes);
    if (world->scene->flattree.empty()) return nullptr;    // the file has an unknown version
    if (world->scene->name.empty()) world->scene->name = sceneName;
    world->objects.reserve(world->scene->items.size());
    for (auto& item : world->scene->items) world->objects.emplace_back(item, RectOf(item));
    for (auto& object : world->objects) {
        const ChunkRect& rect = object.chunkRect;
        if (int64_t(rect.sizeX) * rect.sizeZ > MOST_CHUNKS) {
            world->wide.push_back(&object);
            continue;
        }
        for (int32_t x = rect.x; x < rect.x + rect.sizeX; ++x)
            for (int32_t z = rect.z; z < rect.z + rect.sizeZ; ++z) world->chunks[{x, z}].push_back(&object);
    }
    return world;
}

Task<ChunkSystem::WorldPtr> ChunkSystem::LoadWorld(std::string sceneName) {
    std::string path = Format("Config/scene/{0}.bytes", sceneName);
    auto file = co_await ResourceHelper::LoadResourceAsync<TextAsset>(path);
    if (!file) {
        LogHelper::Warning("can not load scene chunk:" + sceneName);
        co_return nullptr;
    }
    std::string bytes;
    bytes.reserve(file->text().size());
    while (bytes.append(file->text(), bytes.size(), PIECE).size() < file->text().size()) co_await NextFrame();
    ResourceHelper::Release(path);
    co_return co_await Background([bytes = std::move(bytes), path, sceneName]() mutable {
        try {
            return Read(std::move(bytes), sceneName);
        } catch (const std::exception& error) { throw std::runtime_error(path + ": " + error.what()); }
    });
}

Task<bool> ChunkSystem::LoadSceneConfig(std::string sceneName) {
    uint32_t preparation = ++mPreparation;
    mPreloadSet.clear();
    GlobalContext::sceneManager->preloadChunkGoPathSet.clear();
    if (!mPersist) KeepAcrossScenes((mPersist = SceneObject::Create("persist")).get());
    if (WorldPtr dropped = std::exchange(mPreload, nullptr)) Release(*dropped);
    if (!GlobalConstant::NEW_SCENE_CHUNK) co_return true;
    if (mWorld && mWorld->scene->name == sceneName) {
        persistScene = false;
        co_return true;
    }
    persistScene = true;
    if (SceneHelper::IsPersistentScene(sceneName)) co_return true;
    WorldPtr world = co_await LoadWorld(sceneName);
    if (preparation != mPreparation || !world) co_return true;
    const PlayerInfo& player = PlayerInfo::player();
    std::vector<SceneObjectEx*> seen = co_await Preload(world, {player.mapX, player.mapY, player.mapZ});
    if (preparation != mPreparation) co_return true;
    mPreload = world;
    persistScene = false;
    for (SceneObjectEx* object : seen) {
        if (IsSmall(*object) || !GlobalContext::verMgr->IsMissingResourceFile(object->objects->prefab)) continue;
        mPreloadSet.push_back(object);
        GlobalContext::sceneManager->preloadChunkGoPathSet.push_back(std::shared_ptr<SceneObjectEx>(world, object));
    }
    co_return true;
}

// Finds the objects that the player will see when the scene opens, and measures them.
Task<std::vector<SceneObjectEx*>> ChunkSystem::Preload(WorldPtr world, Vector3 position) {
    FlxMap map = GlobalContext::sceneManager->GetSceneData().mapConfig;
    FlxVector parameters = map["cameraParameter"].AsVector();
    float yaw = (parameters[0].AsFloat() - 90) / DEGREES, pitch = parameters[1].AsFloat() / DEGREES;
    float height = parameters[2].AsFloat(), distance = height / std::tan(pitch);
    Vector3 focus = position + Vector3(0, map["cameraFocusPos"].AsVector()[1].AsFloat(), 0);
    Vector3 from = focus + Vector3(distance * std::cos(yaw), height, distance * std::sin(yaw));
    cameraLastPosition = from;
    cameraLastForward = Normalized(focus - from);
    mChunkLoadCamera = {};
    frustumUpdateTime = Time::now();
    if (!IsFinite(from)) co_return std::vector<SceneObjectEx*>();

    SceneObject* object = SceneObject::Create("followCamera");
    auto* camera = object->AddComponent<Camera>();
    camera->set_enabled(false);
    camera->transform().set_position(from);
    camera->transform().set_rotation(LookRotation(cameraLastForward));
    camera->cullingMask = 0;
    camera->near = 0.3f;
    camera->far = 1000;
    camera->fieldOfView = parameters[3].AsFloat();
    std::array<Plane, 6> frustum = FrustumPlanes(*camera);
    camera->far = 4000;
    camera->fieldOfView = 58;    // sizes on the screen are measured with this angle
    Screen screen(*camera);
    DestroyNow(object);
    co_return co_await Background(
        [world, frustum, screen, quality = mQuality] { return Seen(*world, frustum, screen, quality); });
}

// Runs in the background.
std::vector<SceneObjectEx*> ChunkSystem::Seen(World& world, std::span<const Plane> planes, const Screen& screen,
                                              int32_t quality) {
    std::vector<SceneObjectEx*> seen;
    for (auto& item : world.objects)
        item.type = item.quality > quality ? IntersectResult::Out : IntersectResult::Partial;
    for (OctreeNode* node : world.scene->flattree)
        if (!node->processed) TraceNode(world, *node, planes);
    for (auto& item : world.objects) {
        if (item.type == IntersectResult::Partial && !IsInside(planes, item.bounds)) item.type = IntersectResult::Out;
        bool isFirst =
            item.objects->parent.starts_with("map/low/ground") || item.objects->parent.starts_with("map/low/prefab");
        if (item.type == IntersectResult::Out || !isFirst) continue;
        screen.Measure(item);
        seen.push_back(&item);
    }
    return seen;
}

Task<bool> ChunkSystem::PreloadChunk() {
    std::vector<Task<>> loads;
    for (SceneObjectEx* object : std::exchange(mPreloadSet, {})) loads.push_back(Instantiate(mPreload, object));
    for (auto& load : loads) co_await load;
    co_await NextFrame();
    co_await NextFrame();
    co_return true;
}

Task<> ChunkSystem::Instantiate(WorldPtr world, SceneObjectEx* object) {
    Ref<SceneObject> made = co_await Make({world, object});
    if (!made) co_return;
    object->instance = made;
    if (world == mWorld) ApplyObject(*world, *object);    // the scene has been entered meanwhile
    else made->transform.SetParent(&mPersist->transform, true);
    GlobalContext::eventDispatcher->Execute(VxEventType::OnSceneChunkGOLoaded, ValueList{Value(made)});
}

void ChunkSystem::ChangeScene() {
    if (persistScene) {
        ClearScene();
    } else if (mPreload) {
        Clear();
        mWorld = std::exchange(mPreload, nullptr);
        mPreloadSet.clear();
        for (auto& object : mWorld->objects)
            if (object.instance) ApplyObject(*mWorld, object);
    }
    mCursor = 0;
    state = QueryState::ObjectSync;
}

}
