/*
 * Checks drawing by the pixels that come out of it. The fixture starts Graphics headless with a
 * small screen and a camera for which one unit is one pixel, so expected colours follow from the
 * coordinates of the squares. A typical test places squares, runs frames and reads the picture
 * with At, or with PixelOf for a render texture. Messages gather in `log` on the way, and the
 * fixture's destructor fails a test that leaves one there, so tests that provoke a message have to
 * take it out.
 */
#include <gtest/gtest.h>

#include "base/Clock.h"
#include "base/File.h"
#include "base/Json.h"
#include "engine/bundles/Bundle.h"
#include "engine/bundles/BundleFile.h"
#include "engine/drawing/Graphics.h"
#include "engine/drawing/Light.h"
#include "engine/drawing/MeshRenderer.h"
#include "engine/drawing/SkinnedMeshRenderer.h"
#include "engine/drawing/TrailRenderer.h"
#include "engine/motion/ClipBaker.h"
#include "engine/objects/Frame.h"
#include "engine/objects/SceneObject.h"
#include "engine/system/Log.h"
#include "engine/system/Quality.h"
#include "engine/system/Screen.h"
#include "engine/system/Time.h"

using namespace Orvane;

namespace {
// White has no name here: a default Color or Color32 is white, which the tests write as {} or
// Color32().
const Color RED{1, 0, 0, 1}, GREEN{0, 1, 0, 1}, BLUE{0, 0, 1, 1}, BLACK{0, 0, 0, 1};

// A screen of 16 by 12 pixels, which are the world's units, with the origin in its lower left corner.
struct GraphicsTest : testing::Test {
    Camera* camera = nullptr;
    std::string log;

    GraphicsTest() {
        // Subscribed before Graphics starts, so that messages from the start itself are caught
        // too.
        Log::Subscribe([this](std::string text, std::string, LogKind) { log += text + "\n"; });
        Screen::SetResolution(16, 12);
        Graphics::Start(Output::Headless);
        camera = SceneObject::Create("eye")->AddComponent<Camera>();
        camera->orthographic = true;
        // Half the height: 12 units fall on 12 pixels, and with the camera at {8, 6} the view
        // spans 0 to 16 and 0 to 12. Its z of -10 leaves room for things in front of the others at
        // 0.
        camera->orthographicSize = 6;
        camera->backgroundColor = BLACK;
        camera->transform().set_position({8, 6, -10});
    }
    // Tests that expect a message empty `log` with std::exchange after reading it, or they would
    // fail here.
    ~GraphicsTest() override { EXPECT_EQ(log, ""); }

    // A square of one colour; `depth` is its distance behind the others.
    static MeshRenderer* Square(float x, float y, float size, float depth, const Color& color,
                                const char* shader = "Orvane/Unlit/Color") {
        auto* renderer = SceneObject::Create("square")->AddComponent<MeshRenderer>();
        renderer->set_mesh(Mesh::Quad());
        renderer->set_sharedMaterial(Make<Material>(Shader::Find(shader)));
        renderer->sharedMaterial()->set_color(color);
        // The quad is centred on its origin, so half the size is added to make x and y the lower
        // left corner: Square(2, 2, 8, ...) covers 2 to 10 both ways.
        renderer->transform().set_position({x + size / 2, y + size / 2, depth});
        renderer->transform().set_localScale({size, size, 1});
        return renderer;
    }
    static Asset<Material> From(const char* text) { return Make<Material>(Shader::Parse(text, "test.shader")); }

    // Counts y from below, while the picture holds its top row first: in a picture 12 high, y 0
    // reads row 11. A pixel takes 4 bytes. Nothing checks the range, so x and y must lie within
    // the picture.
    static Color32 PixelOf(const Picture& picture, int x, int y) {
        const uint8_t* p = &picture.pixels[size_t((picture.height - 1 - y) * picture.width + x) * 4];
        return {p[0], p[1], p[2], p[3]};
    }
    // Captures the whole screen anew on each call, so it shows the state at that moment; for many
    // pixels take one capture and use PixelOf.
    static Color32 At(int x, int y) { return PixelOf(Graphics::Capture(), x, y); }
};

// An image effect whose result is easy to foresee: one turns red into cyan and black into white,
// and two in a row cancel out.
struct Inverter : Behaviour {
    Asset<Material> material = Make<Material>(Shader::Parse(R"(shader Invert
texture _MainTex
pass
vertex
out vec2 place;
void main() { place = uv; gl_Position = ToClip(position); }
end
fragment
in vec2 place;
out vec4 result;
void main() { result = vec4(1.0 - texture(_MainTex, place).rgb, 1.0); }
end
)",
                                                            "invert"));
    void OnRenderImage(const Asset<RenderTexture>& source, const Asset<RenderTexture>& target) override {
        Graphics::Blit(source, target, material);
    }
};
}

