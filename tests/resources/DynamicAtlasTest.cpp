#include "resources/DynamicAtlas.h"

#include <gmock/gmock.h>

#include <random>

#include "support/LogWatch.h"

using namespace Orvane;

namespace {
Asset<Texture2D> Filled(int width, int height, Color32 color) {
    auto texture = Make<Texture2D>(width, height);
    texture->SetPixels(std::vector<Color32>(size_t(width * height), color));
    return texture;
}
}

TEST(DynamicAtlas, PlacesTexturesWithAGutter) {
    DynamicAtlas atlas;
    atlas.SetTexture(Filled(64, 32, {1, 1, 1}), "a");
    EXPECT_THAT(atlas.pages()[0]->freeAreasList(),
                testing::ElementsAre(IntegerRectangle{0, 36, 1024, 988}, IntegerRectangle{68, 0, 956, 1024}));
    atlas.SetTexture(Filled(64, 32, {2, 2, 2}), "b");
    EXPECT_EQ(atlas.GetSpriteData("b")->rect, (Rect{0, 36, 64, 32}));
    EXPECT_THAT(atlas.pages()[0]->freeAreasList(),
                testing::ElementsAre(IntegerRectangle{0, 72, 1024, 952}, IntegerRectangle{68, 0, 956, 1024}));
    EXPECT_EQ(atlas.GetTexture(0)->GetPixel(63, 36), Color32(2, 2, 2));
    EXPECT_EQ(atlas.GetSpriteData("c"), nullptr);

    EXPECT_EQ(atlas.GetSpriteData("a")->referenceCount, 1);
    atlas.RemoveTexture("a", true);
    EXPECT_EQ(atlas.GetTexture(0)->GetPixel(0, 0), Color32(0, 0, 0, 0));
    EXPECT_EQ(atlas.GetSpriteData("a"), nullptr);
    atlas.SetTexture(Filled(64, 32, {3, 3, 3}), "d");
    EXPECT_EQ(atlas.GetSpriteData("d")->rect, (Rect{0, 0, 64, 32}));

    atlas.SetTexture(Filled(1025, 4, {4, 4, 4}), "large");    // too large: used as it is
    EXPECT_EQ(atlas.GetSpriteData("large")->own->width(), 1025);
    EXPECT_EQ(atlas.pages().size(), 1u);
}

// Textures are added and removed at random; none may cover another one.
TEST(DynamicAtlas, KeepsTexturesApart) {
    LogWatch log;
    DynamicAtlas atlas;
    std::mt19937 random(3);
    std::vector<std::string> names;
    for (int i = 0; i < 600; ++i) {
        if (!names.empty() && random() % 3 == 0) {
            std::swap(names[random() % names.size()], names.back());
            atlas.RemoveTexture(names.back(), false);
            names.pop_back();
        }
        names.push_back(std::to_string(i));
        atlas.SetTexture(Make<Texture2D>(int(20 + random() % 150), int(20 + random() % 150)), names.back());
    }
    std::vector<SaveTextureData> all;
    for (auto& name : names) all.push_back(*atlas.GetSpriteData(name));
    for (size_t i = 0; i < all.size(); ++i)
        for (size_t j = 0; j < i; ++j) {
            const Rect &a = all[i].rect, &b = all[j].rect;
            bool isApart = all[i].texIndex != all[j].texIndex || a.x >= b.xMax() || b.x >= a.xMax() ||
                           a.y >= b.yMax() || b.y >= a.yMax();
            ASSERT_TRUE(isApart) << names[i] << " and " << names[j];
        }
}
