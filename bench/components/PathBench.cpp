// One step of 50 flying objects: only their paths, and with VxTrack over a navigation mesh.
#include <benchmark/benchmark.h>

#include <cmath>

#include "base/Json.h"
#include "components/BasePath.h"
#include "components/VxTrack.h"
#include "engine/objects/Frame.h"
#include "engine/objects/SceneObject.h"
#include "engine/physics/NavMesh.h"
#include "engine/physics/NavMeshData.h"
#include "engine/system/Time.h"
#include "support/Allocations.h"

using namespace Orvane;

namespace {
constexpr int COUNT = 50;

// The caller must read the allocations right before its timed loop and pass them as before;
// otherwise its setup is counted too.
void PerStep(benchmark::State& state, int64_t before) {
    // The sum over the whole run, not an average, so even a single allocation shows.
    state.counters["allocations"] = double(allocations - before);
    // A rate that is inverted gives seconds for one object's step: 1000 iterations in 0.05 s are
    // 50000 steps, thus 1 microsecond each.
    state.counters["per step"] = benchmark::Counter(double(state.iterations()) * COUNT,
                                                    benchmark::Counter::kIsRate | benchmark::Counter::kInvert);
}

void Paths(benchmark::State& state, PathType type, const char* data) {
    std::vector<std::shared_ptr<BasePath>> paths;
    for (int i = 0; i < COUNT; ++i) {
        paths.push_back(PathFactory::Create(type, SceneObject::Create("")->transform, Json::Parse(data), {9, 0, 9}));
        paths.back()->Start();
    }
    // This frame runs when all paths have started and before the count begins. No frame runs
    // within the timed loop.
    Frame::Run(0.02);
    int64_t before = allocations;
    for (auto _ : state)
        for (auto& path : paths) path->Loop({9, 0, 9});
    PerStep(state, before);
}
// The last argument is JSON, and its layout depends on the type of path, so the strings can't be
// swapped between these lines.
BENCHMARK_CAPTURE(Paths, linear, PathType::Linear, "[0, 5, 0, 0, 0]");
BENCHMARK_CAPTURE(Paths, parabola, PathType::Parabola, "[[0, 5, 5], 10, true]");
BENCHMARK_CAPTURE(Paths, loot, PathType::LootFollowPath, "[0.001, 0, 0, 0.3, 0]");

void Tracks(benchmark::State& state) {
    // The library may call this function several times to find the number of iterations. The flag
    // outlives the calls, so the mesh is baked and added once: exchange returns false the first
    // time and true from then on.
    static bool isMeshThere = false;
    if (!std::exchange(isMeshThere, true)) {
        NavScenery scenery;
        // A flat square of 100 by 100 around the origin, made of the triangles 0-1-2 and 0-2-3.
        scenery.ground = {{{-50, 0, -50}, {-50, 0, 50}, {50, 0, 50}, {50, 0, -50}}, {0, 1, 2, 0, 2, 3}};
        NavMesh::Add(Make<NavMeshData>(NavContent::Read(NavContent::Bake(scenery))));
    }
    std::vector<std::shared_ptr<VxTrack>> tracks;
    for (int i = 0; i < COUNT; ++i) {
        tracks.push_back(Make<VxTrack>());
        tracks.back()->Create();
        tracks.back()->UpdateComponent(SceneObject::Create(""));
        tracks.back()->GoPath("[[1, false], [0, 5, 0, 0, 0]]", {});
        // After an error the timed loop makes no iterations, so no time is reported for objects
        // that stand still.
        if (!tracks.back()->IsOnPath()) state.SkipWithError("it has no path");
    }
    Frame::Run(0.02);
    int64_t before = allocations;
    for (auto _ : state)
        for (auto& track : tracks) track->Loop();
    PerStep(state, before);
}
BENCHMARK(Tracks);

// The arithmetic of a throw without any path object, as the floor for the benchmarks above.
void PlainFormula(benchmark::State& state) {
    struct Thrown {
        Vector3 position, speed{0, 5, 5}, last;
        double start = 0;
        float gravity = 10;
    };
    std::vector<Thrown> all(COUNT);
    int64_t before = allocations;
    for (auto _ : state)
        for (Thrown& thrown : all) {
            float t = float(Time::now() - thrown.start);
            Vector3 now = thrown.speed * t - Vector3(0, thrown.gravity * t * t / 2, 0);
            // Only the way since the last step is added, so that other changes of the position
            // would be kept. With the speed (0, 5, 5) and gravity 10, now is (0, 1.25, 2.5) at 0.5
            // s and (0, 0, 5) at 1 s, so the second step adds (0, -1.25, 2.5).
            thrown.position += now - std::exchange(thrown.last, now);
            benchmark::DoNotOptimize(thrown);
        }
    PerStep(state, before);
}
BENCHMARK(PlainFormula);
}
