#pragma once
#include "base/Fields.h"
#include "engine/objects/SceneObject.h"

namespace Orvane {

// Hides its object when it starts, and shows it after `delayTime`.
class SfxDelay : public Behaviour {
public:
    float delayTime = 0;    // seconds of game time; 0: it isn't hidden

    void OnStart() override {
        if (delayTime <= 0) return;
        object().SetActive(false);
        Invoke(Bind<&SfxDelay::Active>(this), delayTime);
    }
    void Active() { object().SetActive(true); }

    FIELDS(SfxDelay, delayTime)
};

}
