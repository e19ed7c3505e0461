/*
 * Checks glyph lookup, the glyph texture and text layout with the default font. Glyphs take two
 * steps: RequestCharacters puts them into the texture for a size and style, then GetCharacterInfo
 * looks them up and returns false on a miss. A request may rebuild the texture, so coordinates
 * read earlier go stale and listeners of textureRebuilt have to ask again. The generator tests
 * call Populate repeatedly on one TextGenerator and compare its lines, characters and vertices
 * with values worked out from the text.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "base/File.h"
#include "base/Text.h"
#include "engine/widgets/Font.h"
#include "engine/widgets/TextGenerator.h"

using namespace Orvane;

namespace {
// The range is half open: AllOf('A', 0x100) holds the 191 code points from 65 to 255.
std::string AllOf(char32_t from, char32_t to) {
    std::string text;
    for (char32_t c = from; c < to; ++c) AppendChar(text, c);
    return text;
}
}

TEST(Font, TellsWhatAGlyphIsLike) {
    Asset<Font> font = Font::Default();
    CharacterInfo info;
    // A lookup does not make a missing glyph; it has to be requested first.
    EXPECT_FALSE(font->GetCharacterInfo('p', info, 32));
    font->RequestCharacters("p o", 32);
    ASSERT_TRUE(font->GetCharacterInfo('p', info, 32));
    EXPECT_EQ(info.width, info.maxX - info.minX);
    EXPECT_EQ(info.height, info.maxY - info.minY);
    EXPECT_LT(info.minY, 0);    // it hangs below the base line
    EXPECT_GT(info.maxY, 12);
    EXPECT_GT(info.advance, info.width);
    // The glyph lies in the texture at one texel per pixel, so its extent in uv is its pixel size
    // times the size of a texel.
    EXPECT_EQ(info.uvTopRight - info.uvBottomLeft, Vector2(info.width, info.height) * font->texture()->texelSize());
    CharacterInfo space;
    EXPECT_TRUE(font->GetCharacterInfo(' ', space, 32));
    EXPECT_GT(space.advance, 0);
    // The size is part of the key: a glyph made at 32 does not answer for 31. The miss also clears
    // info, whose advance was above 0 before.
    EXPECT_FALSE(font->GetCharacterInfo('p', info, 31));
    EXPECT_EQ(info.advance, 0);

    font->RequestCharacters("p", 32, FontStyle::Bold);
    ASSERT_TRUE(font->GetCharacterInfo('p', info, 32, FontStyle::Bold));
    EXPECT_FALSE(font->GetCharacterInfo(0x10FFFD, info, 32));    // in no font
}

TEST(Font, RenewsItsTextureAndSaysSo) {
    Asset<Font> font = Font::Default();
    font->RequestCharacters("A", 40);
    CharacterInfo before, after;
    font->GetCharacterInfo('A', before, 40);
    int notices = 0;
    // The handler requests glyphs itself, and the rebuild this causes arrives as another call,
    // which takes the else branch. Asking for the A at 40 again there keeps it available for the
    // lookup below.
    Font::textureRebuilt.Add([&](Font* changed) {
        EXPECT_EQ(changed, font.get());
        if (++notices == 1)
            font->RequestCharacters(AllOf('A', 0x250), 60);    // grows once more: heard afterwards, not inside
        else font->RequestCharacters("A", 40);
    });
    font->RequestCharacters(AllOf('!', 0x180), 40);
    EXPECT_GT(notices, 1);
    ASSERT_TRUE(font->GetCharacterInfo('A', after, 40));
    // The A is as many texels wide as before in a larger texture, so its share shrinks: 20 texels
    // are 20/256 of a width of 256 but 20/512 of 512.
    EXPECT_LT(after.uvTopRight.x - after.uvTopLeft.x, before.uvTopRight.x - before.uvTopLeft.x);

    // The pixels came along: the middle of the A's cross-bar is still there.
    auto alphaOf = [&](const CharacterInfo& glyph) {
        Vector2 center = (glyph.uvBottomLeft + glyph.uvTopRight) * 0.5f *
                         Vector2(font->texture()->width(), font->texture()->height());
        int sum = 0;
        // Sixteen rows are summed because the bar need not cross the exact middle. A sum above 255
        // takes more than one opaque texel.
        for (int y = -8; y < 8; ++y) sum += font->texture()->GetPixel(int(center.x), int(center.y) + y).a;
        return sum;
    };
    EXPECT_GT(alphaOf(after), 255);
}

TEST(Font, MakesRoomWhenTheTextureIsFull) {
    Asset<Font> font = Font::Default();
    // Forty sizes of 191 characters are 7640 large glyphs, too many for the texture, so old ones
    // must give way. The last request has to be served, while the A of the first is gone.
    for (int size = 150; size < 190; ++size) font->RequestCharacters(AllOf('A', 0x100), size);
    CharacterInfo info;
    for (char32_t c : {U'A', U'z', U'ß'}) EXPECT_TRUE(font->GetCharacterInfo(c, info, 189)) << uint32_t(c);
    EXPECT_FALSE(font->GetCharacterInfo('A', info, 150));
}

TEST(Font, HasTheCharactersOfOurOwnMessages) {
    for (char32_t c : {U'请', U'网', U'ủ', U'ự'}) EXPECT_TRUE(Font::Default()->HasCharacter(c)) << uint32_t(c);
}

TEST(Font, RefusesDamagedFiles) {
    auto file = ToBytes(ReadFile(Font::Default()->name).value());
    struct {
        const char* name;
        std::vector<uint8_t> bytes;
    } cases[] = {{"empty.ttf", {}},
                 {"foreign.ttf", ToBytes("no font at all")},
                 {"cut.ttf", {file.begin(), file.begin() + 5000}}};
    for (auto& c : cases) {
        // Stderr is captured anew for each case, so a message from an earlier one cannot satisfy
        // the check.
        testing::internal::CaptureStderr();
        EXPECT_EQ(Font::Create(c.bytes, c.name), nullptr);
        EXPECT_THAT(testing::internal::GetCapturedStderr(), testing::HasSubstr(c.name));
    }
    // The first 3000 bytes stay whole, then one byte in 997 is changed. Create may return null or
    // a font; if it gives one, requesting glyphs makes it read the damaged data too.
    for (size_t i = 3000; i < file.size(); i += 997)
        file[i] ^= 0x5A;    // whatever comes of it, nothing is read past the end
    if (auto font = Font::Create(file, "scrambled.ttf")) font->RequestCharacters(AllOf('!', 0x200), 30);
}

TEST(TextGenerator, BreaksAndPlacesLines) {
    TextSettings settings;
    settings.fontSize = 20;
    settings.size = {200, 100};
    TextGenerator generator;
    float word = generator.GetPreferredWidth("word", settings);
    // Two words and a space fit into 2.5 words, three words do not.
    settings.size.x = word * 2.5f;
    // Gives the offset in text at which each line starts. line.first is an index into the
    // characters; a line that starts behind the last of them counts as text.size().
    auto linesOf = [&](std::string_view text) {
        generator.Populate(text, settings);
        std::vector<size_t> starts;
        for (auto& line : generator.lines())
            starts.push_back(line.first < generator.characters().size() ? generator.characters()[line.first].offset
                                                                        : text.size());
        return starts;
    };
    using Starts = std::vector<size_t>;
    EXPECT_EQ(linesOf("word word word"), (Starts{0, 10}));
    EXPECT_EQ(linesOf("word\n\nword"), (Starts{0, 5, 6}));
    // Without a space the break falls inside the word: two words and a w fit, the next o does not,
    // hence 9. With a space in front the whole word moves down first, so the breaks come at 1 and
    // 10.
    EXPECT_EQ(linesOf("wordwordwordword"), (Starts{0, 9}));
    EXPECT_EQ(linesOf(" wordwordwordword"), (Starts{0, 1, 10}));
    EXPECT_EQ(linesOf("word word word word word word word word word word word"),
              (Starts{0, 10, 20, 30}));    // no room for more
    settings.bestFit = true;
    settings.minSize = 5;
    // Four lines fit at size 20. Best fit has to choose a smaller size, down to minSize, to show
    // more of them.
    EXPECT_GT(linesOf("word word word word word word word word word word word word word word").size(), 4u);
    EXPECT_LT(generator.fontSizeUsed(), 20);
    settings.bestFit = false;

    settings.alignment = TextAnchor::LowerRight;
    generator.Populate("x", settings);
    ASSERT_EQ(generator.vertices().size(), 4u);
    auto& corners = generator.vertices();    // upper left, upper right, lower right, lower left
    // Positions count from the middle of the box with y upwards: its right edge is at size.x / 2,
    // its lower edge at -50.
    EXPECT_GT(corners[1].position.x, settings.size.x / 2 - 5);
    EXPECT_LT(corners[3].position.y, -30);
    EXPECT_GT(corners[0].position.y, corners[3].position.y);
    EXPECT_LT(corners[0].position.x, corners[1].position.x);
}

TEST(TextGenerator, GivesPicturesTheirRoom) {
    TextSettings settings;
    settings.fontSize = 20;
    settings.size = {1000, 1000};
    TextGenerator generator;
    generator.Populate("g\ng", settings);
    float line = generator.lines()[1].top, ascent = float(Font::Default()->ascent(20));
    generator.Populate("<quad name=x size=40 width=1 />g\ng", settings);
    // The picture's 40 replaces the ascent of the first line, and the part below the base line
    // stays. An ascent of 16 in a line of 20 would give 44.
    EXPECT_EQ(generator.lines()[1].top, 40 + line - ascent);    // it stands on the base line

    settings.pixelsPerUnit = 0.6f;
    generator.Populate("<quad name=x size=24 width=1 />g", settings);    // 14.4 pixels
    EXPECT_NEAR(generator.vertices()[1].position.x - generator.vertices()[0].position.x, 14.4, 1e-3);
    float x = generator.characters()[1].x;
    EXPECT_EQ(x, std::round(x));    // letters behind it stay sharp
}

TEST(TextGenerator, ReadsTags) {
    TextSettings settings;
    settings.fontSize = 20;
    settings.size = {1000, 100};
    TextGenerator generator;
    struct {
        const char* text;
        size_t glyphs;
        // The 80 at the end of the first tag is an alpha of 128. A colour without alpha is opaque,
        // and text outside a color tag is white here.
        Color32 last;
        float heightOfLast;
    } cases[] = {
        {"a<color=#00ff0080>b</color>", 2, {0, 255, 0, 128}, 15},
        {"<color=red>a<size=40><b>l</b></size></color>", 2, {255, 0, 0, 255}, 32},
        {"<color=red>a</color>l", 2, {255, 255, 255, 255}, 15},
        {"1<color=blue", 12, {255, 255, 255, 255}, 11},    // no tags: shown as they stand
        {"<b>x", 4, {255, 255, 255, 255}, 11},
        {"</b>l", 5, {255, 255, 255, 255}, 15},
        {"<quad name=x size=30 width=2 />", 1, {255, 255, 255, 255}, 30},
    };
    for (auto& c : cases) {
        generator.Populate(c.text, settings);
        auto& vertices = generator.vertices();
        ASSERT_EQ(vertices.size(), c.glyphs * 4) << c.text;
        EXPECT_EQ(vertices.back().color, c.last) << c.text;
        // The fourth vertex from the end is the upper left corner of the last quad and the very
        // last its lower left, so this is the quad's height.
        EXPECT_NEAR(vertices[vertices.size() - 4].position.y - vertices.back().position.y, c.heightOfLast, 1.1)
            << c.text;
    }
    settings.richText = false;
    generator.Populate("<b>x</b>", settings);
    EXPECT_EQ(generator.vertices().size(), 8u * 4);
}
