/*
 * Checks a text component that turns its own link and sprite tags into rich text, reports clicks
 * on links and hands its sprites to a child graphic. Most tests set a text, run one frame so that
 * boxes and vertices are built, and then look at the result. Clicks go straight to the component
 * or, in one test, through the mouse and the event system. The last test covers an outline that
 * passes its data to the shader in the vertices.
 */
#include "hud/VxLinkText.h"

#include <gtest/gtest.h>

#include "base/File.h"
#include "engine/drawing/Graphics.h"
#include "engine/objects/Frame.h"
#include "engine/objects/Input.h"
#include "engine/objects/SceneObject.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Canvas.h"
#include "engine/widgets/CanvasRenderer.h"
#include "engine/widgets/Image.h"
#include "engine/widgets/RectTransform.h"
#include "hud/ShaderOutline.h"

using namespace Orvane;

namespace {
struct VxLinkTextTest : testing::Test {
    Canvas* canvas = SceneObject::Create("canvas")->AddComponent<Canvas>();
    VxLinkText* text = SceneObject::Create("text", &canvas->transform())->AddComponent<VxLinkText>();
    std::string clicked;

    VxLinkTextTest() { text->rectTransform().set_sizeDelta({400, 200}); }
    // Boxes and vertices exist only after a frame has run, so tests that need them set their text
    // through this method.
    void Show(std::string shown) {
        text->set_text(std::move(shown));
        Frame::Run(0.02);
    }
    void Click(const Rect& box) {
        PointerEvent event;
        // Boxes are in the text's local space, while the event wants a position on the screen. The
        // world position can serve as one on this canvas.
        event.position = Vector2(text->transform().TransformPoint({box.center(), 0}));
        text->OnPointerClick(event);
    }
};
}

TEST_F(VxLinkTextTest, RewritesItsMarkup) {
    struct {
        const char *text, *parsed;
        std::vector<std::array<int, 2>> links;
        std::vector<int> sprites;
        const char* data;
    } cases[] = {
        {"abcdef<a color=red data=go>links</a>!", "abcdef<color=red>links</color>!", {{24, 43}}, {}, "go"},
        {"<quadA name=#7 size=24 width=1.5 data=a b/>x", "<quad name=#7 size=24 width=1.5 />x", {{0, 3}}, {0}, "a b"},
        {"a <color=red>b</color> <quad name=x size=9 width=1 /> c<quad name=y size=9 width=1 /><a color=#fff "
         "data=1>\u00e9\n</a>",
         "a <color=red>b</color> <quad name=x size=9 width=1 /> c<quad name=y size=9 width=1 "
         "/><color=#fff>\u00e9\n</color>",
         {{32, 39}},
         {2, 4},
         "1"},
        {"<a color=red data=1>a</a> <a color=red data=2>b",
         "<color=red>a</color> <a color=red data=2>b",
         {{0, 3}},
         {},
         "1"},
        {"", "", {}, {}, ""}};
    // Link indices count four vertices for each character, spaces and line breaks included, but no
    // tags: "links" after "abcdef" is 6 * 4 = 24 to 11 * 4 - 1 = 43. Sprite indices count
    // characters without spaces: in the third case a and b come before the first quad, which gives
    // 2, and c makes the second one 4. There the link starts after eight characters, at 32.
    for (auto& c : cases) {
        text->set_text(c.text);
        EXPECT_EQ(text->textParsed(), c.parsed);
        std::vector<std::array<int, 2>> links;
        std::vector<int> sprites;
        for (auto& link : text->links()) links.push_back({link.startIndex, link.endIndex});
        for (auto& tag : text->spriteTags()) sprites.push_back(tag.index);
        EXPECT_EQ(links, c.links) << c.text;
        EXPECT_EQ(sprites, c.sprites) << c.text;
        if (!text->links().empty()) EXPECT_EQ(text->links()[0].data, c.data);
        // The text as it was set must stay readable; only textParsed holds the rewritten one.
        EXPECT_EQ(text->text(), c.text);
    }
}

TEST_F(VxLinkTextTest, ALinkIsClickedOnEachOfItsLines) {
    text->set_fontSize(20);
    Show("go <a color=red data=one>far\naway</a> <a color=red data=two>b</a>");
    // The line break divides the first link into two boxes. The upper one starts after "go ", so
    // it lies further to the right.
    ASSERT_EQ(text->links()[0].boxes.size(), 2u);
    ASSERT_EQ(text->links()[1].boxes.size(), 1u);
    const Rect upper = text->links()[0].boxes[0], lower = text->links()[0].boxes[1], other = text->links()[1].boxes[0];
    EXPECT_GT(upper.x, lower.x + 10);
    EXPECT_GT(upper.y, lower.y + 10);
    Click(upper);    // the event doesn't exist yet
    text->onlinkClick()->Add([this](std::string data) { clicked += data + " "; });
    Click(upper);
    Click(lower);
    Click(other);
    // This lies left of the link, on "go ", and must add nothing.
    Click({upper.x - 20, upper.y, 5, 5});
    EXPECT_EQ(clicked, "one one two ");
}

