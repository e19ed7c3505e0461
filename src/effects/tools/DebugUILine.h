#pragma once
#include "engine/objects/Behaviour.h"

namespace Orvane {

// Draws the outlines of widgets that pointers can hit, and of texts with markup.
class DebugUILine : public Behaviour {
public:
    void DrawOutlines();    // draws them in the next frame; an editor calls it
};

}
