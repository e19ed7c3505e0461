/*
 * Checks how grids, size fitters and canvas scalers turn settings into rectangles. Settings are
 * changed first and take effect in a layout pass, started directly by Layout::LayOutAll or as part
 * of Frame::Run, so sizes and places are read after one of these. The tests change the same
 * objects again and again, which also shows that nothing of an earlier layout lingers.
 */
#include <gtest/gtest.h>

#include "engine/objects/Frame.h"
#include "engine/objects/SceneObject.h"
#include "engine/system/Screen.h"
#include "engine/widgets/Canvas.h"
#include "engine/widgets/CanvasScaler.h"
#include "engine/widgets/ContentSizeFitter.h"
#include "engine/widgets/GridLayoutGroup.h"
#include "engine/widgets/RectTransform.h"
#include "engine/widgets/Text.h"

using namespace Orvane;

TEST(Layout, AGridPlacesItsCells) {
    auto* grid = SceneObject::Create("grid")->AddComponent<GridLayoutGroup>();
    RectTransform& rect = *RectTransform::Of(&grid->transform());
    rect.set_sizeDelta({100, 200});
    std::vector<RectTransform*> cells;
    for (int i = 0; i < 5; ++i)
        cells.push_back(SceneObject::Create("cell", &grid->transform())->AddComponent<RectTransform>());
    SceneObject::Create("hidden", &grid->transform())->SetActive(false);
    grid->cellSize = {20, 10};
    grid->spacing = {10, 5};
    // localPosition counts from the grid's pivot with y upwards, so the left edge is subtracted
    // from x, and y is taken down from the upper edge.
    auto middle = [&](size_t i) {    // from the upper left corner
        Vector2 at(cells[i]->transform().localPosition());
        return Vector2(at.x - rect.rect().x, rect.rect().yMax() - at.y);
    };
    struct {
        const char* what;
        // Changes add up from case to case, so the order of the cases matters: the last one still
        // has two columns, the vertical axis and the lower right start corner.
        std::function<void()> change;
        Vector2 first, second, last;
    } cases[] = {
        {"three fit", [] {}, {10, 5}, {40, 5}, {40, 20}},
        {"padding",
         [&] {
             // The 8 and 4 move the first middle from 10, 5 to 18, 9. The 8 and 30 leave 62 of 100
             // units, enough for two cells with their gap (50) but not for three (80). The fifth
             // cell thus opens the third row, at 4 + 30 + 5 = 39.
             grid->padding = {8, 0, 30, 4};
         },
         {18, 9},
         {48, 9},
         {18, 39}},
        {"columns",
         [&] { grid->padding = {}, grid->constraint = GridConstraint::FixedColumnCount; },
         {10, 5},
         {40, 5},
         {10, 35}},
        {"downwards", [&] { grid->startAxis = GridAxis::Vertical; }, {10, 5}, {10, 20}, {40, 20}},
        {"from the lower right", [&] { grid->startCorner = GridCorner::LowerRight; }, {40, 35}, {40, 20}, {10, 20}},
        {"aligned", [&] { grid->childAlignment = TextAnchor::LowerRight; }, {90, 195}, {90, 180}, {60, 180}}};
    // In the last case the block of two columns and three rows is 50 by 40, which leaves 50 and
    // 160 units free. Alignment to the lower right adds these to the places of the case before:
    // 40, 35 becomes 90, 195.
    for (auto& c : cases) {
        c.change();
        Layout::LayOutAll();
        EXPECT_EQ(middle(0), c.first) << c.what;
        EXPECT_EQ(middle(1), c.second) << c.what;
        EXPECT_EQ(middle(4), c.last) << c.what;
    }
}

TEST(Layout, FittersTakeTheSizeOfTheirContent) {
    auto* canvas = SceneObject::Create("canvas")->AddComponent<Canvas>();
    auto* grid = SceneObject::Create("grid", &canvas->transform())->AddComponent<GridLayoutGroup>();
    auto* fitter = grid->object().AddComponent<ContentSizeFitter>();
    fitter->verticalFit = FitMode::PreferredSize;
    RectTransform& rect = *RectTransform::Of(&grid->transform());
    rect.set_sizeDelta({250, 1});
    for (int i = 0; i < 5; ++i) SceneObject::Create("cell", &grid->transform())->AddComponent<RectTransform>();
    Layout::LayOutAll();
    // The width stays at 250, as the fitter was told about the height alone. Two cells of 100 fit
    // side by side, so five take three rows, 300 high.
    EXPECT_EQ(rect.size(), Vector2(250, 300));

    auto* text = SceneObject::Create("text", &canvas->transform())->AddComponent<Text>();
    text->object().AddComponent<ContentSizeFitter>()->verticalFit = FitMode::PreferredSize;
    text->rectTransform().set_sizeDelta({100, 1});
    text->set_text("one");
    Frame::Run(0.02);
    float line = text->rectTransform().size().y;
    EXPECT_GT(line, 10);
    text->set_text("one\ntwo\nthree");
    Frame::Run(0.02);
    EXPECT_GT(text->rectTransform().size().y, line * 2.5f);
}