TEST_F(VxLinkTextTest, ACloneHasClicksOfItsOwn) {
    text->onlinkClick()->Add([this](std::string data) { clicked += "first " + data; });
    Show("<a color=red data=one>link</a>");
    // The listener was added before the clone is made. If both shared one event, the click below
    // would also append "second one".
    auto* copy = Clone(text->object(), &canvas->transform())->GetComponent<VxLinkText>();
    copy->onlinkClick()->Add([this](std::string data) { clicked += "second " + data; });
    Click(text->links()[0].boxes[0]);
    EXPECT_EQ(clicked, "first one");
}

TEST_F(VxLinkTextTest, ALinkOnAButtonIsClickedAndMayEndItsText) {
    SceneObject::Create("events")->AddComponent<EventSystem>();
    Image* button = SceneObject::Create("button", &canvas->transform())->AddComponent<Image>();
    button->object().AddComponent<Button>();
    button->transform().set_position({300, 300, 0});
    // Passing false keeps the local position, so the text moves onto the button. The click must
    // reach the link although its parent is a button too.
    text->transform().SetParent(&button->transform(), false);
    Show("<a color=red data=one>link</a>");
    // The listener destroys the text that is just calling it and uses its captured pointer
    // afterwards, so the call has to keep the listener alive until it returns.
    text->onlinkClick()->Add([this](std::string data) {
        DestroyNow(&text->object());
        clicked += data;
    });
    Input::MoveMouse(Vector2(text->transform().TransformPoint({text->links()[0].boxes[0].center(), 0})));
    // One frame for the pressed and one for the released button, since a click needs both to be
    // seen.
    for (bool isDown : {true, false}) {
        Input::SetMouse(0, isDown);
        Frame::Run(0.02);
    }
    EXPECT_EQ(clicked, "one");
}

TEST_F(VxLinkTextTest, DrawsSpritesOfItsSheetInPlaceOfTheirTags) {
    auto texture = Make<Texture2D>(40, 20);
    auto sheet = std::make_shared<SpriteAsset>();
    // The name "abc_x" has no number after its underscore, and the sheet has to accept it. "#7" in
    // the text below has to find icon_7.
    for (auto [name, x] : {std::pair{"abc_x", 0.0f}, {"icon_7", 10.0f}, {"icon_8", 20.0f}}) {
        auto sprite = Make<Sprite>(texture, Rect{x, 0, 10, 20});
        sprite->name = name;
        sheet->Add(sprite);
    }
    sheet->texSource = texture;
    // Text and graphic are switched off while they are put together, so they start with the sheet
    // already in place.
    text->object().SetActive(false);
    auto* graphic = SceneObject::Create("sprites", &text->transform())->AddComponent<VxSpriteGraphic>();
    graphic->rectTransform().Stretch();
    graphic->set_spriteAsset(sheet);
    text->object().SetActive(true);
    Show("a <quad name=#7 size=30 width=2 /> b <quad name=icon_8 size=10 width=1 /><quad name=none size=10 width=1 />");

    auto& sprites = text->sprites();
    ASSERT_EQ(sprites.size(), 3u);
    // icon_7 starts at 10 of 40 pixels, hence 0.25; icon_8 ends at 30 of 40, hence 0.75. The name
    // that isn't in the sheet gets zeros.
    EXPECT_EQ(sprites[0].uv[0], Vector2(0.25f, 0));
    EXPECT_EQ(sprites[1].uv[1], Vector2(0.75f, 1));
    EXPECT_EQ(sprites[2].uv[0], Vector2(0, 0));
    // Vertices 0 and 1 are opposite corners: size 30 is the height, and width 2 is a factor, which
    // makes 60.
    EXPECT_EQ(sprites[0].vertices[1] - sprites[0].vertices[0], Vector3(60, 30, 0));
    EXPECT_GT(sprites[1].textpos.x, sprites[0].vertices[1].x);
    // Four vertices for each of the three tags, the one without a sprite included.
    EXPECT_EQ(graphic->canvasRenderer().vertices().size(), 12u);
    EXPECT_EQ(graphic->canvasRenderer().texture(), Asset<Texture>(texture));

    // Where the graphic lies doesn't matter, nor that it and the text are still growing when they are built.
    auto distance = [&](VxSpriteGraphic* of) {
        // Compares the same corner in world space, as the graphic draws it and as the text has
        // laid it out.
        const Vector3 drawn = of->transform().TransformPoint(of->canvasRenderer().vertices()[1].position);
        return Distance(drawn, text->transform().TransformPoint(sprites[0].vertices[1]));
    };
    text->rectTransform().set_pivot({0, 1});    // that of the graphic stays in the middle
    // A scale of 0 can't be inverted, so a graphic that found its vertices by way of world space
    // would get useless ones here.
    text->transform().set_localScale({0, 0, 0});
    graphic->transform().set_localScale({0.5f, 0, 1});
    Frame::Run(0.02);
    // No frame runs after this, so the vertices compared are still those built at scale 0.
    text->transform().set_localScale({1, 1, 1});
    graphic->transform().set_localScale({1, 1, 1});
    EXPECT_LT(distance(graphic), 0.01f);

    text->set_enabled(false);
    Frame::Run(0.02);
    EXPECT_TRUE(graphic->canvasRenderer().vertices().empty());
    text->set_enabled(true);
    Frame::Run(0.02);
    EXPECT_EQ(graphic->canvasRenderer().vertices().size(), 12u);

    auto* copy = Clone(text->object(), &canvas->transform())->GetComponent<VxLinkText>();
    // Set before the frame in Show, so both texts are built in it. The emptied original must not
    // clear the sprites of its copy.
    copy->set_text("<quad name=icon_8 size=50 width=1 />");
    Show("");
    EXPECT_TRUE(graphic->canvasRenderer().vertices().empty());
    EXPECT_EQ(copy->object().GetComponentInChildren<VxSpriteGraphic>()->canvasRenderer().vertices().size(), 4u);
}

