#pragma once
#include <string>
#include <vector>

#include "data/LoadedConfig.h"

namespace Orvane::inline Config {

enum class SelectType : int32_t { NONE = 0, ALL = 1, ENEMY = 2, TEATM = 3, SELF = 4, SELF_TEAM = 5 };

struct ExpreSkillConfig : LoadedConfig {    // table "expression_skill": one skill, or one part of a combo
    int32_t id = 0;
    std::string skillName;
    SelectType selectType{};               // who can be a target
    std::string actionName;                // the motion; its events are in "frame_action"
    std::string actionKing;                // motion that is blended into that of a fighting mount
    std::string actionNameOnMount;         // replaces actionName on a mount
    std::vector<float> triggerDistance;    // where targets are looked for: [1] radius, [2] angle in degrees
    int32_t targetQuantity = 0;
    std::string skillMultiple;
    float skillCD = 0;
    int32_t skillType = 0;    // 1: the cooldown is 1 second, whatever skillCD says
    int32_t specialType = 0;
    std::string specialSkillTypeStr;    // JSON: [name of its kind in SkillFactory, whether it also works in MULT mode]
    std::string specialSkillData;
    // Parts of the combo that the player continues by input: the first, and the next one.
    int32_t headInputSkill = 0, nextInputSkill = 0;
    int32_t nextPartSkill = 0;       // the next part, cast when the motion ends
    int32_t hitNextPartSkill = 0;    // the next part, cast when the attack ends and has hit a target
    int32_t headPartSkill = 0;
    float hitBackPoint = 0, recordPoint = 0, canRunPoint = 0, nextPartPoint = 0;    // fractions of the motion; -1: none
    std::string specialSkillClass;    // this and the next field are read from specialSkillTypeStr
    bool isSpecialSkillEffectOnMultiPlay = false;
    void OnLoaded(const Value& data) override;
    FIELDS(ExpreSkillConfig, id, skillName, selectType, actionName, actionKing, actionNameOnMount, triggerDistance,
           targetQuantity, skillMultiple, skillCD, skillType, specialType, specialSkillTypeStr, specialSkillData,
           headInputSkill, nextInputSkill, nextPartSkill, hitNextPartSkill, headPartSkill, hitBackPoint, recordPoint,
           canRunPoint, nextPartPoint, specialSkillClass, isSpecialSkillEffectOnMultiPlay)
};

struct InitiativeSkillConfig : VxConfig {    // table "initiative_skill"
    int32_t id = 0, type = 0;
    FIELDS(InitiativeSkillConfig, id, type)
};

struct InitiativeSkillLevelConfig : VxConfig {    // table "initiative_skill_level"
    int32_t id = 0, level = 0;
    int32_t exprId = 0;    // the first skill of the combo
    int32_t damageMultiple = 0;
    std::vector<int32_t> addFeature;    // passive features that the skill adds
    FIELDS(InitiativeSkillLevelConfig, id, level, exprId, damageMultiple, addFeature)
};

struct StateMotionMapConfig : VxConfig {    // table "state_motion_map"
    std::string state;
    std::vector<std::string> motionName;
    FIELDS(StateMotionMapConfig, state, motionName)
};

// Table "motion_compatible": the motion that replaces one that a model lacks.
struct MotionCompatibleConfig : VxConfig {
    std::string missingMotion, replaceMotion;
    FIELDS(MotionCompatibleConfig, missingMotion, replaceMotion)
};

struct StoryMotionConfig : VxConfig {
    int32_t id = 0;
    std::string name, path;
    FIELDS(StoryMotionConfig, id, name, path)
};

struct JumpPathInfoConfig {
    float continueTime = 0;    // seconds until downPos is reached
    std::vector<float> downPos;
    int32_t jumpMotion = 0;    // index among the motions of the jump state
    int32_t jumpType = 0;      // 0: straight, else the type of the curve
    float gravitySpeed = 0;
    FIELDS(JumpPathInfoConfig, continueTime, downPos, jumpMotion, jumpType, gravitySpeed)
};

struct JumpPathConfig : LoadedConfig {    // table "jump_path": the parts of a jump
    std::vector<JumpPathInfoConfig> paths;
    void OnLoaded(const Value& data) override;
    FIELDS(JumpPathConfig, paths)
};

enum class PropValueType : int32_t { FLOAT = 1, INT = 2, STRING = 3, LONG = 4, BOOL = 5, Double = 6 };

struct PropsTypeConfig : VxConfig {    // table "prop_type"
    std::string name;
    PropValueType type{};
    PropValueType secType{};    // replaces `type` unless it is 0
    PropValueType secTypeTwo{}, secTypeThree{};
    bool isFix = false;    // stored as 10,000ths
    FIELDS(PropsTypeConfig, name, type, secType, secTypeTwo, secTypeThree, isFix)
};

}
