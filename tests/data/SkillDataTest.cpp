/*
 * Checks the skill tables, the creation of special skills from their rows, and the client's own
 * damage and seed numbers. The skill tests fill tables and then look up ids that lead to a row
 * directly, through a parent skill or through a replacement. Bad rows are expected to give no
 * skill rather than an error. The number tests draw repeatedly, because their results are random
 * within fixed bounds.
 */
#include <gtest/gtest.h>

#include "base/Clock.h"
#include "core/RandomHelper.h"
#include "data/DamageHelper.h"
#include "data/EntityTables.h"
#include "data/GestSkillData.h"
#include "data/SkillCDData.h"
#include "data/SpecialSkillData.h"
#include "resources/ConfigHelper.h"
#include "support/World.h"

using namespace Orvane;

TEST(GestSkillData, KnowsWhatReplacesASkill) {
    SetTable("expression_skill", R"({"5":{"id":5}, "6":{"id":6, "headInputSkill":5},
                                     "7":{"id":7, "headInputSkill":6, "headPartSkill":5}, "8":{"id":8}})");
    SetTable("initiative_skill_level", R"({"1":{"exprId":5, "level":1, "damageMultiple":10},
                                           "2":{"exprId":5, "level":2, "damageMultiple":20}})");
    GestSkillData skills;
    EXPECT_EQ(EntityTables::GetGestSkill(8, 2).length(), 0);
    skills.ChangeSkill(5, 8);
    EXPECT_EQ(skills.GetSkill(5), 8);
    // Levels exist only for skill 5. Skills 6 and 7 reach them through their head skills, and 8
    // only because ChangeSkill made it the replacement of 5: the same lookup found nothing before
    // that call.
    for (int32_t id : {5, 6, 7, 8}) EXPECT_EQ(EntityTables::GetGestSkill(id, 2)["damageMultiple"].AsInt(), 20) << id;
    skills.AddCDSkill(5, 4);
    EXPECT_EQ(skills.GetCDSkill(5), 4);
    // Reading the entry takes it out, so the second read gives -1, the mark for none.
    EXPECT_EQ(skills.GetCDSkill(5), -1);
    skills.AddCDSkill(5, 4);
    skills.RemoveSkill(5);
    // Both lookups must give -1, so RemoveSkill drops the replacement and the waiting skill
    // together.
    EXPECT_EQ(skills.GetSkill(5) + skills.GetCDSkill(5), -2);
}

TEST(SkillFactory, MakesTheKindThatTheRowNames) {
    World world;
    SetTable("expression_skill", R"({"1":{"specialSkillClass":"Dash", "specialSkillData":"{\"range\":5}"},
        "2":{"specialSkillClass":"Dash"}, "3":{"specialSkillClass":"Dash", "specialSkillData":"{"},
        "4":{"specialSkillClass":"Fly", "specialSkillData":"{}"}})");
    SkillFactory::kinds["Dash"] = [](const std::shared_ptr<BaseCoreData>& core, Value config) {
        return Make<SpecialSkillData>(core, std::move(config));
    };
    PlayerData* player = world.AddPlayer(1);
    player->CreateSpecialSkill(1);
    ASSERT_TRUE(player->specialSkillData);
    EXPECT_EQ(player->specialSkillData->mConfigData["range"].ToInt(), 5);
    EXPECT_EQ(player->specialSkillData->mCoreData.get(), player->coreData.get());
    // Each id fails in its own way: 2 has no data, 3 has broken JSON, 4 names a kind that is not
    // registered, and 5 has no row. The skill made before must not survive any of them.
    for (int32_t id : {2, 3, 4, 5}) {
        player->CreateSpecialSkill(id);
        EXPECT_FALSE(player->specialSkillData) << id;
    }
    EXPECT_FALSE(SkillFactory::CreateSkill(nullptr, ConfigHelper::GetFlxConfig("expression_skill", 1)));
}

TEST(DamageHelper, TakesAShareOfTheHp) {
    World world;
    SetTable("monster", R"({"1":{"clientConsumeHp":20}, "2":{"clientConsumeHp":0}})");
    // The share is clientConsumeHp in ten-thousandths of hpMax: 1000000 * 20 / 10000 = 2000. A 0
    // or a missing row counts as 5, so 10000 hp give 5. The result stops at INT32_MAX instead of
    // overflowing.
    struct {
        int32_t row;
        int64_t hpMax;
        int32_t least;
    } cases[] = {{1, 1000000, 2000}, {2, 10000, 5}, {3, 10000, 5}, {3, 0, 0}, {1, INT64_MAX, INT32_MAX}};
    MonsterData* monster = world.AddMonster(2);
    for (auto& c : cases) {
        monster->config = ConfigHelper::GetFlxConfig("monster", c.row);
        monster->coreProp->SetProp("hpMax", c.hpMax);
        for (int i = 0; i < 100; ++i) {
            // A random 0 to 49 comes on top of the share, and the difference is taken in 64 bits
            // because least can be INT32_MAX.
            int64_t extra = int64_t(DamageHelper::CalcDamage(nullptr, monster)) - c.least;
            EXPECT_TRUE(extra >= 0 && extra < 50) << c.hpMax << " " << extra;
        }
    }
}

TEST(DamageHelper, SeedsCountFromTheirOwnTime) {
    World world;
    struct {
        int64_t since;
        int32_t below;
    } cases[] = {{0, 1}, {-5, 1}, {1, 1}, {1000, 1000}};
    for (auto& c : cases) {
        // The clock is set in millionths of the unit that serverTime counts in, hence the factor,
        // and the product needs 64 bits.
        Clock::Set(0, (int64_t(DamageHelper::TIME) + c.since) * 1000000);
        EXPECT_EQ(DamageHelper::serverTime(), c.since);
        for (int i = 0; i < 20; ++i) {
            int32_t seed = DamageHelper::randomseed();
            // Seeds lie from 0 up to, but not including, the server time. For a time of 0 or
            // before the starting point the range is still 1 wide, so the seed is 0.
            EXPECT_TRUE(seed >= 0 && seed < c.below) << seed;
        }
    }
}
