/*
 * Sets up small scenes of colliders and checks which of them rays, capsule sweeps and screen
 * pointers meet, in which order, how far off and with which normals. The tests create their
 * objects mostly through Add and often compare Names, so the nearest-first order counts as much as
 * the hits. Queries follow a change directly, with no frame between them, so moved, resized or
 * destroyed colliders must count at once.
 */
#include "engine/physics/Physics.h"

#include <gtest/gtest.h>

#include "engine/drawing/Camera.h"
#include "engine/drawing/Mesh.h"
#include "engine/objects/Frame.h"
#include "engine/objects/SceneObject.h"
#include "engine/widgets/PhysicsRaycaster.h"

using namespace Orvane;

namespace {
template <class T> T* Add(const char* name, const Vector3& place, Transform* parent = nullptr) {
    auto* object = SceneObject::Create(name, parent);
    object->transform.set_localPosition(place);
    return object->AddComponent<T>();
}

// A space follows the last name too, so expected strings end in one, and no hits give an empty
// string.
std::string Names(const std::vector<RaycastHit>& hits) {
    std::string names;
    for (auto& hit : hits) names += hit.collider->object().name + " ";
    return names;
}
}

// Along x stand a box at 2, a capsule at 5, and a wall at 8: a quad that is seen from -x.
TEST(Physics, RaysMeetCollidersFromOutside) {
    Add<BoxCollider>("box", {2, 0, 0});
    Add<CapsuleCollider>("capsule", {5, 0, 0})->object().set_layer(Layer("Entity"));
    auto* wall = Add<MeshCollider>("wall", {8, 0, 0});
    wall->set_mesh(Mesh::Quad());
    wall->transform().set_eulerAngles({0, 90, 0});
    wall->transform().set_localScale({4, 4, 2});

    // distance limits the query, while first is the expected distance of the nearest hit, in world
    // units even for the direction {3, 0, 0}. The capsule begins at 5 - 0.5 = 4.5, so a limit of
    // 4.6 takes it in and 4.4 leaves it out.
    struct {
        Ray ray;
        float distance;
        uint32_t layers;
        const char* names;
        float first;
    } cases[] = {
        {{{0, 0, 0}, {3, 0, 0}}, INFINITY, Physics::DEFAULT_LAYERS, "box capsule wall ", 1.5f},
        {{{-1e5f, 0, 0}, {1, 0, 0}}, INFINITY, Physics::DEFAULT_LAYERS, "box capsule wall ", 1e5f + 1.5f},
        {{{0, 0, 0}, {1, 0, 0}}, 4.6f, Physics::DEFAULT_LAYERS, "box capsule ", 1.5f},
        {{{0, 0, 0}, {1, 0, 0}}, 4.4f, LayerMask({"Entity"}), "", 0},
        {{{0, 0, 0}, {1, 0, 0}}, 9, LayerMask({"Entity"}), "capsule ", 4.5f},
        {{{9, 0, 0}, {-1, 0, 0}}, INFINITY, Physics::DEFAULT_LAYERS, "capsule box ", 3.5f},    // the wall's back
        {{{2, 0, 0}, {1, 0, 0}}, INFINITY, Physics::DEFAULT_LAYERS, "capsule wall ", 2.5f},    // from inside the box
        {{{0, 1.9f, 0}, {1, 0, 0}}, INFINITY, Physics::DEFAULT_LAYERS, "wall ", 8},
        {{{0, 0, 0}, {}}, INFINITY, Physics::DEFAULT_LAYERS, "", 0},
    };
    for (auto& c : cases) {
        auto all = Physics::RaycastAll(c.ray, c.distance, c.layers);
        auto nearest = Physics::Raycast(c.ray, c.distance, c.layers);
        EXPECT_EQ(Names(all), c.names) << c.ray.origin.x;
        // This has to stop the test on failure, since all[0] is read below.
        ASSERT_EQ(nearest.has_value(), !all.empty());
        if (!nearest) continue;
        EXPECT_EQ(nearest->collider, all[0].collider);
        // Near 1e5 neighbouring floats are about 0.008 apart, so the far origin can't give an
        // exact distance.
        EXPECT_NEAR(nearest->distance, c.first, 0.02f);
        EXPECT_LT(Distance(nearest->normal, -Normalized(c.ray.direction)), 0.01f);
    }
}

// A slope that a scale has made steeper, and its mirror image.
TEST(Physics, ScaledMeshesKeepTheirSidesAndNormals) {
    auto mesh = Make<Mesh>();
    mesh->set_vertices(std::vector<Vector3>{{-1, -1, -1}, {-1, -1, 1}, {1, 1, 1}, {1, 1, -1}});
    // The triangles share the edge from {-1, -1, -1} to {1, 1, 1}. It passes through the origin,
    // so the ray straight down meets both at once and must still give one hit.
    mesh->set_indices(std::vector<uint32_t>{0, 1, 2, 0, 2, 3});
    auto* slope = Add<MeshCollider>("slope", {});
    slope->set_mesh(mesh);
    for (float side : {1.0f, -1.0f}) {
        slope->transform().set_localScale({side, 2, 1});
        auto hits = Physics::RaycastAll({{0, 5, 0}, -UP});    // through the edge between both triangles
        ASSERT_EQ(hits.size(), 1u);
        // A normal scales by the inverse: {-1, 1, 0} becomes {-1 / side, 1 / 2, 0}, which has the
        // direction expected here. The mirrored scale also reverses the winding, yet the upper
        // side must stay the one that is met.
        EXPECT_LT(Distance(hits[0].normal, Normalized({-2 * side, 1, 0})), 1e-4f);
        EXPECT_FALSE(Physics::Raycast({{0, -5, 0}, UP}));
    }
}

