#pragma once
#include "core/Condition.h"
#include "entities/StateParam.h"

namespace Orvane {

// The conditions of the transitions in the entities' state machines.
struct StateCondition {
    static Condition Is(int32_t param, bool value) { return {param, value, ConditionType::Equals}; }
    // False if the parameter has no function.
    static Condition Holds(int32_t param) { return {param, {}, ConditionType::Func}; }

    static inline const Condition COND_MOVE = Is(StateParam::PARAM_MOVE, true);
    static inline const Condition COND_STOP = Is(StateParam::PARAM_MOVE, false);
    static inline const Condition COND_CAN_MOVE = Is(StateParam::PARAM_NO_MOVE, false);
    static inline const Condition COND_MOTION_DONE = Is(StateParam::PARAM_MOTION_DONE, true);
    static inline const Condition COND_SHOW = Is(StateParam::PARAM_SHOW, true);
    static inline const Condition COND_THRONE = Is(StateParam::PARAM_THRONE, true);

    static inline const Condition COND_DIE{StateParam::PARAM_HP, 0, ConditionType::LessEquals};
    static inline const Condition COND_LIVE{StateParam::PARAM_HP, 0, ConditionType::Greater};
    static inline const Condition COND_CHECKDIE_FUNC = Holds(StateParam::PARAM_CHECK_DIE);
    static inline const Condition COND_CHECKSTUN_FUNC = Holds(StateParam::PARAM_CHECK_STUN);
    static inline const Condition COND_CHECKFROZEN_FUNC = Holds(StateParam::PARAM_CHECK_FROZEN);
    static inline const Condition COND_STUN_OVER = Is(StateParam::PARAM_STUN, false);
    static inline const Condition COND_FROZEN_OVER = Is(StateParam::PARAM_FROZEN, false);

    static inline const Condition COND_ROLL = Is(StateParam::PARAM_ROLL, true);
    static inline const Condition COND_ATTACK = Is(StateParam::PARAM_ATTACK, true);
    static inline const Condition COND_ATTACK_END = Is(StateParam::PARAM_ATTACK, false);
    static inline const Condition COND_FLOAT = Is(StateParam::PARAM_FLOAT, true);
    static inline const Condition COND_FLY = Is(StateParam::PARAM_FLY, true);
    static inline const Condition COND_RIGIDITY = Is(StateParam::PARAM_RIGIDITY, true);
    static inline const Condition COND_RIGIDITY_SLIGHT = Is(StateParam::PARAM_RIGIDITY_SLIGHT, true);

    static inline const Condition COND_COLLECT = Is(StateParam::PARAM_COLLECT, true);
    static inline const Condition COND_COLLECT_OVER = Is(StateParam::PARAM_COLLECT, false);
    static inline const Condition COND_MEDIT = Is(StateParam::PARAM_MEDIT, true);
    static inline const Condition COND_MEDIT_OVER = Is(StateParam::PARAM_MEDIT, false);
    static inline const Condition COND_EMOJI = Is(StateParam::PARAM_EMOJI, true);
    static inline const Condition COND_JUMP = Is(StateParam::PARAM_JUMP, true);
    static inline const Condition COND_JUMP_OVER = Is(StateParam::PARAM_JUMP, false);
    static inline const Condition COND_DANCEID = Is(StateParam::PARAM_DANCEID, true);
    static inline const Condition COND_DANCEID_OVER = Is(StateParam::PARAM_DANCEID, false);
};

}
