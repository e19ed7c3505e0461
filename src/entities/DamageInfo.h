#pragma once
#include <cstdint>
#include <memory>
#include <string_view>

#include "base/Fields.h"

namespace Orvane {

class SpObject;
inline namespace Config {
    struct HitBoxStruct;
}

// The server's message about the damage to one entity: how much, and which kinds of numbers are shown.
struct DamageInfo {
    void Parse(int64_t hitId, int64_t eid, const SpObject& damageObj);    // fields that `damageObj` lacks are 0
    void Copy(DamageInfo& newInfo) const;                                 // copies all but hitBox and curCount
    void Clear() { *this = {}; }
    // Into how many numbers the damage is divided: oriValue (the hit boxes of the attack) or, for some kinds, 1.
    int32_t GetSubHitCount(int32_t oriValue) const;
    bool GetHadValueByStrKey(std::string_view key) const;
    void Log() const;    // only while IS_DEBUG_FIGHT is on

    int64_t hitId = 0;      // the attacker
    int64_t eid = 0;        // the entity that was hit
    int64_t damage = 0;     // 0: missed
    int64_t revenge = 0;    // a number that comes with the hit and is shown at once: above 0 healing, below 0 damage
    bool isCrit = false, isRout = false, isBlock = false, isDodge = false, isImmune = false;
    int32_t pvpAttr = 0;    // 1 to 7: shown as HH_HURT to WX_HURT; 0: none of them
    int32_t eleDamage = 0, starsDamage = 0;
    bool isStarsRage = false, isShieldDamage = false;
    int32_t starsRevenge = 0;
    bool isDragonDamage = false, dragonCrit = false;
    std::shared_ptr<const HitBoxStruct> hitBox;    // hit box whose moment it waits for; null: the attack has none
    int32_t fateVal = 0;
    int64_t mountDamage = 0;
    float curCount = 0;    // frames since the message has come
    int32_t spAttr = 0;
    int64_t darkDamage = 0, luckDarkDamage = 0, darkReal = 0, godDamage = 0;
    bool isGodRage = false, isResist = false;

    FIELDS(DamageInfo, isDodge, isCrit, isRout, isBlock, pvpAttr, eleDamage, starsDamage, isStarsRage, isShieldDamage,
           starsRevenge, isDragonDamage, dragonCrit, fateVal, mountDamage, darkDamage, luckDarkDamage, spAttr, darkReal,
           godDamage, isGodRage, isResist)
};

// The damage of one hit as calculated by the client or the server; EntityUtil::LogDamage compares them.
struct TestDamageInfo {
    bool isClient = false;
    int64_t eid = 0;
    int32_t damage = 0, revenge = 0;
    int32_t skillId = 0;
    float hurtRate = 0;
    int32_t timeSeed = 0;
    int32_t shield = 0;
    bool isCrit = false, isRout = false, isBlock = false, isDodge = false;
    double createTime = 0;    // Time::realtime()
    float skillMultiple = 0;

    void Log() const;
};

}
