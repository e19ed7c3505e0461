#pragma once
#include "data/BuffEffect.h"
#include "resources/FlxValue.h"

namespace Orvane {

// Transforms its owner into a monster: only the look, or the properties, too. Several such buffs may run at once: the
// newest one counts, and when it ends, what the remaining ones give comes back, or the owner's own. A listener may
// start the next transformation while this one is being made: `turn` is the number of a transformation, and the older
// one stops as soon as it isn't the latest.
class CosplayBuffEffect : public BuffEffect {
public:
    using BuffEffect::BuffEffect;

protected:
    void Excute() override;
    void Destroy() override;
    bool isState() const override { return true; }

private:
    FlxMap monster() const;    // its row; empty for an unknown monster
    bool isProp() const { return effectType() == BuffEffectType::CosPlayProp; }
    void SetCosPlay(bool isCos);
    void ChangeProp(const FlxMap& monster, int32_t turn);
    void RevertProp(int32_t turn);
    void RevertHpMax();
    bool isLatest(int32_t turn) const;
};

}
