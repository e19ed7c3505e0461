// Reading the manifest of a large release and finding the missing files: a phone waits for both at every start.
#include "support/ResourceServices.h"

#include <benchmark/benchmark.h>
#include <flatbuffers/flexbuffers.h>

using namespace Orvane;

namespace {
// Writes a manifest of 50,000 resources once and measures the work that a start does with it.
// Decode hands the bytes to InitVersionInfo, and UpdateSets calls the two methods of verMgr that
// rely on a manifest read before, which is why it calls ReadManifest first. Bare walks over the
// raw bytes for comparison.
constexpr int COUNT = 50000;

const std::string& Manifest() {
    static const std::string bytes = [] {
        Value resources;
        for (int i = 0; i < COUNT; ++i) {
            std::string name = "res_prefab_assets_prefab/roleneed/monster/monster_" + std::to_string(i);
            // The fields vary with i: for i = 7 the id is 8, md5 is 32 times the letter b, and the
            // type is 1 << 2 = 4, since % binds tighter than <<.
            resources.Add(Value::Map({{"key", name + "=o"},
                                      {"name", name + ".bundle"},
                                      {"id", i + 1},
                                      {"ver", 3},
                                      {"size", i},
                                      {"md5", std::string(32, char('a' + i % 6))},
                                      {"type", 1 << i % 5},
                                      {"downSortArr", "1_0-2_1"},
                                      {"depends", Value::List({i, i + 2})}}));
        }
        return FlxValue::Write(Value::Map({{"resources", resources}}));
    }();
    return bytes;
}

void Bare(benchmark::State& state) {    // only reads every text of the manifest once
    auto* bytes = reinterpret_cast<const uint8_t*>(Manifest().data());
    for (auto _ : state) {
        size_t size = 0;
        auto resources = flexbuffers::GetRoot(bytes, Manifest().size()).AsMap()["resources"].AsVector();
        for (size_t i = 0; i < resources.size(); ++i)
            for (auto* key : {"key", "name", "md5"}) size += resources[i].AsMap()[key].AsString().size();
        benchmark::DoNotOptimize(size);
    }
}
void ReadManifest() {
    // The services are made at the first call and then stay, while the manifest is read again at
    // each call.
    static ResourceServices services;
    GlobalContext::assetBundleManager->InitVersionInfo(Manifest());
}
void Decode(benchmark::State& state) {
    ReadManifest();
    for (auto _ : state) {
        state.PauseTiming();
        // InitVersionInfo takes the bytes by move, so each iteration needs its own copy. It is
        // made while the clock stands still, so that it doesn't count as decoding.
        std::string bytes = Manifest();
        state.ResumeTiming();
        GlobalContext::assetBundleManager->InitVersionInfo(std::move(bytes));
    }
}
void UpdateSets(benchmark::State& state) {
    ReadManifest();
    for (auto _ : state) {
        GlobalContext::verMgr->InitCoreUpdateResourceFiles();
        GlobalContext::verMgr->InitAfterUpdateResourcesFiles();
    }
}
}

BENCHMARK(Bare)->Unit(benchmark::kMillisecond);
BENCHMARK(Decode)->Unit(benchmark::kMillisecond);
BENCHMARK(UpdateSets)->Unit(benchmark::kMillisecond);
