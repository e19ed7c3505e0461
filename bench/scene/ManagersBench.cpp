// Time that the scene's managers need in each frame of a large fight, beside the entities themselves: 30 players, 100
// monsters and 50 bullets, and four times as many on four times the ground. All but the bullets walk. Run it in the
// folder that has sample/.
#include "support/Allocations.h"
#include "support/SceneServices.h"

#include <benchmark/benchmark.h>

#include <cmath>
#include <ctime>

#include "base/File.h"
#include "base/Json.h"
#include "context/PlayerInfo.h"
#include "core/TweenManager.h"
#include "data/BaseCoreData.h"
#include "data/HeroData.h"
#include "data/PropData.h"
#include "engine/drawing/Camera.h"
#include "engine/objects/SceneObject.h"
#include "engine/physics/NavMesh.h"
#include "engine/physics/NavMeshData.h"
#include "entities/BaseEntity.h"
#include "flow/FlowManager.h"
#include "net/LoginManager.h"
#include "platform/PerformManager.h"
#include "resources/ResourceHelper.h"
#include "resources/StreamManager.h"
#include "scene/DataMgr.h"

using namespace Orvane;

namespace {
// Builds one scene with a crowd that walks to and fro, and measures single parts of a frame on it.
// Fight sets up the managers, the ground and the hero, Grow adds entities up to the wanted size,
// and Pass runs one whole frame. Each benchmark gets the fight from FightOf and gives a step to
// EachFrame, which runs a Pass outside the clock and then times only the step. The fight is shared
// and can only grow, so the small size has to be measured before the large one.
constexpr int PLAYERS = 30, MONSTERS = 100, BULLETS = 50;
constexpr int32_t BOAR = 101, GORE = 3001, BULLET = 98;
constexpr float SPACING = 4;
constexpr double FRAME = 1 / 60.0;

// The argument added holds further rows by key as JSON. Its default, an empty object, leaves the
// table as it is in the file.
void AddTable(const std::string& name, std::string_view added = "{}") {
    Value rows = Json::Parse(ReadFile("sample/Assets/Res/Config/" + name + ".json").value());
    Value more = Json::Parse(added);
    for (auto& [key, row] : more.map()) rows.Set(key, row);
    StreamManager::Instance()->AddTable(name, FlxValue::Write(rows));
}

struct Fight {
    SceneManager* scene;
    std::vector<BaseEntity*> views;

    Fight() {
        for (auto* name : {"prop_type", "player", "monster", "state_motion_map", "expression_skill", "world", "scene"})
            AddTable(name);
        // The key 98 is BULLET, in this table and the next. The duration of 1e9 is far longer than
        // the run, so that the number of bullets can stay the same.
        AddTable("model", R"({"98": {"modelId": 98, "path": "Effect", "modelPrefabName": "halo.prefab"}})");
        AddTable("frame_bullet", R"({"98": {"pathType": 2, "pathData": "[[0, false], []]", "duration": 1e9}})");
        ResourceHelper::resLoader = std::make_unique<EmptyModels>();
        GlobalContext::loginManager = LoginManager::Instance();
        GlobalContext::performManager = PerformManager::Instance();
        GlobalContext::tweenManager = TweenManager::Instance();
        NavScenery scenery;
        // The triangles 0 1 2 and 0 2 3 make a square from -90 to 90. At four times the size the
        // last entity has n = 719 and stands about 2.24 * 26.8 = 60 from the middle, so it has
        // room to walk.
        scenery.ground = {{{-90, 0, -90}, {-90, 0, 90}, {90, 0, 90}, {90, 0, -90}}, {0, 1, 2, 0, 2, 3}};
        NavMesh::Add(Make<NavMeshData>(NavContent::Read(NavContent::Bake(scenery))));
        auto* eye = SceneObject::Create("eye");
        eye->tag = "MainCamera";
        eye->AddComponent<Camera>()->transform().set_position({0, 20, -150});
        StartScene();
        scene = GlobalContext::sceneManager.get();
        PlayerInfo& login = PlayerInfo::player();
        // The hero has id 1, well below the ids from 100 on that Add gives out.
        login.entityId = 1;
        login.prof = 1;
        scene->DoChangeBefore();
        scene->CreateHero();
        scene->DoChangeAfter();
        GlobalContext::eventDispatcher->Execute(VxEventType::OnChangeAfterEnd, ValueList{});
    }

