#include "engine/motion/AnimationState.h"

namespace Orvane {

WrapMode AnimationState::wrap() const {
    if (wrapMode != WrapMode::Default) return wrapMode;
    return clip && clip->wrapMode != WrapMode::Default ? clip->wrapMode : WrapMode::Once;
}

float AnimationState::shownTime() const {
    float length = this->length();
    if (!(length > 0) || !std::isfinite(time)) return 0;
    WrapMode wrap = this->wrap();
    if (wrap == WrapMode::Once || wrap == WrapMode::ClampForever) return std::clamp(time, 0.0f, length);
    float period = wrap == WrapMode::PingPong ? length * 2 : length;
    float rest = std::fmod(time, period);
    if (rest < 0) rest += period;
    return rest > length ? period - rest : rest;
}

bool AnimationState::HasEnded() const {
    return wrap() == WrapMode::Once && (speed < 0 ? time <= 0 : speed > 0 && time >= length());
}

}
