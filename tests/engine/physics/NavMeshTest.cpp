#include "engine/physics/NavMesh.h"

#include <gtest/gtest.h>

#include <random>

#include "base/Clock.h"
#include "engine/objects/Frame.h"
#include "engine/objects/SceneObject.h"
#include "engine/physics/NavAgent.h"
#include "engine/physics/NavMeshData.h"
#include "engine/physics/NavObstacle.h"

using namespace Orvane;

namespace {
// 40 by 40, rising by 1 in 4 along x. A wall lies along x at z = 0, from the left side to the middle.
float HeightAt(float x) { return x / 4; }
NavScenery Slope() {
    NavScenery scenery;
    scenery.ground = {{{-20, -5, -20}, {-20, -5, 20}, {20, 5, 20}, {20, 5, -20}}, {0, 1, 2, 0, 2, 3}};
    Vector3 low(-21, -9, -0.5f), high(0, 9, 0.5f);
    for (int i = 0; i < 8; ++i)
        scenery.solids.vertices.push_back({i & 1 ? high.x : low.x, i & 2 ? high.y : low.y, i & 4 ? high.z : low.z});
    scenery.solids.indices = {0, 2, 1, 1, 2, 3, 4, 5, 6, 5, 7, 6, 0, 4, 2, 2, 4, 6,
                              1, 3, 5, 3, 7, 5, 2, 6, 3, 3, 6, 7, 0, 1, 4, 1, 5, 4};
    return scenery;
}

struct NavMeshTest : testing::Test {
    int added = NavMesh::Add(Make<NavMeshData>(NavContent::Read(NavContent::Bake(Slope()))));
    NavPath path;
    NavMeshTest() { Clock::Set(0, 0); }

    NavAgent* AddAgent(const Vector3& place) {
        auto* object = SceneObject::Create("walker");
        object->transform.set_position(place);
        auto* agent = object->AddComponent<NavAgent>();
        agent->speed = 5;
        agent->acceleration = 500;
        agent->angularSpeed = 1000;
        return agent;
    }
};
}

TEST_F(NavMeshTest, FindsWaysAroundWalls) {
    struct {
        Vector3 from, to;
        NavPath::Status status;
        size_t corners;
        Vector3 end;
    } cases[] = {
        {{5, 1, -5}, {5, 3, -9}, NavPath::Complete, 2, {5, 1.25f, -9}},             // the target is above the ground
        {{5, 1, -5}, {5, 1, -5}, NavPath::Complete, 1, {5, 1.25f, -5}},             // already there
        {{-10, -2, -10}, {-10, -2, 10}, NavPath::Complete, 4, {-10, -2.5f, 10}},    // around the wall's end
        {{-10, -2, -10}, {-10, -2, 30}, NavPath::Invalid, 0, {}},                   // beside the mesh
        {{-10, 30, -10}, {-10, -2, 10}, NavPath::Invalid, 0, {}},                   // far above it
        {{-10, -2, -10}, {NAN, -2, 10}, NavPath::Invalid, 0, {}},
    };
    for (auto& c : cases) {
        EXPECT_EQ(NavMesh::FindPath(c.from, c.to, 1, path), c.status != NavPath::Invalid);
        EXPECT_EQ(path.status, c.status);
        ASSERT_EQ(path.corners.size(), c.corners) << c.to.x << " " << c.to.z;
        if (path.corners.empty()) continue;
        EXPECT_EQ(Vector2(path.corners.back().x, path.corners.back().z), Vector2(c.end.x, c.end.z));    // to the bit
        for (auto& corner : path.corners) EXPECT_NEAR(corner.y, HeightAt(corner.x), 1e-4f);
    }
    EXPECT_FALSE(NavMesh::FindPath({5, 1, -5}, {5, 1, -9}, 2, path));    // another kind of ground
    NavMesh::Remove(added);
    EXPECT_FALSE(NavMesh::FindPath({5, 1, -5}, {5, 1, -9}, 1, path));
}

