// A mesh of 4000 vertices that is built again in each frame.
#include <benchmark/benchmark.h>

#include "base/Vector.h"
#include "core/BetterList.h"

using namespace Orvane;

namespace {
constexpr int COUNT = 4000;

void Refill(benchmark::State& state) {
    // Declared outside the loop, so the same list is filled again in each iteration, as a mesh
    // would be.
    BetterList<Vector3> list;
    for (auto _ : state) {
        list.Clear();
        for (int i = 0; i < COUNT; ++i) list.Add(Vector3(float(i), 0, 0));
        benchmark::DoNotOptimize(list.buffer.data());
    }
    // Reports vertices per second, which makes both benchmarks comparable directly.
    state.SetItemsProcessed(state.iterations() * COUNT);
}
void PlainRefill(benchmark::State& state) {
    std::vector<Vector3> list;
    for (auto _ : state) {
        // A vector keeps its capacity when cleared, so it allocates only while it grows in the
        // first iteration.
        list.clear();
        for (int i = 0; i < COUNT; ++i) list.push_back(Vector3(float(i), 0, 0));
        benchmark::DoNotOptimize(list.data());
    }
    state.SetItemsProcessed(state.iterations() * COUNT);
}
}
BENCHMARK(Refill);
BENCHMARK(PlainRefill);
