/*
 * Turns a text with markup into a flat list of records for characters, sprites, emotes, blanks and
 * line breaks. ParseText walks through the text and hands a "[" to ParseObject, which picks the
 * reader by the code before the "#" and returns the index to go on from. Open colours form a stack
 * in m_colors that the text and its links share. Load parses in the same way, but copies the
 * result out of the fields before it waits for sprites, since the next parse overwrites them.
 */
#include "hud/HUDTextParse.h"

#include "base/Text.h"
#include "hud/CAtlasMng.h"
#include "hud/HUDGif.h"
#include "hud/UISpriteGifManager.h"

namespace Orvane {

namespace {
    constexpr size_t NONE = std::string_view::npos;
    // Gives '\0' behind the end, so the readers can look ahead without checking the length.
    char At(std::string_view text, size_t i) { return i < text.size() ? text[i] : '\0'; }
    char32_t NextChar(std::string_view text, size_t& i) {    // returns the character at `i` and moves `i` to the next
        if (uint8_t(text[i]) < 0x80) return char32_t(text[i++]);
        std::string_view first = FirstChars(text.substr(i), 1);
        i += first.size();
        return ToChars(first)[0];
    }
    bool IsDigit(char c) { return c >= '0' && c <= '9'; }

    // Reads three decimal digits for each part, then "]".
    bool ReadDecimals(std::string_view text, size_t i, int count, uint8_t* parts) {
        // Values above 255 are cut: "300" gives 255. Parts before a bad digit are already written
        // when this returns false.
        for (; count > 0; --count, i += 3, ++parts) {
            for (size_t at = i; at < i + 3; ++at)
                if (!IsDigit(At(text, at))) return false;
            *parts = uint8_t(std::min((text[i] - '0') * 100 + (text[i + 1] - '0') * 10 + text[i + 2] - '0', 255));
        }
        return At(text, i) == ']';
    }

    int HexDigit(char c) {
        if (IsDigit(c)) return c - '0';
        // Sets the bit that turns 'A' to 'F' into 'a' to 'f'.
        c = char(c | 0x20);
        return c >= 'a' && c <= 'f' ? c - 'a' + 10 : -1;
    }
    bool ReadHex(std::string_view text, size_t i, uint8_t* parts) {    // reads "RRGGBB]"
        for (int part = 0; part < 3; ++part, i += 2) {
            int high = HexDigit(At(text, i)), low = HexDigit(At(text, i + 1));
            if (high < 0 || low < 0) return false;
            parts[part] = uint8_t(high * 16 + low);
        }
        return At(text, i) == ']';
    }

    // Players can type numbers of any length: they overflow without an error.
    bool ReadNumber(std::string_view text, size_t& i, char end, uint32_t& value) {
        // The caller must set value to 0, as the digits are added to it. After at least one digit,
        // i also passes the next character when that isn't `end`, so i is only of use on success.
        size_t first = i;
        for (; IsDigit(At(text, i)); ++i) value = value * 10 + uint32_t(text[i] - '0');
        return i > first && At(text, i++) == end;
    }