// The polygons around a trunk are large: the way over the fewest of them may lead around its other side.
TEST(NavMesh, LeadsStraightOnWhereNothingIsInTheWay) {
    NavScenery scenery;
    scenery.ground = {{{-20, 0, -20}, {-20, 0, 20}, {20, 0, 20}, {20, 0, -20}}, {0, 1, 2, 0, 2, 3}};
    scenery.solids = {{{-0.3f, -1, 0}, {0.3f, -1, 0}, {0, 3, 0.3f}, {0, 3, -0.3f}}, {0, 2, 1, 0, 1, 3}};
    int added = NavMesh::Add(Make<NavMeshData>(NavContent::Read(NavContent::Bake(scenery))));
    NavPath path;
    for (int i = 0; i < 64; ++i) {
        float angle = float(i) * 0.0982f;
        Vector3 way(std::cos(angle), 0, std::sin(angle)), side(-way.z, 0, way.x);
        ASSERT_TRUE(NavMesh::FindPath(side * 1.6f - way, side * 1.6f + way * 1.5f, 1, path));
        EXPECT_EQ(path.corners.size(), 2u) << i;
    }
    ASSERT_TRUE(NavMesh::FindPath({-3, 0, 0}, {3, 0, 0}, 1, path));
    EXPECT_GT(path.corners.size(), 2u) << "the trunk is in the way";
    NavMesh::Remove(added);
}

TEST_F(NavMeshTest, FindsTheNearestPlaceAndEdge) {
    struct {
        Vector3 point;
        float distance;
        std::optional<Vector3> nearest;
    } cases[] = {
        {{5, 4, 5}, 10, Vector3(5, 1.25f, 5)},
        {{5, 4, 5}, 2, std::nullopt},
        {{-10, -2, 0}, 3, Vector3(-10, -2.5f, 1)},    // inside the wall
        {{300, 5, 5}, 500, Vector3(19.5f, 4.9f, 5)},
    };
    for (auto& c : cases) {
        auto nearest = NavMesh::Sample(c.point, c.distance);
        ASSERT_EQ(nearest.has_value(), c.nearest.has_value()) << c.point.x;
        if (nearest) EXPECT_NEAR(std::abs(nearest->z), std::abs(c.nearest->z), 0.3f);
        if (nearest) EXPECT_NEAR(nearest->x, c.nearest->x, 0.4f);
        if (nearest) EXPECT_NEAR(nearest->y, HeightAt(nearest->x), 1e-4f);
    }
    EXPECT_TRUE(NavMesh::Sample({1e6f, 0, 0}, INFINITY));
    auto edge = NavMesh::ClosestEdge({-10, -2, 5});
    ASSERT_TRUE(edge);
    EXPECT_LT(Distance(*edge, {-10, -2.5f, 0.8f}), 0.4f);
    EXPECT_FALSE(NavMesh::ClosestEdge({-10, -2, 50}));
}

// Also on a wavy ground, whose polygons lie higher and lower than itself.
TEST(NavMesh, FindsANearestPlaceWhereItIs) {
    NavScenery waves;
    constexpr uint32_t SIDE = 21;
    for (uint32_t i = 0; i < SIDE * SIDE; ++i) {
        float x = 2 * float(i % SIDE), z = 2 * float(i / SIDE);
        waves.ground.vertices.push_back({x, 4 * std::sin((x + z) / 5), z});
        if (i % SIDE + 1 < SIDE && i / SIDE + 1 < SIDE)
            for (uint32_t corner : {0u, SIDE, SIDE + 1, 0u, SIDE + 1, 1u}) waves.ground.indices.push_back(i + corner);
    }
    NavMesh::Add(Make<NavMeshData>(NavContent::Read(NavContent::Bake(waves))));
    for (float x = -1; x < 41; x += 0.5f)
        for (float z = -1; z < 41; z += 0.5f) {
            auto nearest = NavMesh::Sample({x, 0, z}, 15);
            ASSERT_TRUE(nearest);
            EXPECT_LT(Distance(*nearest, *NavMesh::Sample(*nearest, 5)), 1e-3f) << x << " " << z;
        }
}

// Whatever was damaged, a file is refused or harmless.
TEST(NavMeshData, DamagedFilesDoNoHarm) {
    std::string good = NavContent::Bake(Slope());
    for (size_t size = 0; size < good.size(); size += 97)
        EXPECT_ANY_THROW(NavContent::Read(good.substr(0, size)).get()) << size;
    int refused = 0;
    for (size_t at = 0; at < good.size(); at += 4) {
        std::string bad = good;
        if (at % 3) bad[at] = char(bad[at] ^ (at % 2 ? 0xFF : 0x11));
        else bad.replace(at, 4, 4, '\0');
        try {
            int added = NavMesh::Add(Make<NavMeshData>(NavContent::Read(bad)));
            NavPath path;
            NavMesh::FindPath({-10, -2, -10}, {-10, -2, 10}, 1, path);
            NavMesh::FindPath({-18, -4, -18}, {18, 4, -18}, 1, path);
            NavMesh::Sample({0, 0, 90}, 200);    // asks all parts of it
            NavMesh::Remove(added);
        } catch (const std::runtime_error&) { ++refused; }
    }
    EXPECT_GT(refused, 20);
}

