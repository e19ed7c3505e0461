#pragma once
#include <initializer_list>

#include "core/StateMachine.h"
#include "data/EntityDefine.h"

namespace Orvane {

class EntityData;

// Base of the entities' states: which parameters (StateParam) change when a state begins and ends. The entity itself
// plays the motion. The state Stand is in IdleState.h.
class ActionState : public BaseState {
public:
    void EnterState(StateMachine&) override {}
    void LeaveState(StateMachine&) override {}
    void Excute(StateMachine&) override {}

protected:
    using BaseState::BaseState;
    static EntityData* Data(const StateMachine& fsm);    // null if the entity has no data
    static void Set(StateMachine& fsm, std::initializer_list<int32_t> params, bool value);
    static void ClearHit(StateMachine& fsm);    // resets the parameters of staggering, falling and rolling
    static void StopFight(const StateMachine& fsm);
    static void ResumeStick(const StateMachine& fsm);    // the hero walks on if the joystick is held
    // Sets `param` to false if no buff has this BuffEffectType any more.
    static void ClearWithoutEffect(StateMachine& fsm, int32_t param, int32_t buffEffect);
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

struct KnockedState : ActionState {    // knocked into the air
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
struct StunState : ActionState {    // lasts as long as a buff stuns the entity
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
