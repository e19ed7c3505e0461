#include "engine/widgets/Scrollbar.h"

#include "engine/objects/SceneObject.h"

namespace Orvane {

namespace {
    bool IsUpright(SliderDirection direction) { return direction >= SliderDirection::BottomToTop; }
    bool IsReversed(SliderDirection direction) {
        return direction == SliderDirection::RightToLeft || direction == SliderDirection::TopToBottom;
    }
    float Part(float value) { return value > 0 ? std::min(value, 1.0f) : 0; }    // NaN: 0
}

void Scrollbar::set_value(float value) {
    value = Part(value);
    if (value == mValue) return;
    mValue = value;
    ShowValue();
    onValueChanged(mValue);
}

void Scrollbar::set_size(float size) {
    size = Part(size);
    if (size == mSize) return;
    mSize = size;
    ShowValue();
}

void Scrollbar::ShowValue() {
    if (!mHandleRect) return;
    float start = mValue * (1 - mSize), end = start + mSize;
    if (IsReversed(mDirection)) std::tie(start, end) = std::pair(1 - end, 1 - start);
    Vector2 low(0), high(1);
    low[IsUpright(mDirection)] = start;
    high[IsUpright(mDirection)] = end;
    mHandleRect->set_anchorMin(low);
    mHandleRect->set_anchorMax(high);
}

bool Scrollbar::Hears(PointerKind kind) const {
    return kind == PointerKind::PotentialDrag || kind == PointerKind::Drag || Selectable::Hears(kind);
}

bool Scrollbar::FindPlace(const PointerEvent& event, float& place) const {
    if (event.button != 0 || !isActive() || !IsInteractable() || !mHandleRect) return false;
    const RectTransform* track = RectTransform::Of(mHandleRect->transform().parent());
    Vector2 local;
    if (!track || !track->ScreenPointToLocal(event.position, event.pressCamera.get(), local)) return false;
    Rect rect = track->rect();
    int axis = IsUpright(mDirection);
    float length = axis ? rect.height : rect.width;
    if (length <= 0) return false;
    place = (local[axis] - (axis ? rect.y : rect.x)) / length;
    if (IsReversed(mDirection)) place = 1 - place;
    return true;
}

void Scrollbar::OnPointerDown(PointerEvent& event) {
    Selectable::OnPointerDown(event);
    float place;
    if (!FindPlace(event, place)) return;
    mGrip = place - mValue * (1 - mSize);
    if (mGrip >= 0 && mGrip <= mSize) return;
    mGrip = mSize / 2;
    OnDrag(event);
}

void Scrollbar::OnDrag(PointerEvent& event) {
    float place;
    if (FindPlace(event, place) && mSize < 1) set_value((place - mGrip) / (1 - mSize));
}

}
