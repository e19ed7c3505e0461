#include <gtest/gtest.h>

#include <cmath>

#include "base/Json.h"
#include "components/BasePath.h"
#include "engine/objects/Frame.h"
#include "engine/objects/SceneObject.h"
#include "engine/physics/NavMesh.h"
#include "engine/physics/NavMeshData.h"
#include "engine/system/Time.h"
#include "support/Tables.h"

using namespace Orvane;

namespace {
// An object in the middle of a ground of 40 by 40 at height 0.
struct PathsTest : testing::Test {
    Transform& thrown = SceneObject::Create("thrown")->transform;
    int stops = 0, groundHits = 0, wallHits = 0, tops = 0;

    PathsTest() {
        Time::maxDelta = 1000;    // a frame of any length counts in full
        Frame::Run(1);
    }
    static void AddGround() {
        NavScenery scenery;
        scenery.ground = {{{-20, 0, -20}, {-20, 0, 20}, {20, 0, 20}, {20, 0, -20}}, {0, 1, 2, 0, 2, 3}};
        NavMesh::Add(Make<NavMeshData>(NavContent::Read(NavContent::Bake(scenery))));
    }
    std::shared_ptr<BasePath> Make(PathType type, const char* data, const Vector3& target = {},
                                   std::vector<PatrolPathNode> nodes = {}, float speed = 0) {
        auto path = PathFactory::Create(type, thrown, Json::Parse(data), target, std::move(nodes), speed);
        path->onStop = Count(stops);
        path->onHitGround = Count(groundHits);
        path->onHitWall = Count(wallHits);
        path->onAtHighest = Count(tops);
        path->Start();
        return path;
    }
    static Delegate<void(ValueList)> Count(int& count) {
        return [&count](ValueList) { ++count; };
    }
    void Run(BasePath& path, double seconds, int frames, const Vector3& target = {}) {
        for (int i = 0; i < frames; ++i) Frame::Run(seconds / frames), path.Loop(target);
    }
    void ExpectAt(const Vector3& place, float tolerance = 0.01f) {
        EXPECT_LT(Distance(thrown.position(), place), tolerance)
            << thrown.position().x << ", " << thrown.position().y << ", " << thrown.position().z;
    }
};
}

TEST_F(PathsTest, FollowTheirFormulasInAnyNumberOfFrames) {
    struct {
        PathType type;
        const char* data;
        Vector3 target;
        double seconds;
        Vector3 place;    // along the object's own axes
    } cases[] = {{PathType::Linear, "[1, 2, 0, -1, 0]", {}, 2, {2, 0, 2}},
                 {PathType::Curve, "[4, 0, 4, 2]", {}, 0.5, {1, 0, 2}},
                 {PathType::Parabola, "[[2, 3, 4], 9.8]", {}, std::sqrt(6 / 9.8), {1, 3, 2}},
                 {PathType::Parabola, "[[2, 3, 4], 9.8]", {}, 2 * std::sqrt(6 / 9.8), {2, 0, 4}},
                 {PathType::Parabola, "[[2, 3, 4], 9.8, true]", {}, 1, {2, -1.9f, 4}},
                 {PathType::Parabola, "[[2, 3, 4], 0]", {}, 1, {}},    // without gravity it doesn't move
                 {PathType::TargetParabola, "[2, 16]", {}, 0.5, {0, 2, 0}},
                 {PathType::TargetParabola, "[2, 16]", {6, 0, 8}, 0.5, {0, 2, 5}},
                 {PathType::PowerParabola, "[3, 2, 4, 1]", {}, 0.5, {0, 2.8125f, 0.5f}},
                 {PathType::PowerParabola, "[3, 2, 4, 1]", {}, 2, {0, 0, 2}}};
    for (auto& c : cases) {
        for (int frames : {1, 7, 100}) {
            for (bool isIgnoreFace : {false, true}) {
                thrown.set_position({0, 0, 0});
                thrown.set_eulerAngles({0, 90, 0});
                auto path = Make(c.type, c.data, c.target);
                path->isIgnoreFace = isIgnoreFace;
                Run(*path, c.seconds, frames);
                ExpectAt(isIgnoreFace ? c.place : thrown.TransformDirection(c.place));
            }
        }
    }
}

TEST_F(PathsTest, EndOnceAndDontCountPauses) {
    auto path = Make(PathType::Linear, "[0, 2, 0, 0, 3]");
    Run(*path, 1, 4);
    path->Pause();
    Run(*path, 5, 4);
    path->UnPause();
    Run(*path, 1, 4);
    ExpectAt({0, 0, 4});
    EXPECT_EQ(stops, 0);
    Run(*path, 2, 8);
    ExpectAt({0, 0, 6});
    path->Stop();
    EXPECT_EQ(stops, 1);
    EXPECT_EQ(path->status(), PathStatus::Destroy);
}

