/*
 * Runs the chunk system on a generated road and reads back which chunks hold stones. Road sets up
 * the global managers, the packages and the camera; Enter() then loads the scene file, changes to
 * it, enables the system and sets range and quality, in that order. The tests move the camera or
 * change a setting and compare Stones(), which runs frames itself, so calling it also lets pending
 * loads finish. BadLoader takes the loader's place in the last test and makes templates and chunk
 * files fail at random.
 */
#include "scene/ChunkSystem.h"

#include <gtest/gtest.h>

#include <random>

#include "context/AppMgr.h"
#include "context/EventDispatcher.h"
#include "context/GlobalContext.h"
#include "context/PlayerInfo.h"
#include "context/Whereabouts.h"
#include "core/GlobalConstant.h"
#include "engine/drawing/Camera.h"
#include "engine/objects/Scenes.h"
#include "engine/objects/TextAsset.h"
#include "engine/system/Waits.h"
#include "net/LoginManager.h"
#include "net/ProtoManager.h"
#include "platform/PerformManager.h"
#include "resources/AssetBundleDataReader.h"
#include "resources/AssetBundleManager.h"
#include "resources/AssetBundleResLoader.h"
#include "resources/ResLoaderMgr.h"
#include "resources/ResourceHelper.h"
#include "resources/VersionMgr.h"
#include "scene/SceneManager.h"
#include "support/Package.h"
#include "support/Tables.h"

using namespace Orvane;

namespace {
// The current scene: a row of stones, one in each chunk.
struct Road {
    static constexpr int LENGTH = 40;
    Package package;
    SceneObject* camera = SceneObject::Create("camera");

    Road() {
        GlobalContext::performManager = PerformManager::Instance();
        GlobalContext::protoManager = ProtoManager::Instance();
        GlobalContext::loginManager = LoginManager::Instance();
        GlobalContext::sceneManager = SceneManager::Instance();
        GlobalContext::sceneManager->DoLoad();
        ChunkScene scene;
        scene.name = "Road";
        scene.tree = Octree({640, 0, 0}, {2048, 2048, 2048}, 16);
        for (int i = 0; i < LENGTH; ++i) {
            ChunkObject stone;
            // Even stones hang under low and odd ones under high. At quality 0 just the even ones
            // are loaded, so chunks 8 to 12 read "8 10 12 ".
            stone.parent = i % 2 ? "map/high" : "map/low/ground";
            stone.prefab = "stone.prefab";
            // The middle of chunk i, away from its borders: stone 10 is at x = 336, and 336 / 32 =
            // 10.5 is cut to chunk 10.
            stone.pos = stone.center = Vector3(float(i) * ChunkSystem::CHUNK_SIZE + 16, 0, 16);
            stone.extents = Vector3(0.5f);
            scene.items.push_back(stone);
            scene.tree.AddObject(stone, uint16_t(i));
        }
        package.Add("stone", {{"Assets/Res/stone.prefab", R"({"name": "stone"})"}});
        package.Add("road", {{"Assets/Res/Config/scene/Road.bytes", scene.Write()}});
        package.Install();
        SetTable("world", R"({"1001":{"sceneId":1,"cameraParameter":[90,45,4,60],"cameraFocusPos":[0,2,0]}})");
        SetTable("scene", R"({"1":{"sceneName":"Road"}})");
        GlobalConstant::NEW_SCENE_CHUNK = true;
        Whereabouts::player().ShowHero(true);
        GlobalContext::chunkSystem = ChunkSystem::Instance();
        camera->AddComponent<Camera>()->set_enabled(false);
        camera->transform.set_rotation(LookRotation(RIGHT));
    }
    void Enter() {
        Wait(GlobalContext::chunkSystem->LoadSceneConfig("Road"));
        GlobalContext::chunkSystem->ChangeScene();
        GlobalContext::chunkSystem->set_Enabled(true);
        // The range of 2 reaches two chunks either way: 8 to 12 around chunk 10, but 0 to 2 at the
        // start of the road, as no stone lies below chunk 0.
        GlobalContext::chunkSystem->SetChunkLoadParams(&camera->transform, 10, 2);
        SetQuality(2);
    }
    // The player is about to enter a scene at a stone whose bundle must be downloaded first.
    static void Announce(int stone) {
        PlayerInfo& player = PlayerInfo::player();
        player.mapX = ChunkSystem::CHUNK_SIZE * float(stone) + 16;
        player.mapZ = 16;
        GlobalContext::sceneManager->UpdateLevelData(1001, 0);
        auto bundle = GlobalContext::assetBundleManager->depInfoReader()->GetAssetBundleData(
            GlobalContext::resMgr->GetConvertAddressName("stone.prefab"));
        GlobalContext::verMgr->mAfterAllUpdateDic.Set(bundle->name(), bundle);
    }
    static void Download() { GlobalContext::verMgr->mAfterAllUpdateDic.clear(); }
    static void SetQuality(int64_t level) {
        GlobalContext::eventDispatcher->Execute(VxEventType::OnQualityyChange, level);
    }
    // The chunks in which stones are loaded, as "0 1 2 ".
    std::string Stones() {
        // Sixty frames of 0.3 seconds leave time for loading and releasing before the count.
        for (int i = 0; i < 60; ++i) Frame::Run(0.3);
        std::map<int, int> found;
        // Stones at another height than the scene file gives them don't count. The map sorts by
        // chunk, and a second stone in a chunk turns its blank into "! ", so a doubled load fails
        // the comparison.
        for (SceneObject* object : SceneObject::FindAllWithTag("Untagged"))
            if (object->name.starts_with("stone") && object->transform.position().y == 0)
                ++found[int(object->transform.position().x / ChunkSystem::CHUNK_SIZE)];
        std::string text;
        for (auto [chunk, count] : found) text += std::to_string(chunk) + (count > 1 ? "! " : " ");
        return text;
    }
};

// Templates and chunk files come late, damaged or not at all, while `isBad` is set.
struct BadLoader : AssetBundleResLoader {
    // The fixed seed repeats the same throws in every run.
    std::mt19937 dice{7};
    bool isBad = false;
    int Throw(int sides) { return int(dice() % unsigned(sides)); }

