#pragma once
#include "engine/system/Event.h"
#include "engine/widgets/Selectable.h"
#include "engine/widgets/Text.h"

namespace Orvane {

enum class InputContent : uint8_t { Standard, Integer, Decimal, Password };

// A line of text that is typed while the field is selected.
class InputField : public Selectable {
public:
    Ref<Text> textComponent;     // shows it; the first text below unless set
    Ref<Graphic> placeholder;    // shown while it is empty
    int characterLimit = 0;      // 0: none
    InputContent content = InputContent::Standard;
    bool readOnly = false;
    Event<std::string> onValueChanged;
    Event<std::string> onEndEdit;    // Return was pressed, or it isn't selected any more

    const std::string& text() const { return mText; }
    void set_text(std::string text);    // what the limit and the kind of content don't allow is left out
    bool isFocused() const { return isSelected(); }
    void set_caret(size_t caret);

    bool Hears(PointerKind kind) const override;
    void OnPointerDown(PointerEvent& event) override;
    void OnSelect(PointerEvent& event) override;
    void OnDeselect(PointerEvent& event) override;
    void OnUpdateSelected(PointerEvent& event) override;
    void OnSubmit(PointerEvent&) override {
        mHasEnded = true;
        onEndEdit(mText);
    }
    void OnEnable() override;

    template <class F> static void Fields(F& field) {
        Selectable::Fields(field);
        field("textComponent", &InputField::textComponent);
        field("placeholder", &InputField::placeholder);
        field("characterLimit", &InputField::characterLimit);
        field("content", &InputField::content);
        field("readOnly", &InputField::readOnly);
        field("text", &InputField::text, &InputField::set_text);
    }

private:
    bool IsAllowed(char32_t character, size_t at) const;
    void Insert(std::string_view typed);
    void Erase(size_t first, size_t count);
    void Show();
    Text* shown() const;

    std::string mText;
    size_t mCaret = 0, mFirst = 0;    // mFirst: the first character on show
    Ref<RectTransform> mCaretRect;
    double mNextRepeat = 0;
    bool mHasEnded = false;    // by Return; nothing was typed since
};

}
