#include "entities/MonsterSM.h"

#include "data/EntityDefine.h"
#include "entities/EntityStates.h"
#include "entities/StateCondition.h"

namespace Orvane {

void MonsterSM::InitState() {
    FightSM::InitState();
    AddState(Make<AppearState>());
    AddState(Make<DisappearState>());
}

void MonsterSM::InitTransition() {
    using S = EntityState;
    using C = StateCondition;
    TransitionTo(S::Appear, S::Stand, {C::COND_MOTION_DONE});
    AddRun(S::Appear);
    TransitionTo(S::Appear, S::Skill, {C::COND_ATTACK});
    TransitionTo(S::FloorDown, S::DisAppear, {C::COND_MOTION_DONE, C::COND_DIE, C::COND_CHECKDIE_FUNC});
    TransitionTo(S::Die, S::DisAppear, {C::COND_MOTION_DONE});
    FightSM::InitTransition();
}

}
