// Calculating a formula of the config tables. Each hit calculates several.
#include "support/Allocations.h"

#include <benchmark/benchmark.h>

#include "data/ArithParser.h"

using namespace Orvane;

namespace {
void Formula(benchmark::State& state) {
    DefalutParser parser;
    parser.SetProp("atk", 100);
    parser.SetProp("def", 30);
    // Parsed once ahead of the count, so that only repeated parsing of the same text is counted.
    parser.Parse("hurt=(atk-def*0.5)*1.2+10");
    int64_t before = allocations;
    // With atk 100 and def 30 this is (100 - 15) * 1.2 + 10 = 112.
    for (auto _ : state) benchmark::DoNotOptimize(parser.Parse("hurt=(atk-def*0.5)*1.2+10"));
    state.counters["allocations"] = double(allocations - before);
}
void PlainFormula(benchmark::State& state) {    // compiled code with the same look-ups
    std::unordered_map<std::string, float> props{{"atk", 100}, {"def", 30}};
    // The keys are made in advance, so the loop pays for hashing and comparing but not for
    // building strings.
    std::string atk = "atk", def = "def", hurt = "hurt";
    for (auto _ : state) {
        // The first iteration inserts the result's key, and later ones overwrite its value.
        props[hurt] = (props.find(atk)->second - props.find(def)->second * 0.5f) * 1.2f + 10;
        benchmark::DoNotOptimize(props[hurt]);
    }
}
}
BENCHMARK(Formula);
BENCHMARK(PlainFormula);
