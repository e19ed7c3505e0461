#include "engine/widgets/InputField.h"

#include "base/Text.h"
#include "engine/objects/Input.h"
#include "engine/objects/SceneObject.h"
#include "engine/objects/WindowInput.h"
#include "engine/system/Device.h"
#include "engine/system/Time.h"
#include "engine/widgets/Canvas.h"
#include "engine/widgets/CanvasRenderer.h"
#include "engine/widgets/Image.h"
#include "engine/widgets/RectTransform.h"

namespace Orvane {

namespace {
    constexpr double REPEAT_DELAY = 0.4, REPEAT_PERIOD = 0.04;

    Rect PlaceOnScreen(const RectTransform& rect, const Camera* camera) {    // in pixels
        Vector3 corners[4];
        rect.GetWorldCorners(corners);
        Vector3 low = corners[0], high = corners[2];
        if (camera) low = camera->WorldToScreenPoint(low), high = camera->WorldToScreenPoint(high);
        return {low.x, low.y, high.x - low.x, high.y - low.y};
    }
}

Text* InputField::shown() const {
    return mTextComponent ? mTextComponent.get() : object().GetComponentInChildren<Text>(true);
}

RectTransform* InputField::CaretOf(const Text& text) { return RectTransform::Of(text.transform().Find("caret")); }

bool InputField::Hears(PointerKind kind) const {
    return kind == PointerKind::UpdateSelected || kind == PointerKind::Submit || Selectable::Hears(kind);
}

bool InputField::IsAllowed(char32_t character, std::u32string_view before, std::u32string_view after) const {
    if (character < ' ' || character == 127) return false;
    if (mContent != InputContent::Integer && mContent != InputContent::Decimal) return true;
    if (before.empty() && after.starts_with(U'-')) return false;
    return (character >= '0' && character <= '9') || (character == '-' && before.empty()) ||
           (character == '.' && mContent == InputContent::Decimal && before.find(U'.') == before.npos &&
            after.find(U'.') == after.npos);
}

// Returns the text with what is allowed of `typed` at the caret, and moves the caret behind it.
std::u32string InputField::With(std::string_view typed) {
    std::u32string before = ToChars(mText), after = before.substr(mCaret);
    before.resize(mCaret);
    for (char32_t character : ToChars(typed)) {
        if (characterLimit > 0 && before.size() + after.size() >= size_t(characterLimit)) break;
        if (IsAllowed(character, before, after)) before += character;
    }
    mCaret = before.size();
    return before + after;
}

void InputField::set_text(std::string text) {
    if (text == mText) return;
    std::string before = std::exchange(mText, "");
    mCaret = 0;
    mText = FromChars(With(text));
    ShowValue();
    if (mText != before) onValueChanged(mText);
}

void InputField::set_caret(size_t caret) {
    mCaret = std::min(caret, CountChars(mText));
    ShowValue();
}

void InputField::Insert(std::string_view typed) {
    size_t caret = mCaret;
    std::u32string all = With(typed);
    if (mCaret == caret) return;
    mText = FromChars(all);
    mHasEnded = false;
    ShowValue();
    onValueChanged(mText);
}

void InputField::Erase(size_t first, size_t count) {
    std::u32string all = ToChars(mText);
    if (first >= all.size()) return;
    all.erase(first, count);
    mText = FromChars(all);
    mCaret = first;
    mHasEnded = false;
    ShowValue();
    onValueChanged(mText);
}

void InputField::OnSelect(PointerEvent& event) {
    Selectable::OnSelect(event);
    if (!readOnly && IsInteractable()) ExpectText();    // from the next frame on
    mHasEnded = false;
    ShowValue();
}

void InputField::OnDeselect(PointerEvent& event) {
    Selectable::OnDeselect(event);
    ShowValue();
    if (!mHasEnded) onEndEdit(mText);
}

void InputField::OnSubmit(PointerEvent&) {
    mHasEnded = true;
    onEndEdit(mText);
}

void InputField::OnPointerDown(PointerEvent& event) {
    Selectable::OnPointerDown(event);
    Text* text = shown();
    Vector2 local;
    if (!text || !text->rectTransform().ScreenPointToLocal(event.position, event.pressCamera.get(), local)) return;
    float x = (local.x - text->rectTransform().rect().x) * text->pixelsPerUnit();
    size_t caret = mFirst;
    for (auto& character : text->generator().characters()) caret += character.x + character.width / 2 < x;
    set_caret(mText.empty() ? 0 : caret);
}

void InputField::OnUpdateSelected(PointerEvent&) {
    if (readOnly || !IsInteractable()) return;
    ExpectText();
    auto isPressed = [&](KeyCode key) {    // true again and again while it is held
        if (Input::IsKeyDown(key)) mNextRepeat = Time::realtime() + REPEAT_DELAY;
        else if (!Input::IsKeyHeld(key) || Time::realtime() < mNextRepeat) return false;
        else mNextRepeat = Time::realtime() + REPEAT_PERIOD;
        return true;
    };
    Ref<InputField> self = this;    // a listener of a change may destroy it
    bool isControl = Input::IsKeyHeld(KeyCode::LeftControl) || Input::IsKeyHeld(KeyCode::RightControl);
    if (isControl && Input::IsKeyDown(KeyCode::C) && mContent != InputContent::Password) Device::clipboard = mText;
    if (isControl && Input::IsKeyDown(KeyCode::V)) Insert(Device::clipboard);
    if (self && !isControl && !Input::typed().empty()) Insert(Input::typed());
    if (self && isPressed(KeyCode::Backspace) && mCaret > 0) Erase(mCaret - 1, 1);
    if (self && isPressed(KeyCode::Delete)) Erase(mCaret, 1);
    if (!self) return;
    if (isPressed(KeyCode::Left) && mCaret > 0) set_caret(mCaret - 1);
    if (isPressed(KeyCode::Right)) set_caret(mCaret + 1);
    if (Input::IsKeyDown(KeyCode::Home)) set_caret(0);
    if (Input::IsKeyDown(KeyCode::End)) set_caret(CountChars(mText));
    Text* text = shown();
    RectTransform* caret = text ? CaretOf(*text) : nullptr;
    if (!caret) return;
    caret->object().GetComponent<CanvasRenderer>()->set_alpha(std::fmod(Time::realtime(), 1.0) < 0.6 ? 1 : 0);
    ShowTextAt(PlaceOnScreen(*caret, text->canvas() ? text->canvas()->eventCamera() : nullptr));
}

void InputField::OnLateUpdate() {
    Text* text = shown();
    if (text && text->GetSettings() != mShownWith) ShowValue();
}

// The part of the text around the caret that the rectangle has room for, and the caret.
void InputField::ShowValue() {
    Text* text = shown();
    if (!text) return;
    if (mPlaceholder) mPlaceholder->set_enabled(mText.empty());
    std::u32string all = ToChars(mText);
    if (mContent == InputContent::Password) all.assign(all.size(), '*');

    TextSettings settings = text->GetSettings();
    TextGenerator generator;
    std::vector<float> starts{0};    // of each character, in pixels; behind the last one there is room for the caret
    for (float advance : generator.GetAdvances(FromChars(all) + "|", settings))
        starts.push_back(starts.back() + advance);
    starts.resize(all.size() + 2);    // without a font there are none
    const float caretWidth = starts[all.size() + 1] - starts[all.size()];
    auto widthOf = [&](size_t from, size_t to) { return starts[to] - starts[from] + caretWidth; };
    float room = settings.size.x * settings.pixelsPerUnit;
    mFirst = isSelected() ? std::min(mFirst, mCaret) : 0;
    while (mFirst < mCaret && widthOf(mFirst, mCaret) > room) ++mFirst;
    while (mFirst > 0 && widthOf(mFirst - 1, all.size()) <= room) --mFirst;    // no empty place behind the text
    text->set_richText(false);
    text->set_wraps(false);
    size_t end = all.size();
    while (end > mCaret && widthOf(mFirst, end) > room) --end;
    if (end < mFirst) end = mFirst;
    text->set_text(FromChars(all.substr(mFirst, end - mFirst)));
    mShownWith = text->GetSettings();

    RectTransform* caret = CaretOf(*text);
    if (!isSelected()) {
        if (caret) caret->object().SetActive(false);
        return;
    }
    if (!caret) {
        auto* image = SceneObject::Create("caret", &text->transform())->AddComponent<Image>();
        image->raycastTarget = false;
        image->set_color(text->color());
        caret = &image->rectTransform();
    }
    caret->object().SetActive(true);
    float left = starts[mCaret] - starts[mFirst], whole = starts[end] - starts[mFirst];
    left += (room - whole) * float(int(text->alignment()) % 3) / 2;
    caret->set_sizeDelta({2, float(text->fontSize()) * 1.2f});
    float up = 1 - float(int(text->alignment()) / 3) / 2;
    caret->set_anchorMin({0, up});
    caret->set_anchorMax({0, up});
    caret->set_pivot({0, up});
    caret->set_anchoredPosition({left / settings.pixelsPerUnit, 0});
}

}
