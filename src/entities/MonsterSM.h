#pragma once
#include "entities/FightSM.h"

namespace Orvane {

// The state machine of monsters. It adds appearing, and disappearing after death.
class MonsterSM : public FightSM {
protected:
    void InitState() override;
    void InitTransition() override;
};

}
