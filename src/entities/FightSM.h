#pragma once
#include "components/VxState.h"

namespace Orvane {

// The state machine of entities that fight; each kind has a subclass that adds to it. In normal play no code sets a
// state: parameters (StateParam) change, and the current state's first transition whose conditions hold is taken.
// Transitions are tried in the order in which they were added.
class FightSM : public VxState {
protected:
    void InitState() override;
    void InitParam() override;
    void InitTransition() override;

    // Transitions that many states have, in this order.
    void AddRun(int32_t source);
    void AddStagger(int32_t source);    // staggering, only for states in which it stands
    void AddAttack(int32_t source);
    void AddHit(int32_t source);
};

}
