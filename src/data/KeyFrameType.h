#pragma once
#include <array>
#include <cstdint>

namespace Orvane {

// Kinds of events in a motion, posted with MOTION_KEY_EVENT.
enum class KeyFrameType : int32_t {
    CHECK_BOX = 0,
    HIT_BOX = 1,
    EFFECT = 2,
    CAMERA_SHAKE = 3,
    BULLET_TIME = 4,
    WHITE_COVER = 5,
    RADIAL_BLUR = 6,
    ENDURE = 7,
    INVINCIBLE = 8,
    WEAPON_HIDE = 9,
    BULLET = 10,
    FLICK_COLOR = 11,
    AUDIO = 12,
    FACE_TARGET = 13,
    OFFSET = 14,
    RECORD_NEXT = 15,
    HITBACK = 16,
    TRIGGER_ACTION = 17,
    NEXT_PART = 18,
    COUTER_ENTER = 19,
    COUTER_EXIT = 20
};

// The arrays of a config row whose elements become key frames, in this order.
struct FrameArray {
    const char* name;
    KeyFrameType type;
};
inline constexpr std::array<FrameArray, 10> ACTION_FRAMES{{// table "frame_action"
                                                           {"checkBox", KeyFrameType::CHECK_BOX},
                                                           {"hitBox", KeyFrameType::HIT_BOX},
                                                           {"actionEffect", KeyFrameType::EFFECT},
                                                           {"screenVibration", KeyFrameType::CAMERA_SHAKE},
                                                           {"flickWhite", KeyFrameType::WHITE_COVER},
                                                           {"radialBlur", KeyFrameType::RADIAL_BLUR},
                                                           {"weaponHide", KeyFrameType::WEAPON_HIDE},
                                                           {"bullet", KeyFrameType::BULLET},
                                                           {"offset", KeyFrameType::OFFSET},
                                                           {"audios", KeyFrameType::AUDIO}}};
inline constexpr std::array<FrameArray, 6> BULLET_FRAMES{{// table "frame_bullet"
                                                          {"checkBox", KeyFrameType::CHECK_BOX},
                                                          {"hitBox", KeyFrameType::HIT_BOX},
                                                          {"screenVibration", KeyFrameType::CAMERA_SHAKE},
                                                          {"flickWhite", KeyFrameType::WHITE_COVER},
                                                          {"radialBlur", KeyFrameType::RADIAL_BLUR},
                                                          {"audios", KeyFrameType::AUDIO}}};

}