// Its axes aren't at right angles then.
TEST(Physics, RaysMeetWhatIsTurnedBelowAnUnevenScale) {
    auto* parent = SceneObject::Create("parent");
    parent->transform.set_localScale({3, 1, 1});
    auto* ground = Add<MeshCollider>("ground", {1, 0, 0}, &parent->transform);
    ground->set_mesh(Mesh::Plane());
    ground->transform().set_localEulerAngles({20, 30, 0});
    auto& place = ground->transform();
    for (float x = -30; x <= 30; x += 1.3f)
        for (float z = -9; z <= 9; z += 1.3f) {
            // The expected hit is worked out in the ground's own space, where the plane lies at y
            // 0 and reaches 5 to each side. The next line follows the ray to y 0.
            Vector3 from = place.InverseTransformPoint({x, 20, z}), down = place.InverseTransformVector(-UP);
            Vector3 on = from - down * (from.y / down.y);
            float reach = std::max(std::abs(on.x), std::abs(on.z));
            if (std::abs(reach - 5) < 0.01f) continue;    // right at its edge
            auto hit = Physics::Raycast({{x, 20, z}, -UP});
            ASSERT_EQ(hit.has_value(), reach < 5) << x << " " << z;
            if (!hit) continue;
            EXPECT_LT(Distance(hit->point, place.TransformPoint(on)), 1e-3f);
            // The normal must be at right angles to both directions within the surface, even where
            // the shear has changed the angle between them.
            EXPECT_NEAR(glm::dot(hit->normal, Normalized(place.TransformVector(RIGHT))), 0, 1e-4f);
            EXPECT_NEAR(glm::dot(hit->normal, Normalized(place.TransformVector(FORWARD))), 0, 1e-4f);
        }
}

TEST(Physics, EveryChangeCountsAtOnce) {
    auto* parent = SceneObject::Create("parent");
    auto* box = Add<BoxCollider>("box", {}, &parent->transform);
    auto isMet = [](float x) { return Physics::Raycast({{x, 0, -5}, FORWARD}).has_value(); };
    EXPECT_TRUE(isMet(0));
    parent->transform.set_position({3, 0, 0});
    EXPECT_EQ(box->bounds().center, Vector3(3, 0, 0));
    EXPECT_TRUE(isMet(3) && !isMet(0));
    box->set_center({-3, 0, 0});
    EXPECT_TRUE(isMet(0) && !isMet(3));
    // The offset doubles too: the centre is at 3 + 2 * -3 = -3, and the box spans -4 to -2.
    parent->transform.set_localScale({2, 2, 2});
    EXPECT_TRUE(isMet(-2.9f) && !isMet(0));
    // The width is now 6 * 2 = 12, from -9 to 3, so 2.9 is just inside.
    box->set_size({6, 1, 1});
    EXPECT_TRUE(isMet(2.9f));
    box->set_enabled(false);
    EXPECT_FALSE(isMet(0));
    box->set_enabled(true);
    EXPECT_TRUE(isMet(0));
    DestroyNow(parent);
    EXPECT_FALSE(isMet(0));
}

TEST(Physics, SweepsMeetAMeshOnce) {
    auto* ground = Add<MeshCollider>("ground", {});
    ground->set_mesh(Mesh::Plane());
    Add<BoxCollider>("box", {3, 1, 0});
    // The capsule's lowest point is at 3 - 0.5 = 2.5, and the box begins at x 2.5, out of its way.
    auto hits = Physics::CapsuleCastAll({0, 3, 0}, {0, 4, 0}, 0.5f, -UP, 10);
    ASSERT_EQ(Names(hits), "ground ");
    EXPECT_NEAR(hits[0].distance, 2.5f, 0.05f);
    // The capsule starts 0.1 deep in the ground. Sweeps report what they overlap at the start,
    // unlike the ray that began inside the box.
    EXPECT_EQ(Names(Physics::CapsuleCastAll({0, 0.4f, 0}, {0, 2, 0}, 0.5f, RIGHT, 5)),
              "ground box ");    // it touches it
}

TEST(PhysicsRaycaster, PointersMeetWhatTheCameraShows) {
    auto* camera = Add<Camera>("camera", {0, 0, -10});
    camera->object().AddComponent<PhysicsRaycaster>();
    auto* events = Add<EventSystem>("events", {});
    Add<BoxCollider>("far", {0, 0, 5});
    Add<BoxCollider>("near", {0, 0, 0});
    auto* hidden = Add<BoxCollider>("hidden", {0, 0, -3});
    hidden->object().set_layer(Layer("Hud"));
    // The hidden box is the closest to the camera, so it would come first if the mask were
    // ignored.
    camera->cullingMask = ~LayerMask({"Hud"});
    Rect screen = camera->pixelRect();
    auto hits = events->RaycastAll(screen.center());
    ASSERT_EQ(hits.size(), 2u);
    EXPECT_EQ(hits[0].object->name, "near");
    EXPECT_EQ(hits[0].camera.get(), camera);
    EXPECT_TRUE(events->RaycastAll({screen.x + 1, screen.y + 1}).empty());

    // At half the screen's size, the screen's centre would fall on the texture's corner unless the
    // pointer is scaled to the texture.
    camera->targetTexture = Make<RenderTexture>(int(screen.width / 2), int(screen.height / 2));    // as a preview
    EXPECT_TRUE(events->RaycastAll(screen.center()).empty());
    camera->object().tag = "MainCamera";    // the whole screen shows its texture
    EXPECT_EQ(events->RaycastAll(screen.center()).size(), 2u);
}
