/*
 * Checks the HUD manager by what it builds: the vertices of its meshes, their place as seen by the
 * main camera, and the pixels of a captured picture. The fixture caches the shaders, makes a main
 * camera and runs the manager's OnAfter, so that each test starts with a manager ready for use.
 * Tests then create and change meshes and have them built, by ForceUpdate for one mesh or by
 * OnLoop for the manager. Vertices are divided by the units per pixel, so that expected values can
 * be written in pixels of the design.
 */
#include "hud/HudMgr.h"

#include <gmock/gmock.h>

#include "base/File.h"
#include "base/Text.h"
#include "context/GlobalContext.h"
#include "core/ResourceDefine.h"
#include "core/TweenManager.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Graphics.h"
#include "engine/objects/Frame.h"
#include "engine/system/Screen.h"
#include "engine/system/Time.h"
#include "resources/ResLoaderMgr.h"
#include "scene/SceneManager.h"
#include "support/LogWatch.h"

using namespace Orvane;
using testing::ElementsAre;
using Type = HudMeshType;
using Anchor = HudAnchorType;

namespace {
struct HudMgrTest : testing::Test {
    LogWatch log;
    std::shared_ptr<HudMgr> hud = Make<HudMgr>(*SceneManager::Instance());
    Camera* main = nullptr;

    HudMgrTest() {
        Screen::SetResolution(1136, 640);
        Time::maxDelta = 1000;
        GlobalContext::tweenManager = TweenManager::Instance();
        GlobalContext::resMgr = ResLoaderMgr::Instance();
        // Shaders are cached under their paths, and the tagged camera is made, before OnAfter
        // runs, so that both can be found from the first use of the manager on.
        for (std::string path : {HudMgr::textMeshShader, HudMgr::outlineTextMeshShader, HudMgr::spriteMeshShader,
                                 HudMgr::outlineSpriteMeshShader}) {
            Asset<Shader> shader = Shader::Parse(ReadFile("sample/Assets/" + path).value(), path);
            ResourceDefine::shaderNameDefines[path] = shader->name;
            GlobalContext::resMgr->CacheShader(shader);
        }
        SceneObject* eye = SceneObject::Create("eye");
        eye->tag = "MainCamera";
        main = eye->AddComponent<Camera>();
        hud->OnAfter();
    }
    VxHudMesh* Create(Type type, int64_t tag = 1, float time = 0) {
        return hud->CreateHudMesh(type, Anchor::LowerCenter, "mesh", tag, true, time);
    }
    static std::vector<Vector2> PixelsOf(const VxHudMesh& mesh, float unit) {
        std::vector<Vector2> pixels;
        // Only x and y are kept, measured from the mesh's own origin, which is the anchor. At 20 /
        // 640 = 0.03125 units per pixel, a vertex at x = 1.5625 becomes pixel 50.
        for (const Vector3& vertex : mesh.mesh()->vertices()) pixels.push_back(Vector2(vertex) / unit);
        return pixels;
    }
};
}

TEST_F(HudMgrTest, PoolsAMeshOnceAndLetsNoOldTimerTouchItsNewOwner) {
    // Ids count on over pooled meshes: this one gets 0, its reuse 1, the next mesh 2 and the
    // sprite further down 3. Its five-second timer belongs to id 0, not to the object.
    VxHudMesh* first = Create(Type::Text, 1, 5);
    EXPECT_EQ(first->instanceId(), 0);
    // The object goes back to the pool and keeps its address, so comparing pointers can't tell
    // that it was destroyed. The Ref has to become empty nevertheless. If the second call pooled
    // it again, the next two creations would both return this object.
    Ref<VxHudMesh> watched = first;
    hud->DestroyHudMesh(first);
    hud->DestroyHudMesh(first);    // a second call does nothing
    EXPECT_FALSE(watched);
    VxHudMesh *again = Create(Type::Text), *other = Create(Type::Text);
    EXPECT_EQ(again, first);
    EXPECT_NE(other, first);
    EXPECT_EQ(again->instanceId(), 1);
    // This passes the five seconds given to id 0. A timer that kept the pointer instead of the id
    // would now take the mesh away from id 1.
    Frame::Run(6, 4);
    EXPECT_EQ(hud->TryGetHudMesh(1), again);

    // The counterpart: this mesh is still owned by the id its timer was started for, so it has to
    // be gone after the same wait, and destroying it by id only logs.
    Create(Type::Sprite, 1, 5);
    Frame::Run(6, 4);
    EXPECT_EQ(hud->TryGetHudMesh(3), nullptr);
    hud->DestroyHudMesh(3);
    EXPECT_THAT(log.text, testing::HasSubstr("instaceId doesn't exist.(instanceId = 3)"));

    // The order matters: other enters the pool before again, and the pool hands out first what
    // came in first.
    hud->DestroyHudMesh(other);
    hud->DestroyHudMesh(again);
    EXPECT_EQ(Create(Type::Text), other);    // the one that has been in the pool for longest
}

