#pragma once
#include "engine/objects/Component.h"

namespace Orvane {

// On a canvas: while it is disabled, pointers don't meet the canvas's widgets. On a canvas without one they do.
class GraphicRaycaster final : public Component {};

}
