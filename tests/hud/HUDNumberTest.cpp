/*
 * Puts damage numbers on a small stage and checks which sprites they get, where these stand and
 * how long they last. Show adds one number and turns its row of sprites into a list of widths,
 * which a table of cases is compared with. The last test follows a list of numbers, newest first,
 * through time, an open UI, a dark screen and a movie.
 */
#include <gtest/gtest.h>

#include "hud/HUDNumberEntry.h"
#include "hud/HudStage.h"

using namespace Orvane;

namespace {
// Alpha and scale stay at 1, so the widths of the sprites and the gap of 2 decide where the parts
// of a number stand.
struct NumberStage : HudStage {
    NumberStage() {
        HudAnimAttibute style;
        style.AlphaCurve = style.ScaleCurve = 1;
        style.MoveCurve = {{0, 0}, {1, 70}};
        style.SpriteGap = 2;
        style.AlignType = HUDAlignType::align_center;
        setting.NumberAttibute.resize(7, style);
        numbers.InitNumberSetting(6, nullptr);
        for (int32_t type = 1; type <= 6; ++type)
            numbers.RegSpriteSetting(type, "head_40x9", "hit", 1, "back_50x19", 5);
    }
    std::string Show(DamageType type, double value, bool head = false, bool add = false, bool sub = false) {
        // Emptied first, so that latest() is null and the result is "" if the number is refused.
        numbers.Clear();
        numbers.AddHudNumber({}, type, value, head, add, sub);
        std::string widths;
        for (int32_t i = 0; numbers.latest() && i < numbers.latest()->m_aSprite.size; ++i)
            widths += std::to_string(numbers.latest()->m_aSprite[i]->width) + " ";
        return widths;
    }
};
}

TEST(HUDNumber, ShowsSignsAndDigits) {
    NumberStage stage;
    using T = DamageType;
    // The sprite of a digit is 20 plus the digit wide, the plus sign 10, the minus sign 11, and a
    // head adds 40 and 50. So 12.7 with a minus is cut to 12 and gives 11, 21, 22. A negative cure
    // gets the minus although a plus was asked for, and a dodge shows neither sign nor digits.
    struct {
        DamageType type;
        double value;
        bool head, add, sub;
        const char* widths;
    } cases[] = {
        {T::HURT, 0, false, false, false, "20 "},
        {T::HURT, 12.7, false, false, true, "11 21 22 "},
        {T::CURE, 305, false, true, false, "10 23 20 25 "},
        {T::CURE, -4, false, true, false, "11 24 "},
        {T::HURT, 9, true, false, false, "40 50 29 "},
        {T::DODGE, 9, true, false, true, "40 50 "},
        {T::HURT, INFINITY, true, true, true, ""},
        {T::HURT, NAN, true, true, true, ""},
        {T(-1), 5, true, true, true, ""},
        {T(99), 5, true, true, true, ""},
    };
    for (auto& c : cases) EXPECT_EQ(stage.Show(c.type, c.value, c.head, c.add, c.sub), c.widths) << c.value;

    stage.Show(DamageType::HURT, 111);
    auto& row = stage.numbers.latest()->m_aSprite;    // width 3 * 21 and two gaps: half of it to the left
    EXPECT_EQ(row[0]->Offset, Vector2(-33.5f, 0));
    // Two digits with their gaps come before it: 2 * (21 + 2) = 46.
    EXPECT_EQ(row[2]->Offset, Vector2(-33.5f + 46, 0));
}

TEST(HUDNumber, RisesExpiresAndHides) {
    NumberStage stage;
    stage.Show(DamageType::HURT, 5);
    stage.numbers.AddHudNumber({0, 0, -20}, DamageType::HURT, 6, false, false, false);
    EXPECT_GT(stage.numbers.latest()->m_aSprite[0]->WorldPos.z, stage.ui->far);    // behind the camera
    // m_pNext leads to the older number, which is the one in view.
    HUDVertex* digit = stage.numbers.latest()->m_pNext->m_aSprite[0];
    stage.Tick(1);
    EXPECT_FLOAT_EQ(digit->Move.y, 70);
    EXPECT_EQ(stage.numbers.GetCmdBuffer()->size(), 1u);
    stage.numbers.OnOpenUI();
    EXPECT_EQ(stage.numbers.GetCmdBuffer()->size(), 0u);
    stage.numbers.AddHudNumber({}, DamageType::HURT, 7, false, false, false);
    stage.numbers.OnCloseUI();
    stage.Tick(0.9);
    EXPECT_EQ(stage.numbers.GetCmdBuffer()->size(), 1u);
    EXPECT_EQ(stage.numbers.latest()->m_pNext->m_pNext, nullptr);    // numbers that came meanwhile are dropped
    stage.numbers.OnStartScreenDark(0.01f);
    stage.Tick(0.02);
    stage.numbers.AddHudNumber({}, DamageType::HURT, 8, false, false, false);    // the screen isn't dark any more
    EXPECT_NE(stage.numbers.latest()->m_pNext->m_pNext, nullptr);
    // The first two were 1 + 0.9 + 0.02 = 1.92 seconds old and still listed; 0.2 more ends them,
    // while the newest stays.
    stage.Tick(0.2);
    EXPECT_EQ(stage.numbers.latest()->m_pNext, nullptr);
    stage.numbers.OnBeginMovie();
    EXPECT_EQ(stage.numbers.latest(), nullptr);
}
