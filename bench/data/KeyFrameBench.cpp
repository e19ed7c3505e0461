// Making the record of a motion's event from its config row, as happens each time the event comes.
#include "support/Allocations.h"

#include <benchmark/benchmark.h>

#include "base/Json.h"
#include "data/ActionConfig.h"
#include "resources/FlxValue.h"

using namespace Orvane;

namespace {
// A row with plain fields and two nested maps, so that making the record includes reading inner
// maps.
const char* ROW =
    R"({"time":0.4, "targetMotion":"rigidity", "hurtRate":0.5, "hitEffectId":12, "flyParams":{"dis":2, "duration":0.3},
                          "shakeParams":{"id":3}})";

void HitBoxFromRow(benchmark::State& state) {
    // The JSON text is written in the binary form and parsed back, so the record reads from an
    // FlxMap. This happens once, outside the timing.
    FlxMap row = FlxValue::Parse(FlxValue::Write(Json::Parse(ROW))).AsMap();
    int64_t before = allocations;
    // A new record is made in each iteration, and passing one of its fields on keeps the work from
    // being dropped.
    for (auto _ : state) benchmark::DoNotOptimize(HitBoxStruct(row).hurtRate);
    state.counters["allocations"] = double(allocations - before);
}
void HitBoxCopied(benchmark::State& state) {
    // Made from the row only once. The loop then measures copying the finished record.
    HitBoxStruct made(FlxValue::Parse(FlxValue::Write(Json::Parse(ROW))).AsMap());
    for (auto _ : state) benchmark::DoNotOptimize(HitBoxStruct(made).hurtRate);
}
}
BENCHMARK(HitBoxFromRow);
BENCHMARK(HitBoxCopied);
