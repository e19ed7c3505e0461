#include <gtest/gtest.h>

#include "core/GlobalConstant.h"
#include "effects/ReflectionTexDrawer.h"
#include "engine/drawing/Graphics.h"
#include "support/EffectStage.h"

using namespace Orvane;

namespace {
// A lake of 10 by 10 at the height 1, around the origin.
struct ReflectionEffectTest : testing::Test {
    struct Drawing {
        Drawing() { Graphics::Start(Output::Headless); }
    } drawing;    // must be constructed before anything uses a texture
    EffectStage stage;
    SceneObject* lake = CreatePrimitive(Primitive::Plane);
    ReflectionEffectTest() {
        Screen::SetResolution(200, 100);
        lake->tag = "Reflector";
        lake->transform.set_position({0, 1, 0});
        stage.effects().OnBefore();
        stage.effects().OnAfter();
    }
    Asset<RenderTexture> Mirror(const Vector3& from, const Vector3& to) {
        stage.main->transform().set_position(from);
        stage.main->transform().set_rotation(LookRotation(to - from));
        stage.effects().OnLateLoop();
        Frame::Run(0);    // draws it
        return Shader::globals.GetTexture("_ReflectionEffectTex").As<RenderTexture>();
    }
    bool IsOn(const Vector3& from, const Vector3& way = UP) { return bool(Mirror(from, from + way)); }
    static void PutCube(const Vector3& place, const Color& color) {
        auto* cube = CreatePrimitive(Primitive::Cube);
        cube->set_layer(Layer("Entity"));
        cube->transform.set_position(place);
        auto material = Make<Material>(Shader::Find("Orvane/Unlit/Color"));
        material->set_color(color);
        cube->GetComponent<MeshRenderer>()->set_sharedMaterial(material);
    }
    // The strong colours of a mirror image where the main camera sees this point: "r", "g" and "b".
    std::string ColorAt(const Picture& picture, const Vector3& point) {
        Vector3 place = stage.main->WorldToViewportPoint(point);
        size_t x = size_t(place.x * float(picture.width)), y = size_t((1 - place.y) * float(picture.height));
        const uint8_t* pixel = &picture.pixels[4 * (y * size_t(picture.width) + x)];
        return std::string(pixel[0] > 128 ? "r" : "") + (pixel[1] > 128 ? "g" : "") + (pixel[2] > 128 ? "b" : "");
    }
};
}

TEST_F(ReflectionEffectTest, IsOnWhileTheViewIsNear) {
    struct {
        Vector3 from, way;
        bool isOn;
        const char* why;
    } cases[] = {
        {{5 + 25, 9, 0}, UP, false, "too far to begin"},
        {{5 + 15, 9, 0}, UP, true, "near"},
        {{5 + 30, 9, 0}, UP, true, "not yet far"},
        {{5 + 45, 9, 0}, UP, false, "far"},
        {{5 + 30, 9, 0}, UP, false, "not yet near again"},
        {{0, 900, 0}, UP, true, "high above it"},
        {{100, 101, 0}, {-1, -1, 0}, false, "sees its middle from far away"},
        {{100, 101, 0}, {-0.85f, -1, 0}, true, "sees the ground beside it"},
        {{100, 101, 0}, RIGHT, false, "looks along the ground"},
    };
    for (auto& c : cases) EXPECT_EQ(IsOn(c.from, c.way), c.isOn) << c.why;

    GlobalConstant::isForceCalReflectionDis = true;
    EXPECT_TRUE(IsOn({500, 9, 0}));
    GlobalConstant::isForceCalReflectionDis = false;
    GlobalContext::performManager->SetQuality(PerformManager::LOW);
    EXPECT_FALSE(IsOn({0, 9, 0}));
}

TEST_F(ReflectionEffectTest, ComesAndGoesWithItsLakes) {
    auto enable = [&](bool isOn) {
        GlobalContext::sceneManager->SendEvent(MgrEvent::OnEnableReflectionTex, ValueList{isOn});
    };
    EXPECT_TRUE(IsOn({0, 9, 0}));
    enable(false);
    EXPECT_FALSE(IsOn({0, 9, 0}));
    EXPECT_FALSE(IsOn({0, 9, 0}));    // off until another reflector is loaded
    auto* pond = CreatePrimitive(Primitive::Plane);
    pond->tag = "Reflector";
    GlobalContext::eventDispatcher->Execute(VxEventType::OnSceneChunkGOLoaded, ValueList{Value(pond)});
    EXPECT_TRUE(IsOn({0, 9, 0}));
    DestroyNow(pond);
    DestroyNow(lake);
    enable(true);
    EXPECT_FALSE(IsOn({0, 9, 0}));
    stage.effects().OnBefore();
    EXPECT_FALSE(SceneObject::Find("reflection_camera"));
}

