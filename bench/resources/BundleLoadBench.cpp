// A frame in which hundreds of bundles wait to be loaded, and finding all bundles that one bundle depends on.
#include "support/ResourceServices.h"

#include <benchmark/benchmark.h>

#include <algorithm>
#include <random>

#include "engine/system/Log.h"
#include "resources/AssetBundleDataReader.h"

using namespace Orvane;

namespace {
// Bundles in rows of ten. Each depends on three of the row below; the last one depends on the whole top row.
void Install(int count) {
    static ResourceServices services;
    Log::isOnConsole = false;
    Value resources;
    for (int i = 0; i <= count; ++i) {
        Value depends = Value::List();
        if (i == count)
            for (int top = count - 10; top < count; ++top) depends.Add(top + 1);
        else
            for (int step : {0, 3, 7})
                if (i >= 10) depends.Add(i / 10 * 10 - 10 + (i + step) % 10 + 1);
        resources.Add(Value::Map({{"name", "bundle" + std::to_string(i)}, {"id", i + 1}, {"depends", depends}}));
    }
    GlobalContext::assetBundleManager->InitVersionInfo(FlxValue::Write(Value::Map({{"resources", resources}})));
}

void FrameWithQueue(benchmark::State& state) {    // no load can begin, so all of them go on waiting
    auto& bundles = GlobalContext::assetBundleManager;
    Install(500);
    AssetBundleManager::MAX_REQUEST = 0;
    bundles->InitMaxRequestCount();
    for (int i = 0; i < 500; ++i) bundles->Load("bundle" + std::to_string(i), 500 - i, {});
    for (auto _ : state) bundles->Loop();
    bundles->DoClean();
}
void SortedEachFrame(benchmark::State& state) {    // plain: sorting the queue in each frame
    std::vector<std::pair<int, int>> queue(500), sorted;
    std::mt19937 random;
    for (int i = 0; i < 500; ++i) queue[size_t(i)] = {int(random() % 100), i};
    for (auto _ : state) {
        sorted = queue;
        std::ranges::sort(sorted);
        benchmark::DoNotOptimize(sorted.data());
    }
}
void BareWalk(benchmark::State& state) {    // plain: visits the same manifest without making anything
    Install(10000);
    auto& reader = *GlobalContext::assetBundleManager->depInfoReader();
    for (auto _ : state) {
        std::vector<bool> isKnown(10002);
        std::vector<int32_t> open{10001};
        while (!open.empty()) {
            int32_t id = open.back();
            open.pop_back();
            if (isKnown[size_t(id)]) continue;
            isKnown[size_t(id)] = true;
            for (int32_t needed : reader.GetAssetBundleDataByBundleId(id, {})->dependencies()) open.push_back(needed);
        }
    }
}
void StartWithDependencies(benchmark::State& state) {
    auto& bundles = GlobalContext::assetBundleManager;
    Install(10000);
    for (auto _ : state) {
        bundles->Load("bundle10000", 0, {});
        bundles->Loop();
        state.PauseTiming();
        bundles->DoClean();
        Graveyard::Clear();
        state.ResumeTiming();
    }
}
}

BENCHMARK(FrameWithQueue)->Unit(benchmark::kMicrosecond);
BENCHMARK(SortedEachFrame)->Unit(benchmark::kMicrosecond);
BENCHMARK(BareWalk)->Unit(benchmark::kMillisecond);
BENCHMARK(StartWithDependencies)->Unit(benchmark::kMillisecond);
