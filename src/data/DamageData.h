#pragma once
#include "core/VxData.h"
#include "data/EntityDefine.h"

namespace Orvane {

// Kind of a damage number: says with which sprites and in which way it is drawn. Scripts use the numbers.
enum class DamageType : int32_t {
    HURT = 1,
    HERO_HURT = 2,
    CRIT = 3,
    DODGE = 4,
    DEFENSE = 5,
    CURE = 6,
    BLOCK = 13,
    ROUT = 14,
    ROUT_CRIT = 15,
    HH_HURT = 16,
    CQ_HURT = 17,
    HD_HURT = 18,
    SB_HURT = 19,
    ZM_HURT = 20,
    QK_HURT = 21,
    WX_HURT = 22,
    ELE_HURT = 23,
    STAR_HURT = 24,
    STAR_SHIELD_CONSUME = 25,
    STAR_RAGE = 26,
    STAR_SHIELD_REVENEGE = 27,
    DRAGON_DAMAGE = 28,
    DRAGON_CRIT = 29,
    MOUNT_DAMAGE = 30,
    ANGER = 31,
    CRUSH = 32,
    DESTROY = 33,
    INITIAL = 34,
    AWAKEN_CRIT = 35,
    ANGER_CRIT = 36,
    CRUSH_CRIT = 37,
    DESTROY_CRIT = 38,
    INITIAL_CRIT = 39,
    AWAKEN = 40,
    DARK_DAMAGE = 41,
    DARK_LUCKY_DAMAGE = 42,
    DARK_CRIT_DAMAGE = 43,
    DARK_REAL_DAMAGE = 44,
    GOD_DAMAGE = 45,
    GOD_CRIL = 46,
    GOD_RESIST = 47
};

// The damage number to show above an entity; told once for each hit.
class DamageData : public VxData {
public:
    DamageData() : VxData(DataDefine::Damage, true, false) {}

    void Trigger(DamageType type, int64_t hitId, int32_t value, bool isShake) {
        bool isPlain = type == DamageType::HURT || type == DamageType::HERO_HURT || type == DamageType::CRIT;
        if (isPlain && value < 0) return;
        this->type = value == 0 ? DamageType::DODGE : type;
        this->hitId = hitId;
        this->value = value;
        this->isShake = isShake;
        DirtyData();
    }

    DamageType type{};
    int64_t hitId = 0;    // entity that hit
    int32_t value = 0;
    bool isShake = false;
};

}
