#pragma once
#include "entities/EntityStates.h"

namespace Orvane {

// The state in which the entity stands. From time to time it plays a show motion, or sits down on its throne.
class IdleState : public ActionState {
public:
    IdleState() : ActionState(EntityState::Stand) {}
    void Init(StateMachine& fsm) override;
    void EnterState(StateMachine& fsm) override;
    void Excute(StateMachine& fsm) override;

    bool CheckStandTime();    // true if it has stood long enough; the time then starts again
    void CheckShow(StateMachine& fsm);
    void CheckShowOrThrone(StateMachine& fsm);

private:
    bool IsShowDue() const;    // it has stood long enough
    bool DrawShow();    // true if the interval is over and the random number allows it; the interval then starts again

    float mShowInterval = 10;    // seconds
    int32_t mShowPro = -1;       // chance in percent; 0 or less: never
    double mStandTime = 0;       // time at which the state began or CheckStandTime was true last
};

}
