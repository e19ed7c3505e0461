// 1,000 standing entities in each frame.
#include "support/Allocations.h"
#include "support/SceneServices.h"

#include <benchmark/benchmark.h>

#include "data/BaseCoreData.h"
#include "data/FightKinds.h"
#include "data/HeroData.h"
#include "entities/BaseEntity.h"
#include "entities/PlayerSM.h"
#include "entities/StateParam.h"
#include "scene/DataMgr.h"

using namespace Orvane;

namespace {
// PerEntity multiplies the iterations by this number, so each list measured here must hold exactly
// COUNT elements or "per entity" is wrong.
constexpr int COUNT = 1000;

struct Stander : BaseEntity {
    void GenEntityConfig() override {
        // The literal map is written and parsed again, so the entity reads its config from the
        // serialized form and no config table is needed.
        mConfigData.config = FlxValue::Parse(FlxValue::Write(Value::Map({{"modelId", 1}}))).AsMap();
    }
};

// Standers() and StateMachines both call this, since a filter can run either one alone.
// std::exchange returns the old value, so only the first call starts the scene.
void StartEntities() {
    static bool isStarted = false;
    if (!std::exchange(isStarted, true)) StartSceneWithModels();
}

// Builds the entities on the first call and returns the same list afterwards. The vector is made
// with new and never deleted, so no entity is destroyed when the program exits.
std::vector<std::shared_ptr<BaseEntity>>& Standers() {
    static auto& standers = []() -> auto& {
        StartEntities();
        auto& list = *new std::vector<std::shared_ptr<BaseEntity>>;
        DataMgr& datas = *GlobalContext::sceneManager->mDataMgr;
        for (int i = 0; i < COUNT; ++i) {
            auto core = Make<NpcCoreData>();
            core->etype = EntityType::NPC;
            // Ids run from 1 to 1,000, while i starts at 0.
            core->set_id(i + 1);
            core->set_position({float(i), 0, 0});
            datas.CreateEntityData(core)->isInView = true;
            // The pointer is copied out of mRegDatas before RegEntityData is called for the id.
            // The result of Find is dereferenced without a test, so CreateEntityData must come
            // first.
            auto data = *datas.mRegDatas.Find(i + 1);
            datas.RegEntityData(i + 1);
            auto entity = Make<Stander>();
            entity->set_id(i + 1);
            entity->InitData(data);
            entity->Init();
            // Without a model the loops would measure less work than intended, so the setup stops
            // here instead of giving a wrong figure.
            if (!entity->transform()) throw std::runtime_error("the entity has no model");
            list.push_back(entity);
        }
        return list;
    }
    ();
    return standers;
}

// "allocations" is the total of the run, not a mean. "per entity" is a rate turned upside down, so
// it gives seconds: 500 iterations are 500,000 entities, and if they take 0.05 s the counter shows
// 100 ns. The caller must read "before" after its setup.
void PerEntity(benchmark::State& state, int64_t before) {
    state.counters["allocations"] = double(allocations - before);
    state.counters["per entity"] = benchmark::Counter(double(state.iterations()) * COUNT,
                                                      benchmark::Counter::kIsRate | benchmark::Counter::kInvert);
}

void EntityLoop(benchmark::State& state) {
    // Fetched before the allocations are read, so that building the entities on the first call
    // isn't counted.
    auto& standers = Standers();
    int64_t before = allocations;
    for (auto _ : state)
        for (auto& entity : standers) entity->Loop();
    PerEntity(state, before);
}
// Measures LateLoop() on the same entities that EntityLoop uses. With a filter it can run without
// any Loop() before it.
void EntityName(benchmark::State& state) {
    auto& standers = Standers();
    int64_t before = allocations;
    for (auto _ : state)
        for (auto& entity : standers) entity->LateLoop();
    PerEntity(state, before);
}

// The least an entity could be: one virtual call for PlainCalls, and for PlainMembers a few fields
// to test and set.
struct Plain {
    virtual ~Plain() = default;
    virtual void Loop() {}
    int64_t jumpId = 0;
    bool isInView = true, isShown = false;
};
std::vector<std::unique_ptr<Plain>> Plains() {
    std::vector<std::unique_ptr<Plain>> plains(COUNT);
    // Each object has its own allocation, so the loops follow a pointer per element, as they do
    // with the entities.
    for (auto& plain : plains) plain = std::make_unique<Plain>();
    return plains;
}
void PlainCalls(benchmark::State& state) {
    auto plains = Plains();
    int64_t before = allocations;
    for (auto _ : state)
        for (auto& plain : plains) {
            // The compiler must assume that the pointer has changed, so it can't resolve the
            // virtual call in advance and drop the empty Loop().
            benchmark::DoNotOptimize(plain);
            plain->Loop();
        }
    PerEntity(state, before);
}
void PlainMembers(benchmark::State& state) {
    auto plains = Plains();
    int64_t before = allocations;
    for (auto _ : state)
        for (auto& plain : plains) {
            // With the default values both tests are evaluated and the result is true.
            plain->isShown = plain->isInView && plain->jumpId == 0;
            // Makes the object count as read and changed, so the store stays and the fields are
            // loaded again in the next pass.
            benchmark::DoNotOptimize(*plain);
        }
    PerEntity(state, before);
}

// Standing players. Their hp are set in each frame, so all transitions of the state are tried.
void StateMachines(benchmark::State& state) {
    StartEntities();
    // The library may call this function several times to find the number of iterations; the
    // static list lets all these calls share one set of machines.
    static auto& machines = []() -> auto& {
        auto& list = *new std::vector<std::shared_ptr<VxState>>;
        for (int i = 0; i < COUNT; ++i) {
            list.push_back(Make<PlayerSM>());
            list.back()->Create();
            list.back()->SetCurState(EntityState::Stand);
            // The three checks answer false, so none of them can take a machine out of Stand.
            for (int32_t check :
                 {StateParam::PARAM_CHECK_DIE, StateParam::PARAM_CHECK_STUN, StateParam::PARAM_CHECK_FROZEN})
                list.back()->SetParamValue(check, FuncParamHandler([] { return false; }));
        }
        return list;
    }
    ();
    int64_t before = allocations;
    for (auto _ : state)
        for (auto& machine : machines) {
            machine->SetParamValue(StateParam::PARAM_HP, int64_t(100));
            machine->Loop();
        }
    // A machine that had left Stand would be trying other transitions, and the time would mean
    // something else. One is enough to test, since all are set up and driven alike.
    if (machines[0]->GetCurState() != EntityState::Stand) throw std::runtime_error("it doesn't stand any more");
    PerEntity(state, before);
}
void PlainIfs(benchmark::State& state) {    // the same tests as plain conditions
    struct Params {
        bool collect = false, jump = false, medit = false, dance = false, emoji = false, move = false, noMove = false,
             show = false, throne = false, rigidity = false, slight = false, roll = false, attack = false,
             isFloat = false, fly = false;
        int64_t hp = 0;
        // "stun" and "frozen" are copies of "die", so each is called through its own
        // std::function.
        std::function<bool()> die = [] { return false; }, stun = die, frozen = die;
        int32_t current = 1;
        // The first condition that holds wins, so the order is the priority: with both jump and
        // move set the result is 20, not 2. In this benchmark no flag is set, so all tests fail
        // and "current" comes back.
        int32_t Next() const {
            if (collect) return 17;
            if (jump) return 20;
            if (medit) return 18;
            if (dance) return 21;
            if (emoji) return 19;
            // With hp at 100 the first half is false and die() isn't called; of the three
            // functions only stun() and frozen() run.
            if (hp <= 0 && die()) return 10;
            if (move && !noMove) return 2;
            if (show) return 15;
            if (throne) return 22;
            if (rigidity && !move) return 4;
            if (slight && !move) return 5;
            if (roll) return 13;
            if (attack) return 3;
            if (isFloat) return 6;
            if (fly) return 7;
            if (stun()) return 11;
            if (frozen()) return 12;
            return current;
        }
    };
    std::vector<Params> machines(COUNT);
    int64_t before = allocations;
    for (auto _ : state)
        for (auto& machine : machines) {
            machine.hp = 100;
            // Without this the compiler could see that the flags never change and replace Next()
            // by its result.
            benchmark::DoNotOptimize(machine);
            machine.current = machine.Next();
        }
    PerEntity(state, before);
}
}
// Benchmarks run in the order of registration, so each one of the entities is followed by its
// plain counterpart.
BENCHMARK(EntityLoop);
BENCHMARK(PlainCalls);
BENCHMARK(EntityName);
BENCHMARK(PlainMembers);
BENCHMARK(StateMachines);
BENCHMARK(PlainIfs);
