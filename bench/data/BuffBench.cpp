// The buffs of one entity in each frame: four states, four that change properties and two that end with a hit.
#include "support/Allocations.h"
#include "support/SceneServices.h"

#include <benchmark/benchmark.h>

#include "data/BaseCoreData.h"
#include "data/BuffData.h"
#include "data/FightKinds.h"
#include "scene/DataMgr.h"

using namespace Orvane;

namespace {
constexpr int COUNT = 10;

void PerBuff(benchmark::State& state) {
    // Inverted, the rate is the time for one buff in one frame: with 10 buffs, a frame of 200 ns
    // shows as 20 ns.
    state.counters["per buff"] = benchmark::Counter(double(state.iterations()) * COUNT,
                                                    benchmark::Counter::kIsRate | benchmark::Counter::kInvert);
}

BuffData& Buffs() {
    // The lambda runs in the first call only. All later runs share the one scene and its buffs, so
    // adding them again can't change their number. The reference points into data that the scene's
    // manager created.
    static BuffData& buffs = []() -> BuffData& {
        Value rows = Value::Map(), effects = Value::Map(), types = Value::Map({{"atk", Value::Map({{"type", 1}})}});
        for (int i = 0; i < COUNT; ++i) {
            std::string id = std::to_string(i);
            // Each buff names the effect with its own number. Only the buffs 8 and 9 get
            // isRemoveBeHit. The long duration is meant to outlast the run, so that the number of
            // buffs stays the same.
            rows.Set(id,
                     Value::Map({{"duration", 1e6}, {"maxLayer", 1}, {"buffEffectId", i}, {"isRemoveBeHit", i >= 8}}));
            // The effects 0 to 3 are of type 8 and the effects 4 to 9 of type 2, so the two buffs
            // that end with a hit change properties as well.
            effects.Set(
                id,
                Value::List({Value::Map(
                    {{"layer", 1}, {"effectType", i < 4 ? 8 : 2}, {"effectValue1", "atk=5"}, {"heartbeat", 1e6}})}));
        }
        // The tables go in before the scene starts and the buffs are added by their ids.
        AddTable("prop_type", types);
        AddTable("buff", rows);
        AddTable("buff_effect", effects);
        StartScene();
        auto core = Make<MonsterCoreData>();
        core->etype = EntityType::MONSTER;
        core->mode = EntityMode::SINGLE;
        core->set_id(1);
        // The cast is unchecked and relies on a core of type MONSTER getting a FightData.
        auto* data = static_cast<FightData*>(GlobalContext::sceneManager->mDataMgr->CreateEntityData(core));
        for (int i = 0; i < COUNT; ++i) data->buffData->AddBuff(i);
        return *data->buffData;
    }();
    return buffs;
}

void BuffLoop(benchmark::State& state) {
    BuffData& buffs = Buffs();
    // Read after Buffs() has returned, since the first call builds the whole scene.
    int64_t before = allocations;
    for (auto _ : state) buffs.Loop();
    state.counters["allocations"] = double(allocations - before);
    PerBuff(state);
}
void PlainTimers(benchmark::State& state) {    // only the same timers
    struct Timer {
        double passed = 0, last = 0, end = 1e6, beat = 1e6;
    };
    std::vector<Timer> timers(COUNT);
    double now = 0;
    for (auto _ : state) {
        // A tiny step: even a billion iterations add up to about 1, far below the limits of 1e6.
        // So no timer is reset, and each iteration does the same work.
        now += 1e-9;
        for (auto& timer : timers) {
            // Adds up the time since the last visit, then remembers the present one for the next.
            timer.passed += now - timer.last;
            timer.last = now;
            if (timer.passed > timer.end || timer.passed > timer.beat) timer = {};
        }
        benchmark::ClobberMemory();
    }
    PerBuff(state);
}
}
BENCHMARK(BuffLoop);
BENCHMARK(PlainTimers);
