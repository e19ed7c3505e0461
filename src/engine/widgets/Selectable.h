#pragma once
#include "engine/widgets/EventSystem.h"

namespace Orvane {

class Graphic;

// A widget that a pointer can use. It tints its graphic to show its state.
class Selectable : public Behaviour, public PointerHandler {
public:
    enum class Transition : uint8_t { None, ColorTint };

    bool interactable() const { return mInteractable; }
    void set_interactable(bool interactable);
    bool IsInteractable() const;    // it and all groups above
    Ref<Graphic> targetGraphic;     // the one of its own object unless set
    Transition transition = Transition::ColorTint;
    Color normalColor{1, 1, 1, 1}, highlightedColor{0.96f, 0.96f, 0.96f, 1}, pressedColor{0.78f, 0.78f, 0.78f, 1},
        disabledColor{0.78f, 0.78f, 0.78f, 0.5f};

    bool isSelected() const { return mIsSelected; }
    void Select();

    bool Hears(PointerKind kind) const override;
    void OnPointerEnter(PointerEvent&) override {
        mIsInside = true;
        ShowState();
    }
    void OnPointerExit(PointerEvent&) override {
        mIsInside = false;
        ShowState();
    }
    void OnPointerDown(PointerEvent& event) override;
    void OnPointerUp(PointerEvent&) override {
        mIsPressed = false;
        ShowState();
    }
    void OnSelect(PointerEvent&) override { mIsSelected = true; }
    void OnDeselect(PointerEvent&) override { mIsSelected = false; }
    void OnEnable() override {
        mIsInside = mIsPressed = mIsSelected = false;    // a clone has those of the original
        ShowState();
    }
    void OnDisable() override;

    template <class F> static void Fields(F& field) {
        field("interactable", &Selectable::interactable, &Selectable::set_interactable);
        field("targetGraphic", &Selectable::targetGraphic);
        field("transition", &Selectable::transition);
        field("normalColor", &Selectable::normalColor);
        field("highlightedColor", &Selectable::highlightedColor);
        field("pressedColor", &Selectable::pressedColor);
        field("disabledColor", &Selectable::disabledColor);
    }

    void ShowState();

private:
    bool mInteractable = true;
    bool mIsInside = false, mIsPressed = false, mIsSelected = false;
};

}
