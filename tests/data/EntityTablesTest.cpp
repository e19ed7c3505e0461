#include "data/EntityTables.h"

#include <gtest/gtest.h>

#include "core/GlobalConstant.h"
#include "support/World.h"

using namespace Orvane;

namespace {
struct EntityTablesTest : testing::Test, World {};
}

TEST_F(EntityTablesTest, FindsTheDefaultsForMissingModels) {
    SetTable("config", R"({"defaultModelIDs": "100-x-300", "defaultBossID": 7})");
    EXPECT_EQ(EntityTables::GetDefaultModelID(1), 100);
    EXPECT_EQ(EntityTables::GetDefaultModelID(2), 0);
    EXPECT_EQ(EntityTables::GetDefaultModelIDByPath("Model/monster/boss1.prefab"), 7);
}

TEST_F(EntityTablesTest, PartsOfASkillHaveTheLevelsOfItsFirst) {
    SetTable("expression_skill", R"({"1": {"id": 1}, "2": {"id": 2, "headInputSkill": 1},
                                     "3": {"id": 3, "headInputSkill": 2, "headPartSkill": 1}})");
    SetTable("initiative_skill_level", R"({"a": {"exprId": 1, "level": 3, "power": 30},
                                           "b": {"exprId": 1, "level": 3, "power": 99}})");
    LogWatch log;
    GlobalConstant::IS_SHOW_LOG = true;
    for (int32_t skill : {1, 2, 3}) EXPECT_EQ(EntityTables::GetGestSkill(skill, 3)["power"].AsInt(), 30);
    EXPECT_TRUE(Contains(log.text, "have same id & lvl key = 1_3")) << log.text;
    EXPECT_EQ(EntityTables::GetGestSkill(1, 4).length(), 0);
    EntityTables::AddGestSkill(1, 9);
    EXPECT_EQ(EntityTables::GetGestSkill(9, 3).length(), 0);    // skill 9 has no row
}
