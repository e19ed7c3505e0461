// A tick that finds nothing due, with 100 timers waiting.
#include <functional>
#include <queue>

#include <benchmark/benchmark.h>

#include "core/TimerManager.h"
#include "engine/system/Time.h"

using namespace Orvane;

namespace {
void IdleTick(benchmark::State& state) {
    auto* timers = TimerManager::Instance();
    // The ids run from 1000 to 1099, and the manager is shared, so a further call of this function
    // passes the same ids again.
    for (uint32_t i = 0; i < 100; ++i) timers->AddTimer(1000 + i, 10, [] {});
    for (auto _ : state) timers->Tick();
}
void PriorityQueue(benchmark::State& state) {
    struct Timer {
        double due;
        std::function<void()> action;
        // Turned round on purpose: priority_queue keeps the largest element on top, and this makes
        // the earliest timer the largest.
        bool operator<(const Timer& other) const { return due > other.due; }
    };
    std::priority_queue<Timer> timers;
    for (int i = 0; i < 100; ++i) timers.push({1 + i / 1000.0, [] {}});
    for (auto _ : state) {
        // Makes the compiler read the top timer from memory again in each iteration.
        benchmark::ClobberMemory();
        while (timers.top().due <= Time::realtime()) timers.pop();
    }
}
}
BENCHMARK(IdleTick);
BENCHMARK(PriorityQueue);
