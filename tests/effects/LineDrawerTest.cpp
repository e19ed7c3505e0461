#include <gtest/gtest.h>

#include "effects/tools/BoxColliderDrawer.h"
#include "effects/tools/CameraFogSetting.h"
#include "effects/tools/PolyLineDrawer.h"
#include "effects/tools/SceneBezierDrawer.h"
#include "effects/tools/SceneGridDrawer.h"
#include "effects/tools/SceneLineDrawer.h"
#include "engine/drawing/Camera.h"
#include "engine/objects/Frame.h"
#include "engine/objects/SceneObject.h"
#include "engine/physics/Collider.h"
#include "engine/system/Screen.h"

using namespace Orvane;

namespace {
// A camera 10 units above the ground that looks down; a unit is 10 pixels, the origin is at (100, 100).
struct LineDrawerTest : testing::Test {
    Camera* camera = SceneObject::Create("camera")->AddComponent<Camera>();
    SceneObject* object = SceneObject::Create("lines");
    LineDrawerTest() {
        Graphics::Start(Output::Headless);
        Screen::SetResolution(200, 200);
        camera->orthographic = true;
        camera->orthographicSize = 10;
        camera->cullingMask = 1;
        camera->backgroundColor = {0, 0, 0, 1};
        camera->transform().set_position({0, 10, 0});
        camera->transform().set_rotation(LookRotation(-UP, FORWARD));
    }
    // The first letters of the colours in a square of 5 pixels at this place.
    std::string At(float x, float z) {
        Picture picture = Graphics::Capture();
        int most[3] = {};
        for (int dx = -2; dx <= 2; ++dx)
            for (int dy = -2; dy <= 2; ++dy) {
                int px = int(100 + x * 10) + dx, py = int(100 - z * 10) + dy;
                for (int c = 0; c < 3; ++c)
                    most[c] = std::max<int>(most[c], picture.pixels[size_t((py * picture.width + px) * 4 + c)]);
            }
        return std::string(most[0] > 60 ? "r" : "") + (most[1] > 60 ? "g" : "") + (most[2] > 60 ? "b" : "");
    }
};
}

TEST_F(LineDrawerTest, DrawLinesThroughPoints) {
    auto* line = object->AddComponent<PolyLineDrawer>();
    auto points = std::make_shared<std::vector<Vector3>>(std::vector<Vector3>{{-5, 0, 5}});
    line->SetPoints(points);
    auto* lines = object->AddComponent<SceneLineDrawer>();
    lines->color = {1, 0, 0, 1};
    lines->lines = {{}, {{-5, 0, -5}}, {{-5, 0, -3}, {5, 0, -3}}};
    Frame::Run(0.02);
    EXPECT_EQ(At(-5, 5), "");
    EXPECT_EQ(At(0, -3), "r");
    points->push_back({5, 0, 5});
    points->push_back({5, 0, 0});
    line->color = {0, 1, 0, 1};
    Frame::Run(0.02);
    EXPECT_EQ(At(0, 5), "g");
    EXPECT_EQ(At(5, 2), "g");
    EXPECT_EQ(At(0, 2), "");
}

TEST_F(LineDrawerTest, DrawSmoothLinesThroughAnchors) {
    auto* curve = object->AddComponent<SceneBezierDrawer>();
    curve->points = {{}, {-5, 0, 0}, {-5, 0, 4}, {0, 0, 4}, {}};    // only one anchor
    Frame::Run(0.02);
    EXPECT_EQ(At(-5, 0), "");
    curve->points = {{}, {-5, 0, 0}, {-5, 0, 4}, {0, 0, 4}, {0, 0, 0}, {0, 0, -4}, {5, 0, -4}, {5, 0, 0}, {}};
    Frame::Run(0.02);
    EXPECT_EQ(At(-2.5f, 3), "rgb");
    EXPECT_EQ(At(2.5f, -3), "rgb");
    EXPECT_LT(Distance(curve->PointAt(0.5f), {}), 1e-5f);
    EXPECT_LT(Distance(curve->PointAt(1), {5, 0, 0}), 1e-5f);
}

TEST_F(LineDrawerTest, DrawAGridForAllButTheInterface) {
    auto* grid = object->AddComponent<SceneGridDrawer>();
    grid->halfSize = 4;
    grid->subCounts = 4;
    grid->subColor = {0, 0, 1, 1};
    Frame::Run(0.02);
    EXPECT_EQ(At(0, 2.5f), "g");
    EXPECT_EQ(At(-4, 1.5f), "g");
    EXPECT_EQ(At(1, 1.5f), "b");
    EXPECT_EQ(At(5, 1), "");
    object->transform.set_position({4, 0, 0});
    grid->space = SceneGridDrawer::Space::Self;
    Frame::Run(0.02);
    EXPECT_EQ(At(8, 1.5f), "g");
    EXPECT_EQ(At(-3, 1), "");
    camera->cullingMask |= LayerMask({"UI"});
    Frame::Run(0.02);
    EXPECT_EQ(At(8, 1.5f), "");
}

TEST_F(LineDrawerTest, DrawTheEdgesOfABox) {
    auto* drawer = object->AddComponent<BoxColliderDrawer>();
    Frame::Run(0.02);
    EXPECT_FALSE(drawer->mCollider);
    auto* box = object->AddComponent<BoxCollider>();
    box->set_size({2, 1, 4});
    box->set_center({1, 0, 0});
    object->transform.set_localScale({2, 1, 1});
    drawer = object->AddComponent<BoxColliderDrawer>();
    Frame::Run(0.02);
    EXPECT_EQ(At(0, 1), "rgb");
    EXPECT_EQ(At(4, 1), "rgb");
    EXPECT_EQ(At(2, -2), "rgb");
    EXPECT_EQ(At(2, 0), "");
}

TEST_F(LineDrawerTest, FogIsForEachCamera) {
    struct Seen : Behaviour {
        bool isFog = false;
        void OnRenderObject(Camera&) override { isFog = Graphics::fog.isOn; }
    };
    auto* seen = object->AddComponent<Seen>();
    Graphics::fog.isOn = true;
    camera->object().AddComponent<CameraFogSetting>()->enbleFog = false;
    Frame::Run(0.02, 2);
    EXPECT_FALSE(seen->isFog);
    EXPECT_TRUE(Graphics::fog.isOn);
    Graphics::fog.isOn = false;
}