    // Reads up to three numbers, as in "12;20;24]".
    struct Numbers {
        uint32_t values[3] = {};
        size_t end = 0;    // index after the "]"; 0 if the numbers aren't correct
    };
    Numbers ReadNumbers(std::string_view text, size_t i) {
        Numbers numbers;
        bool isEmpty = true;
        // Missing fields stay 0 and those after the third are ignored: "12;20]" gives 12, 20 and
        // 0. A lone "]" fails, but ";]" counts as three zeros.
        for (size_t field = 0; i < text.size(); ++i) {
            char c = text[i];
            if (c == ';') ++field;
            else if (!IsDigit(c)) {
                if (c == ']' && !isEmpty) numbers.end = i + 1;
                break;
            } else if (field < 3) numbers.values[field] = numbers.values[field] * 10 + uint32_t(c - '0');
            isEmpty = false;
        }
        return numbers;
    }
}

HUDCharInfo& HUDTextParse::Push(UIFontUnitType type, char32_t ch) {
    // The array grows to 100, 200, 400 and so on and is kept for the next text, so the record is
    // reset before use. The returned reference is only valid until the next Push, which may move
    // the array.
    if (size_t(m_SpriteCount) == m_Sprites.size()) m_Sprites.resize(std::max(m_Sprites.size() * 2, size_t(100)));
    HUDCharInfo& record = m_Sprites[size_t(m_SpriteCount++)] = {};
    record.CharType = type;
    record.ch = ch;
    return record;
}

void HUDTextParse::PushGlyph(UIFontUnitType type, char32_t ch) {
    HUDCharInfo& record = Push(type, ch);
    record.bChar = true;
    record.bCustomColor = !m_colors.empty();
    if (record.bCustomColor) record.CustomColor = m_colors.back();
    AppendChar(m_szText, ch);
}

void HUDTextParse::PushSized(UIFontUnitType type, uint32_t id, uint32_t width, uint32_t height) {
    HUDCharInfo& record = Push(type);
    record.SpriteID = int32_t(id);
    // Sizes are cut to 16 bits: 70000 becomes 4464.
    record.SpriteWidth = int16_t(width);
    record.SpriteHeight = int16_t(height);
}

void HUDTextParse::ParseText(std::string_view szText) {
    m_SpriteCount = 0;
    m_szText.clear();
    m_colors.clear();
    m_CustomObj.clear();
    m_NamedSprites.clear();

    bool hasTags = false;
    for (size_t i = 0; i < szText.size();) {
        char c = szText[i], next = At(szText, i + 1);
        if (c == '[') {
            hasTags = true;
            i = ParseObject(szText, i);
        } else if (c == '\0') ++i;
        else if (c == '\n' || (c == '\\' && next == 'n')) {
            Push(UIFontUnitType::UnitType_Enter, '\n');
            i += c == '\n' ? 1 : 2;
        } else if (c == '\\') {
            // A doubled backslash shows one and keeps the second from starting a line break, so
            // "\\n" is shown as "\n".
            PushGlyph(UIFontUnitType::UnitType_Char, '\\');
            i += next == '\\' ? 2 : 1;
        } else PushGlyph(UIFontUnitType::UnitType_Char, NextChar(szText, i));
    }
    // Without a "[" the text is taken as it came, with its line breaks and backslashes. Otherwise
    // m_szText holds only the characters from PushGlyph, which line breaks don't go through.
    if (!hasTags) m_szText = szText;
}

size_t HUDTextParse::ParseObject(std::string_view text, size_t i) {
    size_t hash = i + 1;
    char32_t code = hash < text.size() ? NextChar(text, hash) : 0;
    // Without a "#" behind the code only "[-]" and "[RRGGBB]" can fit. If neither does, the "[" is
    // shown and the rest is read as usual.
    if (At(text, hash) != '#') {
        if (size_t end = ParseColor(text, i)) return end;
        PushGlyph(UIFontUnitType::UnitType_Char, '[');
        return i + 1;
    }
    size_t start = hash + 1, close = text.find(']', start);
    switch (code) {
        case '0':
        case '1':
        case '2':
            // ParseColor doesn't look at the character after "[0#", so the "]" is checked here.
            if (code == '0' && close != start) break;
            if (size_t end = ParseColor(text, i)) return end;
            break;
        case '4':
            if (Numbers numbers = ReadNumbers(text, start); numbers.end) {
                PushSized(UIFontUnitType::UnitType_Icon, numbers.values[0], numbers.values[1], numbers.values[2]);
                return numbers.end;
            }
            break;
        case '5':
            if (close == NONE) break;
            // m_SpriteCount is the index of the record that the next Push adds; Load writes the id
            // there.
            m_NamedSprites.push_back({m_SpriteCount, std::string(text.substr(start, close - start))});
            Push(UIFontUnitType::UnitType_Icon);
            return close + 1;
        case '6': {
            if (close == NONE) break;
            // Unlike a sprite, an emote keeps what could be read: "[6#12;x]" gives id 12 and sizes
            // of 0.
            Numbers numbers = ReadNumbers(text, start);
            PushSized(UIFontUnitType::UnitType_Gif, numbers.values[0], numbers.values[1], numbers.values[2]);
            return close + 1;
        }
        case '7':
            if (size_t end = ParseLink(text, start)) return end;
            break;
        case '8': {
            uint32_t width = 0, height = 0;
            // start moves on with each number, so after both it is the index behind the "]".
            if (!ReadNumber(text, start, '-', width) || !ReadNumber(text, start, ']', height)) break;
            PushSized(UIFontUnitType::UnitType_Space, 0, width, height);
            return start;
        }
        case '9': return i + 1;    // only the bracket is removed
    }
    // For example, "[0#x]" is shown as "[#x]".
    PushGlyph(UIFontUnitType::UnitType_Char, '[');
    return hash;    // the text after the "#" stays, without the code
}

size_t HUDTextParse::ParseColor(std::string_view text, size_t i) {
    uint8_t parts[4] = {255, 255, 255, 255};    // alpha, red, green, blue
    auto push = [&](size_t end) {
        m_colors.emplace_back(parts[1], parts[2], parts[3], parts[0]);
        return end;
    };
    std::string_view head = text.substr(i, 3);
    if (head == "[-]" || head == "[0#") {
        // Taking back a colour when none is set changes nothing.
        if (!m_colors.empty()) m_colors.pop_back();
        return i + (head == "[-]" ? 3 : 4);
    }
    // The lengths include brackets and code: 3 + 4 * 3 + 1 = 16 here, 3 + 3 * 3 + 1 = 13 for "[2#"
    // and 1 + 6 + 1 = 8 for hex digits. The last two leave alpha at 255.
    if (head == "[1#" && ReadDecimals(text, i + 3, 4, parts)) return push(i + 16);
    if (head == "[2#" && ReadDecimals(text, i + 3, 3, parts + 1)) return push(i + 13);
    if (ReadHex(text, i + 1, parts + 1)) return push(i + 8);
    return 0;
}

size_t HUDTextParse::ParseLink(std::string_view text, size_t start) {
    size_t semicolon = text.find(';', start);
    // Searched behind the semicolon, so that colour tags in the link can have a "]" of their own:
    // "[7#[FF0000]go;U:shop]" has the link "[FF0000]go".
    size_t end = text.find(']', semicolon == NONE ? start : semicolon + 1);
    if (end == NONE) return 0;
    std::string_view link = text.substr(start, std::min(semicolon, end) - start), description;
    if (semicolon != NONE) description = text.substr(semicolon + 1, end - semicolon - 1);

    UIFontCustomObject object;
    size_t colon = 0;
    char32_t type = description.empty() ? 0 : NextChar(description, colon);
    // Any single character before the colon is cut off, but only U and F set a type: "x:shop"
    // gives "shop". A bare "U:" stays as the description.
    if (At(description, colon) == ':' && colon + 1 < description.size()) {
        if (type == 'U' || type == 'u') object.m_HyperlinkType = UIHyperlinkType::Underline;
        if (type == 'F' || type == 'f') object.m_HyperlinkType = UIHyperlinkType::Underline_Flash;
        description.remove_prefix(colon + 1);
    }
    object.m_szCustomDesc = description;
    for (size_t i = 0; i < link.size();) {
        // Colour tags don't get into m_szLink. A colour that is still set at the end of the link
        // also applies to the text after it.
        size_t behind = link[i] == '[' ? ParseColor(link, i) : 0;
        if (behind) {
            i = behind;
            continue;
        }
        char32_t ch = NextChar(link, i);
        PushGlyph(UIFontUnitType::UnitType_Link, ch);
        AppendChar(object.m_szLink, ch);
    }
    m_CustomObj.push_back(std::move(object));
    return end + 1;
}

Task<HUDText> HUDTextParse::Load(std::string szText) {
    ParseText(szText);
    HUDText text{{m_Sprites.begin(), m_Sprites.begin() + m_SpriteCount}, {}, m_szText};
    // Loops over a copy, since another text may be parsed during the wait and replace
    // m_NamedSprites.
    for (auto& [record, name] : std::vector(m_NamedSprites))
        text.records[size_t(record)].SpriteID = co_await CAtlasMng::SpriteNameToID(name, "");
    for (auto& record : text.records) {
        if (record.CharType != UIFontUnitType::UnitType_Gif) continue;
        std::shared_ptr<HUDGif> gif;
        if (UISpriteGifManager::Instance()->GetSpriteGif(record.SpriteID)) {
            gif = Make<HUDGif>();
            gif->InitGif(record.SpriteID);
            record.SpriteID = co_await gif->GetSpriteID();
        }
        // Added even if null, so that positions in gifs still match the order of the emote
        // records.
        text.gifs.push_back(std::move(gif));
    }
    co_return text;
}

}
