#include "entities/EntityStates.h"

#include "data/BuffData.h"
#include "data/EntityHandlers.h"
#include "data/HeroData.h"
#include "entities/StateParam.h"

namespace Orvane {

using P = StateParam;

EntityData* ActionState::Data(const StateMachine& fsm) { return fsm.blackboard.GetData<EntityData>(DataDefine::Root); }

void ActionState::Set(StateMachine& fsm, std::initializer_list<int32_t> params, bool value) {
    for (int32_t param : params) fsm.SetParamValue(param, value);
}

void ActionState::ClearHit(StateMachine& fsm) {
    Set(fsm, {P::PARAM_RIGIDITY, P::PARAM_RIGIDITY_SLIGHT, P::PARAM_FLY, P::PARAM_FLOAT, P::PARAM_ROLL}, false);
}

void ActionState::StopFight(const StateMachine& fsm) {
    Ref<FightData> fighter = FighterOf(Data(fsm));
    if (fighter) fighter->moveHandler->StopMove();
    if (fighter) fighter->skillHandler->StopAttack();
}

void ActionState::ResumeStick(const StateMachine& fsm) {
    auto* hero = dynamic_cast<HeroData*>(Data(fsm));
    if (hero && hero->stickData->IsHaveDir()) hero->stickData->DirtyData();
}

void ActionState::ClearWithoutEffect(StateMachine& fsm, int32_t param, int32_t buffEffect) {
    FightData* fighter = FighterOf(Data(fsm));
    if (fighter && !fighter->buffData->IsHaveEffect(buffEffect)) fsm.SetParamValue(param, false);
}

void RunState::EnterState(StateMachine& fsm) { Set(fsm, {P::PARAM_ATTACK}, false); }

void AttackState::EnterState(StateMachine& fsm) {
    Set(fsm, {P::PARAM_MOVE}, false);
    Set(fsm, {P::PARAM_NO_MOVE}, true);
}
void AttackState::LeaveState(StateMachine& fsm) { Set(fsm, {P::PARAM_NO_MOVE}, false); }

void KnockedState::EnterState(StateMachine& fsm) {
    StopFight(fsm);
    Set(fsm, {P::PARAM_NO_MOVE}, true);
}
void KnockedState::LeaveState(StateMachine& fsm) {
    Set(fsm, {P::PARAM_NO_MOVE}, false);
    ClearHit(fsm);
}

void ClimbupState::EnterState(StateMachine& fsm) {
    Set(fsm, {P::PARAM_NO_MOVE}, true);
    ClearHit(fsm);
}
void ClimbupState::LeaveState(StateMachine& fsm) {
    Set(fsm, {P::PARAM_NO_MOVE}, false);
    ResumeStick(fsm);
}

void StunState::EnterState(StateMachine& fsm) {
    StopFight(fsm);
    Set(fsm, {P::PARAM_NO_MOVE, P::PARAM_STUN}, true);
}
void StunState::LeaveState(StateMachine& fsm) {
    Set(fsm, {P::PARAM_NO_MOVE}, false);    // first, since ResumeStick moves the hero only while PARAM_NO_MOVE is off
    ClearHit(fsm);
    ResumeStick(fsm);
}
void StunState::Excute(StateMachine& fsm) { ClearWithoutEffect(fsm, P::PARAM_STUN, BuffEffectType::Stun); }

void FrozenState::EnterState(StateMachine& fsm) {
    StopFight(fsm);
    Set(fsm, {P::PARAM_NO_MOVE, P::PARAM_FROZEN}, true);
}
void FrozenState::LeaveState(StateMachine& fsm) {
    Set(fsm, {P::PARAM_NO_MOVE}, false);
    ResumeStick(fsm);
}
void FrozenState::Excute(StateMachine& fsm) { ClearWithoutEffect(fsm, P::PARAM_FROZEN, BuffEffectType::Frozen); }

void SprintState::EnterState(StateMachine& fsm) {
    Set(fsm, {P::PARAM_ATTACK}, false);
    Set(fsm, {P::PARAM_NO_MOVE}, true);
}
void SprintState::LeaveState(StateMachine& fsm) {
    Set(fsm, {P::PARAM_NO_MOVE}, false);
    ClearHit(fsm);
    ResumeStick(fsm);
}

void ShowState::LeaveState(StateMachine& fsm) { Set(fsm, {P::PARAM_SHOW}, false); }
void MeditationState::EnterState(StateMachine& fsm) { Set(fsm, {P::PARAM_NO_MOVE}, true); }
void EmojiState::LeaveState(StateMachine& fsm) { Set(fsm, {P::PARAM_EMOJI}, false); }
void JumpState::LeaveState(StateMachine& fsm) {
    Set(fsm, {P::PARAM_NO_MOVE}, false);
    ResumeStick(fsm);
}
void DanceState::EnterState(StateMachine& fsm) { Set(fsm, {P::PARAM_NO_MOVE}, true); }
void ThroneState::LeaveState(StateMachine& fsm) { Set(fsm, {P::PARAM_THRONE}, false); }

}
