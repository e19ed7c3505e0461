#include <gtest/gtest.h>

#include "resources/ResLoaderMgr.h"

using namespace Orvane;

TEST(ResLoaderMgr, TurnsPathsIntoAddresses) {
    struct { const char *path, *address; } cases[] = {
        {"Font/WRYH.ttf", "font/wryh=u"}, {"CharacterSet/characters.txt", "characterset/characters=e"},
        {"Levels/Town.scene", "levels/town=i"}, {"Video/Intro.mp4", "video/intro=az"}, {"Role/A.PNG", "role/a.png"},
        {"Role/Hero", "role/hero"}, {"a.b/Hero", "a.b/hero"}, {"Role/Hero.", "role/hero."}, {"Old.png.d/New.png", "old=a.d/new=a"},
        {"x.json", "x.json"}, {"Role/ÄΩ龙.png", "role/äω龙=a"}};
    for (int time = 0; time < 2; ++time)     // the second time from memory
        for (auto& c : cases) EXPECT_EQ(ResLoaderMgr::Instance()->GetConvertAddressName(c.path), c.address);
}