TEST_F(GraphicsTest, DrawsNearOverFarAndBlendsTheTransparentFromBehind) {
    // Blue at 0.2 over black gives 0.2 * 255 = 51. Over red, 0.8 * 255 = 204 of the red remains
    // beside it. The green square made after the red one must lose by its depth, not by the order
    // of creation.
    Square(2, 2, 8, 1, RED);
    Square(2, 2, 4, 2, GREEN);    // behind the red one
    Square(6, 6, 8, 0, {0, 0, 1, 0.2f}, "Orvane/Unlit/Transparent");
    Square(10, 2, 3, 0, GREEN)->transform().set_eulerAngles({0, 180, 0});    // seen from behind: not at all
    Square(13, 0, 3, 0, GREEN)->object().set_layer(5);
    camera->cullingMask = ~(1u << 5);
    Frame::Run(0.01);
    EXPECT_EQ(At(3, 3), Color32(RED));
    EXPECT_EQ(At(11, 11), Color32(0, 0, 51));
    EXPECT_EQ(At(8, 8), Color32(204, 0, 51));
    EXPECT_EQ(At(11, 3), Color32(BLACK));
    EXPECT_EQ(At(14, 1), Color32(BLACK));
    EXPECT_EQ(At(1, 1), Color32(BLACK));
}

TEST_F(GraphicsTest, ShowsTexturesUprightAlsoThroughRenderTextures) {
    auto texture = Make<Texture2D>(2, 2);
    // On a square of 12 each of these pixels fills 6 by 6, so 1 and 10 lie well inside different
    // ones. Any flip on the way, in the blit or in the drawing, would swap red with blue.
    texture->SetPixels(std::vector<Color32>{RED, GREEN, BLUE, Color()});    // the lower row first
    texture->Apply();
    texture->filter = Filter::Point;
    Asset<RenderTexture> middle = Make<RenderTexture>(4, 4);
    Graphics::Blit(texture, middle);
    EXPECT_EQ(PixelOf(middle->Read(), 0, 0), Color32(RED));
    // Without this the colours would blend where they meet, as the default filter isn't set here.
    middle->filter = Filter::Point;
    Square(0, 0, 12, 0, {})->sharedMaterial()->set_mainTexture(middle);
    Frame::Run(0.01);
    EXPECT_EQ(At(1, 1), Color32(RED));
    EXPECT_EQ(At(10, 1), Color32(GREEN));
    EXPECT_EQ(At(1, 10), Color32(BLUE));
    EXPECT_EQ(At(10, 10), Color32());

    // The change is made in memory and needs Apply, and then another blit, before the square that
    // shows `middle` can change.
    texture->SetPixel(0, 0, Color(BLACK));    // a later change of one corner
    texture->Apply();
    Graphics::Blit(texture, middle);
    Frame::Run(0.01);
    EXPECT_EQ(At(1, 1), Color32(BLACK));
    EXPECT_EQ(At(10, 1), Color32(GREEN));
}

TEST_F(GraphicsTest, CopiesTexturesOnTheDeviceAndInMemory) {
    Asset<Texture2D> from = Make<Texture2D>(4, 4), to = Make<Texture2D>(4, 4);
    from->SetPixels(std::vector<Color32>(16, Color32(RED)));
    from->Apply();
    // The 2 by 2 pixels land on x 2 to 3 and y 1 to 2. So {2, 1} is their lower left corner, {3,
    // 2}, read further down, their upper right one, and {1, 1} lies just outside.
    Graphics::CopyTexture(from, {0, 0, 2, 2}, to, 2, 1);
    EXPECT_EQ(to->GetPixel(2, 1), Color32(RED));
    EXPECT_EQ(to->GetPixel(1, 1), Color32(0, 0, 0, 0));
    Asset<RenderTexture> drawn = Make<RenderTexture>(4, 4);
    Graphics::CopyTexture(to, drawn);
    EXPECT_EQ(PixelOf(drawn->Read(), 3, 2), Color32(RED));
    EXPECT_EQ(PixelOf(drawn->Read(), 0, 0), Color32(0, 0, 0, 0));
    // Back from a render texture into one with pixels in memory: GetPixel has to see the result as
    // well.
    Graphics::CopyTexture(drawn, {2, 1, 1, 1}, to, 0, 0);
    EXPECT_EQ(to->GetPixel(0, 0), Color32(RED));
    // 3 pixels from 2 on would reach 5 in a texture of 4, so this is refused with a message.
    Graphics::CopyTexture(from, {0, 0, 3, 3}, to, 2, 2);
    EXPECT_NE(std::exchange(log, "").find("doesn't fit"), std::string::npos);
}

TEST_F(GraphicsTest, GoesBackToTheScreenWhenItsTargetIsGone) {
    Square(0, 0, 8, 0, RED);
    // The target goes away in two ways, once unloaded while still referred to and once by dropping
    // the reference alone.
    for (bool isUnloaded : {false, true}) {
        auto target = Make<RenderTexture>(4, 4, 24);
        Graphics::SetTarget(target, target);
        Graphics::Clear(true, true, GREEN);
        if (isUnloaded) target->Unload();
        target.reset();
        Graveyard::Clear();
        // No target has been set since, yet this has to reach the screen, as the blue pixel shows.
        // The frame afterwards must draw there as usual.
        Graphics::Clear(true, true, BLUE);
        EXPECT_EQ(At(2, 2), Color32(BLUE));
        Frame::Run(0.01);
        EXPECT_EQ(At(2, 2), Color32(RED));
    }
}

