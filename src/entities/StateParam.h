#pragma once
#include <cstdint>

namespace Orvane {

// The parameters of the entities' state machines: from 101 bool, from 201 int64_t, from 301 functions that return bool.
struct StateParam {
    enum : int32_t {
        PARAM_MOVE = 101,           // a move was asked for or is in progress
        PARAM_NO_MOVE = 102,        // moving is forbidden
        PARAM_MOTION_DONE = 103,    // the motion has ended or was broken off
        PARAM_ROLL = 105,           // a roll was asked for
        PARAM_ATTACK = 106,         // a skill is being cast
        PARAM_SHOW = 107,           // the entity is to play its show motion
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
        PARAM_CHECK_DIE = 301,     // bool(): whether it dies now
        PARAM_CHECK_STUN = 302,    // bool(): whether a buff stuns it
        PARAM_CHECK_FROZEN = 303
    };
};

}
