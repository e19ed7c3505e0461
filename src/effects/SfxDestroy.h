#pragma once
#include "base/Fields.h"
#include "engine/objects/SceneObject.h"

namespace Orvane {

// Destroys its object `destoryTime` after it has started.
class SfxDestroy : public Behaviour {
public:
    float destoryTime = 0;    // seconds of game time; 0: it isn't destroyed

    void OnStart() override {
        if (destoryTime > 0) Destroy(&object(), destoryTime);
    }

    FIELDS(SfxDestroy, destoryTime)
};

}
