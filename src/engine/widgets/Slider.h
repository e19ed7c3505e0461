#pragma once
#include "engine/system/Event.h"
#include "engine/widgets/RectTransform.h"
#include "engine/widgets/Selectable.h"

namespace Orvane {

enum class SliderDirection : uint8_t { LeftToRight, RightToLeft, BottomToTop, TopToBottom };

// A value that is shown as a bar and changed by dragging. The bar and the handle keep to their parents' rectangles.
class Slider : public Selectable {
public:
    Ref<RectTransform> fillRect, handleRect;
    SliderDirection direction = SliderDirection::LeftToRight;
    float minValue = 0, maxValue = 1;
    bool wholeNumbers = false;
    Event<float> onValueChanged;

    float value() const { return mValue; }
    void set_value(float value);
    float normalizedValue() const { return maxValue > minValue ? (mValue - minValue) / (maxValue - minValue) : 0; }
    void set_normalizedValue(float part) { set_value(minValue + (maxValue - minValue) * part); }

    bool Hears(PointerKind kind) const override;
    void OnPointerDown(PointerEvent& event) override;
    void OnInitializePotentialDrag(PointerEvent& event) override { event.useDragThreshold = false; }
    void OnDrag(PointerEvent& event) override { Follow(event); }
    void OnMove(PointerEvent& event) override;    // arrow keys: a tenth of the way, or one
    void OnEnable() override;

    template <class F> static void Fields(F& field) {
        Selectable::Fields(field);
        field("fillRect", &Slider::fillRect);
        field("handleRect", &Slider::handleRect);
        field("direction", &Slider::direction);
        field("minValue", &Slider::minValue);
        field("maxValue", &Slider::maxValue);
        field("wholeNumbers", &Slider::wholeNumbers);
        field("value", &Slider::value, &Slider::set_value);
    }

private:
    void Follow(const PointerEvent& event);
    void ShowValue();
    int axis() const { return direction >= SliderDirection::BottomToTop; }
    bool isReversed() const {
        return direction == SliderDirection::RightToLeft || direction == SliderDirection::TopToBottom;
    }
    float mValue = 0;
};

}
