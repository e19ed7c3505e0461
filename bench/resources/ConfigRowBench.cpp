// Reading one column of one row of a config table, as buffs and skills do very often.
#include "support/Allocations.h"

#include <benchmark/benchmark.h>

#include <thread>

#include <flatbuffers/flexbuffers.h>

#include "resources/ConfigHelper.h"
#include "resources/StreamManager.h"

using namespace Orvane;

namespace {
// Writes a table of 2000 rows once in FlexBuffers form and times how one float is read from it in
// two ways: Bare goes straight to the bytes, while ConfigRow registers the same bytes as the table
// "buff" and asks ConfigHelper. Both loops go through the ids in turn, so that no two reads in
// succession hit the same row.
const std::string& Rows() {
    static const std::string bytes = [] {
        ValueMap rows;
        for (int id = 1; id <= 2000; ++id) {
            Value row;
            for (const char* name :
                 {"id", "name", "type", "overlayType", "maxLayer", "waitTime", "duration", "isRemoveBeHit",
                  "beginEffectId", "removeEffectId", "keepEffectId", "mutexId", "weight", "buffEffectId"})
                row.Set(name, id);
            rows.Set(std::to_string(id), row);
        }
        return FlxValue::Write(rows);
    }();
    return bytes;
}

void Bare(benchmark::State& state) {
    auto* bytes = reinterpret_cast<const uint8_t*>(Rows().data());
    int id = 0;
    for (auto _ : state) {
        // Runs from 1 to 2000 and then starts again: 2000 % 2000 + 1 = 1. There is no row 0.
        id = id % 2000 + 1;
        auto row = flexbuffers::GetRoot(bytes, Rows().size()).AsMap()[std::to_string(id)].AsMap();
        benchmark::DoNotOptimize(row["duration"].AsFloat());
    }
}
void ConfigRow(benchmark::State& state) {
    std::thread([] {}).join();    // from here on shared pointers count atomically, as in the client
    // The library may call this function several times to settle the number of iterations, but the
    // table is added only once.
    if (ConfigHelper::GetFlxConfigValue("buff").IsNull()) StreamManager::Instance()->AddTable("buff", Rows());
    int id = 0;
    int64_t before = allocations;
    for (auto _ : state) {
        id = id % 2000 + 1;
        benchmark::DoNotOptimize(ConfigHelper::GetFlxConfig("buff", id)["duration"].AsFloat());
    }
    state.counters["allocations"] = double(allocations - before);
}
}
BENCHMARK(Bare);
BENCHMARK(ConfigRow);
