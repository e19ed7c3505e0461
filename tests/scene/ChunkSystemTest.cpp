#include "scene/ChunkSystem.h"

#include <gtest/gtest.h>

#include "context/EventDispatcher.h"
#include "context/GlobalContext.h"
#include "core/GlobalConstant.h"
#include "engine/Camera.h"
#include "engine/Scenes.h"
#include "flow/AppMgr.h"
#include "flow/FlowManager.h"
#include "net/LoginManager.h"
#include "net/ProtoManager.h"
#include "platform/PerformManager.h"
#include "scene/SceneManager.h"
#include "support/Package.h"
#include "support/Tables.h"

using namespace Orvane;

namespace {
// A road of stones, one in each chunk, as the scenery of the scene that is open.
struct Road {
    static constexpr int LENGTH = 40;
    Package package;
    SceneObject* camera = SceneObject::Create("camera");

    Road() {
        GlobalContext::performManager = PerformManager::Instance();
        GlobalContext::flowManager = FlowManager::Instance();
        GlobalContext::protoManager = ProtoManager::Instance();
        GlobalContext::loginManager = LoginManager::Instance();
        GlobalContext::sceneManager = SceneManager::Instance();
        GlobalContext::sceneManager->DoLoad();
        ChunkScene scene;
        scene.name = "Road";
        scene.tree = Octree({640, 0, 0}, {2048, 2048, 2048}, 16);
        for (int i = 0; i < LENGTH; ++i) {
            ChunkObject stone;
            stone.parent = i % 2 ? "map/high" : "map/low/ground";
            stone.prefab = "stone.prefab";
            stone.pos = stone.center = Vector3(float(i) * ChunkSystem::CHUNK_SIZE + 16, 0, 16);
            stone.extents = Vector3(0.5f);
            scene.items.push_back(stone);
            scene.tree.AddObject(stone, uint16_t(i));
        }
        package.Add("stone", {{"Assets/Res/stone.prefab", R"({"name": "stone"})"}});
        package.Add("road", {{"Assets/Res/Config/scene/Road.bytes", scene.Write()}});
        package.Install();
        SetTable("world", R"({"1001":{"sceneId":1}})");
        SetTable("scene", R"({"1":{"sceneName":"Road"}})");
        GlobalConstant::NEW_SCENE_CHUNK = true;
        GlobalContext::flowManager->set_isHeroShow(true);
        GlobalContext::chunkSystem = ChunkSystem::Instance();
        camera->AddComponent<Camera>()->set_enabled(false);
        camera->transform.set_rotation(LookRotation(RIGHT));
    }
    void Enter() {
        Wait(GlobalContext::chunkSystem->LoadSceneConfig("Road"));
        GlobalContext::chunkSystem->ChangeScene();
        GlobalContext::chunkSystem->set_Enabled(true);
        GlobalContext::chunkSystem->SetChunkLoadParams(&camera->transform, 10, 2);
        SetQuality(2);
    }
    static void SetQuality(int64_t level) {
        GlobalContext::eventDispatcher->Execute(VxEventType::OnQualityyChange, level);
    }
    // Where stones are, as chunk numbers.
    std::string Stones() {
        for (int i = 0; i < 60; ++i) Frame::Run(0.3);
        std::map<int, int> found;
        for (SceneObject* object : SceneObject::FindAllWithTag("Untagged"))
            if (object->name.starts_with("stone") && object->transform.position().y == 0)
                ++found[int(object->transform.position().x / ChunkSystem::CHUNK_SIZE)];
        std::string text;
        for (auto [chunk, count] : found) text += std::to_string(chunk) + (count > 1 ? "! " : " ");
        return text;
    }
};
}

TEST(ChunkSystem, SceneryFollowsTheCamera) {
    Road road;
    road.Enter();
    road.camera->transform.set_position({16, 0, 16});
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

// Loads that come after their scene was left leave nothing behind.
TEST(ChunkSystem, ALateLoadGoesBack) {
    Road road;
    road.Enter();
    road.camera->transform.set_position({16, 0, 16});
    Frame::Run(0.01);
    Wait(GlobalContext::chunkSystem->LoadSceneConfig("nowhere"));
    GlobalContext::chunkSystem->ChangeScene();
    EXPECT_EQ(road.Stones(), "");
    Frame::Quit();
}
