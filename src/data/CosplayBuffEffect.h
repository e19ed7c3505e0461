#pragma once
#include "data/BuffEffect.h"
#include "resources/FlxValue.h"

namespace Orvane {

// Turns its owner into a monster: its look alone, or its properties, too. Several may overlap; the last to end turns the
// owner back. Whoever hears of a change may already begin the next one, which then holds: `turn` tells them apart.
class CosplayBuffEffect : public BuffEffect {
public:
    using BuffEffect::BuffEffect;

protected:
    void Excute() override;
    void Destroy() override;
    bool isState() const override { return true; }

private:
    void SetCosPlay(bool isCos);
    void ChangeProp(const FlxMap& monster, int32_t turn);
    void RevertProp(int32_t turn);
    void RevertHpMax();
    bool isLatest(int32_t turn) const;
};

}
