#pragma once
#include "engine/Behaviour.h"

namespace Orvane {

// Outlines the widgets that pointers meet, and texts with markup.
class DebugUILine : public Behaviour {
public:
    void DrawOutlines();    // for the next frame; an editor calls it
};

}
