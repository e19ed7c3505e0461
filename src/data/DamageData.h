#pragma once
#include "core/VxData.h"
#include "data/EntityDefine.h"

namespace Orvane {

enum class DamageType : int32_t {
    HURT = 1,
    HERO_HURT,
    CRIT,
    DODGE,
    DEFENSE,
    CURE,
    BLOCK = 13,
    ROUT,
    ROUT_CRIT,
    HH_HURT,
    CQ_HURT,
    HD_HURT,
    SB_HURT,
    ZM_HURT,
    QK_HURT,
    WX_HURT,
    ELE_HURT,
    STAR_HURT,
    STAR_SHIELD_CONSUME,
    STAR_RAGE,
    STAR_SHIELD_REVENEGE,
    DRAGON_DAMAGE,
    DRAGON_CRIT,
    MOUNT_DAMAGE,
    ANGER,
    CRUSH,
    DESTROY,
    INITIAL,
    AWAKEN_CRIT,
    ANGER_CRIT,
    CRUSH_CRIT,
    DESTROY_CRIT,
    INITIAL_CRIT,
    AWAKEN,
    DARK_DAMAGE,
    DARK_LUCKY_DAMAGE,
    DARK_CRIT_DAMAGE,
    DARK_REAL_DAMAGE,
    GOD_DAMAGE,
    GOD_CRIL,
    GOD_RESIST
};

// The damage number to show.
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
    int64_t hitId = 0;    // who hit
    int32_t value = 0;
    bool isShake = false;
};

}
