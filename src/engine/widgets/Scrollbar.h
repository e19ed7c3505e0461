#pragma once
#include "engine/system/Event.h"
#include "engine/widgets/RectTransform.h"
#include "engine/widgets/Selectable.h"
#include "engine/widgets/Slider.h"

namespace Orvane {

// Shows which part of something longer is seen, and moves it. The handle stays within its parent's rectangle.
class Scrollbar : public Selectable {
public:
    const Ref<RectTransform>& handleRect() const { return mHandleRect; }
    void set_handleRect(const Ref<RectTransform>& rect) { Set(mHandleRect, rect); }
    SliderDirection direction() const { return mDirection; }
    void set_direction(SliderDirection direction) { Set(mDirection, direction); }
    Event<float> onValueChanged;

    float value() const { return mValue; }    // 0 to 1: where the seen part is
    void set_value(float value);
    float size() const { return mSize; }    // 0 to 1: how much of the whole is seen
    void set_size(float size);

    bool Hears(PointerKind kind) const override;
    void OnPointerDown(PointerEvent& event) override;    // a press beside the handle moves it there
    void OnInitializePotentialDrag(PointerEvent& event) override { event.useDragThreshold = false; }
    void OnDrag(PointerEvent& event) override;

    template <class F> static void Fields(F& field) {
        Selectable::Fields(field);
        field("handleRect", &Scrollbar::handleRect, &Scrollbar::set_handleRect);
        field("direction", &Scrollbar::direction, &Scrollbar::set_direction);
        field("size", &Scrollbar::size, &Scrollbar::set_size);
        field("value", &Scrollbar::value, &Scrollbar::set_value);
    }

private:
    std::optional<float> FindPlace(const PointerEvent& event) const;    // where along the bar it points
    void ShowValue() override;
    Ref<RectTransform> mHandleRect;
    SliderDirection mDirection = SliderDirection::LeftToRight;
    float mValue = 0, mSize = 0.2f, mGrip = 0;    // mGrip: from the handle's start to where it is held
};

}
