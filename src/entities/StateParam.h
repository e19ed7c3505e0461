#pragma once
#include <cstdint>

namespace Orvane {

// The parameters of the entities' state machines. Those of each hundred have one type: bool, int64_t, function.
struct StateParam {
    enum : int32_t {
        PARAM_MOVE = 101,           // a move was asked for or is under way
        PARAM_NO_MOVE = 102,        // moving is forbidden
        PARAM_MOTION_DONE = 103,    // the motion has ended or was cut short
        PARAM_ROLL = 105,           // a roll was asked for
        PARAM_ATTACK = 106,         // a skill is under way
        PARAM_SHOW = 107,           // a motion of an idle entity is to be shown
        PARAM_COLLECT = 108,
        PARAM_MEDIT = 109,
        PARAM_EMOJI = 110,
        PARAM_JUMP = 111,
        PARAM_FLOAT = 112,       // knocked into the air
        PARAM_FLY = 113,         // knocked away
        PARAM_RIGIDITY = 114,    // staggers heavily
        PARAM_RIGIDITY_SLIGHT = 115,
        PARAM_STUN = 116,
        PARAM_FROZEN = 117,
        PARAM_DANCEID = 118,
        PARAM_THRONE = 119,        // sits on its throne
        PARAM_HP = 201,            // hit points
        PARAM_CHECK_DIE = 301,     // whether it dies now
        PARAM_CHECK_STUN = 302,    // do its buffs stun it?
        PARAM_CHECK_FROZEN = 303
    };
};

}
