#pragma once
#include <string_view>
#include <vector>

#include "engine/widgets/Font.h"
#include "engine/widgets/VertexHelper.h"

namespace Orvane {

enum class TextAnchor : uint8_t {
    UpperLeft,
    UpperCenter,
    UpperRight,
    MiddleLeft,
    MiddleCenter,
    MiddleRight,
    LowerLeft,
    LowerCenter,
    LowerRight
};

struct TextSettings {
    Asset<Font> font;    // none: the default one
    int fontSize = 14;
    FontStyle fontStyle = FontStyle::Normal;
    Color color;
    TextAnchor alignment = TextAnchor::UpperLeft;
    float lineSpacing = 1;
    bool richText = true;
    bool wraps = true;         // lines break at the width
    bool overflows = false;    // lines below the lower edge are shown
    bool bestFit = false;      // the largest size within the limits at which all of it fits
    int minSize = 10, maxSize = 40;
    Vector2 size;    // of the rectangle
    Vector2 pivot{0.5f, 0.5f};
    float pixelsPerUnit = 1;    // the sizes above are in units, all results in pixels
    Asset<Font> UsedFont() const { return font ? font : Font::Default(); }
    bool operator==(const TextSettings&) const = default;
};

// Lays out a text. Rich text knows <b>, <i>, <size=20>, <color=red>, <color=#rrggbbaa> and, as room for a picture of
// size by size * width, <quad name=x size=20 width=1 />. Tags that aren't closed are shown as they stand.
class TextGenerator {
public:
    struct Character {
        size_t offset;     // its first byte in the text
        float x, width;    // from the left edge of the rectangle
        int line;
        int vertex;    // its first vertex; -1: there is nothing to see
    };
    struct Line {
        size_t first;    // its first character
        float top;       // how far below the upper edge of the rectangle it begins
        float height;
    };

    void Populate(std::string_view text, const TextSettings& settings);
    float GetPreferredWidth(std::string_view text, TextSettings settings);     // lines break only where the text says
    float GetPreferredHeight(std::string_view text, TextSettings settings);    // lines break at settings.size.x

    // The width of each character in pixels, on one line and without tags. None without a font.
    std::vector<float> GetAdvances(std::string_view text, TextSettings settings);

    // Four for each character that is seen, pictures included: upper left, upper right, lower right, lower left.
    const std::vector<UIVertex>& vertices() const { return mVertices; }
    const std::vector<Character>& characters() const { return mCharacters; }    // those that are shown, without tags
    const std::vector<Line>& lines() const { return mLines; }
    int fontSizeUsed() const { return mFontSize; }    // in units

private:
    struct Style {
        int size;
        FontStyle style;
        Color32 color;
    };
    struct Letter {
        char32_t character;
        size_t offset;
        Style style;
        float quadWidth, quadHeight;    // of a <quad>: the size of the picture; else 0
        float advance;
    };
    struct Row {
        size_t first, end;
        float width, ascent, height;
    };

    void Parse(std::string_view text, const TextSettings& settings, int fontSize);
    // Returns the length of the tag; 0: there is none.
    size_t ReadTag(std::string_view text, size_t at, const TextSettings& settings);
    void Break(const TextSettings& settings, float width);
    float Height() const;
    void LayOut(std::string_view text, const TextSettings& settings, float width);
    void Emit(const TextSettings& settings, const Font& font);

    Font* mFont = nullptr;
    std::vector<Letter> mLetters;
    std::vector<Row> mRows;
    std::vector<std::pair<std::string_view, size_t>> mClosings;    // where the last closing tag of each name stands
    // The tags that are open, each with the style outside of it.
    std::vector<std::pair<std::string_view, Style>> mOpen;
    Style mStyle{};
    int mFontSize = 0;

    std::vector<UIVertex> mVertices;
    std::vector<Character> mCharacters;
    std::vector<Line> mLines;
    std::string mRequest;
};

}
