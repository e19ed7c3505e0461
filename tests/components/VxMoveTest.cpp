/*
 * Checks how VxMove leads an object along a direction or to a point on a small navigation mesh,
 * and which events it sends on the way. An order to move belongs to the model and not to the
 * object, so it must survive ReleaseObject, a new object and even a time without ground. Run lets
 * the engine and the model advance by turns.
 */
#include "components/VxMove.h"

#include "components/Figures.h"
#include "engine/physics/NavAgent.h"
#include "engine/physics/NavMeshData.h"

using namespace Orvane;

namespace {
struct MoveTest : testing::Test, Figure<VxMove> {
    Ref<SceneObject> walker;
    int arrivals = 0, ends = 0, ground = 0;

    MoveTest() {
        AddGround();
        bus.AddEvent(ComEvent::MOVE_POINT_END_EVENT, Delegate<void(int64_t)>([this](int64_t) { ++arrivals; }));
        bus.AddEvent(ComEvent::MOVE_DIR_END_EVENT, Delegate<void(int64_t)>([this](int64_t) { ++ends; }));
        NewObject({0, 1, 0});
    }
    void AddGround() {
        NavScenery scenery;    // 40 by 40, at height 0
        // Two triangles, 0 1 2 and 0 2 3, share a diagonal and form the square.
        scenery.ground = {{{-20, 0, -20}, {-20, 0, 20}, {20, 0, 20}, {20, 0, -20}}, {0, 1, 2, 0, 2, 3}};
        ground = NavMesh::Add(Make<NavMeshData>(NavContent::Read(NavContent::Bake(scenery))));
    }
    void NewObject(const Vector3& place) {
        walker = SceneObject::Create("walker");
        walker->transform.set_position(place);
        model->UpdateComponent(walker.get());
    }
    void Run(double seconds) {
        for (int i = int(seconds * 20 + 0.5); i > 0; --i) Frame::Run(0.05), model->Step();
    }
    Vector3 Place() { return walker->transform.position(); }
};
}

TEST_F(MoveTest, WalksAlongADirectionForTheWayToItsEnd) {
    // The end only sets the length of the way: 3 and 4 give 5 units, which take 1 second at speed
    // 5. The walk itself follows the direction, whose length of 2 doesn't make it faster.
    model->MoveToDir({0, 0, 2}, 5, {3, 9, 4});    // 5 units away on the ground
    Run(0.9);
    EXPECT_EQ(ends, 0);
    Run(0.2);
    EXPECT_GT(ends, 0);
    EXPECT_TRUE(model->IsMove());    // until StopMove is called
    EXPECT_NEAR(Place().z, 5, 0.6f);
    EXPECT_NEAR(Place().x, 0, 0.01f);
    model->StopMove();
    ends = 0;
    model->MoveToDir({-1, 0, 0}, 5, {});
    Run(2);
    EXPECT_EQ(ends, 0);
    EXPECT_LT(Place().x, -9);
    Vector3 place = Place();
    model->ReleaseObject();
    NewObject(place);    // it walks on
    Run(1);
    EXPECT_LT(Place().x, place.x - 4);
}

TEST_F(MoveTest, FindsItsWayToAPointAlsoWithANewObject) {
    model->MoveToDir({-1, 0, 0}, 5, {});
    // Replaces the walk along x, so no trace of that may be left in the position.
    model->MoveToPoint({0, 0, 10}, 5);
    Run(1);
    EXPECT_NEAR(Place().x, 0, 0.01f);
    EXPECT_EQ(arrivals, 0);
    Vector3 place = Place();
    model->ReleaseObject();
    EXPECT_FALSE(walker->GetComponent<NavAgent>());
    NewObject(place);
    Run(3);
    EXPECT_GT(arrivals, 0);
    EXPECT_NEAR(Place().z, 10, 0.1f);
    EXPECT_TRUE(model->CanReach({5.05f, 3, 5}));
    EXPECT_FALSE(model->CanReach({50, 0, 5}));
}

TEST_F(MoveTest, WalksAsSoonAsThereIsGround) {
    // The agent goes before its ground does, and the new object then starts without any.
    model->ReleaseObject();
    NavMesh::Remove(ground);
    NewObject({0, 1, 0});
    model->MoveToPoint({0, 0, 10}, 5);
    Run(1);
    EXPECT_EQ(Place(), Vector3(0, 1, 0));
    AddGround();
    Run(3);
    EXPECT_NEAR(Place().z, 10, 0.1f);
}

TEST_F(MoveTest, JumpsWhileItsAgentIsOff) {
    model->SetEnable(false);
    EXPECT_FALSE(model->UpdateNextPosition({1, 0, 1}));
    model->MoveToPoint({3, 0, 3}, 5);
    // No frame has passed, so this single step must both move the object and report its arrival.
    model->Step();
    EXPECT_EQ(Place(), Vector3(3, 0, 3));
    EXPECT_EQ(arrivals, 1);
}
