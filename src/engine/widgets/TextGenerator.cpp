#include "engine/widgets/TextGenerator.h"

#include <algorithm>
#include <cmath>

#include "base/Numbers.h"
#include "base/Text.h"

namespace Orvane {

namespace {
    constexpr float ENDLESS = 1e9f;

    // Ideographs, kana and hangul stand for themselves: a line may break on either side of them.
    bool IsWide(char32_t c) {
        return (c >= 0x2E80 && c <= 0xA4CF) || (c >= 0xAC00 && c <= 0xD7A3) || (c >= 0xF900 && c <= 0xFAFF) ||
               (c >= 0xFF00 && c <= 0xFFEF) || c >= 0x20000;
    }
    bool IsBlank(char32_t c) { return c == ' ' || c == '\t' || c == 0x3000; }

    FontStyle With(FontStyle style, FontStyle more) { return FontStyle(uint8_t(style) | uint8_t(more)); }

    // The value of name=value in a tag; quotes around it are dropped.
    std::string_view Attribute(std::string_view tag, std::string_view name) {
        for (size_t at = tag.find(name); at != tag.npos; at = tag.find(name, at + 1)) {
            if (at == 0 || tag[at - 1] != ' ' || tag.substr(at + name.size(), 1) != "=") continue;
            std::string_view value = tag.substr(at + name.size() + 1);
            return Trim(value.substr(0, value.find(' ')), "\"'");
        }
        return {};
    }
}

size_t TextGenerator::ReadTag(std::string_view text, size_t at, const TextSettings& settings) {
    size_t end = text.substr(at, 257).find('>');
    if (end == text.npos) return 0;
    end += at;
    std::string_view tag = text.substr(at + 1, end - at - 1);
    size_t length = end + 1 - at;
    float scale = settings.pixelsPerUnit;

    if (tag.starts_with("quad ")) {
        float size = ParseNumber<float>(Attribute(tag, "size")).value_or(float(mStyle.size) / scale) * scale;
        float width = ParseNumber<float>(Attribute(tag, "width")).value_or(1) * size;
        if (!(size >= 0 && width >= 0 && size < 10000 && width < 10000)) return 0;
        // The picture has exactly this size. Its advance is in whole pixels, so that the letters behind it stay sharp.
        mLetters.push_back({0xFFFC, at, mStyle, width, size, std::round(width)});
        return length;
    }
    if (tag.starts_with("/")) {
        if (mOpen.empty() || mOpen.back().first != tag.substr(1)) return 0;
        mStyle = mOpen.back().second;
        mOpen.pop_back();
        return length;
    }
    size_t equals = tag.find('=');
    std::string_view name = tag.substr(0, equals),
                     value = equals == tag.npos ? "" : Trim(tag.substr(equals + 1), "\"'");
    Style inside = mStyle;
    if (tag == "b") inside.style = With(inside.style, FontStyle::Bold);
    else if (tag == "i") inside.style = With(inside.style, FontStyle::Italic);
    else if (name == "size") {
        auto size = ParseNumber<float>(value);
        if (!size || !(*size > 0)) return 0;
        inside.size = std::clamp(Round<int>(*size * scale), 1, Font::MAX_SIZE);
    } else if (name == "color") {
        Color color;
        if (!ParseColor(value, color)) return 0;
        inside.color = color;
    } else return 0;
    auto last = std::ranges::find(mClosings, name, &std::pair<std::string_view, size_t>::first);
    if (last == mClosings.end()) last = mClosings.insert(last, {name, text.rfind("</" + std::string(name) + ">")});
    if (last->second == text.npos || last->second < end) return 0;
    mOpen.emplace_back(name, mStyle);
    mStyle = inside;
    return length;
}

void TextGenerator::Parse(std::string_view text, const TextSettings& settings, int fontSize) {
    mLetters.clear();
    mOpen.clear();
    mClosings.clear();
    mFontSize = fontSize;
    mStyle = {std::clamp(Round<int>(float(fontSize) * settings.pixelsPerUnit), 1, Font::MAX_SIZE), settings.fontStyle,
              settings.color};
    for (size_t at = 0; at < text.size();) {
        if (text[at] == '<' && settings.richText)
            if (size_t length = ReadTag(text, at, settings)) {
                at += length;
                continue;
            }
        std::string_view one = uint8_t(text[at]) < 0x80 ? text.substr(at, 1) : FirstChars(text.substr(at), 1);
        char32_t character = one.size() == 1 ? uint8_t(one[0]) : ToChars(one)[0];
        if (character == '\t') character = ' ';
        if (character > ' ' && !mFont->HasCharacter(character)) character = mFont->HasCharacter(0x25A1) ? 0x25A1 : U'?';
        if (character >= ' ' || character == '\n')
            mLetters.push_back(
                {character, at, mStyle, 0, 0,
                 character == '\n' ? 0 : float(mFont->GetAdvance(character, mStyle.size, mStyle.style))});
        at += one.size();
    }
}

void TextGenerator::Break(const TextSettings& settings, float width) {
    mRows.clear();
    auto add = [&](size_t first, size_t end, size_t styled) {
        Row row{first, end, 0, 0, 0};
        size_t seen = end;    // blanks at the end take no room
        while (seen > first && (IsBlank(mLetters[seen - 1].character) || mLetters[seen - 1].character == '\n')) --seen;
        for (size_t i = first; i < seen; ++i) row.width += mLetters[i].advance;
        float below = 0;    // how far the line reaches below its base line
        for (size_t i = first; i < std::max(end, std::min(styled, mLetters.size())); ++i) {
            const Letter& letter = mLetters[i];
            int size = letter.style.size;
            // Lines lie on whole pixels, also below a picture that has a part of one.
            row.ascent = std::max({row.ascent, float(mFont->ascent(size)), std::round(letter.quadHeight)});
            below = std::max(below, float(mFont->lineHeight(size) - mFont->ascent(size)));
        }
        row.height = row.ascent + below;
        if (row.height == 0) {
            int size = mLetters.empty() ? mStyle.size : mLetters.back().style.size;
            row.ascent = float(mFont->ascent(size));
            row.height = float(mFont->lineHeight(size));
        }
        mRows.push_back(row);
    };

    size_t first = 0, good = 0;    // `good`: the last place where the line may break
    float reach = 0;
    for (size_t i = 0; i < mLetters.size(); ++i) {
        const Letter& letter = mLetters[i];
        if (letter.character == '\n') {
            add(first, i + 1, i + 1);
            first = good = i + 1;
            reach = 0;
            continue;
        }
        if (i > first && (IsWide(letter.character) || IsWide(mLetters[i - 1].character) || letter.quadHeight > 0 ||
                          mLetters[i - 1].quadHeight > 0))
            good = i;
        while (settings.wraps && reach + letter.advance > width && !IsBlank(letter.character) && i > first) {
            if (good <= first) good = i;    // one long word
            add(first, good, good);
            first = good;
            reach = 0;
            for (size_t k = first; k < i; ++k) reach += mLetters[k].advance;
        }
        reach += letter.advance;
        if (IsBlank(letter.character) || letter.character == '-') good = i + 1;
    }
    add(first, mLetters.size(), mLetters.size());
    for (size_t i = 0; i < mRows.size(); ++i)
        if (i > 0 || mRows.size() > 1) mRows[i].height = std::round(mRows[i].height * settings.lineSpacing);
}

float TextGenerator::Height() const {
    float height = 0;
    for (const Row& row : mRows) height += row.height;
    return height;
}

void TextGenerator::LayOut(std::string_view text, const TextSettings& settings, float width) {
    Asset<Font> font = settings.UsedFont();
    mFont = font.get();
    mLetters.clear();
    mRows.clear();
    if (!mFont) return;
    width += 0.01f;    // a size in units that was made from whole pixels may be a trace smaller
    if (!settings.bestFit) {
        Parse(text, settings, settings.fontSize);
        return Break(settings, width);
    }
    auto fits = [&](int size) {
        Parse(text, settings, size);
        Break(settings, width);
        float widest = 0;
        for (const Row& row : mRows) widest = std::max(widest, row.width);
        return widest <= width && Height() <= settings.size.y * settings.pixelsPerUnit;
    };
    int low = std::max(settings.minSize, 1), high = std::max(settings.maxSize, low);
    while (low < high) {    // the largest that fits; the lowest when none does
        int middle = (low + high + 1) / 2;
        if (fits(middle)) low = middle;
        else high = middle - 1;
    }
    fits(low);
}

float TextGenerator::GetPreferredWidth(std::string_view text, TextSettings settings) {
    settings.bestFit = settings.wraps = false;
    LayOut(text, settings, ENDLESS);
    float widest = 0;
    for (const Row& row : mRows) widest = std::max(widest, row.width);
    return widest;
}

float TextGenerator::GetPreferredHeight(std::string_view text, TextSettings settings) {
    settings.bestFit = false;
    LayOut(text, settings, settings.size.x * settings.pixelsPerUnit);
    return Height();
}

std::vector<float> TextGenerator::GetAdvances(std::string_view text, TextSettings settings) {
    settings.bestFit = settings.wraps = settings.richText = false;
    LayOut(text, settings, ENDLESS);
    std::vector<float> advances;
    for (const Letter& letter : mLetters) advances.push_back(letter.advance);
    return advances;
}

void TextGenerator::Populate(std::string_view text, const TextSettings& settings) {
    mVertices.clear();
    mCharacters.clear();
    mLines.clear();
    Asset<Font> font = settings.UsedFont();
    if (!font) return;
    LayOut(text, settings, settings.size.x * settings.pixelsPerUnit);

    // Runs of one style are requested together; only then does every glyph have its place in the texture.
    for (size_t i = 0; i < mLetters.size();) {
        mRequest.clear();
        const Style& style = mLetters[i].style;
        for (; i < mLetters.size() && mLetters[i].style.size == style.size && mLetters[i].style.style == style.style;
             ++i)
            if (mLetters[i].quadHeight == 0 && mLetters[i].character > ' ') AppendChar(mRequest, mLetters[i].character);
        font->RequestCharacters(mRequest, style.size, style.style);
    }
    Emit(settings, *font);
}

void TextGenerator::Emit(const TextSettings& settings, const Font& font) {
    Vector2 room = settings.size * settings.pixelsPerUnit;
    float left = -settings.pivot.x * room.x, upper = (1 - settings.pivot.y) * room.y;
    int column = int(settings.alignment) % 3, band = int(settings.alignment) / 3;

    size_t count = mRows.size();    // a line that doesn't fit is left out, but never the first
    float height = Height();
    while (!settings.overflows && count > 1 && height > room.y + 0.5f) height -= mRows[--count].height;
    float top = band == 0 ? 0 : std::round((room.y - height) * float(band) / 2);

    for (size_t r = 0; r < count; ++r) {
        const Row& row = mRows[r];
        float pen = std::round((room.x - row.width) * float(column) / 2), base = top + row.ascent;
        mLines.push_back({mCharacters.size(), top, row.height});
        for (size_t i = row.first; i < row.end; ++i) {
            const Letter& letter = mLetters[i];
            Character shown{letter.offset, pen, letter.advance, int(r), -1};
            CharacterInfo info;
            Rect box;
            if (letter.quadHeight > 0) box = {left + pen, upper - base, letter.quadWidth, letter.quadHeight};
            else if (letter.character > ' ' &&
                     font.GetCharacterInfo(letter.character, info, letter.style.size, letter.style.style))
                box = {left + pen + float(info.minX), upper - base + float(info.minY), float(info.width),
                       float(info.height)};
            if (box.width > 0 && box.height > 0) {
                shown.vertex = int(mVertices.size());
                auto add = [&](float x, float y, const Vector2& uv) {
                    mVertices.push_back({{x, y, 0}, letter.style.color, uv, {}, {}, {}});
                };
                add(box.x, box.yMax(), info.uvTopLeft);
                add(box.xMax(), box.yMax(), info.uvTopRight);
                add(box.xMax(), box.y, info.uvBottomRight);
                add(box.x, box.y, info.uvBottomLeft);
            }
            mCharacters.push_back(shown);
            pen += letter.advance;
        }
        top += row.height;
    }
}

}