TEST_F(PathsTest, TellTheirTopTheGroundAndWallsOnce) {
    AddGround();
    thrown.set_position({0, 0, 15});
    auto path = Make(PathType::Parabola, "[[0, 5, 10], 10, true]");
    path->SetLimitToMesh(true, false, true, false);
    Run(*path, 0.45, 9);
    EXPECT_EQ(tops + wallHits + groundHits, 0);
    Run(*path, 0.35, 7);    // the navigation mesh ends before it comes down
    EXPECT_EQ(tops, 1);
    EXPECT_EQ(wallHits, 1);
    EXPECT_NEAR(thrown.position().z, 20, 0.6f);
    EXPECT_EQ(groundHits, 0);
    Run(*path, 0.4, 8);
    EXPECT_EQ(groundHits, 1);
    EXPECT_EQ(tops + wallHits, 2);
}

TEST_F(PathsTest, BounceTheSameAtAnyFrameRate) {
    AddGround();
    SetTable("config", R"({"resistanceAtten": 2})");
    for (int rate : {30, 60, 120}) {
        stops = groundHits = 0;
        thrown.set_position({0, 0, 0});
        auto path = Make(PathType::Bounce, "[[0, 4, 2], 10, 0.5, 0.5, 1.5]");
        Run(*path, 1, rate);
        EXPECT_EQ(groundHits, 1) << rate;
        Run(*path, 1, rate);
        EXPECT_EQ(groundHits, 2) << rate;
        EXPECT_EQ(stops, 1) << rate;
        ExpectAt({0, 0, 2.2f}, 0.2f);    // 0.8 s at 2, 0.4 s at 1, and a slide of 0.06
        path->Destroy();
    }
    auto slide = Make(PathType::Bounce, "[[0, 1, 0], 10, 0.5, 0.5, 1.5]");    // no horizontal speed: it can't slide
    EXPECT_EQ(slide->status(), PathStatus::Destroy);
}

TEST_F(PathsTest, FollowAndReachWhoMoves) {
    auto follow = Make(PathType::Follow, "[5, 0, 90]");
    Run(*follow, 2, 40, {10, 0, 0});    // behind its right side
    EXPECT_GT(thrown.forward().x, 0.9f);
    EXPECT_GT(thrown.position().x, 5);

    for (const char* data : {"[1000, 0, 0]", "[2, 100, 0, 0.5, 30]"}) {    // neither flies past the target
        stops = 0;
        thrown.set_position({0, 0, 0});
        auto loot = Make(PathType::LootFollowPath, data);
        for (int i = 0; i < 60 && stops == 0; ++i) Run(*loot, 0.02, 1, {3, 0, 0.05f * float(i)});
        EXPECT_EQ(stops, 1) << data;
        EXPECT_LT(Distance(thrown.position(), {3, 1, 1}), 1.2f) << data;
    }
}

TEST_F(PathsTest, WhirlAroundTheirTargetAndThrowItOut) {
    AddGround();
    thrown.set_position({6, 0, 0});
    auto path = Make(PathType::Whirlwind, "[[360, 8, 2], [3, 3], [3, 6, 1], [0.01]]");
    Run(*path, 1.9, 95);
    EXPECT_NEAR(thrown.position().y, 3, 0.1f);
    EXPECT_NEAR(std::hypot(thrown.position().x, thrown.position().z), 2, 0.3f);
    Vector3 place = thrown.position();
    path->Pause();
    Frame::Run(5);
    path->UnPause();
    Run(*path, 0.02, 1);
    ExpectAt(place, 0.5f);    // its step doesn't count the pause
    Run(*path, 2, 100);
    EXPECT_EQ(stops, 1);
    EXPECT_NEAR(thrown.position().y, 0, 0.1f);
    EXPECT_GT(std::hypot(thrown.position().x, thrown.position().z), 6);
}

TEST_F(PathsTest, PatrolFromNodeToNode) {
    auto path = Make(PathType::Patrol, "[]", {}, {{{1, 0, 0}, 0.15f}, {{1, 0, 2}, 0}}, 0.75f);
    std::string way;
    for (int i = 0; i < 14; ++i) {
        Run(*path, 0.1, 1);
        way += std::to_string(int(thrown.position().z * 100)) + " ";
    }
    EXPECT_EQ(way, "0 0 75 150 200 200 200 125 50 0 0 0 0 75 ");
    for (size_t nodes : {0, 1}) {
        auto lone = Make(PathType::Patrol, "[]", {}, std::vector<PatrolPathNode>(nodes, {{5, 0, 5}, 0}), 1);
        thrown.set_position({5, 0, 5});
        Run(*lone, 1, 5);
        ExpectAt({5, 0, 5});
    }
}