// As in a template: the graphic gets its place only when the canvas is first drawn.
TEST_F(VxLinkTextTest, DrawsSpritesInTheirPlaceFromTheBeginning) {
    auto sheet = std::make_shared<SpriteAsset>();
    sheet->texSource = Make<Texture2D>(10, 10);
    sheet->Add(Make<Sprite>(sheet->texSource.As<Texture2D>()));
    text->object().SetActive(false);
    // The pivots of text and graphic differ, and the graphic isn't stretched over the text, so its
    // vertices are right only if the offset between both is taken into account in the very first
    // frame.
    text->rectTransform().set_pivot({0, 1});
    auto* graphic = SceneObject::Create("sprites", &text->transform())->AddComponent<VxSpriteGraphic>();
    graphic->set_spriteAsset(sheet);
    text->object().SetActive(true);
    Show("<quad name=a size=30 width=1 />");
    ASSERT_EQ(graphic->canvasRenderer().vertices().size(), 4u);
    const Vector3 drawn = graphic->transform().TransformPoint(graphic->canvasRenderer().vertices()[0].position);
    EXPECT_LT(Distance(drawn, text->transform().TransformPoint(text->sprites()[0].vertices[0])), 0.01f);
}

TEST_F(VxLinkTextTest, AnOutlineTellsTheShaderWhereEachGlyphLies) {
    Graphics::Start(Output::Headless);
    auto* outline = text->object().AddComponent<ShaderOutline>();
    outline->set_effectColor({1, 0.5f, 0, 1});
    outline->set_outlineSize(3);
    Show("ab");
    auto& vertices = text->canvasRenderer().vertices();
    // Two glyphs of two triangles each, with no shared vertices: 2 * 6 = 12.
    ASSERT_EQ(vertices.size(), 12u);
    for (size_t i = 0; i < 12; ++i) {
        const Vector4& area = vertices[i].tangent;    // left, top, right, bottom
        EXPECT_EQ(vertices[i].normal, Vector3(1, 0.5f, 0));
        EXPECT_EQ(vertices[i].uv1, Vector2(3, 3));
        EXPECT_LT(area.x, area.z);
        EXPECT_TRUE(vertices[i].uv0.x == area.x || vertices[i].uv0.x == area.z);
        // Each glyph runs around its quad from the upper left; vertices 2, 3 and 4 are the lower
        // corners and have the bottom coordinate.
        EXPECT_EQ(vertices[i].uv0.y, i % 6 == 2 || i % 6 == 3 || i % 6 == 4 ? area.w : area.y);
    }
    // Vertex 0 belongs to "a" and 6 to "b". Each needs the area of its own glyph, or the outline
    // would pick up neighbours in the font's texture.
    EXPECT_NE(vertices[0].tangent, vertices[6].tangent);

    constexpr const char* SHADER = "sample/Assets/Shader/Orvane/UI/TextOutline.shader";
    text->set_material(Make<Material>(Shader::Parse(ReadFile(SHADER).value(), SHADER)));
    text->set_fontSize(40);
    Frame::Run(0.02);
    Picture picture = Graphics::Capture();
    int inside = 0, around = 0;
    for (size_t i = 0; i < picture.pixels.size(); i += 4) {
        const uint8_t* pixel = &picture.pixels[i];
        // The outline color has no blue, so much blue means the text itself. Its green of 0.5 is
        // about 127, in the middle of the range in the next line.
        inside += pixel[2] > 200;
        around += pixel[0] > 200 && pixel[1] > 100 && pixel[1] < 150 && pixel[2] < 50;
    }
    EXPECT_GT(inside, 100);
    // At this size the strokes are thin, so 3 pixels around them cover more than the strokes do.
    EXPECT_GT(around, inside);
}
