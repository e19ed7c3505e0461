#include <gtest/gtest.h>

#include "engine/CullingGroup.h"
#include "engine/Frame.h"
#include "engine/Graphics.h"
#include "engine/MeshRenderer.h"
#include "engine/RecordingDevice.h"
#include "engine/SceneObject.h"
#include "engine/Screen.h"

using namespace Orvane;

namespace {
Camera* Eye(const char* name = "eye") { return SceneObject::Create(name)->AddComponent<Camera>(); }

std::vector<std::string> LinesOf(double seconds = 0.01) {
    Frame::Run(seconds);
    return dynamic_cast<RecordingDevice&>(Graphics::device()).Lines();
}

MeshRenderer* Thing(const char* shader, const Vector3& position) {
    auto* renderer = SceneObject::Create("thing")->AddComponent<MeshRenderer>();
    renderer->set_mesh(Mesh::Cube());
    renderer->set_sharedMaterial(Make<Material>(Shader::Find(shader)));
    renderer->transform().set_position(position);
    return renderer;
}
}

TEST(Camera, MapsPointsToTheScreenAndBack) {
    Screen::SetResolution(200, 100);
    Camera* camera = Eye();
    camera->set_enabled(false);    // answers all the same, as soon as it exists
    camera->fieldOfView = 90;
    camera->transform().set_position({1, 0, 0});
    struct {
        Vector3 world, screen;
    } cases[] = {
        {{1, 0, 10}, {100, 50, 10}},
        {{11, 0, 10}, {150, 50, 10}},
        {{1, 10, 10}, {100, 100, 10}},
        {{11, 10, -10}, {50, 0, -10}},    // behind: mirrored, and of negative depth
    };
    for (auto& c : cases) {
        EXPECT_LT(Distance(camera->WorldToScreenPoint(c.world), c.screen), 1e-3f)
            << c.world.x << " " << c.world.y << " " << c.world.z;
        EXPECT_LT(Distance(camera->ScreenToWorldPoint(c.screen), c.world), 1e-3f);
    }
    Ray ray = camera->ScreenPointToRay({150, 50, 0});
    EXPECT_LT(Distance(ray.direction, Normalized({1, 0, 1})), 1e-5f);

    camera->orthographic = true;
    camera->orthographicSize = 50;
    camera->rect = {0.5f, 0, 0.5f, 1};
    EXPECT_LT(Distance(camera->WorldToScreenPoint({1, 10, 5}), {150, 60, 5}), 1e-3f);
    EXPECT_LT(Distance(camera->ScreenToWorldPoint({150, 60, 5}), {1, 10, 5}), 1e-3f);
}

TEST(Camera, GivesItsFrustumAsPlanesThatLookInwards) {
    Camera* camera = Eye();
    camera->set_aspect(1);
    camera->fieldOfView = 90;
    camera->near = 1;
    camera->far = 100;
    auto planes = FrustumPlanes(*camera);
    struct {
        Vector3 point;
        bool isInside;
    } cases[] = {{{0, 0, 10}, true},   {{9, 0, 10}, true},    {{11, 0, 10}, false}, {{-11, 0, 10}, false},
                 {{0, 11, 10}, false}, {{0, 0, 0.5f}, false}, {{0, 0, 101}, false}, {{0, 0, -10}, false}};
    for (auto& c : cases)
        EXPECT_EQ(IsInside(planes, {c.point, {}}), c.isInside) << c.point.x << " " << c.point.y << " " << c.point.z;
    EXPECT_TRUE(IsInside(planes, {{11, 0, 10}, {2, 2, 2}}));
    EXPECT_NEAR(planes[4].DistanceTo({0, 0, 3}), 2, 1e-4f);
}

TEST(Camera, DrawsInTheOrderOfDepthQueueAndDistance) {
    Camera* last = Eye("last");
    Camera* first = Eye("first");
    last->depth = 1;
    last->clearFlags = ClearFlags::Depth;
    last->cullingMask = 0;
    Asset<RenderTexture> texture = Make<RenderTexture>(8, 8);
    texture->name = "texture";
    first->targetTexture = texture;
    Thing("Orvane/Unlit/Transparent", {0, 0, 5});
    Thing("Orvane/Sprite", {0, 0, 9});
    Thing("Orvane/Unlit/Color", {0, 0, 7});
    Thing("Orvane/Unlit/Color", {0, 0, -7});    // behind it
    auto buffer = std::make_shared<CommandBuffer>();
    buffer->DrawMesh(Mesh::Sphere(), Matrix4(1), Make<Material>(Shader::Find("Orvane/Lit")));
    first->AddCommandBuffer(CameraEvent::BeforeTransparent, buffer);
    Graphics::AddOverlay([] { Graphics::DrawMesh(*Mesh::Quad(), Matrix4(1), Material(Shader::Find("Orvane/UI"))); });
    std::vector<std::string> expected = {"target texture",
                                         "clear color depth",
                                         "draw Cube Orvane/Unlit/Color",
                                         "draw Sphere Orvane/Lit",
                                         "draw Cube Orvane/Sprite",
                                         "draw Cube Orvane/Unlit/Transparent",
                                         "target screen",
                                         "clear depth",
                                         "draw Quad Orvane/UI"};
    EXPECT_EQ(LinesOf(), expected);
    first->RemoveCommandBuffer(CameraEvent::BeforeTransparent, buffer);
    expected.erase(expected.begin() + 3);
    EXPECT_EQ(LinesOf(), expected);
}

TEST(Camera, DrawsEqualThingsAtOnceWhenTheirMaterialAllowsIt) {
    Eye();
    Asset<Material> material = Thing("Orvane/Unlit/Color", {0, 0, 5})->sharedMaterial();
    for (int i = 0; i < 3; ++i) Thing("Orvane/Unlit/Color", {float(i), 0, 6})->set_sharedMaterial(material);
    Thing("Orvane/Unlit/Color", {0, 0, 5})->set_sharedMaterial(material);
    EXPECT_EQ(LinesOf().size(), 1u + 5);
    material->enableInstancing = true;
    EXPECT_EQ(LinesOf().back(), "draw Cube Orvane/Unlit/Color x5");
    EXPECT_EQ(LinesOf().size(), 1u + 1);
}

TEST(CullingGroup, TellsWhatComesIntoSightAndLeavesIt) {
    Camera* camera = Eye();
    std::vector<Sphere> spheres = {{{0, 0, 10}, 1}, {{0, 0, -10}, 1}, {{0, 0, -0.5f}, 1}};
    CullingGroup group;
    std::string told;
    group.onStateChanged = Delegate<void(CullingGroup::Event)>(
        [&](CullingGroup::Event e) { told += (e.hasBecomeVisible ? "+" : "-") + std::to_string(e.index); });
    group.targetCamera = camera;
    group.SetBoundingSpheres(spheres.data());
    group.SetBoundingSphereCount(3);
    Frame::Run(0.01, 2);
    EXPECT_EQ(std::exchange(told, ""), "+0-1+2");
    camera->transform().set_eulerAngles({0, 180, 0});
    Frame::Run(0.01);
    EXPECT_EQ(std::exchange(told, ""), "-0+1");
    group.SetBoundingSphereCount(2);    // everything afresh
    Frame::Run(0.01);
    EXPECT_EQ(std::exchange(told, ""), "-0+1");
    group.Dispose();
    camera->transform().set_eulerAngles({});
    Frame::Run(0.01);
    EXPECT_EQ(told, "");
}
