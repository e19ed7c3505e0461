#pragma once
#include "engine/objects/Behaviour.h"

namespace Orvane {

// Base of the behaviours that scenes and templates name in their sources.
class ScriptBehaviour : public Behaviour {
public:
    virtual void Loop() {}
    virtual void Breath() {}    // on each fixed step
    void OnUpdate() final { Loop(); }
    void OnFixedUpdate() final { Breath(); }
};

}
