#pragma once
#include <cstdint>

namespace Orvane {

// The events on the bus of one entity (VxListener), each with its argument types: a listener with other types isn't
// called. "list" is a ValueList.
struct ComEvent {
    enum : int32_t {
        MODEL_CHANGE_EVENT = 1,       // list: the new model object, set up and still hidden
        MODEL_CREATED_EVENT = 2,      // list: the new model object, before it is set up
        MODEL_RENDER_EVENT = 3,       // int64 0: the model has new renderers
        MODEL_VISIBLE_EVENT = 4,      // int64: 1 shown, 0 hidden
        LOAD_COMPLETE = 5,            // string: path of a resource that was missing and has been downloaded
        LOAD_NO_EXIST_ERROR = 6,      // unused
        LOAD_NULL_ERROR = 7,          // int64 0: a model could not be loaded
        LOAD_RIDE_COMPLETE = 8,       // int64: MagicType of the mount that is shown now
        UNLOAD_RIDE = 9,              // int64 0: the mount's object is no longer part of the model
        MOTION_LOAD_COMPELTE = 10,    // int64 1: loading the model's motions has ended, also if it failed
        MOTION_KEY_EVENT = 11,    // int64 and int32: KeyFrameType, and the key's index in its list of the action's row
        MOTION_BREAK_EVENT = 12,    // string: the motion that was broken off
        // String: the motion that has ended; a looping one posts it after each play-through.
        MOTION_PLAY_END_EVENT = 13,
        MOTION_EFFECT_MOTION = 14,    // int64 and string: effect id and the name of the skill's motion
        STATE_CHANGE_EVENT = 15,      // int64: the state entered (EntityState)
        PARAM_CHANGE_EVENT = 16,      // unused
        MOVE_POINT_END_EVENT = 17,    // int64 0: the target point is reached; posted in each frame until StopMove
        // Int64 0: a move along a direction has reached its end; posted in each frame until StopMove.
        MOVE_DIR_END_EVENT = 18,
        MOVE_ANGLE_CHANGE_EVENT = 19,        // unused
        ATTACK_READY_EVENT = 20,             // int64: the skill that can be played now
        ATTACK_OVER_EVENT = 21,              // int64 0: the skill has ended
        ATTACK_HIT_BACK_EVENT = 22,          // int64: the skill that the player asked for during the last one
        ATTACK_USE_NEXT_EVENT = 23,          // int64: the skill's "nextPartSkill"
        ATTACK_TRIGGER_ACTION = 24,          // int64 0
        ATTACK_CD_EVENT = 25,                // int64 and int32: skill id; 1 a cooldown starts, 0 it ends
        TRACK_ON_FORWARD = 26,               // list: the arguments of BasePath's event OnForward
        EFFECT_CREATE_EVENT = 27,            // int32, int64 and int32: hit effect id, id of the hitter, 1
        SPECIAL_EFFECT_CREATE_EVENT = 28,    // list: SpecialEffect, id of the hitter, then the values of that kind
        BEHIT_BOX_UPDATE_EVENT = 29,         // int64 0: the box in which the entity can be hit has changed
        FADED_EVENT = 30,                    // int64 0: the death fade has ended
        LOAD_Throne_COMPLETE = 31,           // int64 0: the throne is shown
        MODEL_RELEASE_EVENT = 32,            // int64 0: the model object is about to go back to the cache
        // List: the object of a throne or further mount that is about to go back to the cache.
        ATTACHED_RELEASE_EVENT = 33,
        MATERIALS_READ_EVENT = 34    // int64 0: the model shows its own materials again, so its look has to be set anew
    };
};

}