TEST_F(HudMgrTest, FollowsThePictureOfTheMainCameraAtAnySize) {
    VxHudMesh* mesh = Create(Type::Sprite);
    mesh->SetAnchorPos({2, 1, 10});
    // 568 x 320 has the same aspect as the screen's 1136 x 640, so a point must keep its viewport
    // position in both rounds.
    for (int width : {0, 568}) {    // drawn to the screen, or into a texture of half its size
        if (width) main->targetTexture = Make<RenderTexture>(width, 320);
        hud->OnLoop();
        // The mesh stands somewhere else than its anchor in the world. What has to agree is the
        // place in the picture, and the depth of 10 in front of the camera.
        const Vector3 onScreen = hud->hudCamera()->WorldToViewportPoint(mesh->object()->transform.position());
        const Vector3 inWorld = main->WorldToViewportPoint({2, 1, 10});
        EXPECT_NEAR(onScreen.x, inWorld.x, 1e-4f);
        EXPECT_NEAR(onScreen.y, inWorld.y, 1e-4f);
        EXPECT_NEAR(onScreen.z, 10, 1e-3f);
    }
    // An anchor behind the main camera must also end up behind the HUD camera, or its mesh would
    // appear mirrored in the picture.
    mesh->SetAnchorPos({0, 0, -10});
    hud->OnLoop();
    EXPECT_LT(hud->hudCamera()->WorldToViewportPoint(mesh->object()->transform.position()).z, 0);
    // The main camera must leave out the HUD layer, otherwise it would draw the meshes a second
    // time.
    EXPECT_EQ(main->cullingMask & LayerMask({"Hud"}), 0u);
}

TEST_F(HudMgrTest, KeepsThePixelsOfItsDesignOnAnyScreen) {
    // The design is 1136 x 640. A wider screen such as 2400 x 1080 keeps the 640 rows; a narrower
    // one keeps the 1136 columns and gets more rows: 2048 / 1536 is 4 / 3, and 1136 / (4 / 3) =
    // 852.
    for (auto [width, height, pixels] : {std::tuple(1136, 640, 640), {2400, 1080, 640}, {2048, 1536, 852}}) {
        Screen::SetResolution(width, height);
        EXPECT_FLOAT_EQ(hud->CalcUnitPerPixel(), 20 / float(pixels)) << width;
    }
}