TEST(Layout, AFittedLabelIsAsLargeAsItsTextAfterEachChange) {
    Screen::SetResolution(1920, 1080);    // a unit of the canvas is 1.44 pixels
    auto* canvas = SceneObject::Create("canvas")->AddComponent<Canvas>();
    SceneObject* label = SceneObject::Create("label", &canvas->transform());
    // The fitter is added before the Text, so it has to notice content that arrives later.
    auto* fitter = label->AddComponent<ContentSizeFitter>();
    fitter->horizontalFit = fitter->verticalFit = FitMode::PreferredSize;
    label->AddComponent<Text>()->set_text("one");
    auto check = [&](const char* change) {
        Frame::Run(0.02, 2);
        auto& text = *label->GetComponent<Text>();
        EXPECT_FLOAT_EQ(text.rectTransform().size().x, text.preferredWidth()) << change;
        EXPECT_FLOAT_EQ(text.rectTransform().size().y, text.preferredHeight()) << change;
        // A width that falls short by even a rounding error would wrap the text, which shows as a
        // second line.
        EXPECT_EQ(text.generator().lines().size(), 1u) << change << ": " << text.text();
    };
    check("new");
    // From here on label is the clone, and check follows because it captures the variable by
    // reference.
    label = Clone(*label, &canvas->transform());
    label->GetComponent<Text>()->set_text("a clone");
    check("cloned");
    Destroy(label->GetComponent<Text>());
    // No frame runs between Destroy and this, so the fitter has to turn from the old Text to the
    // new one within the same frame.
    label->AddComponent<Text>()->set_text("in place of another");
    check("replaced");
    fitter = label->GetComponent<ContentSizeFitter>();
    // One frame with another mode changes the size while the text stays the same; going back must
    // measure it again.
    fitter->horizontalFit = fitter->verticalFit = FitMode::MinSize;
    Frame::Run(0.02);
    fitter->horizontalFit = fitter->verticalFit = FitMode::PreferredSize;
    check("after MinSize");
    // Adds a space and a w per round, from 1 to 39 characters, so there are many widths and many
    // places where a line could break.
    for (std::string words = "w"; words.size() < 40; words += " w") {
        label->GetComponent<Text>()->set_text(words);
        check("longer");
    }
}

TEST(Layout, ACanvasScalerDecidesTheSizeOfUnits) {
    Screen::SetResolution(1600, 600);
    auto* canvas = SceneObject::Create("canvas")->AddComponent<Canvas>();
    auto* scaler = canvas->object().AddComponent<CanvasScaler>();
    struct {
        ScaleMode mode;
        ScreenMatchMode match;
        // The screen is 2 times as wide and 1 times as high as a reference of 800 by 600. Expand
        // takes the smaller ratio, Shrink the larger, and a share of 0 the width's. A share of 0.5
        // gives 2^0.5 * 1^0.5, the square root of 2.
        float share, expected;
    } cases[] = {{ScaleMode::ConstantPixelSize, ScreenMatchMode::Expand, 0, 1.5f},
                 {ScaleMode::ScaleWithScreenSize, ScreenMatchMode::Expand, 0, 1},
                 {ScaleMode::ScaleWithScreenSize, ScreenMatchMode::Shrink, 0, 2},
                 {ScaleMode::ScaleWithScreenSize, ScreenMatchMode::MatchWidthOrHeight, 0, 2},
                 {ScaleMode::ScaleWithScreenSize, ScreenMatchMode::MatchWidthOrHeight, 0.5f, std::sqrt(2.0f)}};
    // Stays set during the later cases, where scaling with the screen has to ignore it.
    scaler->scaleFactor = 1.5f;
    for (auto& c : cases) {
        scaler->uiScaleMode = c.mode;
        scaler->screenMatchMode = c.match;
        scaler->matchWidthOrHeight = c.share;
        Frame::Run(0.02);
        EXPECT_FLOAT_EQ(canvas->scaleFactor(), c.expected);
        EXPECT_FLOAT_EQ(RectTransform::Of(&canvas->transform())->size().x, 1600 / c.expected);
    }
}