    // The n-th position on a ground with the same number of entities on each square.
    static Vector3 Place(int n) {
        // A turn of 2.4 radians is close to the golden angle, which spreads the points evenly. The
        // radius is 2.24 * sqrt(n), so each entity has a share of pi * 2.24 * 2.24 = 15.8 of the
        // ground, about SPACING squared.
        float angle = 2.4f * float(n);
        return Vector3(std::cos(angle), 0, std::sin(angle)) * (SPACING * 0.56f * std::sqrt(float(n)));
    }
    template <class Core> void Add(int32_t etype, int64_t configId, int count) {
        for (int i = 0; i < count; ++i) {
            auto core = Make<Core>();
            core->etype = etype;
            core->configID = configId;
            core->prof = 1;
            // The number of views goes on counting over all calls of Add, so ids and places don't
            // repeat: the first entity gets id 100 and place 0.
            core->set_id(100 + int64_t(views.size()));
            core->set_position(Place(int(views.size())));
            // 100 is the first player, which exists by now because Grow adds the players before
            // the bullets.
            if constexpr (std::is_same_v<Core, BulletCoreData>) core->belongID = 100, core->skillID = GORE;
            if constexpr (std::is_same_v<Core, MonsterCoreData>) core->initState = EntityState::Stand;
            int64_t id = scene->CreateEntity(core);
            PropData& props = *scene->GetEntityData(id)->coreProp;
            for (const char* name : {"hpMax", "hp"}) props.SetProp(name, int64_t(1000));
            props.SetProp("speed", 5.0f);
            // The view is asked for only after a frame has run. If there is none, the benchmark
            // stops here, because later steps use the views without a check.
            Frame::Run(FRAME);
            views.push_back(scene->GetEntity(id));
            if (!views.back() || !views.back()->transform()) throw std::runtime_error("somebody has no view");
        }
    }
    void Grow(int64_t times) {
        // Adds whole groups of 30 + 100 + 50 = 180. For times = 4 it needs 720, so three groups
        // join the one that is there from times = 1.
        while (int64_t(views.size()) < times * (PLAYERS + MONSTERS + BULLETS)) {
            Add<PlayerCoreData>(EntityType::PLAYER, 1, PLAYERS);
            Add<MonsterCoreData>(EntityType::MONSTER, BOAR, MONSTERS);
            Add<BulletCoreData>(EntityType::BULLET, BULLET, BULLETS);
        }
        // Orders to walk come every 30 frames, so 200 frames are enough for each walker to get
        // several.
        for (int i = 0; i < 200; ++i) Pass();
        int moving = 0;
        for (BaseEntity* view : views) moving += view->IsStateOn(EntityState::Run);
        // At least 130 entities for each group must be running. Otherwise the numbers would
        // describe a crowd that stands still.
        if (moving < times * (PLAYERS + MONSTERS)) throw std::runtime_error("only " + std::to_string(moving) + " walk");
    }
    void Pass() {    // one frame; the entities walk to and fro
        // The direction changes every 30 frames, or half a second: back in frames 30 to 59, forth
        // in 60 to 89. So the entities stay near their places however long the benchmark runs.
        bool isForth = ++frames / 30 % 2 == 0;
        if (frames % 30 == 0)
            for (BaseEntity* view : views)
                if (view->entityType() != EntityType::BULLET) view->MoveToDir(isForth ? FORWARD : -FORWARD, {}, false);
        Frame::Run(FRAME);
    }
    int frames = 0;
};

Fight& FightOf(int64_t times) {
    static auto& fight = *new Fight;
    fight.Grow(times);
    return fight;
}

double Processor() {    // processor seconds of this thread, so that other programs don't count
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return double(time.tv_sec) + double(time.tv_nsec) * 1e-9;
}

// Between two measured frames the whole engine runs one.
template <class Step> void EachFrame(benchmark::State& state, Fight& fight, Step&& step) {
    // Pass comes before both the counter and the clock are read, so the whole frame appears in
    // neither. The step then repeats its part of the work on entities that have just moved.
    int64_t allocated = 0;
    for (auto _ : state) {
        fight.Pass();
        int64_t before = allocations;
        double begin = Processor();
        step();
        state.SetIterationTime(Processor() - begin);
        allocated += allocations - before;
    }
    // The flag divides the sum by the number of iterations.
    state.counters["allocations"] = benchmark::Counter(double(allocated), benchmark::Counter::kAvgIterations);
}

void AllManagers(benchmark::State& state) {
    Fight& fight = FightOf(state.range(0));
    EachFrame(state, fight, [&] {
        fight.scene->Loop();
        fight.scene->LateLoop();
    });
}
// Makes the same two rounds over the entities without the managers, so the difference to
// AllManagers shows what the managers add.
void EntitiesAlone(benchmark::State& state) {
    Fight& fight = FightOf(state.range(0));
    EachFrame(state, fight, [&] {
        for (BaseEntity* view : fight.views) view->Loop();
        for (BaseEntity* view : fight.views) view->LateLoop();
    });
}

void DataLoop(benchmark::State& state) {
    Fight& fight = FightOf(state.range(0));
    EachFrame(state, fight, [&] { fight.scene->mDataMgr->OnLoop(); });
}
void PlainProjections(benchmark::State& state) {
    Fight& fight = FightOf(state.range(0));
    Camera& camera = *GlobalContext::mainCamera();
    EachFrame(state, fight, [&] {
        for (BaseEntity* view : fight.views)
            benchmark::DoNotOptimize(camera.WorldToScreenPoint(view->data()->coreData->position()));
    });
}

// Every entity looks for others around it 5 times a second.
void LooksAround(benchmark::State& state) {
    Fight& fight = FightOf(state.range(0));
    size_t next = 0, asked = 0, found = 0;
    auto look = [&](size_t count) {
        // The count is added to asked before the loop uses it up.
        for (asked += count; count > 0; --count) {
            // next goes on from frame to frame, so all get their turn: with 180 entities 15 look
            // in each frame, and after 12 frames, a fifth of a second, the round is complete.
            PosData& pos = *fight.views[++next % fight.views.size()]->data()->GetPosData();
            pos.mAsynTime = -1;
            found += pos.GetAroundList(0).size();
        }
    };
    // Gives each list room for all entities beforehand, so that its growth doesn't show up as
    // allocations.
    for (BaseEntity* view : fight.views) view->data()->GetPosData()->mAroundList.reserve(fight.views.size());
    EachFrame(state, fight, [&] { look(fight.views.size() / 12); });
    // The mean number of entities found by one look.
    state.counters["found"] = double(found) / double(asked);
}
void PlainDistances(benchmark::State& state) {
    Fight& fight = FightOf(state.range(0));
    std::vector<Vector3> places;
    // The places are copied once and don't follow the walkers.
    for (BaseEntity* view : fight.views) places.push_back(view->position());
    // Made at full size, so that clear() and push_back below never allocate.
    std::vector<uint32_t> found(places.size());
    size_t next = 0;
    EachFrame(state, fight, [&] {
        // 15 centers against 180 places are 2,700 distances in a frame, and 60 against 720 are
        // 43,200, sixteen times as many.
        for (size_t i = 0; i < places.size() / 12; ++i) {
            const Vector3& center = places[++next % places.size()];
            found.clear();
            for (uint32_t k = 0; k < places.size(); ++k)
                if (Distance(center, places[k]) <= 15) found.push_back(k);
            benchmark::DoNotOptimize(found.data());
        }
    });
}

// The small fight first, since entities are only added.
const bool isRegistered = [] {
    const std::pair<const char*, void (*)(benchmark::State&)> all[] = {
        {"AllManagers", AllManagers},           {"EntitiesAlone", EntitiesAlone}, {"DataLoop", DataLoop},
        {"PlainProjections", PlainProjections}, {"LooksAround", LooksAround},     {"PlainDistances", PlainDistances}};
    // The size is the outer loop because benchmarks run in the order in which they were
    // registered: all of size 1 come before the first of size 4.
    for (int64_t times : {1, 4})
        for (auto& [name, measure] : all)
            benchmark::RegisterBenchmark(name, measure)
                ->Arg(times)
                ->UseManualTime()
                ->Iterations(600)
                ->Unit(benchmark::kMicrosecond);
    // The value isn't used. It only lets the registration run as the initializer of a constant,
    // before main.
    return true;
}();
}
