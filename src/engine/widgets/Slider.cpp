#include "engine/widgets/Slider.h"

#include "engine/objects/SceneObject.h"

namespace Orvane {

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
    float part = normalizedValue(), low = isReversed() ? 1 - part : 0, high = isReversed() ? 1 : part;
    auto put = [&](RectTransform* rect, float from, float to) {
        if (!rect) return;
        Vector2 min(0), max(1);
        min[axis()] = from;
        max[axis()] = to;
        rect->set_anchorMin(min);
        rect->set_anchorMax(max);
    };
    put(mFillRect.get(), low, high);
    put(mHandleRect.get(), isReversed() ? low : high, isReversed() ? low : high);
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
    Vector2 local;
    if (!track || !track->ScreenPointToLocal(event.position, event.pressCamera.get(), local)) return;
    Rect rect = track->rect();
    float length = axis() ? rect.height : rect.width;
    if (length <= 0) return;
    float part = (axis() ? local.y - rect.y : local.x - rect.x) / length;
    set_normalizedValue(std::clamp(isReversed() ? 1 - part : part, 0.0f, 1.0f));
}

void Slider::OnMove(PointerEvent& event) {
    if (!IsInteractable()) return;
    float way = event.scrollDelta[axis()] * (isReversed() ? -1.0f : 1.0f);
    set_value(mValue + way * (mWholeNumbers ? 1 : (mMaxValue - mMinValue) / 10));
}

}
