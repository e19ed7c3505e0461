#include "entities/NpcSM.h"

#include "data/EntityDefine.h"
#include "entities/EntityStates.h"
#include "entities/IdleState.h"
#include "entities/StateCondition.h"

namespace Orvane {

void NpcSM::InitState() {
    AddState(Make<AppearState>());
    AddState(Make<IdleState>());
    AddState(Make<RunState>());
    AddState(Make<ShowState>());
}

void NpcSM::InitParam() {
    using P = StateParam;
    for (int32_t param : {P::PARAM_SHOW, P::PARAM_MOVE, P::PARAM_NO_MOVE, P::PARAM_MOTION_DONE})
        AddParam(param, ParamType::Boolean);
}

void NpcSM::InitTransition() {
    using S = EntityState;
    using C = StateCondition;
    TransitionTo(S::Appear, S::Stand, {C::COND_MOTION_DONE});
    TransitionTo(S::Stand, S::Run, {C::COND_MOVE, C::COND_CAN_MOVE});
    TransitionTo(S::Stand, S::Show, {C::COND_SHOW});
    TransitionTo(S::Run, S::Stand, {C::COND_STOP});
    TransitionTo(S::Show, S::Stand, {C::COND_MOTION_DONE});
}

}
