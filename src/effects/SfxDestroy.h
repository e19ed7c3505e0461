#pragma once
#include "base/Fields.h"
#include "engine/SceneObject.h"

namespace Orvane {

// Its object goes some time after it has started.
class SfxDestroy : public Behaviour {
public:
    float destoryTime = 0;    // seconds of game time; 0: it stays

    void OnStart() override {
        if (destoryTime > 0) Destroy(&object(), destoryTime);
    }

    FIELDS(SfxDestroy, destoryTime)
};

}
