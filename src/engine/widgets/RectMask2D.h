#pragma once
#include "engine/objects/Component.h"

namespace Orvane {

// Cuts the widgets below its object off at its rectangle, for drawing and for pointers. It costs no draw of its own.
// The rectangle has to stand upright on its canvas.
class RectMask2D final : public Component {
protected:
    void OnActiveChanged() override;
};

}
