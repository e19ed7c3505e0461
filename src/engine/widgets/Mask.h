#pragma once
#include "engine/objects/Component.h"

namespace Orvane {

// Widgets below its object show only where the graphic of the object does, and pointers meet them only within its
// rectangle. Up to eight masks may lie within one another; materials of one's own need the stencil line of "Orvane/UI".
class Mask final : public Component {
public:
    bool showMaskGraphic() const { return mShowsGraphic; }    // off: the graphic only cuts, and isn't seen
    void set_showMaskGraphic(bool shows);

    template <class F> static void Fields(F& field) {
        field("showMaskGraphic", &Mask::showMaskGraphic, &Mask::set_showMaskGraphic);
    }

protected:
    void OnActiveChanged() override;

private:
    bool mShowsGraphic = true;
};

}
