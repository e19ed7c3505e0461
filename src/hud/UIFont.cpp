/*
 * Resolves replacements and joins a font's material with the texture of its typeface.
 */
#include "hud/UIFont.h"

namespace Orvane {

// The walk ends at a font without a replacement, so a chain must not lead back to itself.
const UIFont& UIFont::Last() const {
    const UIFont* font = this;
    while (const UIFont* other = font->mReplacement.get()) font = other;
    return *font;
}

Asset<Material> UIFont::material() const {
    const UIFont& font = Last();
    Asset<Material> glyphs = font.mDynamicFont ? font.mDynamicFont->material() : Asset<Material>();
    if (!font.mMat) return glyphs;
    // Renewed at each request, so that the font's own material shows the typeface's current
    // texture.
    if (glyphs && glyphs != font.mMat) font.mMat->set_mainTexture(glyphs->mainTexture());
    return font.mMat;
}

void UIFont::set_dynamicFont(const Asset<Font>& font) {
    UIFont& last = Last();
    if (last.mDynamicFont == font) return;
    // A material is dropped only when one typeface gives way to another; a font that had none
    // keeps its material.
    if (last.mDynamicFont) last.mMat = {};
    last.mDynamicFont = font;
}

void UIFont::PrepareQueryText(std::string_view text, int32_t fontSize) {
    if (mDynamicFont)
        mDynamicFont->RequestCharacters(text, fontSize > 0 ? fontSize : mDynamicFontSize, mDynamicFontStyle);
}

bool UIFont::GetCharacterInfo(char32_t ch, CharacterInfo& glyph, int32_t fontSize) const {
    return mDynamicFont &&
           mDynamicFont->GetCharacterInfo(ch, glyph, fontSize > 0 ? fontSize : mDynamicFontSize, mDynamicFontStyle);
}

}
