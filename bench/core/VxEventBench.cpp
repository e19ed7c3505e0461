/*
 * Times sending one event to one or four listeners through VxEvent, and calling the same listeners
 * directly, to show what the bus adds.
 */
#include <benchmark/benchmark.h>

#include "core/VxEvent.h"
#include "support/Allocations.h"

using namespace Orvane;

namespace {
struct Ear : Living {
    int64_t sum = 0;
    [[gnu::noinline]] void On(int64_t id, int32_t value) { sum += id + value; }
};

void Event(benchmark::State& state) {
    VxEvent bus("bench");
    // Gets its full size at once, since the bus is given the addresses of its elements.
    std::vector<Ear> ears(size_t(state.range(0)));
    for (auto& ear : ears) bus.Reg(53, Bind<&Ear::On>(&ear));
    int64_t before = allocations;
    // The types of the arguments match those of Ear::On, int64_t and int32_t.
    for (auto _ : state) bus.Exec(53, int64_t(7), 1);
    state.counters["allocations"] = double(allocations - before);
}
void BareCalls(benchmark::State& state) {
    std::vector<Ear> ears(size_t(state.range(0)));
    for (auto _ : state)
        for (auto& ear : ears) ear.On(7, 1);
}
}
BENCHMARK(Event)->Arg(1)->Arg(4);
BENCHMARK(BareCalls)->Arg(1)->Arg(4);
