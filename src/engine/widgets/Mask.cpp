#include "engine/widgets/Mask.h"

#include "engine/widgets/RectMask2D.h"
#include "engine/widgets/RectTransform.h"

namespace Orvane {

void Mask::OnActiveChanged() {
    if (auto* widget = RectTransform::WidgetOf(*this)) widget->mask = isActive() ? this : nullptr;
}

void Mask::set_showMaskGraphic(bool shows) {
    mShowsGraphic = shows;
    RectTransform::WidgetsChanged();
}

void RectMask2D::OnActiveChanged() {
    if (auto* widget = RectTransform::WidgetOf(*this)) widget->rectMask = isActive() ? this : nullptr;
}

}
