#include "engine/widgets/Slider.h"

#include "engine/objects/SceneObject.h"

namespace Orvane {

namespace {
    int AxisOf(SliderDirection direction) { return direction >= SliderDirection::BottomToTop; }
    bool IsReversed(SliderDirection direction) {
        return direction == SliderDirection::RightToLeft || direction == SliderDirection::TopToBottom;
    }
}

std::optional<float> PlaceAlong(const PointerEvent& event, const RectTransform* bar, SliderDirection direction) {
    Vector2 local;
    if (!bar || !bar->ScreenPointToLocal(event.position, event.pressCamera.get(), local)) return std::nullopt;
    Rect rect = bar->rect();
    int axis = AxisOf(direction);
    float length = axis ? rect.height : rect.width;
    if (length <= 0) return std::nullopt;
    float place = (local[axis] - (axis ? rect.y : rect.x)) / length;
    return IsReversed(direction) ? 1 - place : place;
}

void PutAlong(RectTransform* rect, SliderDirection direction, float from, float to) {
    if (!rect) return;
    if (IsReversed(direction)) std::tie(from, to) = std::pair(1 - to, 1 - from);
    Vector2 min(0), max(1);
    min[AxisOf(direction)] = from;
    max[AxisOf(direction)] = to;
    rect->set_anchorMin(min);
    rect->set_anchorMax(max);
}

void Slider::set_value(float value) {
    if (!(value >= mMinValue)) value = mMinValue;    // NaN as well
    value = std::min(value, std::max(mMinValue, mMaxValue));
    if (mWholeNumbers) value = std::round(value);
    if (value == mValue) return;
    mValue = value;
    ShowValue();
    onValueChanged(mValue);
}

void Slider::ShowValue() {
    float place = normalizedValue();
    PutAlong(mFillRect.get(), mDirection, 0, place);
    PutAlong(mHandleRect.get(), mDirection, place, place);
}

bool Slider::Hears(PointerKind kind) const {
    return kind == PointerKind::PotentialDrag || kind == PointerKind::Drag || kind == PointerKind::Move ||
           Selectable::Hears(kind);
}

void Slider::OnPointerDown(PointerEvent& event) {
    Selectable::OnPointerDown(event);
    Follow(event);
}

void Slider::Follow(const PointerEvent& event) {
    if (event.button != 0 || !isActive() || !IsInteractable()) return;
    const RectTransform* track = mHandleRect ? RectTransform::Of(mHandleRect->transform().parent()) : nullptr;
    if (!track && mFillRect) track = RectTransform::Of(mFillRect->transform().parent());
    if (!track) track = RectTransform::Of(&transform());
    if (auto place = PlaceAlong(event, track, mDirection)) set_normalizedValue(std::clamp(*place, 0.0f, 1.0f));
}

void Slider::OnMove(PointerEvent& event) {
    if (!IsInteractable()) return;
    float way = event.scrollDelta[AxisOf(mDirection)] * (IsReversed(mDirection) ? -1.0f : 1.0f);
    set_value(mValue + way * (mWholeNumbers ? 1 : (mMaxValue - mMinValue) / 10));
}

}
