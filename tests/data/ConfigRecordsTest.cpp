#include <gtest/gtest.h>

#include "base/Json.h"
#include "data/ActionConfig.h"
#include "data/BuffConfig.h"
#include "data/EntityConfig.h"
#include "data/FeatureConfig.h"
#include "data/SkillConfig.h"
#include "resources/ConfigHelper.h"

using namespace Orvane;

namespace {
template <class T> T FromJson(const char* json) { return ConfigHelper::ParseConfig<T>(Json::Parse(json)); }
FlxMap Row(const char* json) { return FlxValue::Parse(FlxValue::Write(Json::Parse(json))).AsMap(); }
}

TEST(HitBoxStruct, IsMadeFromARow) {
    HitBoxStruct box(Row(
        R"({"time":0.4,"targetMotion":"hurt","hurtRate":1.5,"hitEffectId":9,"flyParams":{"dis":-2,"duration":0.2}})"));
    EXPECT_EQ(box.time, 0.4f);
    EXPECT_EQ(box.targetMotion, "hurt");
    EXPECT_EQ(box.hitEffectId, 9);
    EXPECT_EQ(box.flyParams.value().dis, -2);
    EXPECT_FALSE(box.shakeParams || box.flickParams || box.blurParams);
}

TEST(CheckBoxStruct, KeepsItsDefaultsOnlyWithoutARow) {
    EXPECT_EQ(CheckBoxStruct().hurtRate, 1);
    EXPECT_EQ(FromJson<CheckBoxStruct>(R"({"time":1})").hurtRate, 1);
    CheckBoxStruct box(Row(R"({"hitBoxSize":[1,2],"hitBoxCenter":[1,2,3,4],"targetCheck":true})"));
    EXPECT_EQ(box.hurtRate, 0);
    EXPECT_EQ(box.hitBoxSize, Vector3(1, 2, 0));
    auto copy = std::static_pointer_cast<CheckBoxStruct>(box.Clone());
    copy->hitBoxCenter.z = 9;
    EXPECT_EQ(box.hitBoxCenter, Vector3(1, 2, 3));
}

TEST(EffectStruct, PlaysAllEffectsOfItsRow) {
    EXPECT_EQ(EffectStruct(Row(R"({"effectIds":[3,1,2]})")).effectIds, (std::vector<int32_t>{3, 1, 2}));
    EXPECT_TRUE(EffectStruct(Row(R"({"time":1})")).effectIds.empty());
}

TEST(ActionListConfig, KeepsActionsByName) {
    auto list = FromJson<ActionListConfig>(
        R"([{"name":"hit","loops":2,"bullet":[{"time":1,"bulletId":5,"relativePos":[0,1,2]}]},
             {"loops":3},null,{"name":"run"},{"name":"hit"}])");
    EXPECT_EQ(list.actionDic.size(), 2u);
    ASSERT_TRUE(list.GetActionCfg("hit"));
    EXPECT_EQ(list.GetActionCfg("hit")->loops, 2);
    EXPECT_EQ(list.GetActionCfg("hit")->bullet.at(0).relativePos, Vector3(0, 1, 2));
    EXPECT_FALSE(list.GetActionCfg("jump"));
}

TEST(BuffEffectConfig, GroupsEffectsByLayer) {
    auto buff = FromJson<BuffEffectConfig>(
        R"([{"layer":1,"effectType":5},{"layer":1,"effectType":9},{"layer":2,"effectValue1":"atk"}])");
    ASSERT_EQ(buff.GetLayerConfig(1)->size(), 2u);
    EXPECT_EQ(buff.GetLayerConfig(1)->at(1).effectType, BuffEffectType::Invincible);
    EXPECT_EQ(buff.GetLayerConfig(2)->at(0).effectValue1, "atk");
    EXPECT_FALSE(buff.GetLayerConfig(3));
}

TEST(FeatureListConfig, KeepsItsRows) {
    auto feature = FromJson<FeatureListConfig>(R"([{"id":1,"triggerOccasion":7},{"id":1,"trueEffect":4}])");
    ASSERT_EQ(feature.effects.size(), 2u);
    EXPECT_EQ(feature.effects[0].triggerOccasion, FeaTriggerType::TIME_UP);
    EXPECT_EQ(feature.effects[1].trueEffect, 4);
    EXPECT_EQ(FromJson<FeatureJudgeConfig>(R"([{"judgeTarget":"TARGER_TEAM"}])").judges.at(0).judgeTarget,
              EffectTargetType::TARGER_TEAM);
}

TEST(ModelConfig, JoinsItsPathsAndPositions) {
    auto model = FromJson<ModelConfig>(
        R"({"path":"Role/a","modelPrefabName":"m","lifePosition":[0,2,0],"beHitEffectPosition":[1,2]})");
    EXPECT_EQ(model.modelPath, "Role/a/m");
    EXPECT_EQ(model.motionPath, "");
    EXPECT_EQ(model.lifePos, Vector3(0, 2, 0));
    EXPECT_EQ(model.behitPos, Vector3());
    EXPECT_EQ(FromJson<ModelConfig>(R"({"modelPrefabName":"m"})").modelPath, "");
}

TEST(MonsterFixListConfig, FindsTheCorrectionOfALevel) {
    auto list =
        FromJson<MonsterFixListConfig>(R"([{"typeId":2,"levelRange":[10,12],"fixOne":7},{"typeId":2,"levelRange":[1]},
                                                   {"typeId":3,"levelRange":[5,4]}])");
    EXPECT_EQ(list.fixDic.size(), 3u);
    EXPECT_EQ(list.GetFixData(2, 0, 11, 0)->fixOne, 7);
    EXPECT_FALSE(list.GetFixData(2, 11, 13, 11));
    EXPECT_FALSE(list.GetFixData(1, 11, 11, 11));
}

TEST(ExpreSkillConfig, ReadsItsSpecialSkill) {
    auto skill = FromJson<ExpreSkillConfig>(R"({"id":4,"selectType":"TEATM","specialSkillTypeStr":"[\"Dash\",true]"})");
    EXPECT_EQ(skill.selectType, SelectType::TEATM);
    EXPECT_EQ(skill.specialSkillClass, "Dash");
    EXPECT_TRUE(skill.isSpecialSkillEffectOnMultiPlay);
    EXPECT_EQ(FromJson<ExpreSkillConfig>("{}").specialSkillClass, "");
}
