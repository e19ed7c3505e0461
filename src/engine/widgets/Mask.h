#pragma once
#include "engine/objects/Component.h"

namespace Orvane {

// Widgets below its object show only where the graphic of the object does, and pointers meet them only within its
// rectangle. Up to eight masks may lie within one another; materials of one's own need the stencil line of "Orvane/UI".
class Mask final : public Component {
public:
    bool showMaskGraphic = true;    // off: the graphic only cuts, and isn't seen

    template <class F> static void Fields(F& field) { field("showMaskGraphic", &Mask::showMaskGraphic); }

protected:
    void OnActiveChanged() override;
};

}
