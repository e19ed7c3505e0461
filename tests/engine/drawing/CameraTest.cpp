/*
 * Exercises cameras, renderers and culling groups through the commands that reach the device and
 * not through pixels. Most tests build a small scene with Eye and Thing, run a frame and compare
 * what the RecordingDevice noted, either as lines of text or as draws with their material, mesh
 * and quads. The first two put their questions to a camera directly and run no frame. Several
 * tests change the scene between frames and look again, so their steps build on each other and
 * can't be reordered.
 */
#include <gtest/gtest.h>

#include "engine/drawing/CullingGroup.h"
#include "engine/drawing/Graphics.h"
#include "engine/drawing/MeshRenderer.h"
#include "engine/drawing/RecordingDevice.h"
#include "engine/drawing/SortingGroup.h"
#include "engine/objects/Frame.h"
#include "engine/objects/SceneObject.h"
#include "engine/system/Screen.h"

using namespace Orvane;

namespace {
Camera* Eye(const char* name = "eye") { return SceneObject::Create(name)->AddComponent<Camera>(); }

// Callers compare several frames in a row, so the lines have to be those of the last frame alone.
// The cast to a reference throws std::bad_cast if another kind of device is in use.
std::vector<std::string> LinesOf(double seconds = 0.01) {
    Frame::Run(seconds);
    return dynamic_cast<RecordingDevice&>(Graphics::device()).Lines();
}

// The material is a new one for the thing alone, so two things made here share none until a test
// gives them one.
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
    // With 90 degrees the view is twice as high as it is deep: at depth 10 it shows 20 units on
    // 100 pixels, so 10 units make 50 pixels. The camera stands at x 1, so x 11 comes to 100 + 50
    // = 150. At depth -10 the same offset is divided by a negative number and comes to 100 - 50 =
    // 50.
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
    // Pixel 150 lies 50 to the right of the middle, which is half the height of the screen, and 90
    // degrees make that a slope of 1.
    Ray ray = camera->ScreenPointToRay({150, 50, 0});
    EXPECT_LT(Distance(ray.direction, Normalized({1, 0, 1})), 1e-5f);

    camera->orthographic = true;
    camera->orthographicSize = 50;
    camera->rect = {0.5f, 0, 0.5f, 1};
    // A size of 50 is half the height, so a unit is now a pixel. The view fills pixels 100 to 200
    // with its middle at 150, where the camera's own x of 1 lands, and y 10 becomes 50 + 10 = 60.
    EXPECT_LT(Distance(camera->WorldToScreenPoint({1, 10, 5}), {150, 60, 5}), 1e-3f);
    EXPECT_LT(Distance(camera->ScreenToWorldPoint({150, 60, 5}), {1, 10, 5}), 1e-3f);
    EXPECT_EQ(camera->pixelWidth(), 100);
    // A width that is no number has to count as 0 pixels, as C++ doesn't define what NAN becomes
    // when converted to an integer.
    camera->rect.width = NAN;
    EXPECT_EQ(camera->pixelWidth(), 0);
}

TEST(Camera, GivesItsFrustumAsPlanesThatLookInwards) {
    Camera* camera = Eye();
    camera->set_aspect(1);
    camera->fieldOfView = 90;
    camera->near = 1;
    camera->far = 100;
    auto planes = FrustumPlanes(*camera);
    // At depth 10 the view reaches 10 to either side, so 9 is in and 11 is out. Depths 0.5 and 101
    // fail at the near and far distances.
    struct {
        Vector3 point;
        bool isInside;
    } cases[] = {{{0, 0, 10}, true},   {{9, 0, 10}, true},    {{11, 0, 10}, false}, {{-11, 0, 10}, false},
                 {{0, 11, 10}, false}, {{0, 0, 0.5f}, false}, {{0, 0, 101}, false}, {{0, 0, -10}, false}};
    for (auto& c : cases)
        EXPECT_EQ(IsInside(planes, {c.point, {}}), c.isInside) << c.point.x << " " << c.point.y << " " << c.point.z;
    // The same centre was outside as a point; a box counts as soon as a part of it reaches in.
    EXPECT_TRUE(IsInside(planes, {{11, 0, 10}, {2, 2, 2}}));
    // Index 4 is the near plane: from depth 1 to 3 it is 2, and positive because the plane looks
    // inwards.
    EXPECT_NEAR(planes[4].DistanceTo({0, 0, 3}), 2, 1e-4f);
}

