/*
 * Checks the helpers that turn tables of skills, motions and damage into what a fight needs. Each
 * test sets the tables it uses in a bare World, without the models or the ground of a stage.
 * Expected values are worked out from the few rows given, except for the states, which use the
 * sample's own motion table.
 */
#include "entities/EntityUtil.h"

#include <gtest/gtest.h>

#include "base/File.h"
#include "core/GlobalConstant.h"
#include "data/ActionConfig.h"
#include "entities/DamageInfo.h"
#include "support/World.h"

using namespace Orvane;

namespace {
struct EntityUtilTest : testing::Test, World {
    // Writes a step's boxes as "effect:delay", in the order of the list, so that one comparison
    // covers which hits there are, their order and their delays.
    std::string Boxes(int32_t step) {    // effects and delays of the boxes
        std::string text;
        for (auto& box : EntityUtil::GetHitBoxList(step, 7, 0, 1, 5))
            text += std::to_string(box->hitEffectId) + ":" + std::to_string(box->GetDelayCount()) + " ";
        return text;
    }
};
}

TEST_F(EntityUtilTest, HitsBelongToTheCheckBoxBeforeThem) {
    SetTable("expression_skill", R"({"7": {"id": 7, "actionName": "cut"}})");
    SetTable("frame_action", R"({"1": [{"name": "cut",
        "checkBox": [{"time": 0.1}, {"time": 0.5}, {"time": 0.9}],
        "hitBox": [{"time": 0.05, "hitEffectId": 1}, {"time": 0.3, "hitEffectId": 2}, {"time": 0.5, "hitEffectId": 3},
                   {"time": 0.7, "hitEffectId": 4}]}]})");
    // Step 1 begins at 0.1 and reaches to 0.5, inclusive. The delays fit 30 counts a second less
    // 4: for the hit at 0.3 that is 0.2 * 30 - 4 = 2, and for the one at 0.5 it is 0.4 * 30 - 4 =
    // 8.
    EXPECT_EQ(Boxes(1), "2:2 3:8 ");
    // The hit at 0.5 lies on the border and belongs to this step too, now with a delay of 0 * 30 -
    // 4 = -4.
    EXPECT_EQ(Boxes(2), "3:-4 4:2 ");
    // Steps count from 1 and there are three. No hit comes after the third check box, and the one
    // at 0.05 comes before the first, so no step has it.
    for (int32_t step : {0, 3, 4}) EXPECT_EQ(Boxes(step), "");
}

TEST_F(EntityUtilTest, KnowsStatesByTheirMotions) {
    SetTable("config", R"({"notCrossFadeState": "Float-Fly"})");
    SetTable("state_motion_map", *ReadFile("sample/Assets/Res/Config/state_motion_map.json"));
    EXPECT_EQ(EntityUtil::GetState("dance"), EntityState::Dance);    // from the first row that has it
    // 0 stands for a motion that no row has.
    EXPECT_EQ(EntityUtil::GetState("nothing"), 0);
    EXPECT_EQ(EntityUtil::GetMotion(EntityState::Run), (std::vector<std::string>{"run", "run_fast"}));
    // The table joins the names of states by dashes, and Fly is the second of them.
    EXPECT_FALSE(EntityUtil::IsCrossFade(EntityState::Fly));
    EXPECT_TRUE(EntityUtil::IsCrossFade(EntityState::Run));
}

TEST_F(EntityUtilTest, OnlyWhoWasHurtHasKindsOfDamage) {
    SetTable("config", R"({"singlePhaseDamageList": "eleDamage-mountDamage"})");
    DamageInfo info;
    info.curCount = 4;
    info.Parse(1, 2, Record(R"({"damage": 50, "isCrit": true, "mountDamage": 5, "isImmune": true})"));
    EXPECT_TRUE(info.isCrit && info.isImmune);
    // The record has mountDamage, which the config lists as single phase, so there is one part and
    // not the 3 asked for.
    EXPECT_EQ(info.GetSubHitCount(3), 1);
    DamageInfo copy;
    // The same kinds of damage, but dodged: isCrit is dropped and all 3 parts remain, while damage
    // and starsRevenge are still read.
    copy.Parse(1, 2, Record(R"({"damage": 50, "isDodge": true, "isCrit": true, "mountDamage": 5, "starsRevenge": 2})"));
    EXPECT_EQ(copy.damage, 50);
    EXPECT_EQ(copy.starsRevenge, 2);
    EXPECT_FALSE(copy.isCrit || copy.isImmune);
    EXPECT_EQ(copy.GetSubHitCount(3), 3);
    info.hitBox = std::make_shared<HitBoxStruct>();
    info.Copy(copy);
    // Copy writes from info into its argument. The hit box isn't passed on, and the old
    // starsRevenge is overwritten.
    EXPECT_TRUE(copy.isCrit && !copy.hitBox && !copy.starsRevenge);
}

TEST_F(EntityUtilTest, LogsWhereClientAndServerDiffer) {
    MonsterData* monster = AddMonster(5);
    monster->propertyData()->SetProp("hpMax", int64_t(9));
    monster->propertyData()->SetProp("hp", int64_t(9));
    LogWatch log;
    GlobalConstant::IS_SHOW_LOG = true;
    TestDamageInfo info;
    info.eid = 5;
    info.damage = 10;
    // Logs the same hit twice, the second time with other values, and tells whether the pair was
    // reported as different. Taking the text out of the log keeps one pair from affecting the
    // next.
    auto both = [&](int32_t damage, int32_t revenge) {
        EntityUtil::LogDamage(info);
        TestDamageInfo other = info;
        other.damage = damage;
        other.revenge = revenge;
        EntityUtil::LogDamage(other);
        return Contains(std::exchange(log.text, ""), "damage is not equal");
    };
    // A revenge of 1 still matches the first entry, but 2 doesn't.
    EXPECT_FALSE(both(10, 1));
    EXPECT_TRUE(both(10, 2));
    EXPECT_TRUE(both(11, 0));
    // This entry gets no partner. It is left alone at first and reported once it is 5.1 seconds
    // old.
    EntityUtil::LogDamage(info);
    EntityUtil::TickToCheckDamage();
    EXPECT_EQ(log.text, "");
    Frame::Run(5.1);
    // Drops what the long frame may have logged itself, so that the next text comes from the tick
    // alone.
    log.text = "";
    EntityUtil::TickToCheckDamage();
    EXPECT_TRUE(Contains(log.text, "damage is timeout"));
    log.text = "";
    EntityUtil::TickToCheckDamage();
    // The report has removed the entry, so it isn't repeated.
    EXPECT_EQ(log.text, "");
}
