/*
 * Checks how paths become bundle addresses, how the font and shaders are warmed up, how handles
 * kept by path are released, and how download lists are gathered. Warming up is spread over frames
 * and sets a flag at its end, which DoClean takes back. Most tests share one manager, so its state
 * is brought to a known point within the test itself.
 */
#include "resources/ResLoaderMgr.h"

#include <gtest/gtest.h>

#include <filesystem>

#include "base/File.h"
#include "context/ConnectParams.h"
#include "context/GlobalContext.h"
#include "engine/system/App.h"
#include "engine/widgets/Font.h"
#include "resources/AssetBundleDataReader.h"
#include "resources/AssetBundleManager.h"
#include "resources/ResourceHelper.h"
#include "support/Package.h"

using namespace Orvane;

TEST(ResLoaderMgr, TurnsPathsIntoAddresses) {
    // A known ending turns into its short code wherever it stands, so "Old.png.d/New.png" is
    // changed twice. Endings are matched before the path is put into lower case: ".PNG" is kept
    // and only made small. Letters beyond ASCII are lowered too.
    struct {
        const char *path, *address;
    } cases[] = {{"Font/WRYH.ttf", "font/wryh=u"},
                 {"CharacterSet/characters.txt", "characterset/characters=e"},
                 {"Levels/Town.scene", "levels/town=i"},
                 {"Video/Intro.mp4", "video/intro=az"},
                 {"Role/A.PNG", "role/a.png"},
                 {"Role/Hero", "role/hero"},
                 {"a.b/Hero", "a.b/hero"},
                 {"Role/Hero.", "role/hero."},
                 {"Old.png.d/New.png", "old=a.d/new=a"},
                 {"x.json", "x.json"},
                 {"Role/ÄΩ龙.png", "role/äω龙=a"}};
    for (int time = 0; time < 2; ++time)    // the second time from memory
        for (auto& c : cases) EXPECT_EQ(ResLoaderMgr::Instance()->GetConvertAddressName(c.path), c.address);
}

TEST(ResLoaderMgr, WarmsTheFontUpOnceItIsThere) {
    Package package;
    package.Add("font", {{"Assets/Res/Font/WRYH.ttf", *ReadFile(Font::Default()->name)}});
    package.Add("characters", {{"Assets/Res/CharacterSet/characters.txt", "战x"}});
    package.Install();
    auto& manager = *GlobalContext::resMgr;
    manager.WarmUpFontTexture();
    // The call returns before the font has been loaded, so the flag must still be down here.
    EXPECT_FALSE(manager.fontTextureWarmedUp);
    Frame::Run(0.1, 10);
    EXPECT_TRUE(manager.fontTextureWarmedUp);
    CharacterInfo glyph;
    EXPECT_TRUE(Wait(ResourceHelper::LoadResourceAsync<Font>("Font/WRYH.ttf"))->GetCharacterInfo('x', glyph, 18));
    manager.DoClean();
    EXPECT_FALSE(manager.fontTextureWarmedUp);
}

TEST(ResLoaderMgr, WarmsUpAgainAfterARelogInThatCameBetween) {
    Package package;
    package.Add("font", {{"Assets/Res/Font/WRYH.ttf", *ReadFile(Font::Default()->name)}});
    package.AddAs("shader", AssetBundleDataReader::shaderName,
                  {{"Assets/Res/Shader/all.shadervariants", R"({"variants": []})"}});
    package.Install();
    auto& manager = *GlobalContext::resMgr;
    auto warmUp = [&] {
        manager.WarmUpFontTexture();
        manager.WarmUpShaderVariants();
    };
    // No frame runs between this and the cleaning, so both warm-ups are interrupted while they
    // wait.
    warmUp();
    manager.DoClean();
    GlobalContext::assetBundleManager->DoClean();    // tells those who wait
    Frame::Run(0.1, 10);
    // The interrupted warm-ups must not raise the flags afterwards, nor keep the second attempt
    // from working.
    EXPECT_FALSE(manager.fontTextureWarmedUp || manager.shaderloaded);
    warmUp();
    Frame::Run(0.1, 10);
    EXPECT_TRUE(manager.fontTextureWarmedUp && manager.shaderloaded);
}

TEST(ResLoaderMgr, LetsGoOfWhatWasLeftToItByPath) {
    auto& manager = *ResLoaderMgr::Instance();
    std::string gone;
    auto add = [&](const std::string& path, char name) {
        manager.AddCacheHandle(path, [&gone, name] { gone += name; });
    };
    for (char name : {'1', '2', '3'}) add("a", name);
    add("my/config", 'c');
    add("b", 'b');
    // A handle that throws must neither stop ReleaseAll nor let the exception out of it.
    manager.AddCacheHandle("b", [] { throw std::runtime_error("gone already"); });
    EXPECT_TRUE(manager.Release("a"));
    EXPECT_TRUE(manager.Release("a"));
    // Each Release lets go of one handle, the oldest first, so "3" is still held after two calls.
    EXPECT_EQ(gone, "12");
    manager.ReleaseAllConfig();
    // Only "my/config" goes here; the handles of "a" and "b" stay until ReleaseAll.
    EXPECT_EQ(gone, "12c");
    manager.ReleaseAll(true);
    EXPECT_EQ(gone, "12c3b");
    EXPECT_FALSE(manager.Release("a"));
}

TEST(ResLoaderMgr, ListsWhatIsDownloadedBeforeItIsNeeded) {
    Package package;
    for (int64_t size : {3000000, 145727}) {
        package.AddText(std::to_string(size));
        package.manifest.EditMap()["resources"].EditList().back().Set("size", size);
    }
    package.Install();
    auto& manager = *GlobalContext::resMgr;
    for (auto* name : {"3000000", "145727", "145727"}) manager.SetmSubpackageResDicValue(name);
    // This is one byte short of 3 * 1048576, so the result shows rounding down. It also shows that
    // the repeated name counts once: with 145727 added twice the sum would pass 3 MB.
    EXPECT_EQ(manager.GetSubpackSize(), 2);    // 3,145,727 bytes
    manager.SetmSubpackageResDicValue("unknown");
    EXPECT_ANY_THROW(manager.GetSubpackSize());

    // The list is written to a relative path, so the working directory is moved to the temporary
    // folder first.
    std::filesystem::current_path(App::temporaryPath);
    ConnectParams::current().prof = 3;
    manager.subPackageType = FileType::CREATEPLAYER;
    for (auto* name : {"z", "a", "z", "b"}) manager.SetPreDownDicValue(name);
    manager.WritePreDownFile();
    // Names keep the order in which they first came, and the second "z" adds no line. The 3 in the
    // file name is prof.
    EXPECT_EQ(ReadFile("subpack/predown_3.txt"), "z,8_1\na,8_2\nb,8_3\n");
}
