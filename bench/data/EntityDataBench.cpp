// 200 fighting entities in one scene: one frame, looking for others around, and adding an entity.
#include "support/Allocations.h"
#include "support/SceneServices.h"

#include <benchmark/benchmark.h>

#include "base/Text.h"
#include "data/BaseCoreData.h"
#include "data/HeroData.h"
#include "data/PropData.h"
#include "net/SpCache.h"
#include "scene/DataMgr.h"

using namespace Orvane;

namespace {
constexpr int COUNT = 200, PROPS = 60;

// Besides the basic ones there are 60 properties, attack0 to attack59, and the value of each is
// its number: attack7 is 7.
ValueMap Props() {
    ValueMap props{{"hpMax", int64_t(1000)}, {"hp", int64_t(900)}, {"teamId", int64_t(0)}, {"speed", 5}};
    for (int i = 0; i < PROPS; ++i) props.Set("attack" + std::to_string(i), i);
    return props;
}

SpObject Record() {
    // The record is taken from the cache of received objects and filled like a message about a new
    // monster. Its plain number fields are all 1.
    SpObject record = SpCache::Instance()->GetCacheSpObj(SpObject::RECV);
    for (std::string_view field :
         {"objId", "prof", "level", "posx", "posy", "posz", "forwardx", "forwardy", "forwardz", "groupId"})
        record.Insert(field, 1);
    record.Insert("etype", int32_t(EntityType::MONSTER));
    record.Insert("name", "Wolf");
    record.Insert("extra", "");
    return record;
}

DataMgr& Scene() {
    // Built in the first call and then shared by all benchmarks that use it, so what one of them
    // changes in the scene is there for the next.
    static DataMgr& datas = []() -> DataMgr& {
        std::vector<std::string> attacks;
        for (int i = 0; i < PROPS; ++i) attacks.push_back("attack" + std::to_string(i));
        // The names of the properties are made known before the scene starts and before any entity
        // parses them.
        AddPropTypes(attacks);
        StartScene();
        for (int i = 0; i < COUNT; ++i) {
            // The first entity is the hero with id 1, the others are monsters with the ids 2 to
            // 200.
            auto core = i ? std::shared_ptr<BaseCoreData>(Make<MonsterCoreData>()) : Make<PlayerCoreData>();
            core->etype = i ? EntityType::MONSTER : EntityType::HERO;
            core->set_id(i + 1);
            // A grid of 10 by 10 places with two entities on each, as i / 20 is a whole number: 27
            // and 37 both stand at (7, 0, 1).
            core->set_position({float(i % 10), 0, float(i / 20)});
            EntityData* data = GlobalContext::sceneManager->mDataMgr->CreateEntityData(core);
            data->set_camp(i ? Camp::Monster : Camp::Player);
            data->ParseProp(Props());
            // Registered last, when the camp and the properties of the entity are set.
            GlobalContext::sceneManager->mDataMgr->RegEntityData(i + 1);
        }
        return *GlobalContext::sceneManager->mDataMgr;
    }();
    return datas;
}

void Count(benchmark::State& state, int64_t before) {
    // Averaged over the iterations, so it reads as allocations per frame or per entity added.
    state.counters["allocations"] =
        benchmark::Counter(double(allocations - before), benchmark::Counter::kAvgIterations);
}

// One frame. Fight: each entity goes on a little, and every fourth is hit. Plain: nothing changes.
template <bool IsFight> void Walk(benchmark::State& state) {
    DataMgr& datas = Scene();
    int64_t frame = 0;
    auto pass = [&] {
        ++frame;
        for (auto& [id, data] : datas.mEntityDatas) {
            // Moves on by 0.05 a frame for 60 frames, up to 2.95, and then jumps back to the
            // start, so entities stay near their places however long it runs.
            if (IsFight) data->coreData->set_position({float(id % 10) + float(frame % 60) * 0.05f, 0, float(id / 20)});
            // Adding the id spreads the hits, so about a quarter of the entities is hit in each
            // frame. An entity's hits are four frames apart, so its hp, between 801 and 900, is a
            // different number each time.
            if (IsFight && (id + frame) % 4 == 0) data->coreProp->SetProp("hp", 900 - frame % 100);
            data->Loop();
        }
    };
    // The first pass is neither timed nor counted, so what is set up once stays out of the result.
    pass();
    int64_t before = allocations;
    for (auto _ : state) pass();
    Count(state, before);
}

void ReadProp(benchmark::State& state) {
    PropData& props = *Scene().GetEntityData(2)->coreProp;
    for (auto _ : state) benchmark::DoNotOptimize(props.GetIntProp("attack7", true));
}
void ReadPlainMap(benchmark::State& state) {
    std::unordered_map<std::string, int> props;
    for (auto& [name, value] : Props()) props[name] = value.ToInt();
    // The literal becomes a std::string for each look-up, and that is part of the time measured.
    for (auto _ : state) benchmark::DoNotOptimize(props.find("attack7")->second);
}

// Setting new properties of the hero, each with a listener.
void ParseBound(benchmark::State& state) {
    struct Scripts : Living {
        int64_t pushes = 0;
        // Counts only the calls that have something to push. The cast holds because this is bound
        // to a PropData alone.
        void On(VxData* data) { pushes += !static_cast<PropData*>(data)->GenAysnList().empty(); }
    } scripts;
    PropData& props = *Scene().GetEntityData(1)->coreProp;
    props.Bind(Bind<&Scripts::On>(&scripts));
    ValueMap values[] = {Props(), Props()};
    // The second set is greater by one in each value. Parsing the two in turn changes all
    // properties every time; with a single set, nothing would differ after the first iteration.
    for (auto& [name, value] : values[1]) value = value.ToInt() + 1;
    int64_t turn = 0;
    for (auto _ : state) props.Parse(values[++turn % 2]);
    state.counters["pushes"] = benchmark::Counter(double(scripts.pushes), benchmark::Counter::kAvgIterations);
    // The properties belong to the shared scene and outlive scripts, which is a local object. Left
    // bound, the listener would point to a dead one.
    props.UnBind(Bind<&Scripts::On>(&scripts));
}

void EntityAdd(benchmark::State& state) {
    DataMgr& datas = Scene();
    SpObject record = Record();
    // Starts far above the ids 1 to 200 of the scene, so a new entity doesn't meet an existing
    // one. Each is removed again, so the next run can begin with the same numbers.
    int64_t id = 10000, before = allocations;
    for (auto _ : state) {
        auto core = Make<MonsterCoreData>();
        core->Parse(record, ++id);
        datas.CreateEntityData(core);
        // Removing is needed to keep the scene at 200 entities, but only adding is to be measured,
        // so the clock stops here.
        state.PauseTiming();
        int64_t counted = allocations;
        datas.UnregEntityData(id, false);
        core = nullptr;
        Graveyard::Clear();
        // Takes the removal out of the count by raising the start: if it goes from 130 to 135
        // allocations, before grows by 5 and the difference stays as it was.
        before += allocations - counted;
        state.ResumeTiming();
    }
    Count(state, before);
}

template <bool IsAttack> void Around(benchmark::State& state) {
    auto* hero = static_cast<HeroData*>(Scene().GetEntityData(1));
    size_t found = 0;
    for (auto _ : state) found = IsAttack ? hero->GetAttackList(0, true).size() : hero->GetArounds(0, 2, true).size();
    // Shows how many entities were found, so a search that suddenly finds none isn't taken for a
    // fast one.
    state.counters["found"] = double(found);
}
}
// Both are instances of one template, so they get names of their own. They run in this order on
// the same scene.
BENCHMARK(Walk<true>)->Name("Fight")->Unit(benchmark::kMicrosecond);
BENCHMARK(Walk<false>)->Name("Rest")->Unit(benchmark::kMicrosecond);
BENCHMARK(ReadProp);
BENCHMARK(ReadPlainMap);
BENCHMARK(ParseBound)->Unit(benchmark::kMicrosecond);
BENCHMARK(EntityAdd)->Unit(benchmark::kMicrosecond);
BENCHMARK(Around<true>)->Name("GetAttackList")->Unit(benchmark::kMicrosecond);
BENCHMARK(Around<false>)->Name("GetArounds")->Unit(benchmark::kMicrosecond);
