/*
 * Checks the atlas manager of the HUD by what ends up in the pictures: sprites of one plain colour
 * go in, and PixelAt reads the colour back from the atlas they were given. Around this the tests
 * follow the life of a page, which is asked for with QueryByAtlas, given back with ReleaseByAtlas
 * and unloaded by a later Update, and that of a sprite, whose place and id can pass to another.
 * The last test feeds hand-written archives to ReadData. Time passes only through Frame::Run, so
 * the waits cost nothing.
 */
#include "hud/CAtlasMng.h"

#include <gmock/gmock.h>

#include "base/File.h"
#include "context/GlobalContext.h"
#include "engine/drawing/Graphics.h"
#include "engine/system/Time.h"
#include "hud/CSerialize.h"
#include "hud/HudSetting.h"
#include "hud/UISpriteGifManager.h"
#include "support/LogWatch.h"
#include "support/Package.h"

using namespace Orvane;

namespace {
const Color32 RED(255, 0, 0), GREEN(0, 255, 0), BLUE(0, 0, 255), NOTHING(0, 0, 0, 0);

Asset<Texture2D> Filled(int width, int height, Color32 color) {
    auto texture = Make<Texture2D>(width, height);
    texture->SetPixels(std::vector<Color32>(size_t(width * height), color));
    texture->Apply();
    return texture;
}

std::string Png(int width, int height, Color32 color) {
    return std::string(AsText(EncodePng(Filled(width, height, color)->ToPicture())));
}

struct CAtlasMngTest : testing::Test {
    LogWatch log;
    Package package;
    // The tests expect ids counted from 1, so each of them needs this shared manager to start
    // empty.
    CAtlasMng& atlases = *CAtlasMng::Instance();

    // Reads the two shaders from the source tree by a relative path, so the tests must be run from
    // the folder that holds "sample"; value() throws if a file is missing.
    CAtlasMngTest() {
        Graphics::Start(Output::Headless);
        GlobalContext::hudSetting = HudSetting::Instance();
        for (std::string name : {"HUDBlit", "HUDBlitRect"}) {
            const std::string file = "sample/Assets/Shader/Orvane/Hud/" + name + ".shader";
            HudSetting::Instance()->RegShader(Shader::Parse(ReadFile(file).value(), file));
        }
    }

    // An archive with one atlas "page" of 64 x 64, whose sprite "known" fills its upper half.
    void InstallArchive() {
        // A manager of its own writes the archive, so the one under test gets to know "known" only
        // by loading it.
        CAtlasMng made;
        auto atlas = made.CopyAtlas(Filled(64, 64, RED), "");
        Asset<Sprite> known = Make<Sprite>(atlas->mainTexture.As<Texture2D>(), Rect{0, 32, 64, 32});
        known->name = "known";
        made.AddSpriteByPath(known, "page");
        // The buffer can be longer than what was written, which is why only its first
        // GetBufferSize() bytes go into the package.
        CSerialize archive(SerializeType::write, {}, 0);
        made.Serialize(archive);
        package.Add("archive",
                    {{"Assets/Res/ui/hud/assets_all.bytes",
                      {archive.GetBuffer().begin(), archive.GetBuffer().begin() + archive.GetBufferSize()}}});
        package.Add("page", {{"Assets/Res/ui/hud/page.png", Png(64, 64, RED)}});
        package.Add("emotes",
                    {{"Assets/Res/ui/hudsetting/sprite_gif.xml",
                      "<Root><GifList ID='3' Clip='ui/small.png'><Frame SpriteName='small'/></GifList></Root>"}});
        package.Add("small", {{"Assets/Res/ui/small.png", Png(8, 8, BLUE)}});
        package.Install();
    }

    Color32 PixelAt(const UISpriteInfo* sprite) {    // the colour in the middle of the sprite
        const Picture picture = atlases.GetAtlasByID(sprite->m_nAtlasID)->mainRenderTexture->Read();
        const int x = int(sprite->outer.center().x), y = int(sprite->outer.center().y);
        // Four bytes for each pixel, row after row: in a picture 64 wide, the pixel at (8, 8)
        // begins at byte (8 * 64 + 8) * 4 = 2080.
        const uint8_t* p = &picture.pixels[size_t(y * picture.width + x) * 4];
        return {p[0], p[1], p[2], p[3]};
    }
};
}

