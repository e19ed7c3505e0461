#pragma once
#include "data/BuffEffect.h"
#include "resources/FlxValue.h"

namespace Orvane {

// Turns its owner into a monster: its look alone, or its properties, too. Several may overlap; the last to end turns the
// owner back.
class CosplayBuffEffect : public BuffEffect {
public:
    using BuffEffect::BuffEffect;

protected:
    void Excute() override;
    void Destroy() override;
    bool isState() const override { return true; }

private:
    bool ChangeModel();
    void ChangeProp();
    void RevertProp();
    void RevertHpMax();

    FlxMap mMonsterConfig;
};

}