TEST_F(NavMeshTest, AgentsWalkToTheirDestination) {
    auto* agent = AddAgent({-10, -2.5f, -10});
    auto& transform = agent->transform();
    EXPECT_EQ(agent->destination(), agent->nextPosition());
    EXPECT_TRUE(agent->SetDestination({-10, -1, 10}));
    EXPECT_TRUE(agent->pathPending());
    agent->speed = NAN;    // a script has divided by 0
    Frame::Run(0.1);
    agent->speed = 5;
    float way = 0;
    for (int frames = 0; frames < 200 && Distance(transform.position(), agent->destination()) > 1e-4f; ++frames) {
        Vector3 before = transform.position();
        Frame::Run(0.1);
        EXPECT_FALSE(agent->pathPending());
        Vector3 now = transform.position(), step(now.x - before.x, 0, now.z - before.z);
        way += std::sqrt(SqrLength(step));
        EXPECT_LE(std::sqrt(SqrLength(step)), 0.501f);
        EXPECT_NEAR(now.y, HeightAt(now.x), 1e-4f);
        EXPECT_FALSE(now.x < -0.1f && std::abs(now.z) < 0.5f) << "through the wall";
    }
    EXPECT_LT(Distance(transform.position(), {-10, -2.5f, 10}), 1e-4f);
    EXPECT_NEAR(way, 29.8f, 1);
    EXPECT_GT(glm::dot(transform.forward(), Normalized({-10, 0, 9})), 0.99f);

    EXPECT_TRUE(agent->SetDestination({10, 2, 10}));
    Frame::Run(0.1);
    EXPECT_TRUE(agent->SetDestination({-15, 0, 10}));    // another one on the way
    Frame::Run(0.1, 3);
    EXPECT_LT(transform.position().x, -10.9f);
    agent->set_nextPosition({-12, 0, 12});
    EXPECT_TRUE(agent->SetDestination({10, 2, 12}));    // from where it was led
    Frame::Run(0.1);
    EXPECT_LT(Distance(transform.position(), {-11.5f, -2.875f, 12}), 1e-4f);
    agent->Stop();
    Vector3 place = transform.position();
    Frame::Run(0.1, 3);
    EXPECT_EQ(transform.position(), place);
    EXPECT_EQ(agent->destination(), place);
    EXPECT_FALSE(agent->SetDestination({90, 0, 0}));
}

// Wherever it is put, it walks the way that the mesh tells, and no longer than that takes.
TEST_F(NavMeshTest, AgentsWalkEachWayToItsEnd) {
    auto* agent = AddAgent({5, 1.25f, -5});
    auto& transform = agent->transform();
    std::mt19937 random(1);
    auto place = [&] {
        auto at = [&] { return float(random() % 77) / 2 - 19; };
        return *NavMesh::Sample({at(), 0, at()}, 20);
    };
    for (int walk = 0; walk < 100; ++walk) {
        Vector3 from = walk % 2 ? place() : transform.position(), to = place();
        transform.set_position(from);
        ASSERT_TRUE(agent->SetDestination(to));
        ASSERT_TRUE(NavMesh::FindPath(from, to, 1, path));
        float length = 0;
        for (size_t i = 1; i < path.corners.size(); ++i) {
            Vector3 piece = path.corners[i] - path.corners[i - 1];
            length += std::hypot(piece.x, piece.z);
        }
        Frame::Run(0.1, int(length / 0.5f));
        EXPECT_LE(Distance(transform.position(), to), 0.6f) << from.x << " " << from.z << " " << to.x << " " << to.z;
        Frame::Run(0.1, 2);
        EXPECT_EQ(transform.position(), agent->destination());
        EXPECT_LT(Distance(transform.position(), to), 1e-3f);
    }
}

TEST_F(NavMeshTest, AgentsWalkAroundWhatComesInTheirWay) {
    auto* agent = AddAgent({5, 1.25f, 15});
    auto& transform = agent->transform();
    auto* gate = SceneObject::Create("gate")->AddComponent<NavObstacle>();
    gate->set_size({8, 12, 2});
    gate->set_carves(true);
    for (int wait = 0; wait < 6; ++wait) {    // the mesh changes before, while and after it is sent away
        float side = wait % 2 ? -1.0f : 1.0f;
        gate->transform().set_position({5, 2, 40});
        Frame::Run(0.1, 5);
        gate->transform().set_position({5, 2, 5 * side});
        Frame::Run(0.1, wait);
        EXPECT_TRUE(agent->SetDestination({5, 1.25f, -15 * side}));
        for (int frame = 0; frame < 90; ++frame) {
            Frame::Run(0.1);
            Vector3 way = transform.position() - gate->transform().position();
            EXPECT_FALSE(std::abs(way.x) < 4 && std::abs(way.z) < 1) << wait;
        }
        EXPECT_LT(Distance(transform.position(), {5, 1.25f, -15 * side}), 1e-3f) << wait;
    }
}

