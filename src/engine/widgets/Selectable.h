#pragma once
#include "engine/widgets/EventSystem.h"

namespace Orvane {

class Graphic;

// A widget that a pointer can use. It tints its graphic to show its state.
class Selectable : public Behaviour, public PointerHandler {
public:
    enum class Transition : uint8_t { None, ColorTint };

    bool interactable() const { return mInteractable; }
    void set_interactable(bool interactable) { Set(mInteractable, interactable); }
    bool IsInteractable() const;    // false also when a CanvasGroup above forbids it

    const Ref<Graphic>& targetGraphic() const { return mTargetGraphic; }    // unless set, the graphic of its own object
    void set_targetGraphic(const Ref<Graphic>& graphic) { Set(mTargetGraphic, graphic); }
    Transition transition() const { return mTransition; }
    void set_transition(Transition transition) { Set(mTransition, transition); }
    const Color& normalColor() const { return mNormalColor; }
    void set_normalColor(const Color& color) { Set(mNormalColor, color); }
    const Color& highlightedColor() const { return mHighlightedColor; }
    void set_highlightedColor(const Color& color) { Set(mHighlightedColor, color); }
    const Color& pressedColor() const { return mPressedColor; }
    void set_pressedColor(const Color& color) { Set(mPressedColor, color); }
    const Color& disabledColor() const { return mDisabledColor; }
    void set_disabledColor(const Color& color) { Set(mDisabledColor, color); }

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
    void OnEnable() override;
    void OnDisable() override;    // the selection ends if the whole object is hidden

    template <class F> static void Fields(F& field) {
        field("interactable", &Selectable::interactable, &Selectable::set_interactable);
        field("targetGraphic", &Selectable::targetGraphic, &Selectable::set_targetGraphic);
        field("transition", &Selectable::transition, &Selectable::set_transition);
        field("normalColor", &Selectable::normalColor, &Selectable::set_normalColor);
        field("highlightedColor", &Selectable::highlightedColor, &Selectable::set_highlightedColor);
        field("pressedColor", &Selectable::pressedColor, &Selectable::set_pressedColor);
        field("disabledColor", &Selectable::disabledColor, &Selectable::set_disabledColor);
    }

    void ShowState();    // tints its graphic; called after each change of its state, or of a CanvasGroup above
    static void ShowStates(const SceneObject& object);    // calls ShowState for all on the object and below

protected:
    virtual void ShowValue() {}    // shows what the widget holds: a mark, a bar, a text
    // A script may set the fields before or after the widget becomes active, and in any order.
    template <class T> void Set(T& field, const T& value) {
        field = value;
        if (!isActive()) return;
        ShowState();
        ShowValue();
    }

private:
    Ref<Graphic> mTargetGraphic;
    Transition mTransition = Transition::ColorTint;
    Color mNormalColor{1, 1, 1, 1}, mHighlightedColor{0.96f, 0.96f, 0.96f, 1}, mPressedColor{0.78f, 0.78f, 0.78f, 1},
        mDisabledColor{0.78f, 0.78f, 0.78f, 0.5f};
    bool mInteractable = true;
    bool mIsInside = false, mIsPressed = false, mIsSelected = false;
};

}