TEST_F(GraphicsTest, DrawsInstancesWithValuesOfTheirOwn) {
    Asset<Material> material = From(R"(shader Instances
instanced color _Tint 1 1 1 1
instanced float _Light 1
pass
vertex
out vec4 tint;
void main() { tint = _Tint * _Light; gl_Position = ToClip(position); }
end
fragment
in vec4 tint;
out vec4 result;
void main() { result = vec4(tint.rgb, 1.0); }
end
)");
    // The placements are centres: a square of 4 at {2, 2} covers 0 to 4, and the next ones begin
    // at 6 and 12.
    Matrix4 placements[] = {Trs({2, 2, 0}, {}, {4, 4, 1}), Trs({8, 2, 0}, {}, {4, 4, 1}),
                            Trs({14, 2, 0}, {}, {4, 4, 1})};
    Vector4 tints[] = {RED.ToVector(), GREEN.ToVector(), BLUE.ToVector()};
    PropertyBlock properties;
    // The block gives tints but no _Light, so the instances take that from the material. Hence 0.5
    // set there later halves the red of 255 to 127.5, which is read as 128.
    properties.SetVectors("_Tint", tints);
    auto buffer = std::make_shared<CommandBuffer>();
    buffer->DrawMeshInstanced(Mesh::Quad(), 0, material, 0, placements, &properties);
    buffer->DrawMesh(Mesh::Quad(), Trs({8, 8, 0}, {}, {4, 4, 1}), material);    // one alone takes the material's values
    camera->AddCommandBuffer(CameraEvent::BeforeTransparent, buffer);
    Frame::Run(0.01);
    EXPECT_EQ(At(2, 2), Color32(RED));
    EXPECT_EQ(At(8, 2), Color32(GREEN));
    EXPECT_EQ(At(14, 2), Color32(BLUE));
    EXPECT_EQ(At(8, 8), Color32());
    material->SetFloat("_Light", 0.5f);    // later changes show without recording again
    Frame::Run(0.01);
    EXPECT_EQ(At(2, 2), Color32(128, 0, 0));
}

TEST_F(GraphicsTest, RunsThePictureThroughTheEffectsOfTheCamera) {
    Square(0, 0, 8, 0, RED);
    auto* first = camera->object().AddComponent<Inverter>();
    Frame::Run(0.01);
    EXPECT_EQ(At(2, 2), Color32(0, 255, 255));
    EXPECT_EQ(At(12, 2), Color32());
    // The second effect gets the picture that the first has made, and the two inversions give back
    // red.
    camera->object().AddComponent<Inverter>();
    Frame::Run(0.01);
    EXPECT_EQ(At(2, 2), Color32(RED));
    first->set_enabled(false);
    // One effect is left, so in the right half the black background comes out white, while the
    // left half still holds the red of the frame before.
    camera->rect = {0.5f, 0, 0.5f, 1};    // the right half; the left one stays as it was
    Frame::Run(0.01);
    EXPECT_EQ(At(2, 2), Color32(RED));
    EXPECT_EQ(At(15, 2), Color32());
}

TEST_F(GraphicsTest, TakesStatesFromPropertiesAsMasksNeedThem) {
    auto* mask = Square(0, 0, 6, 0, RED, "Orvane/UI");
    auto* inside = Square(3, 3, 6, 0, GREEN, "Orvane/UI");
    // The mask has to be drawn first, since the other square is tested against the stencil that it
    // leaves.
    mask->sortingOrder = -1;
    mask->sharedMaterial()->SetFloat("_Stencil", 1);
    mask->sharedMaterial()->SetFloat("_StencilOp", Shader::REPLACE);
    // With no colour channel written the mask marks the stencil and stays unseen, so {1, 1} is
    // black. The green square, from 3 to 9, shows only where it overlaps the mask, up to 6.
    mask->sharedMaterial()->SetFloat("_ColorMask", 0);
    inside->sharedMaterial()->SetFloat("_Stencil", 1);
    inside->sharedMaterial()->SetFloat("_StencilComp", Shader::EQUAL);
    Frame::Run(0.01);
    EXPECT_EQ(At(1, 1), Color32(BLACK));
    EXPECT_EQ(At(4, 4), Color32(GREEN));
    EXPECT_EQ(At(7, 7), Color32(BLACK));
    // The stencil no longer matters now and the rectangle cuts instead. It begins at x 6, so the
    // two results swap: 4 is cut off and 7 shows.
    inside->sharedMaterial()->SetFloat("_StencilComp", Shader::ALWAYS);
    inside->sharedMaterial()->EnableKeyword("CLIP");
    inside->sharedMaterial()->SetVector("_ClipRect", {6, 0, 16, 16});
    Frame::Run(0.01);
    EXPECT_EQ(At(4, 4), Color32(BLACK));
    EXPECT_EQ(At(7, 7), Color32(GREEN));
}

