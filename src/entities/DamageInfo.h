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

// What the server says of one entity that was hit: how much it lost, and what kinds of numbers are shown for it.
struct DamageInfo {
    void Parse(int64_t hitId, int64_t eid, const SpObject& damageObj);    // what `damageObj` lacks is 0
    void Copy(DamageInfo& newInfo) const;                                 // without the hit box and the count
    void Clear() { *this = {}; }
    // In how many pieces it is shown, of as many as the attack has hit boxes; some kinds are never divided.
    int32_t GetSubHitCount(int32_t oriValue) const;
    bool GetHadValueByStrKey(std::string_view key) const;
    void Log() const;    // while IS_DEBUG_FIGHT is on

    int64_t hitId = 0;      // the attacker
    int64_t eid = 0;        // who was hit
    int64_t damage = 0;     // 0: missed
    int64_t revenge = 0;    // struck back; below 0 it hurts, above it heals
    bool isCrit = false, isRout = false, isBlock = false, isDodge = false, isImmune = false;
    int32_t pvpAttr = 0;    // 1 to 7: a kind of fight between players
    int32_t eleDamage = 0, starsDamage = 0;
    bool isStarsRage = false, isShieldDamage = false;
    int32_t starsRevenge = 0;
    bool isDragonDamage = false, dragonCrit = false;
    std::shared_ptr<const HitBoxStruct> hitBox;    // that it is shown for; null: the attack has none
    int32_t fateVal = 0;
    int64_t mountDamage = 0;
    int32_t curCount = 0;    // frames that it has waited
    int32_t spAttr = 0;
    int64_t darkDamage = 0, luckDarkDamage = 0, darkReal = 0, godDamage = 0;
    bool isGodRage = false, isResist = false;

    FIELDS(DamageInfo, isDodge, isCrit, isRout, isBlock, pvpAttr, eleDamage, starsDamage, isStarsRage, isShieldDamage,
           starsRevenge, isDragonDamage, dragonCrit, fateVal, mountDamage, darkDamage, luckDarkDamage, spAttr, darkReal,
           godDamage, isGodRage, isResist)
};

// The damage of one hit as the client or the server has it; see EntityUtil::LogDamage.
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
