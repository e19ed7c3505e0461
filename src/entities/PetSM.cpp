#include "entities/PetSM.h"

#include "data/EntityDefine.h"
#include "entities/EntityStates.h"
#include "entities/StateCondition.h"

namespace Orvane {

void PetSM::InitState() {
    FightSM::InitState();
    AddState(Make<AppearState>());
    AddState(Make<DisappearState>());
}

void PetSM::InitTransition() {
    using S = EntityState;
    using C = StateCondition;
    FightSM::InitTransition();
    TransitionTo(S::Appear, S::Stand, {C::COND_MOTION_DONE});
    TransitionTo(S::Appear, S::Rigidity, {C::COND_RIGIDITY});
    TransitionTo(S::Appear, S::RigiditySlight, {C::COND_RIGIDITY_SLIGHT});
    AddHit(S::Appear);
    TransitionTo(S::FloorDown, S::DisAppear, {C::COND_MOTION_DONE, C::COND_DIE, C::COND_CHECKDIE_FUNC});
    TransitionTo(S::Die, S::DisAppear, {C::COND_MOTION_DONE});
}

}
