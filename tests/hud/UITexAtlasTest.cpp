/*
 * Checks how an atlas keeps track of its free areas: when sprites are inserted, when their areas
 * are given back, and when the areas are worked out from sprites that already lie in a picture.
 * The first test follows exact numbers, the second compares random layouts with a grid of cells,
 * and the third feeds in extreme numbers.
 */
#include "hud/UITexAtlas.h"

#include <gmock/gmock.h>

#include <random>

#include "hud/UISpriteInfo.h"

using namespace Orvane;
using testing::ElementsAre;
using Area = IntegerRectangle;

namespace {
std::shared_ptr<UITexAtlas> Free(int32_t side) {
    auto atlas = Make<UITexAtlas>();
    atlas->SetSize(side, side);
    atlas->Clear();
    return atlas;
}
}

TEST(UITexAtlas, PlacesSpritesIntoTheFirstAreaThatFits) {
    auto atlas = Free(1024);
    EXPECT_EQ(atlas->InsertArea(100, 40), (Area{0, 0, 100, 40}));
    // The rest of the square is split in two: what is right of the sprite, at its height, and
    // everything above it in full width.
    EXPECT_THAT(atlas->FreeAreas, ElementsAre(Area{100, 0, 924, 40}, Area{0, 40, 1024, 984}));
    EXPECT_EQ(atlas->InsertArea(50, 40), (Area{100, 0, 50, 40}));
    EXPECT_EQ(atlas->InsertArea(30, 50), (Area{0, 40, 30, 50}));    // too high for the free area beside them
    EXPECT_EQ(atlas->InsertArea(1025, 10), std::nullopt);
    // It would have to start within 24 of the corner, where the first sprite lies.
    EXPECT_EQ(atlas->InsertArea(1000, 1000), std::nullopt);

    atlas->MergeArea({0, 40, 30, 50});
    atlas->MergeArea({100, 0, 50, 40});
    EXPECT_TRUE(atlas->MergeArea({0, 0, 100, 40}));
    EXPECT_THAT(atlas->FreeAreas, ElementsAre(Area{0, 0, 1024, 1024}));    // all free areas are joined again
    EXPECT_TRUE(atlas->InsertArea(1024, 1024));
    EXPECT_THAT(atlas->FreeAreas, ElementsAre());
}

// Sprites of a picture may touch and overlap each other and the edges. Free is exactly what no sprite covers.
TEST(UITexAtlas, FreesExactlyWhatThePictureLeaves) {
    constexpr int SIDE = 24;
    // The fixed seed gives the same layouts in each run, so a round that fails can be repeated.
    std::mt19937 random(7);
    auto upTo = [&](int limit) { return int(random() % unsigned(limit + 1)); };
    for (int round = 0; round < 300; ++round) {
        auto atlas = Free(SIDE);
        // Sized once, so the pointers given to the atlas stay valid until the areas are merged.
        std::vector<UISpriteInfo> sprites(size_t(1 + upTo(6)));
        int cover[SIDE][SIDE] = {};
        for (auto& sprite : sprites) {
            const int x = upTo(SIDE) - 2, y = upTo(SIDE) - 2, width = 1 + upTo(12), height = 1 + upTo(12);
            sprite.outer = {float(x), float(y), float(width), float(height)};    // y is measured from the top
            atlas->AddExistSprite(&sprite);
            // The cells are clipped to the square, and rows are turned over: y = 0 at the top is
            // row 23 here. Cells are set, not counted, because sprites may overlap.
            for (int i = std::max(x, 0); i < std::min(x + width, SIDE); ++i)
                for (int j = std::max(y, 0); j < std::min(y + height, SIDE); ++j) cover[i][SIDE - 1 - j] = 1;
        }
        atlas->MergeFreeArea();
        for (const Area& area : atlas->FreeAreas)
            for (int i = area.x; i < area.right(); ++i)
                for (int j = area.y; j < area.top(); ++j) ++cover[i][j];
        // A 0 is a cell that was forgotten, a 2 one that is both covered and free or lies in two
        // free areas.
        for (auto& column : cover) ASSERT_THAT(column, testing::Each(1)) << "round " << round;
    }
}

TEST(UITexAtlas, SurvivesAnyNumbersOfADamagedArchive) {
    auto atlas = Free(INT32_MAX);
    EXPECT_EQ(atlas->texWidth(), 16384);
    UISpriteInfo sprites[4];
    // Too large, not a number, of negative size, and beyond the range of int32_t. Converting such
    // floats to integers is undefined in C++, so the atlas has to limit them first.
    const Rect places[] = {{1e30f, -1e30f, 1e30f, 1e30f}, {NAN, 0, INFINITY, 5}, {-5, 5, -10, 10}, {0, 0, 3e9f, 3e9f}};
    for (int i = 0; i < 4; ++i) {
        sprites[i].outer = places[i];
        atlas->AddExistSprite(&sprites[i]);
    }
    atlas->MergeFreeArea();
}