// As in a game that has only a camera for its widgets.
TEST_F(GraphicsTest, ForgetsTheLastFrameAlsoWhenNoCameraClearsTheScreen) {
    // This camera leaves the old colours alone, so something else has to clear the screen before
    // it draws, or the square would be seen in both places.
    camera->clearFlags = ClearFlags::Depth;
    auto* square = Square(2, 2, 4, 0, RED);
    Frame::Run(0.01);
    EXPECT_EQ(At(4, 4), Color32(RED));
    square->transform().set_position({12, 4, 0});
    Frame::Run(0.01);
    EXPECT_EQ(At(4, 4), Color32(BLACK));
}

TEST_F(GraphicsTest, ForgetsTheLastMaskWhenTheNextFrameBegins) {
    Square(0, 0, 4, 0, RED);
    auto* last = Square(8, 8, 4, 0, GREEN, "Orvane/UI");
    last->sharedMaterial()->SetFloat("_StencilOp", Shader::REPLACE);
    // Two frames are needed: the stencil settings of the green square can only disturb what is
    // drawn after it, which is the red square of the second frame.
    Frame::Run(0.01, 2);
    EXPECT_EQ(At(1, 1), Color32(RED));
}

TEST_F(GraphicsTest, LightsByLayerAndByLightmap) {
    Graphics::ambientLight = BLACK;
    auto* lamp = SceneObject::Create("lamp")->AddComponent<Light>();
    lamp->color = GREEN;
    // Bit 0 alone, so the lamp lights layer 0 and leaves out the square in layer 3. With black
    // ambient light that one has nothing to show.
    lamp->cullingMask = 1;
    Asset<Material> white = Square(0, 0, 4, 0, {}, "Orvane/Lit")->sharedMaterial();    // drawn at once
    auto *dark = Square(5, 0, 4, 0, {}), *baked = Square(10, 0, 4, 0, {});
    // Sharing one material lets the three squares go into one draw, in which the layer and the
    // lightmap still have to be told apart.
    dark->set_sharedMaterial(white);
    dark->object().set_layer(3);
    baked->set_sharedMaterial(white);
    Asset<Texture2D> light = Make<Texture2D>(1, 1);
    light->SetPixel(0, 0, BLUE);
    light->Apply();
    Graphics::lightmaps = {{light, {}, {}}};
    // The lightmap replaces the lamp for this square: it is in layer 0 too, yet it comes out pure
    // blue without any green.
    baked->lightmapIndex = 0;
    Frame::Run(0.01);
    EXPECT_EQ(At(2, 2), Color32(GREEN));
    EXPECT_EQ(At(7, 2), Color32(BLACK));
    EXPECT_EQ(At(12, 2), Color32(BLUE));
}

TEST_F(GraphicsTest, ThrowsShadowsAroundTheMainCamera) {
    // The shadows are laid out around the camera with this tag.
    camera->object().tag = "MainCamera";
    Graphics::ambientLight = BLACK;
    auto* sun = SceneObject::Create("sun")->AddComponent<Light>();
    // Light at 45 degrees moves as far sideways as it goes deep. From depth 1 to the wall at 5
    // that is 4, so the thing at 1 to 5 throws its shadow on 5 to 9, with {7, 2} in the middle and
    // {12, 2} well outside.
    sun->transform().set_eulerAngles({0, 45, 0});
    auto* wall = Square(0, 0, 16, 5, {}, "Orvane/Lit");
    auto* thing = Square(1, 0, 4, 1, {}, "Orvane/Lit");    // its shadow falls 4 to the right
    struct {
        Light::Shadows shadows;
        bool isThrown, isReceived, isSeen;
    } cases[] = {{Light::Shadows::None, true, true, false},
                 {Light::Shadows::Hard, true, true, true},
                 {Light::Shadows::Soft, true, true, true},
                 {Light::Shadows::Hard, false, true, false},
                 {Light::Shadows::Hard, true, false, false}};
    for (auto& c : cases) {
        sun->shadows = c.shadows;
        thing->castsShadows = c.isThrown;
        wall->receivesShadows = c.isReceived;
        Frame::Run(0.01);
        // Where no shadow is expected the pixel has to equal the lit wall beside it. The lit value
        // is 255 * cos 45 degrees, about 180.
        EXPECT_EQ(At(7, 2), c.isSeen ? Color32(BLACK) : At(12, 2)) << &c - cases;
        EXPECT_NEAR(At(12, 2).g, 180, 2);
        EXPECT_NEAR(At(2, 2).g, 180, 2);    // itself isn't in its own shadow
    }
}

