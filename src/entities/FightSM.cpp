#include "entities/FightSM.h"

#include "data/EntityDefine.h"
#include "entities/EntityStates.h"
#include "entities/IdleState.h"
#include "entities/StateCondition.h"

namespace Orvane {

using S = EntityState;
using C = StateCondition;

void FightSM::InitState() {
    AddState(Make<IdleState>());
    AddState(Make<AttackState>());
    AddState(Make<ClimbupState>());
    AddState(Make<DieState>());
    AddState(Make<SprintState>());
    AddState(Make<FloatState>());
    AddState(Make<FloorDownState>());
    AddState(Make<FlyState>());
    AddState(Make<RigiditySlightState>());
    AddState(Make<RigidityState>());
    AddState(Make<RunState>());
    AddState(Make<StunState>());
    AddState(Make<FrozenState>());
    AddState(Make<ShowState>());
    AddState(Make<ThroneState>());
}

void FightSM::InitParam() {
    using P = StateParam;
    for (int32_t param : {P::PARAM_MOVE, P::PARAM_NO_MOVE, P::PARAM_MOTION_DONE, P::PARAM_ROLL, P::PARAM_ATTACK,
                          P::PARAM_SHOW, P::PARAM_THRONE, P::PARAM_FLOAT, P::PARAM_FLY, P::PARAM_RIGIDITY,
                          P::PARAM_RIGIDITY_SLIGHT, P::PARAM_STUN, P::PARAM_FROZEN})
        AddParam(param, ParamType::Boolean);
    for (int32_t param : {P::PARAM_CHECK_DIE, P::PARAM_CHECK_STUN, P::PARAM_CHECK_FROZEN})
        AddParam(param, ParamType::Func);
    AddParam(P::PARAM_HP, ParamType::Long);
}

void FightSM::AddRun(int32_t source) { TransitionTo(source, S::Run, {C::COND_MOVE, C::COND_CAN_MOVE}); }

void FightSM::AddStagger(int32_t source) {
    TransitionTo(source, S::Rigidity, {C::COND_RIGIDITY, C::COND_STOP});
    TransitionTo(source, S::RigiditySlight, {C::COND_RIGIDITY_SLIGHT, C::COND_STOP});
}

void FightSM::AddAttack(int32_t source) {
    TransitionTo(source, S::Sprint, {C::COND_ROLL});
    TransitionTo(source, S::Skill, {C::COND_ATTACK});
}

void FightSM::AddHit(int32_t source) {
    TransitionTo(source, S::Float, {C::COND_FLOAT});
    TransitionTo(source, S::Fly, {C::COND_FLY});
    TransitionTo(source, S::Stun, {C::COND_CHECKSTUN_FUNC});
    TransitionTo(source, S::Frozen, {C::COND_CHECKFROZEN_FUNC});
}

void FightSM::InitTransition() {
    for (int32_t source : {S::Stand, S::Skill, S::Sprint, S::Show, S::Run, S::Rigidity, S::RigiditySlight, S::Stun,
                           S::Frozen, S::Climbup})
        TransitionTo(source, S::Die, {C::COND_DIE, C::COND_CHECKDIE_FUNC});

    AddRun(S::Stand);
    TransitionTo(S::Stand, S::Show, {C::COND_SHOW});
    TransitionTo(S::Stand, S::Throne, {C::COND_THRONE});
    AddStagger(S::Stand);
    AddAttack(S::Stand);
    AddHit(S::Stand);

    TransitionTo(S::Run, S::Stand, {C::COND_STOP});    // skills begin in the state Stand
    AddHit(S::Run);

    TransitionTo(S::Skill, S::Stand, {C::COND_ATTACK_END});
    TransitionTo(S::Skill, S::Sprint, {C::COND_ROLL});
    AddRun(S::Skill);
    AddHit(S::Skill);

    for (int32_t source : {S::Rigidity, S::RigiditySlight}) {
        TransitionTo(source, S::Stand, {C::COND_MOTION_DONE});
        AddRun(source);
        AddAttack(source);
        AddHit(source);
    }

    TransitionTo(S::Float, S::FloorDown, {C::COND_MOTION_DONE});
    TransitionTo(S::Float, S::Fly, {C::COND_FLY});
    TransitionTo(S::Fly, S::FloorDown, {C::COND_MOTION_DONE});
    TransitionTo(S::FloorDown, S::Climbup, {C::COND_MOTION_DONE, C::COND_LIVE});
    AddHit(S::FloorDown);
    TransitionTo(S::Climbup, S::Stand, {C::COND_MOTION_DONE});
    AddHit(S::Climbup);
    TransitionTo(S::Die, S::Climbup, {C::COND_LIVE});

    TransitionTo(S::Stun, S::Stand, {C::COND_STUN_OVER});
    TransitionTo(S::Stun, S::Float, {C::COND_FLOAT});
    TransitionTo(S::Stun, S::Fly, {C::COND_FLY});
    TransitionTo(S::Frozen, S::Stand, {C::COND_FROZEN_OVER});
    TransitionTo(S::Sprint, S::Stand, {C::COND_MOTION_DONE});
    TransitionTo(S::Sprint, S::Fly, {C::COND_FLY});

    AddRun(S::Show);
    TransitionTo(S::Show, S::Stand, {C::COND_MOTION_DONE});
    AddRun(S::Throne);
    for (int32_t source : {S::Show, S::Throne}) {
        AddStagger(source);
        AddAttack(source);
        AddHit(source);
    }
}

}
