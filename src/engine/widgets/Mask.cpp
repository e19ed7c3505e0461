#include "engine/widgets/Mask.h"

#include "engine/widgets/RectMask2D.h"
#include "engine/widgets/RectTransform.h"

namespace Orvane {

void Mask::OnActiveChanged() { RectTransform::Note(*this, &RectTransform::Widget::mask); }

void Mask::set_showMaskGraphic(bool shows) {
    mShowsGraphic = shows;
    RectTransform::WidgetsChanged();
}

void RectMask2D::OnActiveChanged() { RectTransform::Note(*this, &RectTransform::Widget::rectMask); }

}