TEST_F(GraphicsTest, DrawsBrokenShadersAndMeshesNotAtAllOrInMagentaAndSaysWhy) {
    // The process number keeps test runs that go on at the same time from writing the same file.
    std::string file = testing::TempDir() + "light " + std::to_string(getpid());
    WriteFile(file,
              BundleFile::Write({{{"Assets/light.txt", {}, {}}, "common\nfloat Light() { return 1.0; }\nend\n"}}));
    ASSERT_TRUE(Bundle::LoadFile(file));
    // The file may go once the bundle is loaded: the shader below still finds the included text.
    RemoveFile(file);
    auto* broken = Square(0, 0, 8, 0, {});
    broken->set_sharedMaterial(
        From("shader Broken\ninclude Assets/light.txt\n"
             "pass\nvertex\nvoid main() { gl_Position = ToClip(position); }\nend\n"
             "fragment\nout vec4 result;\nvoid main() { result = nowhere; }\nend\n"));
    auto* mesh = Square(8, 0, 8, 0, RED);
    auto shape = Make<Mesh>();
    shape->name = "shape";
    shape->set_vertices(std::vector<Vector3>(3));
    // Vertex 7 doesn't exist among the 3, so the mesh must be reported and not drawn, rather than
    // read beyond its vertices.
    shape->set_indices(std::vector<uint32_t>{0, 1, 7});
    mesh->set_mesh(shape);
    // Two frames, so that a complaint repeated in each frame would raise the number of lines
    // counted below.
    Frame::Run(0.01, 2);
    EXPECT_EQ(At(2, 2), Color32(255, 0, 255));
    std::string told = std::exchange(log, "");
    EXPECT_NE(told.find("Broken (test.shader) can't be compiled: fragment: 0:9"), std::string::npos) << told;
    EXPECT_NE(told.find("The line may be one of Assets/light.txt\n"), std::string::npos) << told;
    EXPECT_NE(told.find("The mesh shape refers to vertex 7 of 3."), std::string::npos) << told;
    EXPECT_EQ(std::count(told.begin(), told.end(), '\n'), 3 + std::count(told.begin(), told.end(), '`') / 2) << told;
}

TEST_F(GraphicsTest, RendersOnDemandIntoTheCurrentTargetWithTheDepthOfAnother) {
    auto* wall = Square(0, 0, 8, 1, RED);
    auto* thing = Square(0, 0, 12, 2, GREEN);    // behind the wall, and larger
    thing->object().set_layer(7);
    camera->cullingMask = ~(1u << 7);
    Asset<RenderTexture> scene = Make<RenderTexture>(16, 12, 24), things = Make<RenderTexture>(16, 12);
    camera->targetTexture = scene;
    // Nothing here runs a frame; Render draws at once, which leaves the wall's depth in `scene`
    // for the next camera.
    camera->Render();
    auto* other = SceneObject::Create("other")->AddComponent<Camera>();
    // The copy comes first, and the settings after it make this camera differ: no target of its
    // own, so it draws into the current one, and no clearing, so the depth it finds there
    // survives.
    other->CopyFrom(*camera);
    other->set_enabled(false);
    other->targetTexture = {};
    other->cullingMask = 1u << 7;
    other->clearFlags = ClearFlags::Nothing;
    // Colours go to `things` and depth is taken from `scene`. The wall covers 0 to 8, so the green
    // square behind it is hidden at {2, 2} and seen at {10, 10}.
    Graphics::SetTarget(things, scene);
    other->Render();
    Graphics::SetTarget({});
    EXPECT_EQ(PixelOf(scene->Read(), 2, 2), Color32(RED));
    EXPECT_EQ(PixelOf(things->Read(), 2, 2), Color32(0, 0, 0, 0));
    EXPECT_EQ(PixelOf(things->Read(), 10, 10), Color32(GREEN));

    other->targetTexture = things;    // everything green with the shader of another
    other->cullingMask = ~0u;
    wall->set_sharedMaterial(Make<Material>(Shader::Find("Orvane/Lit")));
    other->RenderWithShader(Shader::Find("Orvane/Lit"), "RenderType");
    EXPECT_EQ(PixelOf(things->Read(), 2, 2).r, PixelOf(things->Read(), 2, 2).g);
}

