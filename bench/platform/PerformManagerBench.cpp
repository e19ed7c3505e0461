/*
 * Compares one PerformManager::Loop call, with the allocations of the whole run, to a plain
 * average over a queue.
 */
#include "platform/PerformManager.h"

#include <benchmark/benchmark.h>

#include <deque>
#include <numeric>

#include "support/Allocations.h"

using namespace Orvane;

static void Frame(benchmark::State& state) {
    auto* object = SceneObject::Create("perform");
    auto& perform = *object->AddComponent<PerformManager>();
    int64_t before = allocations;
    for (auto _ : state) perform.Loop();
    state.counters["allocations"] = double(allocations - before);
}
BENCHMARK(Frame);

// Plain: the last 60 values in a queue, added up each time.
static void AddingUpAQueue(benchmark::State& state) {
    // Starts with 59, so that each push makes 60 and the pop returns to 59: 1800 / 60 gives 30.
    std::deque<int> samples(59, 30);
    for (auto _ : state) {
        samples.push_back(30);
        int average = std::accumulate(samples.begin(), samples.end(), 0) / int(samples.size());
        samples.pop_front();
        benchmark::DoNotOptimize(average);
    }
}
BENCHMARK(AddingUpAQueue);
