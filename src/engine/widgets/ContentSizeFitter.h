#pragma once
#include "engine/widgets/Layout.h"

namespace Orvane {

enum class FitMode : uint8_t { Unconstrained, MinSize, PreferredSize };

// Makes its rectangle as large as its grid or its graphic wants to be.
class ContentSizeFitter final : public Layout {
public:
    FitMode horizontalFit = FitMode::Unconstrained, verticalFit = FitMode::Unconstrained;

    void LayOut() override;

    template <class F> static void Fields(F& field) {
        field("horizontalFit", &ContentSizeFitter::horizontalFit);
        field("verticalFit", &ContentSizeFitter::verticalFit);
    }

private:
    uint32_t mMeasured[2] = {0, 0};    // changes() of the graphic when its width and its height were measured
    float mWidth = -1;                 // the width of the rectangle when the height was measured
    Vector2 mPreferred;
};

}
