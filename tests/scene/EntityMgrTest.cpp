#include "scene/EntityMgr.h"

#include <gtest/gtest.h>

#include "base/Text.h"
#include "data/EntityHandlers.h"
#include "data/HitBoxData.h"
#include "data/StateData.h"
#include "scene/SceneStage.h"

using namespace Orvane;

TEST(EntityMgr, OneComesAndOneGoesInAFrame) {
    SceneStage stage;
    EventEar ear({51, 53});
    int64_t first = stage.Create(EntityType::NPC);
    for (int i = 0; i < 2; ++i) stage.Create(EntityType::NPC);
    stage.scene.RemoveEntity(first);
    auto name = [&](int64_t number, const char* event) { return Format("{0}({1}) ", event, first + number); };
    std::string frames;
    for (int frame = 0; frame < 3; ++frame) stage.Pass(1), frames += ear.TakeHeard() + "| ";
    EXPECT_EQ(frames, name(1, "OnRoleCreate") + "| " + name(2, "OnRoleCreate") + "| | ") << "the first is called off";
    EXPECT_EQ(stage.scene.GetEntityData(first), nullptr);

    for (int64_t id : {first + 1, first + 2}) stage.scene.RemoveEntity(id);
    stage.Create(EntityType::NPC);
    frames.clear();
    for (int frame = 0; frame < 2; ++frame) stage.Pass(1), frames += ear.TakeHeard() + "| ";
    EXPECT_EQ(frames, name(3, "OnRoleCreate") + name(1, "OnRoleRemove") + "| " + name(2, "OnRoleRemove") + "| ");
    EXPECT_EQ(stage.scene.GetEntityCacheCount(), 2);
    stage.Create(EntityType::NPC);
    stage.Pass(1);
    EXPECT_EQ(stage.scene.GetEntityCacheCount(), 1) << "one is used again";
}

TEST(EntityMgr, KeepsTheHeroAndOutlooksWhenTheSceneChanges) {
    SceneStage stage;
    stage.EnterScene();
    BaseEntity* hero = stage.scene.GetEntity(50);
    ASSERT_NE(hero, nullptr);
    Ear hits(hero->data()->coreData->behitBox.get());
    int64_t npc = stage.Create(EntityType::NPC), look = stage.Create(EntityType::LOOK);
    stage.Pass(1);
    EXPECT_TRUE(stage.scene.IsEntityExist(npc));

    stage.login().entityId = 51;
    stage.login().mapX = 7;
    stage.EnterScene();
    EXPECT_EQ(stage.scene.GetEntity(npc), nullptr);
    EXPECT_EQ(stage.scene.GetEntityData(npc), nullptr);
    EXPECT_NE(stage.scene.GetEntity(look), nullptr);
    EXPECT_NE(stage.scene.GetEntityData(look), nullptr);
    EXPECT_EQ(stage.scene.GetEntity(51), hero);
    EXPECT_EQ(hero->id(), 51);
    EXPECT_EQ(hero->position().x, 7);
    hero->data()->coreData->behitBox->DirtyData();
    EXPECT_EQ(hits.count, 1) << "his nodes still have their listeners";

    stage.scene.ReconnectClearData();
    EXPECT_EQ(stage.scene.GetEntity(51), nullptr);
    EXPECT_EQ(stage.scene.GetHeroData(), nullptr);
    EXPECT_EQ(stage.scene.GetEntity(look), nullptr);
}

TEST(EntityMgr, OneWhoFailsKeepsNobodyElseFromRunning) {
    SceneStage stage;
    stage.EnterScene();
    int64_t bad = stage.Create(EntityType::NPC), good = stage.Create(EntityType::NPC);
    stage.Pass(2);
    auto fail = [](VxData*) { throw std::runtime_error("no luck"); };
    stage.scene.GetEntityData(bad)->Bind(OnDataNotify(fail, Life()));
    Ear ear(stage.scene.GetEntityData(good));
    stage.Pass(1);
    EXPECT_EQ(ear.count, 1);
    EXPECT_TRUE(Contains(stage.log.text, "no luck")) << stage.log.text;
}