TEST(Camera, DrawsInTheOrderOfDepthQueueAndDistance) {
    // Made in the reverse of the order they draw in, so that the order of creation can't pass for
    // that of depth.
    Camera* last = Eye("last");
    Camera* first = Eye("first");
    last->depth = 1;
    last->clearFlags = ClearFlags::Depth;
    last->cullingMask = 0;
    Asset<RenderTexture> texture = Make<RenderTexture>(8, 8);
    texture->name = "texture";
    first->targetTexture = texture;
    // The two transparent ones are made near before far, yet 9 has to be drawn before 5 to blend
    // properly. The opaque ones are made last and still go first, by their queue.
    Thing("Orvane/Unlit/Transparent", {0, 0, 5});
    Thing("Orvane/Sprite", {0, 0, 9});
    Thing("Orvane/Unlit/Color", {0, 0, 7});
    Thing("Orvane/Unlit/Color", {0, 0, -7});    // behind it
    auto buffer = std::make_shared<CommandBuffer>();
    buffer->DrawMesh(Mesh::Sphere(), Matrix4(1), Make<Material>(Shader::Find("Orvane/Lit")));
    first->AddCommandBuffer(CameraEvent::BeforeTransparent, buffer);
    Graphics::AddOverlay([] { Graphics::DrawMesh(*Mesh::Quad(), Matrix4(1), Material(Shader::Find("Orvane/UI"))); });
    std::vector<std::string> expected = {"clear color depth",    // of the screen, which neither camera clears
                                         "target texture",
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
    // Index 4 is the sphere of the buffer just removed.
    expected.erase(expected.begin() + 4);
    EXPECT_EQ(LinesOf(), expected);
    last->set_enabled(false);
    // Second from the end is the clearing done by `last`. The switch to the screen stays, since
    // the overlay is still drawn there.
    expected.erase(expected.end() - 2);
    EXPECT_EQ(LinesOf(), expected);
}

TEST(Camera, CopiesDrawNoneOfItsCommandBuffers) {
    Camera* camera = Eye();
    auto buffer = std::make_shared<CommandBuffer>();
    buffer->DrawMesh(Mesh::Sphere(), Matrix4(1), Make<Material>(Shader::Find("Orvane/Lit")));
    camera->AddCommandBuffer(CameraEvent::AfterOpaque, buffer);
    // The clone brings a second camera into the same frame, so a buffer copied along with it would
    // make the count 2.
    Clone(camera->object());
    auto lines = LinesOf();
    EXPECT_EQ(std::ranges::count(lines, "draw Sphere Orvane/Lit"), 1);
}

TEST(Camera, DrawsEqualThingsAtOnceUnlessTheyCantBe) {
    Eye();
    Asset<Material> material = Make<Material>(Shader::Find("Orvane/Unlit/Color"));
    std::vector<MeshRenderer*> things;
    for (int i = 0; i < 5; ++i) {
        things.push_back(Thing("Orvane/Unlit/Color", {float(i), 0, 6}));
        things[size_t(i)]->set_sharedMaterial(material);
    }
    // The changes add up from case to case, and just the scale is set back. Differing layers and
    // lightmap offsets still fit into one draw. Once things 1 and 2 stand alone, the other three
    // make x3, and a sphere for thing 3 leaves x2.
    struct {
        std::function<void()> change;
        std::vector<std::string> draws;
    } cases[] = {
        {[] {}, {"x5"}},
        {[&] { things[0]->object().set_layer(3), things[1]->lightmapScaleOffset.x = 2; }, {"x5"}},
        {[&] {
             things[0]->transform().set_localScale({-1, 1, 1});
         },
         {"x4", ""}},    // its other side shows
        {[&] {
             things[0]->transform().set_localScale({1, 1, 1});
         },
         {"x5"}},
        {[&] { things[1]->lightmapIndex = 0; }, {"x4", ""}},
        {[&] {
             things[2]->properties.SetColor("_Color", {1, 0, 0, 1});
         },
         {"", "x3", ""}},
        {[&] { things[3]->set_mesh(Mesh::Sphere()); }, {"", "x2", "", ""}},
        {[&] { material->enableInstancing = false; }, {"", "", "", "", ""}},
    };
    for (auto& c : cases) {
        c.change();
        // What is kept of a line is its count, such as "x5", or nothing for a thing drawn alone.
        // Both lists are sorted, so the order of the draws doesn't matter here.
        std::vector<std::string> draws;
        for (auto& line : LinesOf())
            if (line.starts_with("draw"))
                draws.push_back(line.find(" x") == line.npos ? "" : line.substr(line.rfind('x')));
        std::sort(draws.begin(), draws.end());
        std::sort(c.draws.begin(), c.draws.end());
        EXPECT_EQ(draws, c.draws) << &c - cases;
    }
}

TEST(Camera, SeesWhatHasMovedOrChangedSinceTheLastFrame) {
    Eye();
    auto* thing = Thing("Orvane/Unlit/Color", {0, 0, -5});    // behind the camera
    auto* parent = SceneObject::Create("parent");
    thing->transform().SetParent(&parent->transform);
    auto draws = [] {
        auto lines = LinesOf();
        return std::ranges::count_if(lines, [](auto& line) { return line.starts_with("draw"); });
    };
    EXPECT_EQ(draws(), 0);
    // Moves the child from -5 to 5 without touching its own transform.
    parent->transform.set_position({0, 0, 10});
    EXPECT_EQ(draws(), 1);
    parent->transform.set_position({});
    EXPECT_EQ(draws(), 0);
    Asset<Mesh> mesh = Make<Mesh>();
    mesh->set_vertices(std::vector<Vector3>{{0, 0, 0}, {0, 1, 0}, {1, 0, 0}});
    mesh->set_indices(std::vector<uint32_t>{0, 1, 2});
    thing->set_mesh(mesh);
    EXPECT_EQ(draws(), 0);
    // The mesh stays the same and only its vertices change: 9 in the mesh and -5 in the world make
    // 4, in front of the camera. Bounds kept from the old vertices would hide it.
    mesh->set_vertices(std::vector<Vector3>{{0, 0, 9}, {0, 1, 9}, {1, 0, 9}});
    EXPECT_EQ(draws(), 1);
    Destroy(mesh);
    EXPECT_EQ(draws(), 0);
    thing->set_mesh(Mesh::Cube());
    thing->transform().set_position({0, 0, 5});
    EXPECT_EQ(draws(), 1);
    thing->set_enabled(false);
    EXPECT_EQ(draws(), 0);
    thing->set_enabled(true);
    Destroy(thing->sharedMaterial());
    EXPECT_EQ(draws(), 0);
}

TEST(Camera, SortsAGroupAsOne) {
    Eye();
    SceneObject* figure = SceneObject::Create("figure");
    figure->transform.set_position({0, 0, 6});
    for (float z : {4, 5, 7, 8}) {
        auto* part = Thing("Orvane/Sprite", {0, 0, z});
        part->sharedMaterial()->name = std::to_string(int(z));
        // The parts keep their place in the world when they join the figure, or the first order
        // wouldn't be 8754.
        if (z == 4 || z == 8) part->transform().SetParent(&figure->transform);
    }
    auto order = [] {
        Frame::Run(0.01);
        std::string names;
        for (auto& drawn : dynamic_cast<RecordingDevice&>(Graphics::device()).Draws()) names += drawn.material;
        return names;
    };
    EXPECT_EQ(order(), "8754");
    auto* group = figure->AddComponent<SortingGroup>();
    // The group now counts as one thing at the figure's depth of 6, between 7 and 5, and its parts
    // are sorted among themselves, 8 before 4.
    EXPECT_EQ(order(), "7845");
    group->sortingOrder = 1;
    // The sorting order outranks the distance, so the whole group moves behind 5 in the sequence.
    EXPECT_EQ(order(), "7584");
}

namespace {
// A renderer without a mesh that supplies quads instead. Their corners all lie in one point, since
// the test looks at the number and order of quads and not at their shape.
struct Sparks : Renderer {
    size_t count = 1;
    const Mesh* Shape() const override { return nullptr; }
    size_t QuadCount() const override { return count; }
    void WriteQuads(std::span<StreamVertex> corners, const Camera&) const override {
        for (auto& corner : corners) corner = {transform().position(), {}, {}};
    }
};
}

TEST(Camera, DrawsNeighbouringQuadsOfOneMaterialAtOnce) {
    Eye();
    Asset<Material> fire = Make<Material>(Shader::Find("Orvane/Sprite"));
    // From far to near they are 8, 6, 5 and 4. The first two share `fire` and make 8 + 6 = 14
    // quads. The one at 5 has a copy, which is another material though equal, and so it parts the
    // one at 4 from them: joining those would draw 4 before 5.
    for (float z : {4, 8, 6, 5}) {
        auto* sparks = SceneObject::Create("sparks")->AddComponent<Sparks>();
        sparks->transform().set_position({0, 0, z});
        sparks->count = size_t(z);
        sparks->set_sharedMaterial(z == 5 ? Make<Material>(*fire) : fire);
    }
    Frame::Run(0.01);
    auto draws = dynamic_cast<RecordingDevice&>(Graphics::device()).Draws();
    ASSERT_EQ(draws.size(), 3u);    // the nearest last
    EXPECT_EQ(draws[0].mesh, "14 quads");
    EXPECT_EQ(draws[0].quads[0].position.z, 8);
    EXPECT_EQ(draws[0].quads.back().position.z, 6);
    EXPECT_EQ(draws[1].mesh, "5 quads");
    EXPECT_EQ(draws[2].mesh, "4 quads");
}

TEST(CullingGroup, TellsWhatComesIntoSightAndLeavesIt) {
    Camera* camera = Eye();
    // The third sphere has its centre behind the camera but reaches 0.5 in front of it. It is in
    // sight before and after the turn by 180 degrees, so the turn reports nothing about it.
    std::vector<Sphere> spheres = {{{0, 0, 10}, 1}, {{0, 0, -10}, 1}, {{0, 0, -0.5f}, 1}};
    CullingGroup group;
    std::string told;
    group.onStateChanged = Delegate<void(CullingGroup::Event)>(
        [&](CullingGroup::Event e) { told += (e.hasBecomeVisible ? "+" : "-") + std::to_string(e.index); });
    group.targetCamera = camera;
    group.SetBoundingSpheres(spheres.data());
    group.SetBoundingSphereCount(3);
    // The first look reports each sphere, seen or not, and the second frame adds nothing because
    // nothing has changed.
    Frame::Run(0.01, 2);
    EXPECT_EQ(std::exchange(told, ""), "+0-1+2");
    camera->transform().set_eulerAngles({0, 180, 0});
    Frame::Run(0.01);
    EXPECT_EQ(std::exchange(told, ""), "-0+1");
    group.SetBoundingSphereCount(2);    // everything afresh
    Frame::Run(0.01);
    EXPECT_EQ(std::exchange(told, ""), "-0+1");
    group.Dispose();
    // Turning back would change both remaining spheres, so silence shows that the group has
    // stopped reporting.
    camera->transform().set_eulerAngles({});
    Frame::Run(0.01);
    EXPECT_EQ(told, "");
}
