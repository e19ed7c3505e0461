#include "scene/StoryConfig.h"

#include <gtest/gtest.h>

#include "base/Json.h"
#include "resources/ConfigHelper.h"
#include "scene/DistributeConfig.h"

using namespace Orvane;

TEST(StoryConfig, GivesEachBlockItsClass) {
    auto story = ConfigHelper::ParseConfig<StoryConfig>(Json::Parse(R"({
        "typeTarget": {"name": "elder", "type": 2},
        "typeBlocks": [{"type": 8, "skillId": 5, "beginTime": 1.5}, {"type": 5}, {"type": 24}, null]})"));
    auto* role = dynamic_cast<RoleTargetData*>(story.typeTarget.get());
    ASSERT_TRUE(role);
    EXPECT_EQ(role->configId, 1);
    ASSERT_EQ(story.typeBlocks.size(), 4u);
    auto* skill = dynamic_cast<EntitySkillData*>(story.typeBlocks[0].get());
    ASSERT_TRUE(skill);
    EXPECT_EQ(skill->skillLvl, 1);
    EXPECT_FLOAT_EQ(skill->beginTime, 1.5f);
    EXPECT_EQ(story.typeBlocks[2]->type, 24);
    EXPECT_FALSE(story.typeBlocks[3]);

    auto plain = ConfigHelper::ParseConfig<StoryConfig>(Json::Parse(R"({"typeBlocks": [{"type": 8}]})"));
    EXPECT_FALSE(dynamic_cast<EntitySkillData*>(plain.typeBlocks[0].get()));
}

TEST(DistributeConfig, ADoodadHasTheDataOfItsType) {
    auto read = [](const char* text) { return ConfigHelper::ParseConfig<DoodadDistributeConfig>(Json::Parse(text)); };
    auto door = read(R"({"id": 7, "type": 2, "data": {"teleporters": [{"sceneId": 1001}, {"toPos": [1, 2, 3]}]}})");
    EXPECT_EQ(door.id, 7);
    auto* ways = dynamic_cast<TeleporterBlockData*>(door.data.get());
    ASSERT_TRUE(ways);
    ASSERT_EQ(ways->teleporters.size(), 2u);
    EXPECT_EQ(ways->teleporters[1].toPos.size(), 3u);
    EXPECT_FALSE(dynamic_cast<TeleporterBlockData*>(read(R"({"type": 0, "data": {"teleporters": []}})").data.get()));
}
