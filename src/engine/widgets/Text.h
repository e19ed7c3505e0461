#pragma once
#include "engine/widgets/Graphic.h"
#include "engine/widgets/TextGenerator.h"

namespace Orvane {

// Shows a text in its rectangle. See TextGenerator for the tags that it knows.
class Text : public Graphic {
public:
    const std::string& text() const { return mText; }
    virtual void set_text(std::string text);
    // Unless set, the default font; null once the font that was set is unloaded.
    Asset<Font> font() const { return mHasFont ? mSettings.font : Font::Default(); }
    void set_font(Asset<Font> font) {
        mHasFont = bool(font);
        Set(mSettings.font, std::move(font));
    }
    int fontSize() const { return mSettings.fontSize; }
    void set_fontSize(int size) { Set(mSettings.fontSize, size); }
    FontStyle fontStyle() const { return mSettings.fontStyle; }
    void set_fontStyle(FontStyle style) { Set(mSettings.fontStyle, style); }
    TextAnchor alignment() const { return mSettings.alignment; }
    void set_alignment(TextAnchor alignment) { Set(mSettings.alignment, alignment); }
    float lineSpacing() const { return mSettings.lineSpacing; }
    void set_lineSpacing(float spacing) { Set(mSettings.lineSpacing, spacing); }
    bool richText() const { return mSettings.richText; }
    void set_richText(bool isRich) { Set(mSettings.richText, isRich); }
    bool wraps() const { return mSettings.wraps; }
    void set_wraps(bool wraps) { Set(mSettings.wraps, wraps); }
    bool overflows() const { return mSettings.overflows; }
    void set_overflows(bool overflows) { Set(mSettings.overflows, overflows); }
    bool bestFit() const { return mSettings.bestFit; }
    void set_bestFit(bool isBest) { Set(mSettings.bestFit, isBest); }
    int minSize() const { return mSettings.minSize; }
    void set_minSize(int size) { Set(mSettings.minSize, size); }
    int maxSize() const { return mSettings.maxSize; }
    void set_maxSize(int size) { Set(mSettings.maxSize, size); }

    TextSettings GetSettings() const;    // with its present size, colour and resolution
    // The text as it was laid out when it was last built.
    const TextGenerator& generator() const { return mGenerator; }
    float preferredWidth() const override;    // in units
    float preferredHeight() const override;
    void SetNativeSize() override;

    Asset<Texture> mainTexture() const override;
    void OnPopulateMesh(VertexHelper& mesh) override;
    void OnEnable() override;
    void OnDisable() override;

    template <class F> static void Fields(F& field) {
        Graphic::Fields(field);
        field("text", &Text::text, &Text::set_text);
        field("font", &Text::font, &Text::set_font);
        field("fontSize", &Text::fontSize, &Text::set_fontSize);
        field("fontStyle", &Text::fontStyle, &Text::set_fontStyle);
        field("alignment", &Text::alignment, &Text::set_alignment);
        field("lineSpacing", &Text::lineSpacing, &Text::set_lineSpacing);
        field("richText", &Text::richText, &Text::set_richText);
        field("wraps", &Text::wraps, &Text::set_wraps);
        field("overflows", &Text::overflows, &Text::set_overflows);
        field("bestFit", &Text::bestFit, &Text::set_bestFit);
        field("minSize", &Text::minSize, &Text::set_minSize);
        field("maxSize", &Text::maxSize, &Text::set_maxSize);
    }

protected:
    virtual const std::string& shownText() const { return mText; }    // what is drawn instead of text()
    std::string mText;

private:
    template <class T, class V> void Set(T& field, V&& value) {
        if (field == value) return;
        field = std::forward<V>(value);
        SetVerticesDirty();
    }
    static void OnFontRebuilt(Font* font);

    bool mHasFont = false;
    TextSettings mSettings;
    TextGenerator mGenerator;
};

}
