#pragma once
#include "entities/EntityStates.h"

namespace Orvane {

// The entity stands. From time to time it shows a motion, or sits down on its throne.
class IdleState : public ActionState {
public:
    IdleState() : ActionState(EntityState::Stand) {}
    void Init(StateMachine& fsm) override;
    void EnterState(StateMachine& fsm) override;
    void Excute(StateMachine& fsm) override;

    bool CheckStandTime();    // it has stood long enough; then it begins anew
    void CheckShow(StateMachine& fsm);
    void CheckShowOrThrone(StateMachine& fsm);

private:
    bool DrawShow();    // the interval is over, and chance lets it show; the interval then begins anew

    float mShowInterval = 10;    // seconds
    int32_t mShowPro = -1;       // percent; 0 or less: never
    double mStandTime = 0;       // Time::now() when it came, or was last asked
};

}