TEST_F(HudMgrTest, BuildsSpritesAroundTheirAnchor) {
    const float unit = hud->unitPerPixel();
    auto texture = Make<Texture2D>(100, 100);
    Asset<Sprite> plain = Make<Sprite>(texture, Rect{0, 0, 100, 20});
    Asset<Sprite> framed = Make<Sprite>(texture, Rect{0, 0, 30, 30}, Vector2(), 100.0f, Vector4(10));
    auto* mesh = hud->CreateSpriteMesh("bar", 1, 0);
    mesh->SetSprite(plain);
    mesh->ForceUpdate();
    // Corners run from the lower left over the upper left and upper right to the lower right. The
    // anchor is in the middle of the lower edge, so x goes from -50 to 50 and y starts at 0.
    EXPECT_THAT(PixelsOf(*mesh, unit), ElementsAre(Vector2(-50, 0), Vector2(-50, 20), Vector2(50, 20), Vector2(50, 0)));
    EXPECT_EQ(mesh->hudSize(), Vector2(100, 20));
    EXPECT_TRUE(mesh->mesh()->uv(2).empty());

    mesh->SetAnchorType(Anchor::UpperLeft);
    mesh->SetSprite(Asset<Sprite>());    // null: not drawn, and no error
    mesh->AddSprite(framed, VxSpriteMesh::SliceType::Slice, {200, 40}, {0, 0}, 0.05f);
    mesh->ForceUpdate();
    auto pixels = PixelsOf(*mesh, unit);
    // A sliced sprite is a grid of 4 x 4 vertices, counted row by row from the lower left. With 16
    // in all, the null sprite has added none.
    ASSERT_EQ(pixels.size(), 16u);
    EXPECT_EQ(pixels[0], Vector2(0, -40));
    // Vertex 5 is the inner corner of the lower left border: 10 pixels in from (0, -40). In the
    // texture that is 10 of 100 pixels, hence 0.1 below.
    EXPECT_EQ(pixels[5], Vector2(10, -30));
    EXPECT_EQ(pixels[15], Vector2(200, 0));
    EXPECT_FLOAT_EQ(mesh->mesh()->uv(0)[5].x, 0.1f);
    // Each of the three columns takes a third of the fill range, however wide it is. 0.05 of 200
    // pixels is 10, exactly the left border, so the fill ends at 1 / 3.
    EXPECT_FLOAT_EQ(mesh->mesh()->uv(1)[0].y, 1 / 3.0f);    // 5 % of the width are within the left border

    mesh->SetSpriteFillAmount(-1, 0);
    // Both indices lie outside the list. The log is searched for the message about -1; the call
    // with 2 just has to return.
    mesh->SetSpriteFillAmount(2, 0);
    EXPECT_THAT(log.text, testing::HasSubstr("spriteIndex out of range.(sprinteIndex = -1.)"));
}

TEST_F(HudMgrTest, ShowsWhatWasMadeBeforeItsCamera) {
    auto manager = Make<HudMgr>(*SceneManager::Instance());
    // This manager hasn't had its OnAfter yet. The mesh must survive the OnLoop before it and
    // still be built by the one after it.
    auto* mesh = manager->CreateSpriteMesh("early", 1, 0);
    mesh->SetSprite(Make<Sprite>(Make<Texture2D>(100, 20)));
    manager->OnLoop();
    manager->OnAfter();
    manager->OnLoop();
    EXPECT_EQ(PixelsOf(*mesh, manager->unitPerPixel())[2], Vector2(50, 20));
}

TEST_F(HudMgrTest, ASpriteWithoutItsTextureStopsNoOther) {
    auto texture = Make<Texture2D>(8, 8);
    hud->CreateSpriteMesh("broken", 1, 0)->SetSprite(Make<Sprite>(texture));
    auto* next = hud->CreateSpriteMesh("next", 1, 0);
    next->SetSprite(Make<Sprite>(Make<Texture2D>(8, 8)));
    // The first mesh loses its texture before anything is built. OnLoop has to get past it and
    // still give the second mesh its material.
    texture->Unload();
    hud->OnLoop();
    EXPECT_TRUE(next->material());
}