    Task<Ref<SceneObject>> LoadGameObjectAsync(std::string path, Vector3 position, Quaternion rotation,
                                               Transform* parent) override {
        // Fates 0 to 8 wait that many frames, 9 waits 100, 10 throws after 10 frames and 11
        // returns nothing after 11. Clearing isBad cuts the wait short; 10 and 11 still fail then,
        // while the others load the real template.
        int fate = isBad ? Throw(12) : 0;
        for (int frames = fate == 9 ? 100 : fate; frames > 0 && isBad; --frames) co_await NextFrame();
        if (fate == 10) throw std::runtime_error("the template is damaged");
        if (fate == 11) co_return Ref<SceneObject>();
        if (!isBad) co_return co_await AssetBundleResLoader::LoadGameObjectAsync(path, position, rotation, parent);
        SceneObject* made = SceneObject::Create("stone");
        made->transform.set_position(position);
        co_return made;
    }
    Task<Asset<Resource>> LoadResourceAsync(std::string path, int32_t priority, Bundle::Kind kind) override {
        auto file = co_await AssetBundleResLoader::LoadResourceAsync(path, priority, kind);
        // Fate 3 gives no file; 0, 1 and 2 overwrite no, 3 or 6 bytes at random places. The text
        // is a copy, so the loaded asset itself stays as it was.
        int fate = isBad ? Throw(4) : 0;
        if (fate == 3 || !file) co_return Asset<Resource>();
        std::string bytes = file.As<TextAsset>()->text();
        for (int i = 0; i < fate * 3; ++i) bytes[size_t(Throw(int(bytes.size())))] = char(Throw(256));
        co_return Asset<TextAsset>(std::shared_ptr<TextAsset>(Make<TextAsset>(std::move(bytes))));
    }
};
}

TEST(ChunkSystem, SceneryFollowsTheCamera) {
    Road road;
    road.Enter();
    road.camera->transform.set_position({16, 0, 16});
    Frame::Run(0.01);
    for (int64_t level : {0, 2}) Road::SetQuality(level);    // while objects load
    EXPECT_EQ(road.Stones(), "0 1 2 ");
    road.camera->transform.set_position({16 + 10 * 32, 0, 16});
    EXPECT_EQ(road.Stones(), "8 9 10 11 12 ");
    Road::SetQuality(0);
    EXPECT_EQ(road.Stones(), "8 10 12 ");
    Road::SetQuality(2);
    EXPECT_EQ(road.Stones(), "8 9 10 11 12 ");
    GlobalContext::chunkSystem->ClearScene();
    EXPECT_EQ(road.Stones(), "");
    Frame::Quit();
}