TEST_F(CAtlasMngTest, KeepsAddedSpritesWhenThePictureIsDrawn) {
    InstallArchive();
    EXPECT_TRUE(Wait(atlases.LoadAltasData()));
    UISpriteInfo* known = atlases.GetSprite("known");
    ASSERT_TRUE(known);
    auto page = atlases.GetAtlasByID(known->m_nAtlasID);

    UISpriteInfo* before = atlases.AddSprite({}, "before", Filled(16, 16, GREEN));
    EXPECT_EQ(before->m_nAtlasID, page->m_nAtlasID);    // into the free half
    int called = 0;
    // The digits record the order of the calls: 12 means both came, the first one first. A lost
    // call would leave 1 or 2, a swapped pair 21.
    atlases.QueryByAtlas(page, [&] { called = called * 10 + 1; });
    atlases.QueryByAtlas(page, [&] { called = called * 10 + 2; });
    Frame::Run(0.1, 5);
    EXPECT_EQ(called, 12);
    atlases.ReleaseMaterial();    // as logging in again does
    UISpriteInfo* after = atlases.AddSprite({}, "after", Filled(16, 16, BLUE));
    EXPECT_EQ(PixelAt(known), RED);
    EXPECT_EQ(PixelAt(before), GREEN);
    EXPECT_EQ(PixelAt(after), BLUE);

    // Two queries need two releases; only then is the page unused and its waiting time can run
    // out.
    atlases.ReleaseByAtlas(page);
    atlases.ReleaseByAtlas(page);
    Frame::Run(31);
    atlases.Update();
    EXPECT_FALSE(page->m_bLoaded);
    // The page is drawn anew from page.png, which is plain red. The green and the blue sprite are
    // not in that file, so the manager itself must put them back.
    atlases.QueryByAtlas(page);
    Frame::Run(0.1, 5);
    EXPECT_TRUE(page->m_bLoaded);
    EXPECT_EQ(PixelAt(known), RED);
    EXPECT_EQ(PixelAt(before), GREEN);
    EXPECT_EQ(PixelAt(after), BLUE);
}

TEST_F(CAtlasMngTest, ShowsAddedSpritesWhereThePictureIsMissing) {
    auto atlas = atlases.CreateAtlas();
    atlas->m_szAtlasName = "lost";
    atlas->m_bNeedDestroy = atlas->m_bLoaded = false;    // like atlases of the archive
    // Added before the picture is asked for, so the failed load must not cost the sprite its place
    // or its pixels.
    UISpriteInfo* added = atlases.AddSprite({}, "added", Filled(16, 16, GREEN));
    atlases.QueryByAtlas(atlas);
    Frame::Run(0.1, 5);
    EXPECT_EQ(PixelAt(added), GREEN);
    EXPECT_THAT(log.text, testing::HasSubstr("ui/hud/lost.png"));
}

