#pragma once
#include "entities/FightSM.h"

namespace Orvane {

// The state machine of pets and deputies. Unlike monsters they get up again after death.
class PetSM : public FightSM {
protected:
    void InitState() override;
    void InitTransition() override;
};
class DeputySM : public PetSM {};

}
