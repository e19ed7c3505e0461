#include "engine/widgets/CanvasGroup.h"

#include "engine/objects/SceneObject.h"
#include "engine/widgets/RectTransform.h"
#include "engine/widgets/Selectable.h"

namespace Orvane {

void CanvasGroup::set_interactable(bool interactable) {
    mInteractable = interactable;
    Selectable::ShowStates(object());
}

void CanvasGroup::set_ignoreParentGroups(bool ignores) {
    mIgnoresParents = ignores;
    Selectable::ShowStates(object());
}

void CanvasGroup::OnActiveChanged() {
    RectTransform::Note(*this, &RectTransform::Widget::group);
    if (!mInteractable || mIgnoresParents) Selectable::ShowStates(object());
}

}
