#pragma once
#include <initializer_list>

#include "core/StateMachine.h"
#include "data/EntityDefine.h"

namespace Orvane {

class EntityData;

// A state of an entity: what it does to the machine's parameters (StateParam), and to who is in it, when it begins and
// ends. The entity itself plays its motion. IdleState.h has the one in which it stands.
class ActionState : public BaseState {
public:
    void EnterState(StateMachine&) override {}
    void LeaveState(StateMachine&) override {}
    void Excute(StateMachine&) override {}

protected:
    using BaseState::BaseState;
    static EntityData* Data(const StateMachine& fsm);    // null when there is none
    static void Set(StateMachine& fsm, std::initializer_list<int32_t> params, bool value);
    static void ClearHit(StateMachine& fsm);    // the staggers, falls and rolls that were asked for
    static void StopFight(const StateMachine& fsm);
    static void ResumeStick(const StateMachine& fsm);    // the hero goes where the joystick points
    static void ClearWithoutEffect(StateMachine& fsm, int32_t param, int32_t buffEffect);    // a BuffEffectType
};

struct RunState : ActionState {
    RunState() : ActionState(EntityState::Run) {}
    void EnterState(StateMachine& fsm) override;
};
struct AttackState : ActionState {
    AttackState() : ActionState(EntityState::Skill) {}
    void EnterState(StateMachine& fsm) override;
    void LeaveState(StateMachine& fsm) override;
};
struct RigidityState : ActionState {
    RigidityState() : ActionState(EntityState::Rigidity) {}
    void LeaveState(StateMachine& fsm) override { ClearHit(fsm); }
};
struct RigiditySlightState : ActionState {
    RigiditySlightState() : ActionState(EntityState::RigiditySlight) {}
    void LeaveState(StateMachine& fsm) override { ClearHit(fsm); }
};

struct KnockedState : ActionState {    // thrown into the air
    using ActionState::ActionState;
    void EnterState(StateMachine& fsm) override;
    void LeaveState(StateMachine& fsm) override;
};
struct FloatState : KnockedState {
    FloatState() : KnockedState(EntityState::Float) {}
};
struct FlyState : KnockedState {
    FlyState() : KnockedState(EntityState::Fly) {}
};
struct FloorDownState : ActionState {
    FloorDownState() : ActionState(EntityState::FloorDown) {}
    void EnterState(StateMachine& fsm) override { ClearHit(fsm); }
};
struct ClimbupState : ActionState {
    ClimbupState() : ActionState(EntityState::Climbup) {}
    void EnterState(StateMachine& fsm) override;
    void LeaveState(StateMachine& fsm) override;
};
struct DieState : ActionState {
    DieState() : ActionState(EntityState::Die) {}
    void EnterState(StateMachine& fsm) override { StopFight(fsm); }
};
struct StunState : ActionState {    // as long as a buff stuns
    StunState() : ActionState(EntityState::Stun) {}
    void EnterState(StateMachine& fsm) override;
    void LeaveState(StateMachine& fsm) override;
    void Excute(StateMachine& fsm) override;
};
struct FrozenState : ActionState {
    FrozenState() : ActionState(EntityState::Frozen) {}
    void EnterState(StateMachine& fsm) override;
    void LeaveState(StateMachine& fsm) override;
    void Excute(StateMachine& fsm) override;
};
struct SprintState : ActionState {
    SprintState() : ActionState(EntityState::Sprint) {}
    void EnterState(StateMachine& fsm) override;
    void LeaveState(StateMachine& fsm) override;
};

struct AppearState : ActionState {
    AppearState() : ActionState(EntityState::Appear) {}
};
struct ShowState : ActionState {
    ShowState() : ActionState(EntityState::Show) {}
    void LeaveState(StateMachine& fsm) override;
};
struct DisappearState : ActionState {
    DisappearState() : ActionState(EntityState::DisAppear) {}
};

struct CollectState : ActionState {
    CollectState() : ActionState(EntityState::Collect) {}
};
struct MeditationState : ActionState {
    MeditationState() : ActionState(EntityState::Meditation) {}
    void EnterState(StateMachine& fsm) override;
};
struct EmojiState : ActionState {
    EmojiState() : ActionState(EntityState::Emoji) {}
    void LeaveState(StateMachine& fsm) override;
};
struct JumpState : ActionState {
    JumpState() : ActionState(EntityState::Jump) {}
    void LeaveState(StateMachine& fsm) override;
};
struct DanceState : ActionState {
    DanceState() : ActionState(EntityState::Dance) {}
    void EnterState(StateMachine& fsm) override;
};
struct ThroneState : ActionState {
    ThroneState() : ActionState(EntityState::Throne) {}
    void LeaveState(StateMachine& fsm) override;
};

}
