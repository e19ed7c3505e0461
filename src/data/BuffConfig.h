#pragma once
#include <map>
#include <string>
#include <vector>

#include "data/LoadedConfig.h"

namespace Orvane::inline Config {

enum class OverlayType : int32_t { LAYER = 1, TIME = 2 };    // what a buff gains when it is given again

struct BuffConfig : VxConfig {    // table "buff"; times are seconds
    int32_t id = 0;
    std::string name;
    int32_t type = 0;    // group number: effects and features name it to find or remove buffs
    OverlayType overlayType{};
    int32_t maxLayer = 0;
    float waitTime = 0;                  // before its effects start
    float duration = 0;                  // how long its effects run after waitTime
    std::string isRemovePropertyZero;    // the buff ends when this property of its owner is 0 or less
    bool isRemoveBeHit = false;          // the buff ends when its owner is hurt
    // The buff ends when its owner is transformed, or turned back.
    bool isRemoveEnterChange = false, isRemoveQuitChange = false;
    // Rows of "effect" to show when it is given, when it ends and while it runs.
    int32_t beginEffectId = 0, removeEffectId = 0, keepEffectId = 0;
    int32_t mutexId = 0;    // of all buffs with one mutexId only the one with the highest weight stays
    int32_t weight = 0;
    int32_t buffEffectId = 0;    // row of "buff_effect": what it does
    FIELDS(BuffConfig, id, name, type, overlayType, maxLayer, waitTime, duration, isRemovePropertyZero, isRemoveBeHit,
           isRemoveEnterChange, isRemoveQuitChange, beginEffectId, removeEffectId, keepEffectId, mutexId, weight,
           buffEffectId)
};

struct BuffEffectType {
    enum : int32_t {
        None = 0,
        PropChange = 1,
        PropChangeRevert = 2,
        FireExpChange = 3,
        FightExpChange = 4,
        Stun = 5,
        RemoveBuff = 6,
        DefBuff = 7,
        Endure = 8,
        Invincible = 9,
        CosPlay = 10,
        CosPlayProp = 11,
        Hide = 12,
        ChangeSkill = 13,
        SpeedUpCD = 14,
        ClearCD = 15,
        Frozen = 16,
        AddSkillPower = 17,
        LockMove = 18,
        ForbidSprint = 19,
        RemoveBuffID = 20,
        DefBuffID = 21,
        AddTypeSkillPower = 22
    };
};

struct BuffLayerEffectConfig {
    int32_t buffEffectId = 0;
    int32_t layer = 0;         // the effect runs only while the buff has exactly this many layers
    float heartbeat = 0;       // the effect acts again every so many seconds; 0: only once
    int32_t effectType = 0;    // a BuffEffectType
    std::string effectValue1, effectValue2;
    FIELDS(BuffLayerEffectConfig, buffEffectId, layer, heartbeat, effectType, effectValue1, effectValue2)
};

struct BuffEffectConfig : LoadedConfig {    // table "buff_effect", a list of effects by id
    std::map<int32_t, std::vector<BuffLayerEffectConfig>> mEffectDic;
    const std::vector<BuffLayerEffectConfig>* GetLayerConfig(int32_t layer) const;
    void OnLoaded(const Value& data) override;
    FIELDS(BuffEffectConfig)
};

enum class EffectLocType : int32_t {
    Self = 1,
    Target = 2,
    Back = 3,
    Head = 4,
    LeftHand = 5,
    RightHand = 6,
    LeftWeapon = 7,
    RightWeapon = 8,
    Hips = 9
};
enum class EffectBindRoleType : int32_t { None = 0, All = 1, PosHorizontalRot = 2, Pos = 3 };

struct EffectConfig : VxConfig {    // table "effect"
    int32_t effectId = 0;
    int32_t modelId = 0;
    std::string effectName;
    EffectLocType effectType{};           // the place on its owner where it is shown
    EffectBindRoleType bindRoleType{};    // what it takes over from its owner while it moves
    std::vector<float> selfPos, targetPos, selfRot;
    int32_t soundId = 0;
    float duration = 0;
    bool isStickFloor = false, isPartEffect = false;
    // Only the first that is set counts: removed when the motion is broken off, removed when it ends, or plays only
    // while the owner walks.
    bool isMotionBreakRemove = false, isMotionEndBreak = false, isMovePlay = false;
    bool isBillboard = false;
    bool isFollowFloor = false;    // a trail on the ground
    int32_t followInterval = 0;    // frames between two marks of the trail while its owner walks; 0 means 10
    bool isShowByAoi = false;      // the trail is shown for other players, too
    FIELDS(EffectConfig, effectId, modelId, effectName, effectType, bindRoleType, selfPos, targetPos, selfRot, soundId,
           duration, isStickFloor, isPartEffect, isMotionBreakRemove, isMotionEndBreak, isMovePlay, isBillboard,
           isFollowFloor, followInterval, isShowByAoi)
};

enum class ModelMaterialType : int32_t { Default = 0, Body = 1, Rock = 2, Metal = 3, Wood = 4 };

// Table "behit_effect": what is shown in place of an effect, by the material that is hit.
struct BehitEffectConfig : VxConfig {
    int32_t id = 0, effectId = 0;
    ModelMaterialType targetMaterialType{};
    std::vector<int32_t> makeEffectId;
    FIELDS(BehitEffectConfig, id, effectId, targetMaterialType, makeEffectId)
};

}
