#include "entities/PlayerSM.h"

#include "data/EntityDefine.h"
#include "entities/EntityStates.h"
#include "entities/StateCondition.h"

namespace Orvane {

void PlayerSM::InitState() {
    FightSM::InitState();
    AddState(Make<CollectState>());
    AddState(Make<MeditationState>());
    AddState(Make<EmojiState>());
    AddState(Make<JumpState>());
    AddState(Make<DanceState>());
}

void PlayerSM::InitParam() {
    using P = StateParam;
    FightSM::InitParam();
    for (int32_t param : {P::PARAM_COLLECT, P::PARAM_MEDIT, P::PARAM_EMOJI, P::PARAM_JUMP, P::PARAM_DANCEID})
        AddParam(param, ParamType::Boolean);
}

void PlayerSM::InitTransition() {
    using S = EntityState;
    using C = StateCondition;
    for (int32_t source : {S::Stand, S::Show}) {
        TransitionTo(source, S::Collect, {C::COND_COLLECT});
        TransitionTo(source, S::Jump, {C::COND_JUMP});
        TransitionTo(source, S::Meditation, {C::COND_MEDIT});
        TransitionTo(source, S::Dance, {C::COND_DANCEID});
        TransitionTo(source, S::Emoji, {C::COND_EMOJI});
    }
    TransitionTo(S::Run, S::Jump, {C::COND_JUMP});
    TransitionTo(S::FloorDown, S::Die, {C::COND_MOTION_DONE, C::COND_DIE, C::COND_CHECKDIE_FUNC});
    TransitionTo(S::Collect, S::Stand, {C::COND_COLLECT_OVER});
    TransitionTo(S::Meditation, S::Stand, {C::COND_MEDIT_OVER});
    TransitionTo(S::Jump, S::Stand, {C::COND_JUMP_OVER, C::COND_MOTION_DONE});
    TransitionTo(S::Dance, S::Stand, {C::COND_DANCEID_OVER});

    AddRun(S::Emoji);
    AddStagger(S::Emoji);
    TransitionTo(S::Emoji, S::Collect, {C::COND_COLLECT});
    TransitionTo(S::Emoji, S::Meditation, {C::COND_MEDIT});
    AddAttack(S::Emoji);
    AddHit(S::Emoji);
    FightSM::InitTransition();
}

}
