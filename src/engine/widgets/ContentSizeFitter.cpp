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
    bool isNew = graphic->changes() != mChanges;
    fit(0, horizontalFit, [&] { return isNew ? mPreferred.x = graphic->preferredWidth() : mPreferred.x; });
    fit(1, verticalFit,
        [&] { return isNew || rect.size().x != mWidth ? mPreferred.y = graphic->preferredHeight() : mPreferred.y; });
    mChanges = graphic->changes();
    mWidth = rect.size().x;
}

}