TEST_F(GraphicsTest, GivesTransparentThingsTheDepthBehindThem) {
    Square(0, 0, 8, 0, RED);    // 10 in front of the camera
    auto* water = Square(0, 0, 16, -5, {});
    water->set_sharedMaterial(From(R"(shader Water
queue transparent
pass
vertex
void main() { gl_Position = ToClip(position); }
end
fragment
uniform sampler2D _CameraDepthTexture;
out vec4 result;
void main() { result = vec4(texture(_CameraDepthTexture, gl_FragCoord.xy * screenSize.zw).rrr, 1.0); }
end
)"));
    // The water reads this texture at its own pixel. With near 0 and far 20 the red square at
    // distance 10 gives 0.5, which is about 128, and where nothing lies behind it the far end
    // gives 1, white. The water itself, at distance 5, would give 64 and so must not be in it.
    camera->depthTexture = true;
    camera->near = 0;
    camera->far = 20;
    // Runs without and with several samples per pixel, as the shader reads a plain sampler2D in
    // both cases.
    for (int samples : {0, 4}) {
        Quality::antiAliasing = samples;
        Frame::Run(0.01);
        EXPECT_NEAR(At(2, 2).g, 128, 1) << samples;
        EXPECT_EQ(At(12, 2), Color32()) << samples;
    }
}

TEST_F(GraphicsTest, BendsSkinnedMeshesWithTheirBones) {
    auto mesh = Make<Mesh>();
    mesh->set_vertices(std::vector<Vector3>{{0, 0, 0}, {0, 4, 0}, {4, 4, 0}, {4, 0, 0}});
    mesh->set_indices(std::vector<uint32_t>{0, 1, 2, 0, 2, 3});
    std::vector<Mesh::BoneWeight> weights(4, {{0}, {1}});
    weights[2] = weights[3] = {{1}, {1}};    // the right side follows the second bone
    mesh->set_boneWeights(weights);
    // The second bone's bind pose takes back its place at x 4, so with the tip at 4 the mesh keeps
    // its shape. With the tip at 10 the right side goes to 4 - 4 + 10 = 10 and the square
    // stretches from 0 to 10.
    mesh->set_bindPoses(std::vector<Matrix4>{Matrix4(1), Trs({-4, 0, 0}, {}, {1, 1, 1})});
    auto* root = SceneObject::Create("root");
    auto* tip = SceneObject::Create("tip", &root->transform);
    tip->transform.set_position({4, 0, 0});
    auto* renderer = root->AddComponent<SkinnedMeshRenderer>();
    renderer->sharedMesh = mesh;
    renderer->bones = {&root->transform, &tip->transform};
    renderer->set_sharedMaterial(Make<Material>(Shader::Find("Orvane/Unlit/Color")));
    Frame::Run(0.01);
    EXPECT_EQ(At(2, 2), Color32());
    EXPECT_EQ(At(6, 2), Color32(BLACK));
    mesh->Upload(true);    // its bones still count
    tip->transform.set_position({10, 0, 0});
    // The clone has a tip of its own below its root, and its bones must refer to that one. Only
    // then does its square move up to 6 to 10, which leaves {8, 5} black between the two.
    SceneObject* other = Clone(*root);
    other->transform.set_position({0, 6, 0});
    Frame::Run(0.01);
    EXPECT_EQ(At(8, 2), Color32());
    EXPECT_EQ(At(8, 8), Color32());
    EXPECT_EQ(At(8, 5), Color32(BLACK));
    DestroyNow(other);
    mesh->set_vertices(std::vector<Vector3>{{0, 0, 0}, {0, 4, 0}, {4, 4, 0}, {4, 0, 0}});
    mesh->set_indices(std::vector<uint32_t>{0, 1, 2, 0, 2, 3});
    Mesh::Part parts[] = {{mesh}, {mesh}};    // more bones than there are objects for
    auto both = Make<Mesh>();
    both->Combine(parts, false, false);
    renderer->sharedMesh = both;
    // Only the root is left to bend a mesh of two parts, and the object of the other bone is
    // destroyed besides. The left side, which hangs on the root, still has to appear.
    renderer->bones.resize(1);
    DestroyNow(tip);
    Frame::Run(0.01);
    EXPECT_EQ(At(2, 2), Color32());
}

TEST_F(GraphicsTest, FollowsAMeshThatChangesInPartsAndInSize) {
    auto mesh = Make<Mesh>();
    mesh->MarkDynamic();
    auto quads = [&](std::vector<Vector2> places) {    // each 4 by 4
        std::vector<Vector3> vertices;
        std::vector<uint32_t> indices;
        for (auto& p : places) {
            // The corners are counted from the vertices already there, so this must run before the
            // next line adds four more: the second quad gets 4, 5, 6, 4, 6, 7.
            for (uint32_t corner : {0, 1, 2, 0, 2, 3}) indices.push_back(uint32_t(vertices.size()) + corner);
            for (Vector2 c : {Vector2(0, 0), {0, 4}, {4, 4}, {4, 0}}) vertices.push_back({p + c, 0});
        }
        mesh->set_vertices(vertices);
        mesh->set_indices(indices);
    };
    auto* renderer = SceneObject::Create("quads")->AddComponent<MeshRenderer>();
    renderer->set_mesh(mesh);
    renderer->set_sharedMaterial(Make<Material>(Shader::Find("Orvane/Unlit/Color")));
    std::string seen;
    // Adds one letter for each of the three places where a quad may be: r for red, w for white, -
    // for background and ? for anything else, which would fail the comparison.
    auto look = [&] {
        Frame::Run(0.01);
        for (int x : {2, 7, 12}) {
            Color32 c = At(x, 2);
            seen += c == Color32(BLACK) ? '-' : c == Color32(RED) ? 'r' : c == Color32() ? 'w' : '?';
        }
        seen += ' ';
    };
    quads({{0, 0}, {5, 0}});
    mesh->set_colors(std::vector<Color>(8, RED));
    look();
    // There are 12 vertices now but still 8 colours, so the third quad comes out white.
    quads({{0, 0}, {5, 0}, {10, 0}});    // the last has no colour
    look();
    mesh->set_colors(std::vector<Color>(12, RED));
    look();
    // The mesh shrinks to 4 vertices while 12 colours remain, and nothing of the quads dropped may
    // stay on the screen.
    quads({{10, 0}});
    look();
    mesh->set_colors({});
    look();
    EXPECT_EQ(seen, "rr- rrw rrr --r --w ");
}

TEST_F(GraphicsTest, KeepsEdgesSmoothThroughImageEffects) {
    Quality::antiAliasing = 4;
    // The edge runs through the middle of pixel 8, so half of its samples are white: about 128.
    Square(0, 0, 8.5f, 0, {});
    for (int effects : {0, 2}) {
        // The first round adds no effect and the second adds two, which cancel out. The
        // half-covered pixel has to keep its value on the way through them.
        for (int i = 0; i < effects; ++i) camera->object().AddComponent<Inverter>();
        Frame::Run(0.01);
        EXPECT_EQ(At(2, 2), Color32());
        EXPECT_NEAR(At(8, 2).r, 128, 2) << effects;
    }
}

TEST_F(GraphicsTest, StandsCrowdsInBakedPoses) {
    Clock::Set(0, 0);
    auto mesh = Make<Mesh>();
    mesh->set_vertices(std::vector<Vector3>{{0, 0, 0}, {0, 2, 0}, {2, 2, 0}, {2, 0, 0}});
    mesh->set_indices(std::vector<uint32_t>{0, 1, 2, 0, 2, 3});
    mesh->set_boneWeights(std::vector<Mesh::BoneWeight>(4, {{1}, {1}}));
    mesh->set_bindPoses(std::vector<Matrix4>(2, Matrix4(1)));
    auto* model = SceneObject::Create("model");
    auto* bone = SceneObject::Create("Bip001", &model->transform);
    // The clip carries the root from x 0 to 8 in 7 seconds, so the place of the mesh tells which
    // pose was used.
    Asset<AnimationClip> walk = AnimationClip::Read(
        Json::Parse(R"({"length": 7, "poses": [[0, {"root": [0, 0, 0]}], [7, {"root": [8, 0, 0]}]]})"))();
    auto task = ClipBaker::Bake(mesh, {nullptr, &bone->transform}, {walk, walk}, &model->transform);
    Frame::Run(0.01);
    // The result may only be taken from a finished task, hence ASSERT, which ends the test here
    // otherwise.
    ASSERT_TRUE(task.IsDone());
    BakedClips baked = task.await_resume();
    EXPECT_GT(baked.texture->height(), 1);    // frames go on in the next line

    auto material = From(R"(shader Crowd
keywords GPUSKIN
texture _GPUSkinning_TextureMatrix
vector _GPUSkinning_TextureSize_NumPixelsPerFrame
instanced vector _GPUSkinning_FrameIndex_PixelSegmentation
instanced vector _GPUSkinning_FrameIndex_PixelSegmentation_Blend_CrossFade
pass
vertex
void main() { gl_Position = ToClip(position); }
end
fragment
out vec4 result;
void main() { result = vec4(LightAt(vec3(0.0), vec3(0.0, 0.0, -1.0)), 1.0); }
end
)");
    material->EnableKeyword("GPUSKIN");
    material->SetTexture("_GPUSkinning_TextureMatrix", baked.texture);
    material->SetVector("_GPUSkinning_TextureSize_NumPixelsPerFrame",
                        {baked.texture->width(), baked.texture->height(), baked.bones * 3, 0});
    // The same clip is baked twice, and the second copy begins further on in the texture. Using
    // its start checks that the offset is applied.
    float second = float(baked.clips[1].firstPixel);
    std::vector<Vector4> now = {{0, 0, 11, 0}, {209, second, 11, 0}, {209, second, 11, 0}};
    SceneObject::Create("sun")->AddComponent<Light>()->cullingMask = 1u << 11;           // the crowd is in that layer
    std::vector<Vector4> last = {{0, 0, 0, 0}, {209, second, 0, 0}, {0, 0, 0.5f, 0}};    // the third is half on its way
    PropertyBlock properties;
    // Frame 0 leaves the square of 2 at x 1 to 3, and frame 209, close to the end, moves it to
    // about 9 to 11. The third instance mixes both by 0.5 and stands in between, at about 5 to 7.
    properties.SetVectors("_GPUSkinning_FrameIndex_PixelSegmentation", now);
    properties.SetVectors("_GPUSkinning_FrameIndex_PixelSegmentation_Blend_CrossFade", last);
    std::vector<Matrix4> placements;
    for (float y : {1, 5, 9}) placements.push_back(Trs({1, y, 0}, {}, Vector3(1)));
    auto buffer = std::make_shared<CommandBuffer>();
    buffer->DrawMeshInstanced(mesh, 0, material, 0, placements, &properties);
    camera->AddCommandBuffer(CameraEvent::AfterOpaque, buffer);
    Frame::Run(0.01);
    struct {
        int x, y;
        bool isLit;
    } cases[] = {{2, 2, true}, {10, 2, false}, {2, 6, false}, {10, 6, true}, {6, 10, true}, {10, 10, false}};
    for (auto& c : cases) EXPECT_EQ(At(c.x, c.y), c.isLit ? Color32() : Color32(BLACK)) << c.x << ' ' << c.y;
}

TEST_F(GraphicsTest, MovesWavesSmoothlyAlsoAfterDays) {
    Square(0, 0, 12, 0, {})->set_sharedMaterial(From(R"(shader Wave
pass
vertex
void main() { gl_Position = ToClip(position); }
end
fragment
out vec4 result;
void main() { result = vec4(fract(frameTime.x)); }
end
)"));
    // Lets the one long frame below count in full instead of being cut to a longest step.
    Time::maxDelta = INFINITY;
    // At 30 days a 32-bit float of seconds moves in steps of 0.25, so steps of 0.02 would be lost
    // if the time were kept in one. The extra 0.2 keeps the fraction from wrapping to 0 within the
    // five steps.
    Frame::Run(30 * 86400 + 0.2);
    for (int i = 0; i < 5; ++i) {
        const int before = At(2, 2).r;
        Frame::Run(0.02);
        // A step of 0.02 is 5.1 of 255; the tolerance covers the rounding of both pixels.
        EXPECT_NEAR(At(2, 2).r - before, 0.02 * 255, 1.1) << i;
    }
}

TEST_F(GraphicsTest, ShowsAShareOfWhatIsDithered) {
    // Counting what isn't green works however dark the red comes out, as no lamp is placed in this
    // scene.
    camera->backgroundColor = GREEN;
    auto material = Square(4, 2, 8, 0, RED, "Orvane/Lit")->sharedMaterial();
    material->EnableKeyword("DITHER");
    struct {
        float dither;
        int pixels;    // of 64
    } cases[] = {{1, 64}, {0.35f, 24}, {0, 0}};
    // The square covers 8 by 8 pixels from {4, 2}. A share of 0.35 would be 22.4 of 64 and comes
    // to 24, so the shares go in coarse steps, but 1 and 0 must give all and none.
    for (auto& c : cases) {
        material->SetFloat("_Dither", c.dither);
        Frame::Run(0.01);
        Picture picture = Graphics::Capture();
        int seen = 0;
        for (int i = 0; i < 64; ++i) seen += !(PixelOf(picture, 4 + i % 8, 2 + i / 8) == Color32(GREEN));
        EXPECT_EQ(seen, c.pixels) << c.dither;
    }
}

TEST_F(GraphicsTest, LeavesATrailThatFades) {
    auto* comet = SceneObject::Create("comet");
    auto* trail = comet->AddComponent<TrailRenderer>();
    trail->set_sharedMaterial(Make<Material>(Shader::Find("Orvane/Sprite")));
    trail->startWidth = trail->endWidth = 4;
    trail->time = 1;
    for (int x = 2; x <= 12; x += 2) {
        comet->transform.set_position({x, 6, 0});
        Frame::Run(0.1);
    }
    EXPECT_EQ(At(4, 6), Color32());
    EXPECT_EQ(At(4, 2), Color32(BLACK));
    // The piece at x 2 is now 5 * 0.1 + 2 * 0.3 = 1.1 seconds old, beyond the time of 1, while
    // those around x 10 are younger.
    Frame::Run(0.3, 2);    // the oldest pieces are gone
    EXPECT_EQ(At(3, 6), Color32(BLACK));
    EXPECT_EQ(At(10, 6), Color32());
    comet->SetActive(false);    // it comes back elsewhere: nothing leads there
    comet->transform.set_position({2, 6, 0});
    comet->SetActive(true);
    Frame::Run(0.01, 2);
    EXPECT_EQ(At(8, 6), Color32(BLACK));
    comet->transform.set_position({12, 6, 0});
    Frame::Run(0.01);
    EXPECT_EQ(At(8, 6), Color32());
    trail->Clear();
    Frame::Run(0.01);
    EXPECT_EQ(At(8, 6), Color32(BLACK));

    // The frame just run may have begun a trail at {12, 6}. Leading from there to {1, 9} it would
    // cross {7, 6}, which has to be dark below.
    trail->Clear();
    auto move = [&](float x, float y) {
        comet->transform.set_position({x, y, 0});
        Frame::Run(0.01);
    };
    move(1, 9);
    move(5, 9);
    // No frame runs between switching off and on, yet the jump has to leave a gap. A piece from
    // {5, 9} to {10, 3} would pass {7, 6} and {8, 4} within its half width of 2.
    trail->set_emitting(false);
    comet->transform.set_position({10, 3, 0});
    trail->set_emitting(true);
    move(10, 3);
    move(14, 3);
    struct {
        int x, y;
        bool isLit;
    } cases[] = {{2, 8, true}, {4, 7, true}, {4, 10, true}, {7, 6, false}, {8, 4, false}, {10, 1, true}, {10, 4, true}};
    for (auto& c : cases) EXPECT_EQ(At(c.x, c.y), c.isLit ? Color32() : Color32(BLACK)) << c.x << ' ' << c.y;
}
