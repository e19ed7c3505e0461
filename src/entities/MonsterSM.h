#pragma once
#include "entities/FightSM.h"

namespace Orvane {

// The state machine of monsters: they appear, and when they are dead they disappear.
class MonsterSM : public FightSM {
protected:
    void InitState() override;
    void InitTransition() override;
};

}
