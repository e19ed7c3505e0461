/*
 * Checks the speech bubbles over entities: how long they stay, how their text is broken into
 * lines, and how emotes in them change. TalkStage has three monsters that can speak, and its
 * bubbles are counted by their draws. The later tests build a HUDTalk directly, whose first nine
 * quads are the background and whose text follows from index 9.
 */
#include <gtest/gtest.h>

#include "hud/HudStage.h"

using namespace Orvane;

namespace {
struct TalkStage : HudStage {
    TalkStage() {
        setting.TalkBk = Sprite("bubble_40x20");
        for (int64_t id : {1, 2, 3}) AddMonster(id);
    }
    void Talk(int64_t id, const std::string& text, float seconds = 0) {
        talks.ShowTalk(id, text, 0, seconds, 7, nullptr, 0);
    }
};
}

TEST(HUDTalk, BubblesComeAndGo) {
    TalkStage stage;
    auto draws = [&](double seconds = 0.02) {
        stage.Tick(seconds);
        return stage.Draws() / 2;    // each has a background and characters
    };
    stage.Talk(1, "one", 0.5f);    // below a second: 5
    stage.Talk(2, "two", 1);
    // There is no entity 9, so this adds no bubble.
    stage.Talk(9, "nobody");
    EXPECT_EQ(draws(), 2u);
    stage.Talk(1, "again", 3);
    // A new text replaces the bubble that its speaker already has.
    EXPECT_EQ(draws(), 2u);
    EXPECT_EQ(draws(1.5), 1u);
    stage.talks.HideAllTalk();
    EXPECT_EQ(draws(), 0u);
    stage.Talk(3, "later", 2);
    EXPECT_EQ(draws(), 0u);
    stage.talks.ShowAllTalk();
    EXPECT_EQ(draws(), 1u);
    EXPECT_EQ(draws(2.5), 0u);
    EXPECT_TRUE(stage.talks.IsEmpty());

    stage.sheets->frames = 3;    // a text that has to wait for a sprite
    stage.Talk(1, "sun[5#sun_9x9]");
    stage.Talk(2, "moon[5#moon_9x9]");
    stage.talks.EraseTalk(2);
    for (int i = 0; i < 5; ++i) stage.Tick();
    // One bubble with a background, characters and the sun's picture. The second was erased while
    // its sprite was loading and must not come back.
    EXPECT_EQ(stage.Draws(), 3u);

    stage.setting.TalkTitle.clear();
    stage.Talk(3, "no style yet");
    stage.setting.TalkTitle.resize(1);
    stage.setting.HudFonts.clear();
    stage.Talk(3, "no font yet");
    stage.Tick();
    // Without a style or a font a talk is dropped, and the bubble from before stays as it was.
    EXPECT_EQ(stage.Draws(), 3u);
}

TEST(HUDTalk, BreaksLinesAtItsWidth) {
    TalkStage stage;
    stage.setting.TalkWidth = 100;
    stage.setting.TalkTitle[0].CharGap = 4;
    stage.setting.TalkTitle[0].LineGap = 3;
    int32_t icon = stage.Sprite("icon_40x50");
    auto talk = Make<HUDTalk>();
    // Two icons take 2 * (40 + 4) = 88 of the 100, and a third no longer fits, so it starts the
    // second line. The written \n starts the third.
    talk->ShowTalk(Format("[4#{0}][4#{0}][4#{0}]\\n[4#{0}]", icon), 0, 0);
    ASSERT_EQ(talk->m_aSprite.size, 9 + 4);
    auto F = float(stage.font->GetFontHeight());
    float height = 3 * 50 + 2 * 3;    // icons make lines higher; the last line begins after its line break
    Vector2 places[] = {{0, height - 50}, {44, height - 50}, {0, 53}, {4, 0}};
    // The text is centred by half of its widest line, 88 / 2 = 44.
    for (int32_t i = 0; i < 4; ++i) EXPECT_EQ(talk->m_aSprite[9 + i]->Offset, places[i] - Vector2(44, 0)) << i;
    EXPECT_EQ(talk->m_aSprite[0]->width, 88 + 2 * 15);
    EXPECT_EQ(talk->m_aSprite[0]->height, height + 2 * 20);
    EXPECT_EQ(talk->m_aSprite[0]->Offset, Vector2(-(15 + 44), -10 - 20));

    // A blank that no longer fits ends its line.
    talk->ClearSprite();
    stage.setting.TalkWidth = 90;
    talk->ShowTalk(Format("[4#{0}][4#{0}] [4#{0}]", icon), 0, 0);
    // The icons take 88 of the 90. The blank goes with the line break, so the third icon stands
    // right at the start of its line.
    EXPECT_EQ(talk->m_aSprite[talk->m_aSprite.size - 1]->Offset.x, -44);
    EXPECT_EQ(talk->m_aSprite[0]->width, 88 + 2 * 15);

    std::string lines;
    for (int i = 0; i < 150; ++i) lines += "\n";
    talk->ClearSprite();
    talk->ShowTalk(lines, 0, 0);
    // 150 breaks make 151 lines, and empty ones are as high as the font.
    EXPECT_EQ(talk->m_aSprite[0]->height, 151 * F + 150 * 3 + 2 * 20);
}

TEST(HUDTalk, EmotesStandWhileTheyMove) {
    TalkStage stage;
    stage.AddEmote(1, {"e0_8x8", "e1_8x8"});
    auto talk = Make<HUDTalk>();
    talk->ShowTalk("[6#1][6#99]x", 0, 0);
    ASSERT_EQ(talk->m_aSprite.size, 9 + 2);    // an unknown emote is left out
    HUDVertex* emote = talk->m_aSprite[9];
    int32_t first = emote->SpriteID;
    EXPECT_TRUE(talk->UpdateGif(0));
    EXPECT_NE(emote->SpriteID, first);
    // The next picture takes the place of the old one, from 0 to 8, without being turned over.
    EXPECT_EQ(emote->vecLU.y, 0);
    EXPECT_EQ(emote->vecLD.y, 8);
}
