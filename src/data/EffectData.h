#pragma once
#include "base/Value.h"
#include "core/VxData.h"
#include "data/EntityDefine.h"

namespace Orvane {

enum class SpecialEffect : int32_t { None, BehitColor, WhiteScreen = 4, RadialBlur, ShakeCamera = 7, Fade, UIPlayer };

// Asks for a special effect of the screen or of the entity's material. What only the hero should feel reaches listeners
// only if the hero has to do with it.
class EffectData : public VxData {
public:
    EffectData() : VxData(DataDefine::Effect, true, false) {}

    void OnCreate() override;
    void Trigger(const ValueList& args);    // {SpecialEffect, target id, up to six parameters...}
    bool IsHero() const;
    bool IsHeroPet() const;

    int32_t entityType = 0;    // of its entity
    SpecialEffect type{};
    ValueList dataParams;    // six from the first request on; those not given stay as they were
    int64_t targetID = 0;
    int64_t belongID = 0;    // the owner of a bullet, pet or follower
};

}