TEST_F(ReflectionEffectTest, WaterOfATemplateReflects) {
    auto* water = SceneObject::Create("water")->AddComponent<ReflectionTexDrawer>();
    water->reflectionPlaneOffset = 2;
    water = Clone(water->object())->GetComponent<ReflectionTexDrawer>();
    ASSERT_TRUE(water);
    EXPECT_EQ(water->reflectionPlaneOffset, 2);
}

// The component of a scene without other reflectors: the scene's own effect stays off and leaves the image alone.
TEST_F(ReflectionEffectTest, WaterWithItsOwnMirrorKeepsIt) {
    DestroyNow(lake);
    auto* water = CreatePrimitive(Primitive::Plane);
    water->AddComponent<ReflectionTexDrawer>();
    PutCube({0, 2, 0}, {1, 0, 0, 1});
    stage.main->backgroundColor = {0, 0, 1, 1};
    Mirror({0, 4, -8}, {0, 1, 0});
    auto image = Mirror({0, 4, -8}, {0, 1, 0});
    ASSERT_TRUE(image);
    EXPECT_EQ(ColorAt(image->Read(), {0, 0.2f - 2, 0}), "r");
    water->SetActive(false);
    Frame::Run(0.02, 2);
    EXPECT_FALSE(Shader::globals.GetTexture("_ReflectionEffectTex"));
    water->SetActive(true);
    EXPECT_TRUE(Mirror({0, 4, -8}, {0, 1, 0}));
    DestroyNow(water);
    EXPECT_FALSE(Shader::globals.GetTexture("_ReflectionEffectTex"));
}

// The scene is initialised while its lake is far away and therefore hidden at another place.
TEST_F(ReflectionEffectTest, KnowsLakesThatAreShownLater) {
    lake->transform.set_position(GlobalConstant::InVisiblePosition);
    stage.effects().OnBefore();
    stage.effects().OnAfter();
    EXPECT_FALSE(IsOn({0, 9, 0}));
    lake->transform.set_position({0, 1, 0});
    EXPECT_TRUE(IsOn({0, 9, 0}));
}

// Objects above the water are drawn upside down at the place of their mirror image; objects below the water aren't
// drawn.
TEST_F(ReflectionEffectTest, MirrorsWhatIsAboveTheWater) {
    PutCube({-1.5f, 3, 0}, {1, 0, 0, 1});
    PutCube({1.5f, -0.8f, 0}, {0, 1, 0, 1});
    stage.main->backgroundColor = {0, 0, 1, 1};
    auto texture = Mirror({0, 4, -8}, {0, 1, 0});
    ASSERT_TRUE(texture);
    EXPECT_EQ(texture->width(), 120);
    EXPECT_EQ(texture->height(), 60);
    Picture picture = texture->Read();
    constexpr float WATER = 1.1f;
    EXPECT_EQ(ColorAt(picture, {-1.5f, 2 * WATER - 3, 0}), "r");
    EXPECT_EQ(ColorAt(picture, {1.5f, 2 * WATER + 0.8f, 0}), "b");
    EXPECT_EQ(ColorAt(picture, {1.5f, -0.8f, 0}), "b");

    PutCube({0, 3, 0}, {0, 1, 0, 1});
    EXPECT_EQ(Mirror({0, 4, -8}, {0, 4, -9})->Read().pixels, picture.pixels);    // the lake is behind the camera
    EXPECT_NE(Mirror({0, 4, -8}, {0, 1, 0})->Read().pixels, picture.pixels);

    Screen::SetResolution(400, 100);
    EXPECT_EQ(Mirror({0, 4, -8}, {0, 1, 0})->width(), 240);
    stage.main->targetTexture = Make<RenderTexture>(1280, 720);
    EXPECT_EQ(Mirror({0, 4, -8}, {0, 1, 0})->width(), 768);
}
