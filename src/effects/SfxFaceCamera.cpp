#include "effects/SfxFaceCamera.h"

#include "engine/drawing/Camera.h"
#include "engine/objects/Transform.h"

namespace Orvane {

void SfxFaceCamera::OnUpdate() {
    Camera* camera = Camera::main();
    if (!camera) return;
    Vector3 way = camera->transform().position() - transform().position();
    transform().set_rotation(LookRotation(way) * NormalDirRotation(normalDir));
}

Quaternion SfxFaceCamera::NormalDirRotation(NormalDir normalDir) {
    switch (normalDir) {
        case NormalDir::PositiveX: return FromTo(RIGHT, FORWARD);
        case NormalDir::PositiveY: return FromTo(UP, FORWARD);
        case NormalDir::NegativeX: return FromTo(-RIGHT, FORWARD);
        case NormalDir::NegativeY: return FromTo(-UP, FORWARD);
        // About the vertical axis, so that it isn't upside down.
        case NormalDir::NegativeZ: return AngleAxis(180, UP);
        default: return {};
    }
}

}
