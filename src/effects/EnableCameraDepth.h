#pragma once
#include "engine/drawing/Camera.h"
#include "engine/objects/SceneObject.h"

namespace Orvane {

// Lets shaders read the depth of what its camera has drawn.
class EnableCameraDepth : public Behaviour {
public:
    void OnStart() override {
        if (auto* camera = object().GetComponent<Camera>()) camera->depthTexture = true;
    }
};

}
