#pragma once
#include <optional>

#include "engine/system/Event.h"
#include "engine/widgets/RectTransform.h"
#include "engine/widgets/Selectable.h"

namespace Orvane {

enum class SliderDirection : uint8_t { LeftToRight, RightToLeft, BottomToTop, TopToBottom };

// Places along a bar: 0 where the direction begins, 1 where it ends.
std::optional<float> PlaceAlong(const PointerEvent& event, const RectTransform* bar, SliderDirection direction);
void PutAlong(RectTransform* rect, SliderDirection direction, float from, float to);    // the parent is the bar

// A value that is shown as a bar and changed by dragging. The bar and the handle stay within their parents' rectangles.
class Slider : public Selectable {
public:
    const Ref<RectTransform>& fillRect() const { return mFillRect; }
    void set_fillRect(const Ref<RectTransform>& rect) { Set(mFillRect, rect); }
    const Ref<RectTransform>& handleRect() const { return mHandleRect; }
    void set_handleRect(const Ref<RectTransform>& rect) { Set(mHandleRect, rect); }
    SliderDirection direction() const { return mDirection; }
    void set_direction(SliderDirection direction) { Set(mDirection, direction); }
    float minValue() const { return mMinValue; }
    void set_minValue(float value) { SetRange(mMinValue, value); }
    float maxValue() const { return mMaxValue; }
    void set_maxValue(float value) { SetRange(mMaxValue, value); }
    bool wholeNumbers() const { return mWholeNumbers; }
    void set_wholeNumbers(bool whole) { SetRange(mWholeNumbers, whole); }
    Event<float> onValueChanged;

    float value() const { return mValue; }
    void set_value(float value);
    float normalizedValue() const { return mMaxValue > mMinValue ? (mValue - mMinValue) / (mMaxValue - mMinValue) : 0; }
    void set_normalizedValue(float part) { set_value(mMinValue + (mMaxValue - mMinValue) * part); }

    bool Hears(PointerKind kind) const override;
    void OnPointerDown(PointerEvent& event) override;
    void OnInitializePotentialDrag(PointerEvent& event) override { event.useDragThreshold = false; }
    void OnDrag(PointerEvent& event) override { Follow(event); }
    void OnMove(PointerEvent& event) override;    // arrow keys: by a tenth of the range, or by 1 if wholeNumbers

    template <class F> static void Fields(F& field) {
        Selectable::Fields(field);
        field("fillRect", &Slider::fillRect, &Slider::set_fillRect);
        field("handleRect", &Slider::handleRect, &Slider::set_handleRect);
        field("direction", &Slider::direction, &Slider::set_direction);
        field("minValue", &Slider::minValue, &Slider::set_minValue);
        field("maxValue", &Slider::maxValue, &Slider::set_maxValue);
        field("wholeNumbers", &Slider::wholeNumbers, &Slider::set_wholeNumbers);
        field("value", &Slider::value, &Slider::set_value);
    }

private:
    void Follow(const PointerEvent& event);
    void ShowValue() override;
    template <class T> void SetRange(T& field, const T& value) {
        Set(field, value);
        set_value(mValue);    // it may lie outside of the range now
    }
    Ref<RectTransform> mFillRect, mHandleRect;
    SliderDirection mDirection = SliderDirection::LeftToRight;
    float mMinValue = 0, mMaxValue = 1, mValue = 0;
    bool mWholeNumbers = false;
};

}
