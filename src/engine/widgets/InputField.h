#pragma once
#include "engine/system/Event.h"
#include "engine/widgets/Selectable.h"
#include "engine/widgets/Text.h"

namespace Orvane {

enum class InputContent : uint8_t { Standard, Integer, Decimal, Password };

// A line of text that is typed while the field is selected.
class InputField : public Selectable {
public:
    const Ref<Text>& textComponent() const { return mTextComponent; }    // shows it; the first text below unless set
    void set_textComponent(const Ref<Text>& text) { Set(mTextComponent, text); }
    const Ref<Graphic>& placeholder() const { return mPlaceholder; }    // shown while it is empty
    void set_placeholder(const Ref<Graphic>& graphic) { Set(mPlaceholder, graphic); }
    InputContent content() const { return mContent; }
    void set_content(InputContent content) { Set(mContent, content); }
    int characterLimit = 0;    // 0: any number
    bool readOnly = false;
    Event<std::string> onValueChanged;
    Event<std::string> onEndEdit;    // Return was pressed, or it isn't selected any more

    const std::string& text() const { return mText; }
    void set_text(std::string text);    // what the limit and the kind of content don't allow is left out
    bool isFocused() const { return isSelected(); }
    bool isTyping() const { return isSelected() && !mHasEnded; }    // Return hasn't been pressed since the last letter
    void set_caret(size_t caret);

    bool Hears(PointerKind kind) const override;
    void OnPointerDown(PointerEvent& event) override;
    void OnSelect(PointerEvent& event) override;
    void OnDeselect(PointerEvent& event) override;
    void OnUpdateSelected(PointerEvent& event) override;
    void OnSubmit(PointerEvent& event) override;
    void OnLateUpdate() override;    // the text's rectangle or font may be another one since it was shown

    template <class F> static void Fields(F& field) {
        Selectable::Fields(field);
        field("textComponent", &InputField::textComponent, &InputField::set_textComponent);
        field("placeholder", &InputField::placeholder, &InputField::set_placeholder);
        field("characterLimit", &InputField::characterLimit);
        field("content", &InputField::content, &InputField::set_content);
        field("readOnly", &InputField::readOnly);
        field("text", &InputField::text, &InputField::set_text);
    }

private:
    bool IsAllowed(char32_t character, std::u32string_view before, std::u32string_view after) const;
    std::u32string With(std::string_view typed);
    void Insert(std::string_view typed);
    void Erase(size_t first, size_t count);
    void ShowValue() override;
    Text* shown() const;
    static RectTransform* CaretOf(const Text& text);    // null until the field is selected for the first time

    Ref<Text> mTextComponent;
    Ref<Graphic> mPlaceholder;
    InputContent mContent = InputContent::Standard;
    std::string mText;
    size_t mCaret = 0, mFirst = 0;    // mFirst: the first character on show
    TextSettings mShownWith;          // the settings of the Text when it last showed this text
    double mNextRepeat = 0;
    bool mHasEnded = false;    // Return was pressed, and nothing was typed since
};

}
