#pragma once
#include "base/Value.h"
#include "core/VxData.h"
#include "data/EntityDefine.h"

namespace Orvane {

enum class SpecialEffect : int32_t {
    None = 0,
    BehitColor = 1,
    WhiteScreen = 4,
    RadialBlur = 5,
    ShakeCamera = 7,
    Fade = 8,
    UIPlayer = 9
};

// A request for an effect on the screen or on the entity's material. Effects that only the hero should see (white
// screen, blur, shaking) are told to listeners only if the hero, or its pet, takes part.
class EffectData : public VxData {
public:
    EffectData() : VxData(DataDefine::Effect, true, false) {}

    void OnCreate() override;
    void Trigger(const ValueList& args);    // {SpecialEffect, target id, up to six parameters...}
    bool IsHero() const;
    bool IsHeroPet() const;

    int32_t entityType = 0;    // EntityType of the entity that has this node
    SpecialEffect type{};
    // Six values from the first request on; a request that has fewer leaves the rest as they were.
    ValueList dataParams;
    int64_t targetID = 0;
    int64_t belongID = 0;    // the owner of a bullet, pet or follower
};

}
