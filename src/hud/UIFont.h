#pragma once
#include <string_view>

#include "engine/Component.h"
#include "engine/Font.h"

namespace Orvane {

// A font as the HUD writes with it: a typeface with its size, style, material and spacing. While it has a replacement, that
// one answers, except where "own" is said.
class UIFont : public Component {
public:
    static constexpr int32_t MIN_SIZE = 4, MAX_SIZE = 128;

    Asset<Material> material() const;    // with the texture of the glyphs
    void set_material(const Asset<Material>& material) { Last().mMat = material; }
    const Asset<Font>& dynamicFont() const { return Last().mDynamicFont; }
    void set_dynamicFont(const Asset<Font>& font);
    int32_t dynamicFontSize() const { return Last().mDynamicFontSize; }
    void set_dynamicFontSize(int32_t size) { Last().mDynamicFontSize = std::clamp(size, MIN_SIZE, MAX_SIZE); }
    FontStyle dynamicFontStyle() const { return Last().mDynamicFontStyle; }
    void set_dynamicFontStyle(FontStyle style) { Last().mDynamicFontStyle = style; }
    int32_t horizontalSpacing() const { return Last().mSpacingX; }
    void set_horizontalSpacing(int32_t spacing) { Last().mSpacingX = spacing; }
    int32_t verticalSpacing() const { return Last().mSpacingY; }
    void set_verticalSpacing(int32_t spacing) { Last().mSpacingY = spacing; }
    int32_t size() const { return dynamicFont() ? dynamicFontSize() : 0; }

    // Own. Size 0 is the font's.
    void PrepareQueryText(std::string_view text, int32_t fontSize = 0);
    bool GetCharacterInfo(char32_t ch, CharacterInfo& glyph, int32_t fontSize = 0) const;
    int32_t GetFontHeight(int32_t fontSize = 0) const {
        return (fontSize > 0 && dynamicFont() ? fontSize : size()) + mSpacingY;
    }

    Asset<Material> mMat;
    Rect mUVRect{0, 0, 1, 1};
    int32_t mSpacingX = 0, mSpacingY = 0;
    Ref<UIFont> mReplacement;
    float mPixelSize = 1;
    Asset<Font> mDynamicFont;
    int32_t mDynamicFontSize = 16;
    FontStyle mDynamicFontStyle = FontStyle::Normal;

    template <class F> static void Fields(F& field) {
        field("mMat", &UIFont::mMat);
        field("mUVRect", &UIFont::mUVRect);
        field("mSpacingX", &UIFont::mSpacingX);
        field("mSpacingY", &UIFont::mSpacingY);
        field("mReplacement", &UIFont::mReplacement);
        field("mPixelSize", &UIFont::mPixelSize);
        field("mDynamicFont", &UIFont::mDynamicFont);
        field("mDynamicFontSize", &UIFont::dynamicFontSize, &UIFont::set_dynamicFontSize);
        field("mDynamicFontStyle", &UIFont::mDynamicFontStyle);
    }

private:
    const UIFont& Last() const;    // of the replacements
    UIFont& Last() { return const_cast<UIFont&>(std::as_const(*this).Last()); }
};

class UIFontShare : public UIFont {};

}
