#pragma once
#include <string>
#include <vector>

#include "data/LoadedConfig.h"

namespace Orvane::inline Config {

enum class ChargeType : int32_t { NONE, TIME_UP, SELF_HURT, SELF_CURE, TARGET_HURT };
enum class FeaTriggerType : int32_t {
    CREATE,
    TARGET_DEAD,
    TARGET_HURT,
    TARGET_CRIT,
    SELF_CRIT,
    SELF_HURT,
    SELF_DEAD,
    TIME_UP,
    USE_SKILL,
    CHECK_BOX,
    BEFORE_USE_SKILL,
    SELF_DODGE,
    TARGET_DODGE,
    SELF_ROUT,
    TARGET_ROUT,
    SELF_BLOCK,
    TARGET_BLOCK,
    PET_HURT
};
enum class FeaJudgeType : int32_t {
    NONE,
    HAVE_BUFF,
    HAVE_BUFF_TYPES,
    PROP_BIGGER,
    PROP_COMPARE,
    SKILL,
    USE_TYPE_SKILL,
    COUNT_TARGET,
    IS_LOVER_IN_TEAM
};
enum class FeaEffectType : int32_t { ADD_PROP, ADD_BUFF, REMOVE_BUFF, REMOVE_BUFFS, ADD_BUFF_CHECK };
enum class EffectTargetType : int32_t {
    NONE,
    SELF,
    TARGET,
    TEAM,
    ALL_ATTACK,
    RANDOM_ATTACK,
    SELF_TEAM,
    TARGET_OWNER,
    TARGET_OWNER_TEAM,
    TARGET_ENEMY,
    TARGER_TEAM,
    SELF_PET,
    ALL_PLAYER,
    RANDOM_ATTACK_PLAYER,
    ALL_MONSTER,
    RANDOM_MONSTER
};

struct FeatureInfoConfig {    // the first element says how the whole feature charges and cools down
    int32_t id = 0;
    ChargeType chargeOccasion{};
    int32_t isFightCheck = 0;      // 1: only while fighting
    int32_t chargeInterval = 0;    // milliseconds
    int32_t perCharge = 0, maxChargeNum = 0;
    int32_t cd = 0;    // milliseconds
    int32_t timing = 0;
    FeaTriggerType triggerOccasion{};
    int32_t triggerValue = 0;                   // for TIME_UP the period in milliseconds
    int32_t executeChance = 0;                  // of 10,000
    int32_t judgeId = 0;                        // the conditions in "feature_judge"; 0: none
    int32_t trueEffect = 0, falseEffect = 0;    // of "feature_effect", by how they turn out
    FIELDS(FeatureInfoConfig, id, chargeOccasion, isFightCheck, chargeInterval, perCharge, maxChargeNum, cd, timing,
           triggerOccasion, triggerValue, executeChance, judgeId, trueEffect, falseEffect)
};

struct FeatureListConfig : LoadedConfig {    // "feature"
    std::vector<FeatureInfoConfig> effects;
    void OnLoaded(const Value& data) override;
    FIELDS(FeatureListConfig, effects)
};

struct FeatureJudgeOneConfig {
    int32_t judgeId = 0;
    FeaJudgeType judgeMethod{};
    EffectTargetType judgeTarget{};
    std::string parameter1, parameter2, parameter3;
    FIELDS(FeatureJudgeOneConfig, judgeId, judgeMethod, judgeTarget, parameter1, parameter2, parameter3)
};

struct FeatureJudgeConfig : LoadedConfig {    // "feature_judge": all have to hold
    std::vector<FeatureJudgeOneConfig> judges;
    void OnLoaded(const Value& data) override;
    FIELDS(FeatureJudgeConfig, judges)
};

struct FeatureEffectConfig : VxConfig {    // "feature_effect"
    int32_t id = 0;
    FeaEffectType type{};
    std::string value;
    EffectTargetType effectTarget{};
    int32_t area = 0;    // how far away targets may be
    FIELDS(FeatureEffectConfig, id, type, value, effectTarget, area)
};

}
