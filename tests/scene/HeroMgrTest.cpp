#include "scene/HeroMgr.h"

#include <gtest/gtest.h>

#include "base/File.h"
#include "components/Figures.h"
#include "data/AoiSkillData.h"
#include "data/SkillCDData.h"
#include "engine/physics/NavMesh.h"
#include "engine/physics/NavMeshData.h"
#include "scene/SceneStage.h"
#include "support/Online.h"

using namespace Orvane;

namespace {
struct Entered : Online {    // base class, since the scene's services need the connection
    Entered() { EnterGame(); }
};

// A hero on a ground of 100 by 100, connected to a server.
struct HeroMgrTest : testing::Test, Entered, SceneStage {
    HeroData* hero;
    HeroMgrTest() {
        NavScenery scenery;
        scenery.ground = {{{-50, 0, -50}, {-50, 0, 50}, {50, 0, 50}, {50, 0, -50}}, {0, 1, 2, 0, 2, 3}};
        NavMesh::Add(Make<NavMeshData>(NavContent::Read(NavContent::Bake(scenery))));
        // The schema without entities.
        GlobalContext::protoManager->Attach(ReadFile("sample/Assets/Proto/common.txt").value());
        EnterScene();
        hero = scene.GetHeroData();
        hero->coreProp->SetProp("speed", 5.0f);
        hero->aoiSkillData->canMove = 1;
        hero->isDead = false;
    }
    ValueList Requests(const char* name, size_t count) {    // waits until the server has so many requests of this name
        EXPECT_TRUE(Wait([&] { return logicServer.requests(name).size() >= count; })) << name << log.text;
        return logicServer.requests(name);
    }
};
}

TEST_F(HeroMgrTest, TellsTheServerWhereHeGoes) {
    scene.JoystickControl({0, 0, 2});
    Value first = Requests("move", 3)[0];
    EXPECT_EQ(first["tarpos"]["z"].ToInt() - first["curpos"]["z"].ToInt(), 100) << "where he is after 0.2 s";
    EXPECT_EQ(first["speed"].ToInt(), 500);

    size_t before = logicServer.requests("move").size();
    EnterScene();
    hero->isDead = false;    // the hero has no hp in this test
    EXPECT_NE(Requests("move", before + 2).back()["tarpos"]["z"], first["curpos"]["z"]) << "he still holds the stick";

    before = logicServer.requests("move").size();
    scene.JoystickControl({});
    Value last = Requests("move", before + 1).back();
    EXPECT_EQ(last["tarpos"], last["curpos"]);
    size_t count = logicServer.requests("move").size();
    Pass(50);
    EXPECT_EQ(logicServer.requests("move").size(), count) << "that he stands is known";
}

// On the way to a tapped point the server is told the new direction once the hero has turned to the first corner.
TEST_F(HeroMgrTest, TellsTheServerOfEachCorner) {
    SetTable("model", R"({"1": {"modelId": 1, "path": "Model", "modelPrefabName": "hero"}})");
    auto models = std::make_unique<Models>();
    models->templates["Model/hero"] = [](SceneObject& object) { AddChild(object, "figure"); };
    ResourceHelper::resLoader = std::move(models);
    auto* view = scene.GetObjectById<BaseEntity>(50);
    view->ChangeModel(1, true);
    Pass(5);
    view->FaceToDirection({0, 0, -1}, false, 5);
    hero->clickData->type = 0;
    hero->clickData->path = {{0, 0, 0}, {0, 2, 3}, {5, 2, 3}};    // up a slope
    hero->clickData->DirtyData();
    auto step = [&](const char* axis) {
        size_t before = logicServer.requests("move").size();
        Value last = Requests("move", before + 2).back();
        return last["tarpos"][axis].ToInt() - last["curpos"][axis].ToInt();
    };
    EXPECT_EQ(step("z"), 100);
    view->FaceToDirection({0, 0, 1}, false, 5);
    Pass(1);
    view->FaceToDirection({1, 0, 0}, false, 5);
    EXPECT_EQ(step("x"), 100);
}

TEST_F(HeroMgrTest, TakesBackARefusedSkill) {
    SetTable("expression_skill", R"({"7":{"skillCD":2.5}})");
    logicServer.On("skill", [](const Value& request) {
        return Value::Map({{"retcode", 1}, {"time", request["time"]}});
    });
    hero->aoiSkillData->skillID = 7;
    hero->aoiSkillData->seed = 99;
    hero->isLocked = true;
    hero->aoiSkillData->DirtyData();    // isn't sent
    hero->isLocked = false;
    hero->aoiSkillData->DirtyData();
    EXPECT_TRUE(Wait([&] { return hero->skillCDData->speed == 2.5f; })) << "it cools down";
    EXPECT_EQ(logicServer.requests("skill").size(), 1u);
}

TEST_F(HeroMgrTest, CanActAgainIfTheServerRefusesATeleport) {
    logicServer.On("transmit", [](const Value&) { return Value::Map({{"retcode", 1}}); });
    scene.GetObjectById<BaseEntity>(50)->Transmit(1, {3, 0, 3});
    EXPECT_TRUE(hero->isLocked);
    EXPECT_TRUE(Wait([&] { return !hero->isLocked; })) << log.text;
}
