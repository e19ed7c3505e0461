#pragma once
#include "engine/objects/Component.h"

namespace Orvane {

// Fades, blocks or switches off all widgets on its object and below.
class CanvasGroup final : public Component {
public:
    float alpha = 1;
    bool interactable() const { return mInteractable; }
    void set_interactable(bool interactable);
    bool blocksRaycasts = true;    // off: pointers go through to what is behind
    bool ignoreParentGroups() const { return mIgnoresParents; }
    void set_ignoreParentGroups(bool ignores);

    template <class F> static void Fields(F& field) {
        field("alpha", &CanvasGroup::alpha);
        field("interactable", &CanvasGroup::interactable, &CanvasGroup::set_interactable);
        field("blocksRaycasts", &CanvasGroup::blocksRaycasts);
        field("ignoreParentGroups", &CanvasGroup::ignoreParentGroups, &CanvasGroup::set_ignoreParentGroups);
    }

protected:
    void OnActiveChanged() override;

private:
    bool mInteractable = true, mIgnoresParents = false;
};

}
