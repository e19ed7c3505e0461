#include "../support/Allocations.h"

#include <benchmark/benchmark.h>

#include <functional>

#include "../support/Allocations.h"
#include "core/VxEvent.h"

using namespace Orvane;

namespace {
struct Ear : Living {
    int64_t sum = 0;
    [[gnu::noinline]] void On(int64_t id, int32_t value) { sum += id + value; }
};

void Event(benchmark::State& state) {
    VxEvent bus("bench");
    std::vector<Ear> ears(size_t(state.range(0)));
    for (auto& ear : ears) bus.Reg(53, Bind<&Ear::On>(&ear));
    int64_t before = allocations;
    for (auto _ : state) bus.Exec(53, int64_t(7), 1);
    state.counters["allocations"] = double(allocations - before);
}
void Functions(benchmark::State& state) {
    std::vector<Ear> ears(size_t(state.range(0)));
    std::vector<std::function<void(int64_t, int32_t)>> calls;
    for (auto& ear : ears) calls.push_back([&](int64_t id, int32_t value) { ear.On(id, value); });
    for (auto _ : state)
        for (auto& call : calls) call(7, 1);
}
}
BENCHMARK(Event)->Arg(1)->Arg(4);
BENCHMARK(Functions)->Arg(1)->Arg(4);
