// Ray casts, sweeps and walking agents, compared with Bullet and Detour alone. Run it without arguments.
#include <benchmark/benchmark.h>
#include <btBulletCollisionCommon.h>
#include <recastnavigation/DetourPathCorridor.h>

#include <cmath>
#include <memory>
#include <random>

#include "engine/objects/Frame.h"
#include "engine/objects/SceneObject.h"
#include "engine/physics/NavAgent.h"
#include "engine/physics/NavSurface.h"
#include "engine/physics/Physics.h"
#include "support/Allocations.h"

using namespace Orvane;

namespace {
constexpr int COLLIDERS = 1000, WALKERS = 130;
constexpr float SIDE = 200;

// The generator starts from the same seed in every call, so both sides of a comparison get equal
// places, and a shorter list is the beginning of a longer one.
std::vector<Vector3> Places(int count) {
    std::mt19937 random(7);
    std::uniform_real_distribution<float> along(0, SIDE);
    std::vector<Vector3> places;
    for (int i = 0; i < count; ++i) places.emplace_back(along(random), 0, along(random));
    return places;
}

// Takes the counter when it is made and reports the average per iteration when it is destroyed.
// Declare it after the preparations and right before the loop: locals are destroyed in reverse
// order, so the clean-up of those declared earlier isn't counted.
struct CountAllocations {
    benchmark::State& state;
    int64_t before = allocations;
    ~CountAllocations() { state.counters["allocations"] = double(allocations - before) / double(state.iterations()); }
};

// 1,000 boxes of side 1. As many of them move before each query as the argument says.
struct BulletWorld {
    // The order of these members matters: the dispatcher takes the address of settings, and world
    // takes those of the three before it.
    btDefaultCollisionConfiguration settings;
    btCollisionDispatcher dispatcher{&settings};
    btDbvtBroadphase boxes;
    btCollisionWorld world{&dispatcher, &boxes, &settings};
    btBoxShape shape{{0.5f, 0.5f, 0.5f}};
    std::vector<std::unique_ptr<btCollisionObject>> objects;
    std::vector<Vector3> places = Places(COLLIDERS);
    float way = 0.1f;

    BulletWorld() {
        // The broadphase then leaves the search for overlapping pairs to its collide step, which
        // these queries don't need, so moving a box doesn't pay for it.
        boxes.m_deferedcollide = true;
        for (auto& place : places) {
            auto& object = objects.emplace_back(std::make_unique<btCollisionObject>());
            object->setCollisionShape(&shape);
            object->setWorldTransform(btTransform(btQuaternion::getIdentity(), {place.x, place.y, place.z}));
            world.addCollisionObject(object.get());
        }
    }
    // The world keeps bare pointers, and the objects are destroyed before it because they are
    // declared later. They have to be taken out first, or its destructor would reach freed memory.
    ~BulletWorld() {
        for (auto& object : objects) world.removeCollisionObject(object.get());
    }
    // The sign changes with each call, so a box at x = 50 goes to 49.9, then to 50.1 and so on;
    // the boxes don't drift away. count must not exceed the number of objects.
    void Move(int64_t count) {
        way = -way;
        for (size_t i = 0; i < size_t(count); ++i) {
            objects[i]->getWorldTransform().setOrigin({places[i].x + way, 0, places[i].z});
            // The ray and sweep tests look through the broadphase's boxes, which don't follow a
            // changed transform by themselves.
            world.updateSingleAabb(objects[i].get());
        }
    }
};

// The same boxes as engine objects. Move only sets transforms, so whatever the physics does to
// take over the new places falls into the timed query.
struct Colliders {
    std::vector<SceneObject*> objects;
    std::vector<Vector3> places = Places(COLLIDERS);
    float way = 0.1f;

