// A walking monster gets a new target beyond the corners of a yard. Plain: only finding the way.
#include "support/Allocations.h"
#include "support/SceneServices.h"

#include <benchmark/benchmark.h>

#include "data/BaseCoreData.h"
#include "data/EntityData.h"
#include "data/PropData.h"
#include "engine/physics/NavMesh.h"
#include "entities/MonsterEntity.h"
#include "scene/DataMgr.h"

using namespace Orvane;

namespace {
// 90 by 90 units, with a column of 4 by 4 every 10 units.
void AddYard() {
    NavScenery scenery;
    // The ground is one square of two triangles, which share the corners 0 and 2.
    scenery.ground = {{{-45, 0, -45}, {-45, 0, 45}, {45, 0, 45}, {45, 0, -45}}, {0, 1, 2, 0, 2, 3}};
    // Both loops take the 9 values from -40 to 40, so there are 81 columns.
    for (int x = -40; x <= 40; x += 10)
        for (int z = -40; z <= 40; z += 10) {
            // Indices count through the whole mesh, so each column adds the number of vertices
            // before it: the second one starts at 4.
            auto first = uint32_t(scenery.solids.vertices.size());
            // Bit 0 of i moves x by 4. Bit 1 gives 2, which is doubled to move z by 4. The column
            // at -40 thus covers -40 to -36 on both axes, at height 1.
            for (int i = 0; i < 4; ++i) scenery.solids.vertices.emplace_back(x + (i & 1) * 4, 1, z + (i & 2) * 2);
            for (uint32_t corner : {0, 2, 1, 1, 2, 3}) scenery.solids.indices.push_back(first + corner);
        }
    NavMesh::Add(Make<NavMeshData>(NavContent::Read(NavContent::Bake(scenery))));
}

// Gives 8 places and then repeats: n = 1 is x -13, z 7, n = 2 is x 17, z -23, and n = 8 is again n
// = 0. Columns begin at multiples of 10 and are 4 wide, so a coordinate such as -13 lies midway
// between two of them and no target is inside a column.
Vector3 Place(int64_t n) { return {float(n * 30 % 80) - 43, 0, float(n * 50 % 80) - 43}; }

MonsterEntity& TheMonster() {
    static MonsterEntity& monster = []() -> MonsterEntity& {
        // The yard is added before the monster exists, so there is a mesh when it is first told to
        // move.
        AddYard();
        StartSceneWithModels();
        auto core = Make<MonsterCoreData>();
        core->etype = EntityType::MONSTER;
        core->configID = 1;
        core->initState = EntityState::Stand;
        core->set_position(Place(0));
        int64_t id = GlobalContext::sceneManager->CreateEntity(core);
        PropData& props = *GlobalContext::sceneManager->GetEntityData(id)->coreProp;
        for (const char* name : {"hpMax", "hp"}) props.SetProp(name, int64_t(1000));
        props.SetProp("speed", 0.01f);
        // The view is asked for only after a frame has run since CreateEntity().
        Frame::Run(0.02);
        auto* view = GlobalContext::sceneManager->GetObjectById<MonsterEntity>(id);
        view->MoveToPoint(Place(1), true, false);
        for (int i = 0; i < 10; ++i) Frame::Run(0.02);
        // Both benchmarks depend on a monster that can find its way here, so the setup fails if it
        // isn't running after 10 frames.
        if (!view->IsStateOn(EntityState::Run)) throw std::runtime_error("it doesn't walk");
        return *view;
    }();
    return monster;
}

// Calls "work" with a new place each time. The 8 calls before the count visit every place once, so
// buffers that grow to the longest way have already grown. The counter is a mean per call.
template <class Work> void Measure(benchmark::State& state, Work work) {
    int64_t next = 0;
    for (int i = 0; i < 8; ++i) work(Place(++next));
    int64_t before = allocations;
    for (auto _ : state) work(Place(++next));
    state.counters["allocations"] = double(allocations - before) / double(state.iterations());
}

void MonsterToPoint(benchmark::State& state) {
    MonsterEntity& monster = TheMonster();
    // No frame runs between the calls, so only taking a new target is measured, not the walking.
    Measure(state, [&](const Vector3& place) { monster.MoveToPoint(place, true, false); });
}
BENCHMARK(MonsterToPoint)->Unit(benchmark::kMicrosecond);

void PlainPath(benchmark::State& state) {
    // A copy, so all searches start from the same point.
    Vector3 from = TheMonster().position();
    // One path object serves all searches, so its storage can be used again.
    NavPath path;
    size_t corners = 0;
    Measure(state, [&](const Vector3& place) {
        NavMesh::FindPath(from, place, NavMesh::ALL_AREAS, path);
        corners += path.corners.size();
    });
    // Fewer corners than searches means that some searches found nothing, and their time would
    // look too good.
    if (corners < size_t(state.iterations())) throw std::runtime_error("there is no way");
}
BENCHMARK(PlainPath)->Unit(benchmark::kMicrosecond);
}
