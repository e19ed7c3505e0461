#include "engine/widgets/Selectable.h"

#include "engine/objects/SceneObject.h"
#include "engine/widgets/CanvasGroup.h"
#include "engine/widgets/CanvasRenderer.h"
#include "engine/widgets/Graphic.h"

namespace Orvane {

bool Selectable::IsInteractable() const {
    if (!mInteractable) return false;
    for (const Transform* at = &transform(); at; at = at->parent()) {
        auto* group = at->object().GetComponent<CanvasGroup>();
        if (!group || !group->isActive()) continue;
        if (!group->interactable()) return false;
        if (group->ignoreParentGroups()) break;
    }
    return true;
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

void Selectable::OnEnable() {
    EventSystem* system = EventSystem::current();
    mIsInside = mIsPressed = false;    // a clone has those of the original
    mIsSelected = system && system->selected() == &object();
    ShowState();
    ShowValue();
}

void Selectable::OnDisable() {
    if (!std::exchange(mIsSelected, false)) return;
    ShowValue();    // a field loses its caret
    EventSystem* system = EventSystem::current();
    if (system && system->selected() == &object() && !object().activeInHierarchy()) system->Select(nullptr);
}

void Selectable::ShowState() {
    if (!isActive() || mTransition == Transition::None) return;
    Graphic* graphic = mTargetGraphic ? mTargetGraphic.get() : object().GetComponent<Graphic>();
    if (!graphic) return;
    graphic->canvasRenderer().set_color(!IsInteractable() ? mDisabledColor
                                        : mIsPressed      ? mPressedColor
                                        : mIsInside       ? mHighlightedColor
                                                          : mNormalColor);
}

void Selectable::ShowStates(const SceneObject& object) {
    for (Selectable* widget : object.GetComponentsInChildren<Selectable>()) widget->ShowState();
}

}