// As a window with settings does it, while the player stays in one chunk.
TEST(ChunkSystem, SceneryIsCompleteAfterASmallerRangeAndAnotherQuality) {
    PerformManager::LOW_FPS = 0;    // it leaves the quality as it is
    Road road;
    road.Enter();
    auto go = [&](int stone) {
        road.camera->transform.set_position({16 + float(stone) * 32, 0, 16});
        return road.Stones();
    };
    EXPECT_EQ(go(10), "8 9 10 11 12 ");
    // Drops chunks 8 and 12 while the camera stays in chunk 10; the quality changes then act on
    // the smaller range.
    GlobalContext::chunkSystem->SetChunkLoadParams(&road.camera->transform, 10, 1);
    for (int64_t level : {1, 2}) Road::SetQuality(level);
    EXPECT_EQ(road.Stones(), "9 10 11 ");
    // Called for the frames it runs, not for its result. After the way back, chunks 8 and 12 must
    // load again, so the system may not take them for loaded since the range shrank.
    go(30);
    GlobalContext::chunkSystem->SetChunkLoadParams(&road.camera->transform, 10, 2);
    EXPECT_EQ(go(10), "8 9 10 11 12 ");
    Frame::Quit();
}

// Objects that are in view where the player arrives, and that must be downloaded first.
TEST(ChunkSystem, ObjectsInViewAreLoadedBeforeTheSceneOpens) {
    Road road;
    Road::Announce(2);
    Wait(GlobalContext::chunkSystem->LoadSceneConfig("Road"));
    // The order matters: LoadSceneConfig gathers the paths while the bundle still counts as
    // missing, and the bundle has arrived when PreloadChunk loads them.
    Road::Download();
    ASSERT_EQ(GlobalContext::sceneManager->preloadChunkGoPathSet.size(), 1u);
    Wait(GlobalContext::chunkSystem->PreloadChunk());
    // Preloaded objects aren't in place before ChangeScene. Afterwards only the stone where the
    // player arrives is there, at x = 2 * 32 + 16 = 80; Enter() isn't used, so no range is set
    // around the camera.
    EXPECT_EQ(road.Stones(), "");
    GlobalContext::chunkSystem->ChangeScene();
    EXPECT_EQ(road.Stones(), "2 ");
    Frame::Quit();
}

// Objects that are loaded after the scene has changed are released.
TEST(ChunkSystem, ReleasesWhatIsLoadedTooLate) {
    Road road;
    road.Enter();
    road.camera->transform.set_position({16, 0, 16});
    Frame::Run(0.01);
    // No package holds a scene of this name, so the change leads to a scene without stones while
    // loads for the road are still under way.
    Wait(GlobalContext::chunkSystem->LoadSceneConfig("nowhere"));
    GlobalContext::chunkSystem->ChangeScene();
    EXPECT_EQ(road.Stones(), "");
    Frame::Quit();
}

// Scenes are prepared, entered, left and aborted at random, at several qualities and places, while loads fail.
TEST(ChunkSystem, IsCompleteAgainAfterFailedLoads) {
    Road road;
    auto owned = std::make_unique<BadLoader>();
    BadLoader& loader = *owned;
    ResourceHelper::resLoader = std::move(owned);
    ChunkSystem& system = *ChunkSystem::Instance();
    road.Enter();
    loader.isBad = true;
    Road::Announce(20);
    std::vector<Task<bool>> tasks;
    for (int i = 0; i < 2000; ++i) {
        // Half of the throws, 6 to 11, move the camera to a whole x from 0 to 1279. Loads are only
        // started here and kept in tasks; case 3 now and then drops them all, finished or not.
        switch (loader.Throw(12)) {
            case 0: tasks.push_back(system.LoadSceneConfig(loader.Throw(3) ? "Road" : "nowhere")); break;
            case 1: tasks.push_back(system.PreloadChunk()); break;
            case 2:
                system.ChangeScene();
                system.SetChunkLoadParams(&road.camera->transform, 10, 1 + loader.Throw(3));
                break;
            case 3:
                if (loader.Throw(4) == 0) tasks.clear();
                break;
            case 4: Road::SetQuality(loader.Throw(3)); break;
            case 5:
                if (loader.Throw(4) == 0) system.ClearScene();
                break;
            default: road.camera->transform.set_position({float(loader.Throw(Road::LENGTH * 32)), 0, 16});
        }
        // Between none and three frames, so several requests can fall into the same frame.
        Frame::Run(0.05, loader.Throw(4));
    }
    // The order of recovery: waits are cut short, the bundle counts as downloaded, unfinished
    // tasks are dropped, and twenty frames let the remaining loads run out before the road is
    // entered afresh.
    loader.isBad = false;
    Road::Download();
    tasks.clear();
    Frame::Run(0.05, 20);
    system.ClearScene();
    road.Enter();
    road.camera->transform.set_position({16 + 20 * 32, 0, 16});
    EXPECT_EQ(road.Stones(), "18 19 20 21 22 ");
    system.ClearScene();
    Frame::Run(0.05);
    // Stones() looks at height 0 only; here a stone at any height is found, so one that was loaded
    // but not put in its place shows up too.
    for (SceneObject* object : SceneObject::FindAllWithTag("Untagged")) EXPECT_FALSE(object->name.starts_with("stone"));
    Frame::Quit();
}
