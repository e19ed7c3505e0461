#pragma once
#include "entities/FightSM.h"

namespace Orvane {

// The state machine of pets, and of deputies: like monsters they come and go, but rather get up than disappear.
class PetSM : public FightSM {
protected:
    void InitState() override;
    void InitTransition() override;
};
class DeputySM : public PetSM {};

}
