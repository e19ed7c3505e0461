#pragma once
#include <string_view>

#include "engine/objects/Component.h"
#include "engine/widgets/Font.h"

namespace Orvane {

// A font of the HUD: a typeface with size, style, material and spacing. If it has a replacement, all getters and
// setters use that one, except in the section "own".
class UIFont : public Component {
public:
    static constexpr int32_t MIN_SIZE = 4, MAX_SIZE = 128;

    Asset<Material> material() const;    // with the texture of the characters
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

    // Own: these ignore the replacement's spacing. Size 0: the font's size.
    void PrepareQueryText(std::string_view text, int32_t fontSize = 0);
    bool GetCharacterInfo(char32_t ch, CharacterInfo& glyph, int32_t fontSize = 0) const;
    int32_t GetFontHeight(int32_t fontSize = 0) const {
        return (fontSize > 0 && dynamicFont() ? fontSize : size()) + mSpacingY;
    }

    Asset<Material> mMat;
    Rect mUVRect{0, 0, 1, 1};                // not used
    int32_t mSpacingX = 0, mSpacingY = 0;    // in pixels
    Ref<UIFont> mReplacement;
    float mPixelSize = 1;    // not used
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
    const UIFont& Last() const;    // the last one in the chain of replacements, or this one
    UIFont& Last() { return const_cast<UIFont&>(std::as_const(*this).Last()); }
};

class UIFontShare : public UIFont {};

}
