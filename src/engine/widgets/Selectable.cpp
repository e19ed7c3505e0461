#include "engine/widgets/Selectable.h"

#include "engine/objects/SceneObject.h"
#include "engine/widgets/CanvasGroup.h"
#include "engine/widgets/CanvasRenderer.h"
#include "engine/widgets/Graphic.h"

namespace Orvane {

void Selectable::set_interactable(bool interactable) {
    mInteractable = interactable;
    if (isActive()) ShowState();
}

bool Selectable::IsInteractable() const {
    if (!mInteractable) return false;
    for (const Transform* at = &transform(); at; at = at->parent()) {
        auto* group = at->object().GetComponent<CanvasGroup>();
        if (!group || !group->isActive()) continue;
        if (!group->interactable()) return false;
        if (group->ignoreParentGroups) break;
    }
    return true;
}

void CanvasGroup::set_interactable(bool interactable) {
    mInteractable = interactable;
    for (Selectable* below : object().GetComponentsInChildren<Selectable>()) below->ShowState();
}

void Selectable::Select() {
    if (EventSystem* system = EventSystem::current()) system->Select(&object());
}

bool Selectable::Hears(PointerKind kind) const {
    switch (kind) {
        case PointerKind::Enter:
        case PointerKind::Exit:
        case PointerKind::Down:
        case PointerKind::Up:
        case PointerKind::Select:
        case PointerKind::Deselect: return true;
        default: return false;
    }
}

void Selectable::OnPointerDown(PointerEvent& event) {
    if (event.button != 0) return;
    mIsPressed = true;
    ShowState();
}

void Selectable::OnDisable() { mIsInside = mIsPressed = mIsSelected = false; }

void Selectable::ShowState() {
    if (transition == Transition::None) return;
    Graphic* graphic = targetGraphic ? targetGraphic.get() : object().GetComponent<Graphic>();
    if (!graphic) return;
    graphic->canvasRenderer().set_color(!IsInteractable() ? disabledColor
                                        : mIsPressed      ? pressedColor
                                        : mIsInside       ? highlightedColor
                                                          : normalColor);
}

}
