#pragma once
#include "components/VxState.h"

namespace Orvane {

// The state machine of those who fight; each kind has its own, which adds to this. Nobody sets a state in normal play:
// parameters (StateParam) change, and from the current state the first way whose conditions hold is taken. Ways are
// tried in the order in which they are added.
class FightSM : public VxState {
protected:
    void InitState() override;
    void InitParam() override;
    void InitTransition() override;

    // Ways that many states have, in this order.
    void AddRun(int32_t source);
    void AddStagger(int32_t source);    // of who stands still
    void AddAttack(int32_t source);
    void AddHit(int32_t source);
};

}
