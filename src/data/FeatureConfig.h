#pragma once
#include <string>
#include <vector>

#include "data/LoadedConfig.h"

namespace Orvane::inline Config {

enum class ChargeType : int32_t { NONE = 0, TIME_UP = 1, SELF_HURT = 2, SELF_CURE = 3, TARGET_HURT = 4 };
enum class FeaTriggerType : int32_t {
    CREATE = 0,
    TARGET_DEAD = 1,
    TARGET_HURT = 2,
    TARGET_CRIT = 3,
    SELF_CRIT = 4,
    SELF_HURT = 5,
    SELF_DEAD = 6,
    TIME_UP = 7,
    USE_SKILL = 8,
    CHECK_BOX = 9,
    BEFORE_USE_SKILL = 10,
    SELF_DODGE = 11,
    TARGET_DODGE = 12,
    SELF_ROUT = 13,
    TARGET_ROUT = 14,
    SELF_BLOCK = 15,
    TARGET_BLOCK = 16,
    PET_HURT = 17
};
enum class FeaJudgeType : int32_t {
    NONE = 0,
    HAVE_BUFF = 1,
    HAVE_BUFF_TYPES = 2,
    PROP_BIGGER = 3,
    PROP_COMPARE = 4,
    SKILL = 5,
    USE_TYPE_SKILL = 6,
    COUNT_TARGET = 7,
    IS_LOVER_IN_TEAM = 8
};
enum class FeaEffectType : int32_t {
    ADD_PROP = 0,
    ADD_BUFF = 1,
    REMOVE_BUFF = 2,
    REMOVE_BUFFS = 3,
    ADD_BUFF_CHECK = 4
};
enum class EffectTargetType : int32_t {
    NONE = 0,
    SELF = 1,
    TARGET = 2,
    TEAM = 3,
    ALL_ATTACK = 4,
    RANDOM_ATTACK = 5,
    SELF_TEAM = 6,
    TARGET_OWNER = 7,
    TARGET_OWNER_TEAM = 8,
    TARGET_ENEMY = 9,
    TARGER_TEAM = 10,
    SELF_PET = 11,
    ALL_PLAYER = 12,
    RANDOM_ATTACK_PLAYER = 13,
    ALL_MONSTER = 14,
    RANDOM_MONSTER = 15
};

// One rule of a feature; charging and cooldown of the whole feature are read from its first rule.
struct FeatureInfoConfig {
    int32_t id = 0;
    ChargeType chargeOccasion{};
    int32_t isFightCheck = 0;      // 1: only while fighting
    int32_t chargeInterval = 0;    // milliseconds
    int32_t perCharge = 0, maxChargeNum = 0;
    int32_t cd = 0;    // milliseconds
    int32_t timing = 0;
    FeaTriggerType triggerOccasion{};
    int32_t triggerValue = 0;     // for TIME_UP the period in milliseconds
    int32_t executeChance = 0;    // chance, in 10,000ths
    int32_t judgeId = 0;          // row of "feature_judge": the conditions; 0: none
    // Rows of "feature_effect": what happens if the conditions hold, or don't.
    int32_t trueEffect = 0, falseEffect = 0;
    FIELDS(FeatureInfoConfig, id, chargeOccasion, isFightCheck, chargeInterval, perCharge, maxChargeNum, cd, timing,
           triggerOccasion, triggerValue, executeChance, judgeId, trueEffect, falseEffect)
};

struct FeatureListConfig : LoadedConfig {    // table "feature"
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

struct FeatureJudgeConfig : LoadedConfig {    // table "feature_judge": conditions that all have to hold
    std::vector<FeatureJudgeOneConfig> judges;
    void OnLoaded(const Value& data) override;
    FIELDS(FeatureJudgeConfig, judges)
};

struct FeatureEffectConfig : VxConfig {    // table "feature_effect"
    int32_t id = 0;
    FeaEffectType type{};
    std::string value;
    EffectTargetType effectTarget{};
    int32_t area = 0;    // radius in which targets are looked for
    FIELDS(FeatureEffectConfig, id, type, value, effectTarget, area)
};

}