    Colliders() {
        for (auto& place : places) {
            objects.push_back(SceneObject::Create("box"));
            objects.back()->transform.set_position(place);
            objects.back()->AddComponent<BoxCollider>();
        }
    }
    ~Colliders() { Frame::Quit(); }
    void Move(int64_t count) {
        way = -way;
        for (size_t i = 0; i < size_t(count); ++i)
            objects[i]->transform.set_localPosition({places[i].x + way, 0, places[i].z});
    }
};

void BulletRay(benchmark::State& state) {
    BulletWorld bullet;
    for (auto _ : state) {
        bullet.Move(state.range(0));
        btVector3 from(0, 0, 0), to(SIDE, 0, SIDE);
        // Made anew in each round, since it keeps the nearest hit found so far and would cut the
        // next ray short.
        btCollisionWorld::ClosestRayResultCallback nearest(from, to);
        bullet.world.rayTest(from, to, nearest);
        benchmark::DoNotOptimize(nearest.m_closestHitFraction);
    }
}

void OurRay(benchmark::State& state) {
    Colliders colliders;
    // Takes the first-time work for the 1,000 new boxes out of the timing and the allocation
    // count.
    Physics::Raycast({});
    CountAllocations count{state};
    for (auto _ : state) {
        colliders.Move(state.range(0));
        // 200 * sqrt(2) is about 282.8, the diagonal of the square, which is the length of
        // Bullet's ray from corner to corner.
        benchmark::DoNotOptimize(Physics::Raycast({{0, 0, 0}, {1, 0, 1}}, SIDE * std::sqrt(2.0f)));
    }
}

void BulletCapsule(benchmark::State& state) {
    struct Contacts : btCollisionWorld::ContactResultCallback {
        btScalar addSingleResult(btManifoldPoint&, const btCollisionObjectWrapper*, int, int,
                                 const btCollisionObjectWrapper*, int, int) override {
            return 0;
        }
    };
    struct All : btCollisionWorld::ConvexResultCallback {
        int count = 0;
        // m_closestHitFraction is left at 1, so one hit doesn't shorten the sweep and boxes
        // farther away are counted too.
        btScalar addSingleResult(btCollisionWorld::LocalConvexResult&, bool) override { return ++count, 1; }
    };
    BulletWorld bullet;
    for (auto _ : state) {
        bullet.Move(state.range(0));
        // Bullet's height is the distance between the centres of the two half spheres. Radius 0.5
        // and height 1 therefore match the points at y = -0.5 and 0.5 in OurCapsule, and 100 to
        // 103 matches its distance of 3.
        btCapsuleShape shape(0.5f, 1);
        btCollisionObject capsule;
        capsule.setCollisionShape(&shape);
        btTransform from(btQuaternion::getIdentity(), {100, 0, 100}), to(btQuaternion::getIdentity(), {103, 0, 100});
        capsule.setWorldTransform(from);
        Contacts contacts;
        bullet.world.contactTest(&capsule, contacts);
        All all;
        bullet.world.convexSweepTest(&shape, from, to, all);
        benchmark::DoNotOptimize(all.count);
    }
}

void OurCapsule(benchmark::State& state) {
    Colliders colliders;
    Physics::Raycast({});
    CountAllocations count{state};
    for (auto _ : state) {
        colliders.Move(state.range(0));
        benchmark::DoNotOptimize(Physics::CapsuleCastAll({100, -0.5f, 100}, {100, 0.5f, 100}, 0.5f, RIGHT, 3));
    }
}

// Hills with 100 pillars.
struct Ground {
    int added;
    Ground() {
        NavScenery scenery;
        constexpr int CELLS = 50;
        // 51 x 51 corners, 4 apart, cover the square of side 200 with heights between -3 and 3.
        for (int z = 0; z <= CELLS; ++z)
            for (int x = 0; x <= CELLS; ++x)
                scenery.ground.vertices.emplace_back(x * 4, 3 * std::sin(float(x) * 0.5f) * std::cos(float(z) * 0.4f),
                                                     z * 4);
        for (uint32_t z = 0; z < CELLS; ++z)
            for (uint32_t x = 0; x < CELLS; ++x) {
                // A row has 51 corners. For x = 2, z = 1 this gives at = 53 and above = 104, so
                // the triangles are 53, 104, 54 and 54, 104, 105. Both wind so that their normal
                // points up; keep the order.
                uint32_t at = z * (CELLS + 1) + x, above = at + CELLS + 1;
                scenery.ground.indices.insert(scenery.ground.indices.end(),
                                              {at, above, at + 1, at + 1, above, above + 1});
            }
        // Places for paths come from the same sequence, so those benchmarks start and end at
        // corners of these pillars.
        for (auto& place : Places(100)) {
            auto first = uint32_t(scenery.solids.vertices.size());
            // The two bits of i choose the corner of a square of side 3. All squares share one
            // list of vertices, so the indices start at first: the second one uses 4, 6, 5 and 5,
            // 6, 7.
            for (int i = 0; i < 4; ++i)
                scenery.solids.vertices.emplace_back(place.x + (i & 1 ? 3 : 0), 9, place.z + (i & 2 ? 3 : 0));
            for (uint32_t corner : {0, 2, 1, 1, 2, 3}) scenery.solids.indices.push_back(first + corner);
        }
        added = NavMesh::Add(Make<NavMeshData>(NavContent::Read(NavContent::Bake(scenery))));
    }
    ~Ground() { NavMesh::Remove(added); }
};
Ground& TheGround() {
    // Baked in the first call and then shared by the path and walker benchmarks, which call this
    // before their loops. It is never destroyed, so the order of clean-up at the end of the
    // program doesn't matter.
    static auto& ground = *new Ground;
    return ground;
}
const dtQueryFilter filter;
// Half the size of the search box. The places lie at y = 0 and the hills reach 3 up or down, so 4
// is enough to find the ground.
constexpr float REACH[] = {1, 4, 1};

void DetourPath(benchmark::State& state) {
    TheGround();
    // The list has an entry only once TheGround has added its mesh.
    auto& query = NavSurface::all()[0]->query();
    auto places = Places(64);
    size_t i = 0;
    for (auto _ : state) {
        // from is initialized first, so i has already moved on for to. Round 63 leads from place
        // 63 back to place 0.
        const Vector3 &from = places[i++ % 64], &to = places[i % 64];
        dtPolyRef begin = 0, end = 0, way[512];
        float first[3], last[3], corners[256 * 3];
        int count = 0, cornerCount = 0;
        query.findNearestPoly(&from.x, REACH, &filter, &begin, first);
        query.findNearestPoly(&to.x, REACH, &filter, &end, last);
        // A reference of 0 means that no polygon was near; such a round ends without a path
        // search.
        if (!begin || !end) continue;
        query.findPath(begin, end, first, last, &filter, way, &count, 512);
        query.findStraightPath(first, last, way, count, corners, nullptr, nullptr, &cornerCount, 256);
        benchmark::DoNotOptimize(cornerCount);
    }
}

void OurPath(benchmark::State& state) {
    TheGround();
    auto places = Places(64);
    size_t i = 0;
    NavPath path;
    // Room for as many corners as the Detour version allows, so that growing the path isn't
    // counted.
    path.corners.reserve(256);
    CountAllocations count{state};
    for (auto _ : state) {
        const Vector3 &from = places[i++ % 64], &to = places[i % 64];
        benchmark::DoNotOptimize(NavMesh::FindPath(from, to, 1, path));
    }
}

void DetourNearest(benchmark::State& state) {
    TheGround();
    auto& query = NavSurface::all()[0]->query();
    auto places = Places(64);
    // Reaches 10 in every direction, like the 10 given to Sample in OurNearest.
    constexpr float reach[] = {10, 10, 10};
    size_t i = 0;
    for (auto _ : state) {
        dtPolyRef polygon = 0;
        float nearest[3];
        query.findNearestPoly(&places[i++ % 64].x, reach, &filter, &polygon, nearest);
        benchmark::DoNotOptimize(polygon);
    }
}

void OurNearest(benchmark::State& state) {
    TheGround();
    auto places = Places(64);
    size_t i = 0;
    CountAllocations count{state};
    for (auto _ : state) benchmark::DoNotOptimize(NavMesh::Sample(places[i++ % 64], 10));
}

void DetourWalkers(benchmark::State& state) {
    TheGround();
    auto& query = NavSurface::all()[0]->query();
    std::vector<std::unique_ptr<dtPathCorridor>> walkers;
    // One place more than walkers, since walker i heads for place i + 1.
    auto places = Places(WALKERS + 1);
    for (size_t i = 0; i < WALKERS; ++i) {
        dtPolyRef begin = 0, end = 0, way[512];
        float first[3], last[3];
        int count = 0;
        query.findNearestPoly(&places[i].x, REACH, &filter, &begin, first);
        query.findNearestPoly(&places[i + 1].x, REACH, &filter, &end, last);
        if (!begin || !end) continue;
        query.findPath(begin, end, first, last, &filter, way, &count, 512);
        walkers.push_back(std::make_unique<dtPathCorridor>());
        // init makes room for 512 polygons and has to come first; reset then sets the start, and
        // setCorridor the target and the way to it.
        walkers.back()->init(512);
        walkers.back()->reset(begin, first);
        walkers.back()->setCorridor(last, way, count);
    }
    for (auto _ : state)
        for (auto& walker : walkers) {
            float corners[6], next[3];
            unsigned char flags[2];
            dtPolyRef polygons[2];
            if (walker->findCorners(corners, flags, polygons, 2, &query, &filter) == 0) continue;
            // A tiny part of the way: with a corner 10 units off, the step is 0.0001. The walkers
            // thus hardly get anywhere, and late rounds cost about as much as early ones.
            for (int i = 0; i < 3; ++i) next[i] = walker->getPos()[i] + (corners[i] - walker->getPos()[i]) * 1e-5f;
            walker->movePosition(next, &query, &filter);
        }
    // Walkers without a start, or without an end, were left out, so times are comparable only if
    // this number agrees with that of OurWalkers.
    state.counters["walkers"] = double(walkers.size());
}

void OurWalkers(benchmark::State& state) {
    TheGround();
    auto places = Places(WALKERS + 1);
    int count = 0;
    for (size_t i = 0; i < WALKERS; ++i) {
        auto* object = SceneObject::Create("walker");
        object->transform.set_position(places[i]);
        auto* agent = object->AddComponent<NavAgent>();
        // So slow that the agents don't reach their destinations early in the run and stop being
        // work.
        agent->speed = 0.01f;
        count += agent->SetDestination(places[i + 1]);
    }
    Frame::Run(0.01, 3);
    {
        // The block ends the count before Frame::Quit cleans up.
        CountAllocations allocated{state};
        for (auto _ : state) NavAgent::StepAll();
    }
    state.counters["walkers"] = count;
    Frame::Quit();
}
}

BENCHMARK(BulletRay)->Arg(0)->Arg(130);
BENCHMARK(OurRay)->Arg(0)->Arg(130);
BENCHMARK(BulletCapsule)->Arg(0)->Arg(130);
BENCHMARK(OurCapsule)->Arg(0)->Arg(130);
BENCHMARK(DetourPath);
BENCHMARK(OurPath);
BENCHMARK(DetourNearest);
BENCHMARK(OurNearest);
BENCHMARK(DetourWalkers);
BENCHMARK(OurWalkers);