TEST_F(CAtlasMngTest, GivesThePlaceOfAnUnusedSpriteToTheNext) {
    package.Add("one", {{"Assets/Res/ui/one.png", Png(1000, 1000, RED)}});
    package.Install();
    const int32_t one = Wait(atlases.NameToID("one", "ui/one.png", true));
    EXPECT_EQ(one, 1);
    // Asking twice still counts as one use: m_nRef is 1 below, and a single ReleaseSprite is
    // enough to give the sprite up.
    EXPECT_EQ(Wait(atlases.NameToID("one", "ui/one.png", true)), one);
    UISpriteInfo* sprite = atlases.GetSpriteByID(one);
    EXPECT_EQ(sprite->m_nRef, 1);
    EXPECT_EQ(sprite->m_szAtlasName, "dynamicAtlas_1");
    EXPECT_EQ(PixelAt(sprite), RED);

    auto page = atlases.GetAtlasByID(1);    // an atlas that is released while it has sprites keeps them
    atlases.QueryByAtlas(page);
    atlases.ReleaseByAtlas(page);
    Frame::Run(31);
    atlases.Update();
    EXPECT_EQ(PixelAt(sprite), RED);

    // Turns empty when the sprite is destroyed, which the plain pointer would not show; "sprite"
    // must not be used after that.
    Ref<UISpriteInfo> watched = sprite;
    atlases.ReleaseSprite("one");
    EXPECT_EQ(Wait(atlases.NameToID("one", "ui/one.png", true)), one);
    EXPECT_EQ(sprite->m_nRef, 1);    // used again
    atlases.ReleaseSprite("one");
    // 29 seconds after the release the place is still kept, and since a page of 1024 has no room
    // for two pictures of 1000, "two" opens a second page. At 31 seconds "three" takes over the
    // place on page 1 and the id as well.
    Frame::Run(29);
    EXPECT_EQ(atlases.AddSprite({}, "two", Filled(1000, 1000, GREEN))->m_szAtlasName, "dynamicAtlas_2");
    Frame::Run(2);
    UISpriteInfo* three = atlases.AddSprite({}, "three", Filled(1000, 1000, BLUE));
    EXPECT_FALSE(watched);
    EXPECT_FALSE(atlases.FindSpriteByName("one"));
    EXPECT_EQ(three->m_nNameID, one);
    EXPECT_EQ(three->m_nAtlasID, 1);
    EXPECT_EQ(PixelAt(three), BLUE);
    // One pixel wider than a page, so it fits nowhere, not even in a new one.
    for (int i = 0; i < 3; ++i) EXPECT_EQ(atlases.AddSprite({}, "huge", Filled(1025, 1, RED)), nullptr);
    EXPECT_EQ(atlases.m_AtlasPtr.size(), 3);    // one empty page, however often it is asked for
}

TEST_F(CAtlasMngTest, GetsANewPageWhereScriptsHaveTakenTheOthers) {
    // Leaves a strip only 24 high, too low for the icon of 100. The second page, 64 x 64, is too
    // small as a whole, so the icon must open page 3.
    atlases.CreateAtlas()->InsertArea(1024, 1000);
    auto small = atlases.CreateAtlas();
    small->SetSize(64, 64);
    small->Clear();
    EXPECT_EQ(atlases.AddSprite({}, "icon", Filled(100, 100, RED))->m_nAtlasID, 3);
}

TEST_F(CAtlasMngTest, ReleasesTheOldestWhenManyWait) {
    std::vector<std::shared_ptr<UITexAtlas>> pages;
    for (int i = 0; i < 6; ++i) {
        pages.push_back(atlases.CreateAtlas());
        atlases.QueryByAtlas(pages.back());
    }
    Frame::Run(1);
    // No time passes from here on, so the number of waiting pages alone decides. Five may wait;
    // the sixth makes Update unload the one released first, and only that one.
    for (int i = 0; i < 5; ++i) atlases.ReleaseByAtlas(pages[size_t(i)]);
    atlases.Update();
    EXPECT_TRUE(std::ranges::all_of(pages, &UITexAtlas::m_bLoaded));
    atlases.ReleaseByAtlas(pages[5]);
    atlases.Update();
    EXPECT_FALSE(pages[0]->m_bLoaded);
    EXPECT_TRUE(std::ranges::all_of(pages.begin() + 1, pages.end(), &UITexAtlas::m_bLoaded));
}

TEST_F(CAtlasMngTest, AnAtlasThatCannotBeReleasedHoldsUpNoOther) {
    auto texture = Make<Texture2D>(8, 8);
    atlases.AddSpriteByPath(Make<Sprite>(texture), "sheet");
    auto sheet = atlases.GetAltas("sheet"), loading = atlases.CreateAtlas(), page = atlases.CreateAtlas();
    loading->m_nType = 2;    // it loads no picture, so it stays in the state "loading"
    loading->m_bNeedDestroy = loading->m_bLoaded = false;
    // The page comes last in the row, behind the two that cannot be released. If Update stopped at
    // one of those, the page would stay loaded.
    for (auto& atlas : {sheet, loading, page}) {
        atlases.QueryByAtlas(atlas);
        atlases.ReleaseByAtlas(atlas);
    }
    texture->Unload();
    Frame::Run(31);
    atlases.Update();
    EXPECT_FALSE(page->m_bLoaded);
}

