#include "engine/widgets/ContentSizeFitter.h"

#include "engine/objects/SceneObject.h"
#include "engine/widgets/Graphic.h"
#include "engine/widgets/GridLayoutGroup.h"
#include "engine/widgets/RectTransform.h"

namespace Orvane {

void ContentSizeFitter::LayOut() {
    RectTransform& rect = this->rect();
    auto* grid = object().GetComponent<GridLayoutGroup>();
    auto* graphic = rect.widget.graphic;
    if (!grid && !graphic) return;
    auto fit = [&](int axis, FitMode mode, auto preferred) {
        if (mode == FitMode::Unconstrained) return;
        Vector2 size = rect.size();
        if (mode == FitMode::PreferredSize) size[axis] = preferred();
        else size[axis] = grid ? grid->GetMinSize()[axis] : 0;
        if (size != rect.size()) rect.set_size(size);
    };
    if (grid) {
        fit(0, horizontalFit, [&] { return grid->GetPreferredSize().x; });
        fit(1, verticalFit, [&] { return grid->GetPreferredSize().y; });
        return;
    }
    // Texts are slow to measure, and their height depends on their width.
    auto isNew = [&](int axis) { return std::exchange(mMeasured[axis], graphic->changes()) != graphic->changes(); };
    fit(0, horizontalFit, [&] { return isNew(0) ? mPreferred.x = graphic->preferredWidth() : mPreferred.x; });
    fit(1, verticalFit, [&] {
        bool hasOtherWidth = std::exchange(mWidth, rect.size().x) != rect.size().x;
        return isNew(1) || hasOtherWidth ? mPreferred.y = graphic->preferredHeight() : mPreferred.y;
    });
}

}