TEST_F(NavMeshTest, AgentsAreLedAlongTheMesh) {
    auto* agent = AddAgent({-10, -2.5f, 5});
    agent->set_nextPosition({-9, 7, 4});
    EXPECT_EQ(agent->nextPosition(), Vector3(-9, -2.25f, 4));
    EXPECT_EQ(agent->transform().position(), Vector3(-10, -2.5f, 5));    // until the next frame
    Frame::Run(0.1);
    EXPECT_EQ(agent->transform().position(), Vector3(-9, -2.25f, 4));
    agent->updatePosition = false;
    agent->set_nextPosition({-8, 0, -5});    // the wall is in the way
    EXPECT_NEAR(agent->nextPosition().z, 0.8f, 0.4f);
    EXPECT_NEAR(agent->nextPosition().x, -8, 0.5f);
    Frame::Run(0.1);
    EXPECT_EQ(agent->transform().position(), Vector3(-9, -2.25f, 4));
    agent->updatePosition = true;
    EXPECT_TRUE(agent->SetDestination({-9, -2, 9}));    // from where the object stands
    Frame::Run(0.1);
    EXPECT_LT(Distance(agent->transform().position(), {-9, -2.25f, 4.5f}), 1e-4f);

    agent->set_enabled(false);
    EXPECT_FALSE(agent->isOnMesh());
    agent->transform().set_position({10, 2.5f, -15});
    agent->set_enabled(true);
    EXPECT_EQ(agent->nextPosition(), Vector3(10, 2.5f, -15));
    agent->transform().set_position({90, 0, 0});
    agent->set_enabled(false);
    agent->set_enabled(true);
    EXPECT_FALSE(agent->isOnMesh());
    EXPECT_FALSE(agent->SetDestination({0, 0, 5}));
}

// The gap beside the wall is closed and opened again.
TEST_F(NavMeshTest, ObstaclesCutTheMesh) {
    auto status = [&] {
        Frame::Run(0.1, 3);
        NavMesh::FindPath({-10, -2, -10}, {-10, -2, 10}, 1, path);
        return path.status;
    };
    auto* agent = AddAgent({15, 3.75f, 10});
    agent->SetDestination({15, 3.75f, -10});
    EXPECT_EQ(status(), NavPath::Complete);
    auto* gate = SceneObject::Create("gate")->AddComponent<NavObstacle>();
    gate->set_size({22, 12, 1});
    gate->transform().set_position({10, 2, 0});
    EXPECT_EQ(status(), NavPath::Complete);
    gate->set_carves(true);
    EXPECT_EQ(status(), NavPath::Partial);
    EXPECT_LT(path.corners.back().z, 0);
    Frame::Run(0.1, 50);
    EXPECT_GT(agent->transform().position().z, 0.5f);    // it has found out
    EXPECT_LT(Distance(agent->transform().position(), agent->destination()), 1e-4f);
    gate->transform().set_position({10, 2, 40});
    EXPECT_EQ(status(), NavPath::Complete);
}

TEST_F(NavMeshTest, ACapsuleLeavesTheCornersOfItsBox) {
    auto corner = NavMesh::Sample({-6.3f, -2, 6.3f}, 3), middle = NavMesh::Sample({-10, -2, 10}, 3);
    ASSERT_TRUE(corner && middle);
    auto* tower = SceneObject::Create("tower")->AddComponent<NavObstacle>();
    tower->set_size({8, 4, 8});
    tower->set_carves(true);
    tower->transform().set_position({-10, -2, 10});
    for (auto shape : {NavObstacle::Shape::Box, NavObstacle::Shape::Capsule}) {
        tower->set_shape(shape);
        Frame::Run(0.1, 3);
        EXPECT_EQ(NavMesh::Sample(*corner, 0.2f).has_value(), shape == NavObstacle::Shape::Capsule);
        EXPECT_FALSE(NavMesh::Sample(*middle, 0.2f));
    }
}

TEST_F(NavMeshTest, ObstaclesCutTheMeshAlsoWithoutAgents) {
    auto* gate = SceneObject::Create("gate")->AddComponent<NavObstacle>();
    gate->set_size({22, 12, 1});
    gate->set_carves(true);
    gate->transform().set_position({10, 2, 0});
    Frame::Run(0.1, 3);
    NavMesh::FindPath({-10, -2, -10}, {-10, -2, 10}, 1, path);
    EXPECT_EQ(path.status, NavPath::Partial);
}
