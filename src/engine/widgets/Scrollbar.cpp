#include "engine/widgets/Scrollbar.h"

#include "engine/objects/SceneObject.h"

namespace Orvane {

namespace {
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
    float start = mValue * (1 - mSize);
    PutAlong(mHandleRect.get(), mDirection, start, start + mSize);
}

bool Scrollbar::Hears(PointerKind kind) const {
    return kind == PointerKind::PotentialDrag || kind == PointerKind::Drag || Selectable::Hears(kind);
}

std::optional<float> Scrollbar::FindPlace(const PointerEvent& event) const {
    if (event.button != 0 || !isActive() || !IsInteractable() || !mHandleRect) return std::nullopt;
    return PlaceAlong(event, RectTransform::Of(mHandleRect->transform().parent()), mDirection);
}

void Scrollbar::OnPointerDown(PointerEvent& event) {
    Selectable::OnPointerDown(event);
    auto place = FindPlace(event);
    if (!place) return;
    mGrip = *place - mValue * (1 - mSize);
    if (mGrip >= 0 && mGrip <= mSize) return;
    mGrip = mSize / 2;
    OnDrag(event);
}

void Scrollbar::OnDrag(PointerEvent& event) {
    auto place = FindPlace(event);
    if (place && mSize < 1) set_value((*place - mGrip) / (1 - mSize));
}

}
