/*
 * Parses texts with tags and compares the outcome with a short notation that Records writes. The
 * parser is a single shared object whose results belong to the text parsed last, so they are read
 * before the next ParseText. Checked are the records to be drawn, the visible text without tags,
 * and the list of links.
 */
#include "hud/HUDTextParse.h"

#include <gtest/gtest.h>

#include "base/Text.h"

using namespace Orvane;

namespace {
// "a" a character, "a'" one of a link, "/" a line break, "{id w h}" a sprite, "<id w h>" an emote, "_w h_" a blank. A
// colour stands in front of the characters that it changes.
std::string Records(std::string_view text) {
    auto& parse = *HUDTextParse::Instance();
    parse.ParseText(text);
    std::string result;
    Color32 last;
    // m_SpriteCount says how many of the records belong to this text.
    for (int32_t i = 0; i < parse.m_SpriteCount; ++i) {
        auto& record = parse.m_Sprites[size_t(i)];
        Color32 color = record.bCustomColor ? record.CustomColor : Color32();
        // Starting from the default colour, plain text gets no mark, and a return to the default
        // shows as (ffffffff). Sprites and line breaks don't touch the colour remembered here.
        if (record.bChar && color != last) result += "(" + ToHex(&color, 4) + ")";
        if (record.bChar) last = color;
        std::string size = Format("{0} {1}", int32_t(record.SpriteWidth), int32_t(record.SpriteHeight));
        switch (record.CharType) {
            case UIFontUnitType::UnitType_Char: AppendChar(result, record.ch); break;
            case UIFontUnitType::UnitType_Link: AppendChar(result, record.ch), result += "'"; break;
            case UIFontUnitType::UnitType_Enter: result += "/"; break;
            case UIFontUnitType::UnitType_Icon: result += "{" + Format("{0} ", record.SpriteID) + size + "}"; break;
            case UIFontUnitType::UnitType_Gif: result += Format("<{0} {1}>", record.SpriteID, size); break;
            case UIFontUnitType::UnitType_Space: result += "_" + size + "_"; break;
        }
    }
    return result;
}
}

TEST(HUDTextParse, ReadsTags) {
    // Colours may be given as three decimal digits for each part, limited to 255: 000999000 is
    // 00ff00. With twelve digits alpha comes first, so 128255000000 is ff0000 with alpha 80. [0#]
    // goes back to the colour before, and one too many does nothing. Sizes that are left out are
    // 0. In the last case 4294967297 is 2^32 + 1 and 65537 is 2^16 + 1, so both become 1.
    struct {
        std::string_view text, records, visible;
    } cases[] = {
        {"", "", ""},
        {"né", "né", "né"},
        {"[ff0000]Hi[-]!", "(ff0000ff)Hi(ffffffff)!", "Hi!"},
        {"[ff0000]a[2#000999000]b[0#]c[0#][0#]d", "(ff0000ff)a(00ff00ff)b(ff0000ff)c(ffffffff)d", "abcd"},
        {"[1#128255000000]x", "(ff000080)x", "x"},
        {"[4#12;20;24][4#7][4#;][6#3;1x]", "{12 20 24}{7 0 0}{0 0 0}<3 1 0>", ""},
        {"a[8#12-30]b", "a_12 30_b", "ab"},
        {"a\\nb\nc\\\\d\\", "a/b/c\\d\\", "a\\nb\nc\\\\d\\"},
        {"[7#Shop;U:buy]!", "S'h'o'p'!", "Shop!"},
        {"[7#[00ff00]up[-];]!", "(00ff00ff)u'p'(ffffffff)!", "up!"},
        // Incorrect tags stay in the text, without their code.
        {"[4#]", "[#]", "[#]"},
        {"[9#x", "9#x", "9#x"},
        {"[abc", "[abc", "[abc"},
        {"[é#x]", "[#x]", "[#x]"},
        {"[1#12825500000]x", "[#12825500000]x", "[#12825500000]x"},
        {"[5#sun", "[#sun", "[#sun"},
        {"[7#sun", "[#sun", "[#sun"},
        {"[8#12]", "[#12]", "[#12]"},
        {"[", "[", "["},
        {"[4#4294967297;65537]", "{1 1 0}", ""},    // numbers that are too long overflow
    };
    for (auto& c : cases) {
        EXPECT_EQ(Records(c.text), c.records) << c.text;
        // Filled by the call to Records just above. Line breaks and backslashes stay here as they
        // were written, while the records have them resolved; sprites leave nothing behind.
        EXPECT_EQ(HUDTextParse::Instance()->m_szText, c.visible) << c.text;
    }
    EXPECT_EQ(Records(std::string(150, 'x')), std::string(150, 'x'));
}

TEST(HUDTextParse, KnowsWhatLinksMean) {
    // U: and F: in front of the description choose the kind of underline and are not part of it.
    // Without them the whole rest is the description. Colour tags are left out of the link's text.
    HUDTextParse::Instance()->ParseText("[7#[00ff00]Shop[-];U:buy] [7#here;F:go] [7#map;x]");
    auto& links = HUDTextParse::Instance()->m_CustomObj;
    // Stops here if the number differs, since the loop below uses the index for the three expected
    // links too.
    ASSERT_EQ(links.size(), 3u);
    struct {
        const char *link, *description;
        UIHyperlinkType type;
    } expected[] = {{"Shop", "buy", UIHyperlinkType::Underline},
                    {"here", "go", UIHyperlinkType::Underline_Flash},
                    {"map", "x", UIHyperlinkType::None}};
    for (size_t i = 0; i < links.size(); ++i) {
        EXPECT_EQ(links[i].m_szLink, expected[i].link);
        EXPECT_EQ(links[i].m_szCustomDesc, expected[i].description);
        EXPECT_EQ(links[i].m_HyperlinkType, expected[i].type);
    }
}
