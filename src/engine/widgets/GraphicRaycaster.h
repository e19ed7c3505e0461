#pragma once
#include "engine/objects/Component.h"

namespace Orvane {

// On a canvas: while it is switched off, pointers don't meet the widgets. A canvas without one is met.
class GraphicRaycaster final : public Component {};

}
