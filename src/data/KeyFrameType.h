#pragma once
#include <array>
#include <cstdint>

namespace Orvane {

// What happens at a moment of a motion.
enum class KeyFrameType : int32_t {
    CHECK_BOX,
    HIT_BOX,
    EFFECT,
    CAMERA_SHAKE,
    BULLET_TIME,
    WHITE_COVER,
    RADIAL_BLUR,
    ENDURE,
    INVINCIBLE,
    WEAPON_HIDE,
    BULLET,
    FLICK_COLOR,
    AUDIO,
    FACE_TARGET,
    OFFSET,
    RECORD_NEXT,
    HITBACK,
    TRIGGER_ACTION,
    NEXT_PART,
    COUTER_ENTER,
    COUTER_EXIT
};

// The arrays of a row that hold such moments, in the order in which they become key frames.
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