TEST_F(CAtlasMngTest, LoadsEmotesWithTheArchiveAndNumbersOthersAfterThem) {
    EXPECT_FALSE(Wait(atlases.LoadAltasData()));    // there is no archive yet
    InstallArchive();
    // The second load begins while the first is still open and is awaited before it. Both must end
    // with true.
    auto first = atlases.LoadAltasData(), second = atlases.LoadAltasData();
    EXPECT_TRUE(Wait(std::move(second)));
    EXPECT_TRUE(Wait(std::move(first)));

    auto& emotes = *UISpriteGifManager::Instance();
    UISpriteGifFrame& frame = emotes.GetSpriteGif(3)->m_FrameInfo->at(0);
    // The id is 0 until GetSpriteId has loaded the picture; from then on it is known without
    // waiting.
    EXPECT_EQ(frame.KnownSpriteId(), 0);
    const int32_t id = Wait(frame.GetSpriteId());
    EXPECT_EQ(atlases.GetSpriteByID(id)->name, "small");
    EXPECT_EQ(frame.KnownSpriteId(), id);

    // The list in the package uses number 3, so the new emote gets 4. Asked for again by the same
    // name, it keeps its 4, whatever the other arguments are.
    EXPECT_EQ(atlases.InsertSpriteGift(id, "ui/fire.png", "fire", 2, 3), 4);
    EXPECT_EQ(atlases.InsertSpriteGift(0, "", "fire", 0, 0), 4);
    EXPECT_EQ(emotes.GetSpriteGif(4)->m_FrameInfo->at(2).m_SpriteName, "fire_2");
}

// Ids of sprites and atlases in an archive, and the ids after loading: taken and impossible ones are replaced.
TEST(CAtlasMngArchive, KeepsTheIdsThatCanBeKept) {
    CSerialize archive(SerializeType::write, {}, 0);
    // Written by hand in the order ReadData takes it: version, save count, then the number of
    // sprites with a name before each record, then the atlases in the same way.
    uint8_t version = 4;
    int32_t saveCount = 0, count = 4;
    archive.ReadWriteValue(version);
    archive.ReadWriteValue(saveCount);
    archive.SetVersion(version);
    archive.ReadWriteValue(count);
    // The first 2 can stay. The second is taken, -1 is impossible and 9 lies beyond the four
    // sprites, so these three move to the free ids 1, 3 and 4.
    for (int32_t id : {2, 2, -1, 9}) {
        UISpriteInfo sprite;
        // The buffer grows with each record, so its size makes a different name each time.
        sprite.name = "s" + std::to_string(archive.GetBufferSize());
        sprite.m_szAtlasName = id == 9 ? "none" : "b";
        sprite.m_nNameID = id;
        archive.ReadWriteValue(sprite.name);
        sprite.Serailize(archive);
    }
    count = 2;
    archive.ReadWriteValue(count);
    for (std::string name : {"a", "b"}) {
        UITexAtlas atlas;
        atlas.m_szAtlasName = name;
        // Both atlases claim 1: "a" comes first and keeps it, "b" becomes 2.
        atlas.m_nAtlasID = 1;
        archive.ReadWriteValue(name);
        atlas.Serailize(archive);
    }
    const auto bytes = archive.GetBuffer().first(size_t(archive.GetBufferSize()));
    CAtlasMng atlases;
    atlases.ReadData(bytes);
    EXPECT_EQ(atlases.AtlasNameToID("a"), 1);
    EXPECT_EQ(atlases.AtlasNameToID("b"), 2);
    std::vector<int32_t> atlasIds;
    for (int32_t id = 1; id <= 4; ++id) {
        ASSERT_TRUE(atlases.GetSpriteByID(id));
        EXPECT_EQ(atlases.GetSpriteByID(id)->m_nNameID, id);
        atlasIds.push_back(atlases.GetAtlasIDBySpriteID(id));
    }
    // Sprites find their atlas by name, so those of "b" follow it to 2. The one that names "none"
    // has no atlas and gives 0.
    EXPECT_THAT(atlasIds, testing::ElementsAre(2, 2, 2, 0));

    // Each length short of the whole is tried, and each byte once with its bits turned over.
    // Nothing is expected of the result; ReadData only has to come back without a crash or an
    // exception.
    for (size_t i = 0; i < bytes.size(); ++i) {    // shortened, or damaged
        CAtlasMng().ReadData(bytes.first(i));
        std::vector<uint8_t> damaged(bytes.begin(), bytes.end());
        damaged[i] ^= 0xFF;
        CAtlasMng().ReadData(damaged);
    }
}
