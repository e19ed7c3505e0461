#pragma once
#include "base/Fields.h"
#include "engine/objects/Behaviour.h"

namespace Orvane {

// Places a camera so that it looks at this object. An editor that changes the values calls OnValidate.
class CameraPreview : public Behaviour {
public:
    Ref<Transform> camera;    // null: the main camera
    Ref<Transform> target;
    Vector3 offset;                        // offset of the point that the camera looks at
    float yawAngle = 0, pitchAngle = 0;    // degrees
    float height = 0;                      // height of the camera above that point

    void OnValidate();

    FIELDS(CameraPreview, camera, target, offset, yawAngle, pitchAngle, height)
};

}
