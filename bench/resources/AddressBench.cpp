// Looking up the address of an asset that was asked for before.
#include "support/Allocations.h"

#include <benchmark/benchmark.h>

#include "resources/ResLoaderMgr.h"

using namespace Orvane;

namespace {
const std::string PATH = "Prefab/SpecialEffect/Skill/hero_sword_attack_03.prefab";

void Address(benchmark::State& state) {
    ResLoaderMgr& loader = *ResLoaderMgr::Instance();
    // Asked for once before counting, so the loop measures only repeated lookups.
    loader.GetConvertAddressName(PATH);
    int64_t before = allocations;
    for (auto _ : state) benchmark::DoNotOptimize(loader.GetConvertAddressName(PATH).data());
    // The total of the run, not an average, so even a single allocation shows.
    state.counters["allocations"] = double(allocations - before);
}
void PlainMap(benchmark::State& state) {
    // The least such a lookup costs with a std::unordered_map: one entry, found by the same key.
    std::unordered_map<std::string, std::string> known{{PATH, "address"}};
    for (auto _ : state) benchmark::DoNotOptimize(known.find(PATH)->second.data());
}
}
BENCHMARK(Address);
BENCHMARK(PlainMap);
