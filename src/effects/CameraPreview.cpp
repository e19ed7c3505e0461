#include "effects/CameraPreview.h"

#include <cmath>

#include "engine/drawing/Camera.h"
#include "engine/objects/Transform.h"

namespace Orvane {

void CameraPreview::OnValidate() {
    target = &transform();
    if (!camera && Camera::main()) camera = &Camera::main()->transform();
    if (!camera) return;
    if (std::abs(pitchAngle) < 1) pitchAngle = pitchAngle < 0 ? -1 : 1;
    float pitch = pitchAngle / DEGREES, yaw = (yawAngle - 90) / DEGREES;
    float distance = std::hypot(height, height / std::tan(pitch));
    Vector3 way(std::cos(pitch) * std::cos(yaw), std::sin(pitch), std::cos(pitch) * std::sin(yaw));
    Vector3 point = target->position() + offset;
    camera->set_position(point + way * distance);
    camera->set_rotation(LookRotation(-way * distance));
}

}