TEST_F(HudMgrTest, KeepsTextsRightWhenTheirFontMovesItsGlyphs) {
    const float unit = hud->unitPerPixel();
    Asset<Font> font = Font::Default();
    auto* mesh = hud->CreateTextMesh("name", 1, 0);
    mesh->SetAnchorType(Anchor::LowerLeft);
    mesh->SetFont(font, 20, FontStyle::Normal);
    mesh->SetText("Ag");
    mesh->SetEffectType(VxHudMesh::HudEffectType::Outline);
    hud->OnLoop();
    const auto pixels = PixelsOf(*mesh, unit);
    ASSERT_EQ(pixels.size(), 8u);
    EXPECT_NEAR(pixels[4].y, 0, 1e-3f);    // the lower edge of the "g" is on the anchor
    EXPECT_GT(pixels[4].x, pixels[0].x);

    const auto before = mesh->mesh()->uv(0);
    std::string all;
    for (char32_t c = 0x4E00; c < 0x4E00 + 600; ++c) AppendChar(all, c);
    // Requests ever larger glyphs until the font has to rearrange its texture, which shows in the
    // changed coordinates. No OnLoop runs in between, so the mesh has to follow the font by
    // itself. The limit of 100 ends the loop if nothing changes.
    for (int size = 30; mesh->mesh()->uv(0) == before && size < 100; ++size)
        font->RequestCharacters(all + "Wxyz", size);
    CharacterInfo glyph;
    ASSERT_TRUE(font->GetCharacterInfo('A', glyph, 20));
    EXPECT_NE(mesh->mesh()->uv(0), before);
    // With an outline, channels 0 and 3 hold opposite corners of the glyph's area; both must match
    // where the font keeps the "A" now.
    EXPECT_EQ(mesh->mesh()->uv(0)[0], glyph.uvBottomLeft);
    EXPECT_EQ(mesh->mesh()->uv(3)[0], glyph.uvTopRight);
    // Only the texture coordinates may change: the glyphs keep their places on the screen.
    EXPECT_EQ(PixelsOf(*mesh, unit), pixels);
}

TEST_F(HudMgrTest, DrawsOutlinesAndPartsOfSprites) {
    Graphics::Start(Output::Headless);
    main->backgroundColor = {0, 0, 0, 1};
    auto white = Make<Texture2D>(120, 40);
    white->SetPixels(std::vector<Color32>(120 * 40));
    white->Apply();
    // The sprite leaves 10 pixels of the texture free on each side, more than the outline of 1
    // pixel takes.
    const Asset<Sprite> sprite = Make<Sprite>(white, Rect{10, 10, 100, 20});
    const struct {
        Color outline;
        float fill;
    } cases[] = {
        {{1, 0, 0, 1}, 1}, {{0, 1, 0, 1}, 0.5f}, {{0, 0, 1, 1}, 1}, {{1, 1, 1, 1}, 0.1f}, {{0.2f, 0.4f, 0.6f, 1}, 1}};
    for (auto& c : cases) {
        auto* mesh = hud->CreateSpriteMesh("bar", 1, 0);
        mesh->SetAnchorPos({0, 0, 10});
        mesh->AddSprite(sprite, VxSpriteMesh::SliceType::Normal, {0, 0}, {0, 0}, c.fill);
        mesh->SetColor({1, 0.5f, 0, 1});
        mesh->SetEffectType(VxHudMesh::HudEffectType::Outline);
        mesh->SetOutline(c.outline, 1);
        hud->OnLoop();
        Frame::Run(0.01);
        const Picture picture = Graphics::Capture();
        int filled = 0, outlined = 0;
        for (size_t i = 0; i < picture.pixels.size(); i += 4) {
            auto is = [&](const Color32& color) {
                const uint8_t* p = &picture.pixels[i];
                // Channels may be off by up to 3 of 255, which leaves room for rounding while the
                // colors of a case stay distinct.
                return abs(p[0] - color.r) < 4 && abs(p[1] - color.g) < 4 && abs(p[2] - color.b) < 4;
            };
            filled += is(Color{1, 0.5f, 0, 1});
            outlined += is(c.outline);
        }
        // The whole bar has 100 * 20 = 2000 pixels, so a fill of 0.5 gives about 1000 and 0.1
        // about 200.
        EXPECT_NEAR(filled, 2000 * c.fill, 50) << c.outline.g;
        // The upper and lower edges alone give two rows of 100 * fill pixels, so a fill of 0.5
        // needs more than 100.
        EXPECT_GT(outlined, 2 * 100 * c.fill) << c.outline.g;
        // Without this the bar would also be in the picture of the next case and spoil its counts.
        hud->DestroyHudMesh(mesh);
    }
}
