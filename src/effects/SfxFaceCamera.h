#pragma once
#include "base/Fields.h"
#include "engine/objects/Behaviour.h"

namespace Orvane {

// Turns one side of its object to the main camera.
class SfxFaceCamera : public Behaviour {
public:
    enum class NormalDir : int32_t { PositiveX, PositiveY, PositiveZ, NegativeX, NegativeY, NegativeZ };
    NormalDir normalDir = NormalDir::PositiveZ;

    void OnUpdate() override;
    static Quaternion NormalDirRotation(NormalDir normalDir);    // the rotation that turns this axis forward

    FIELDS(SfxFaceCamera, normalDir)
};

}
