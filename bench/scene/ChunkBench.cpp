// A world of 65,536 pieces of scenery, each 4 metres from the next: the camera flies over it, it steps into the next chunk,
// and its file is read.
#include "../support/Allocations.h"

#include <benchmark/benchmark.h>

#include <cstring>

#include "../support/SceneServices.h"
#include "base/Clock.h"
#include "core/GlobalConstant.h"
#include "engine/Camera.h"
#include "engine/TextAsset.h"
#include "engine/Waits.h"
#include "flow/FlowManager.h"
#include "net/LoginManager.h"
#include "platform/PerformManager.h"
#include "resources/AssetBundleResLoader.h"
#include "resources/ResourceHelper.h"
#include "resources/StreamManager.h"
#include "resources/VersionMgr.h"
#include "scene/ChunkSystem.h"

using namespace Orvane;

namespace {
constexpr int SIDE = 256;
constexpr float STEP = 4, MIDDLE = SIDE * STEP / 2;

// `hasTemplates` is off: there is nothing to load, and nothing that loads is measured.
std::string World(const std::string& name, bool hasTemplates) {
    ChunkScene scene;
    scene.name = name;
    scene.tree = Octree({MIDDLE, 0, MIDDLE}, Vector3(SIDE * STEP + 64), 8);
    for (int i = 0; i < SIDE * SIDE; ++i) {
        ChunkObject piece;
        piece.parent = "map/low/prefab";
        piece.name = "stone";
        if (hasTemplates) piece.prefab = "Model/Scenery/stone.prefab";
        piece.pos = piece.center = Vector3(float(i % SIDE) * STEP, 0, float(i / SIDE) * STEP);
        piece.extents = Vector3(0.5f + float(i % 7) * 0.4f);
        piece.lights.resize(1);
        scene.items.push_back(piece);
        scene.tree.AddObject(piece, uint16_t(i));
    }
    return scene.Write();
}

struct Loader : AssetBundleResLoader {
    std::map<std::string, Asset<TextAsset>> files;
    Task<Asset<Resource>> LoadResourceAsync(std::string path, int32_t, Bundle::Kind) override {
        co_await NextFrame();
        co_return files[path];
    }
    Task<Ref<SceneObject>> LoadGameObjectAsync(std::string, Vector3 position, Quaternion, Transform*) override {
        co_await NextFrame();
        SceneObject* made = SceneObject::Create("stone");
        made->transform.set_position(position);
        co_return made;
    }
    bool Release(const std::string&) override { return true; }
};

struct Stage {
    Camera* camera = nullptr;
    ChunkSystem& system() { return *ChunkSystem::Instance(); }

    Stage() {
        auto add = [](const char* name, const Value& rows) {
            StreamManager::Instance()->AddTable(name, FlxValue::Write(rows));
        };
        add("world", Value::Map({{"1001", Value::Map({{"sceneId", 1}})}}));
        add("scene", Value::Map({{"1", Value::Map({{"sceneName", "Stones"}})}}));
        GlobalContext::performManager = PerformManager::Instance();
        GlobalContext::flowManager = FlowManager::Instance();
        GlobalContext::loginManager = LoginManager::Instance();
        GlobalContext::verMgr = VersionMgr::Instance();
        StartScene();
        auto loader = std::make_unique<Loader>();
        for (bool hasTemplates : {false, true}) {
            std::string name = hasTemplates ? "Stones" : "Shapes";
            loader->files["Config/scene/" + name + ".bytes"] =
                std::shared_ptr<TextAsset>(Make<TextAsset>(World(name, hasTemplates)));
        }
        ResourceHelper::resLoader = std::move(loader);
        GlobalConstant::NEW_SCENE_CHUNK = true;
        GlobalContext::flowManager->set_isHeroShow(true);
        GlobalContext::chunkSystem = ChunkSystem::Instance();
        camera = SceneObject::Create("camera")->AddComponent<Camera>();
        camera->set_enabled(false);
    }
    void Enter(const std::string& name) {
        auto load = system().LoadSceneConfig(name);
        while (!load.IsDone()) Frame::Run();
        system().ChangeScene();
        system().SetChunkLoadParams(&camera->transform(), 10, 2);
    }
};
Stage& stage() {
    static auto& stage = *new Stage;
    return stage;
}

double Microseconds(auto&& work) {
    double begin = Clock::Stopwatch();
    work();
    return (Clock::Stopwatch() - begin) * 1e6;
}

// Each time one frame; the camera is quick enough for a new pass every 0.1 seconds.
void Fly(benchmark::State& state) {
    bool hasTemplates = state.range(0) != 0;
    stage().Enter(hasTemplates ? "Stones" : "Shapes");
    double longest = 0;
    int64_t made = 0;
    float angle = 0;
    for (auto _ : state) {
        Frame::Run(1.0 / 30);
        angle += 0.003f;
        Vector3 place(MIDDLE + 300 * std::cos(angle), 12, MIDDLE + 300 * std::sin(angle));
        stage().camera->transform().set_position(place);
        stage().camera->transform().set_rotation(LookRotation({-std::sin(angle), -0.3f, std::cos(angle)}));
        int64_t before = allocations;
        double time = Microseconds([] { stage().system().Loop(); });
        made += allocations - before;
        longest = std::max(longest, time);
        state.SetIterationTime(time * 1e-6);
    }
    state.counters["longest us"] = longest;
    state.counters["allocations"] = double(made);
    stage().system().ClearScene();
}

void PlainTest(benchmark::State& state) {
    std::vector<Bounds> boxes;
    for (int i = 0; i < SIDE * SIDE; ++i)
        boxes.push_back({Vector3(float(i % SIDE) * STEP, 0, float(i / SIDE) * STEP), Vector3(1)});
    auto planes = FrustumPlanes(*stage().camera);
    for (auto _ : state) {
        int inside = 0;
        for (auto& box : boxes) inside += IsInside(planes, box);
        benchmark::DoNotOptimize(inside);
    }
}

// The camera goes to and fro over the border of two chunks while no pass runs.
void StepIntoChunk(benchmark::State& state) {
    stage().Enter("Shapes");
    for (int i = 0; i < 1000; ++i) {
        Frame::Run(1.0 / 30);
        stage().system().Loop();
    }
    bool isThere = false;
    int64_t before = allocations;
    for (auto _ : state) {
        isThere = !isThere;
        stage().camera->transform().set_position({MIDDLE + (isThere ? 1.0f : -1.0f), 12, MIDDLE + 16});
        stage().system().Loop();
    }
    state.counters["allocations"] = double(allocations - before) / double(state.iterations());
    stage().system().ClearScene();
}

void PlainWalk(benchmark::State& state) {
    struct Piece {
        bool isWanted = false;
        char rest[120];
    };
    std::vector<Piece> pieces(SIDE * SIDE);
    std::vector<std::vector<Piece*>> chunks(9);
    for (size_t i = 0; i < 9 * 64; ++i) chunks[i / 64].push_back(&pieces[i * 97 % pieces.size()]);
    for (auto _ : state)
        for (auto& chunk : chunks)
            for (Piece* piece : chunk) benchmark::DoNotOptimize(piece->isWanted = !piece->isWanted);
}

void ReadFile(benchmark::State& state) {
    double longest = 0, change = 0;
    for (auto _ : state) {
        auto load = stage().system().LoadSceneConfig("Stones");
        while (!load.IsDone()) longest = std::max(longest, Microseconds([] { Frame::Run(); }));
        change = std::max(change, Microseconds([] { stage().system().ChangeScene(); }));
        state.PauseTiming();
        change = std::max(change, Microseconds([] { stage().system().ClearScene(); }));
        state.ResumeTiming();
    }
    state.counters["longest frame us"] = longest;
    state.counters["longest change us"] = change;
}

void PlainCopy(benchmark::State& state) {
    std::string bytes = World("Stones", true);
    for (auto _ : state) benchmark::DoNotOptimize(std::string(bytes));
    state.counters["KB"] = double(bytes.size()) / 1024;
}

BENCHMARK(Fly)->Arg(0)->Arg(1)->UseManualTime()->Iterations(3000)->Unit(benchmark::kMicrosecond);
BENCHMARK(PlainTest)->Unit(benchmark::kMicrosecond);
BENCHMARK(StepIntoChunk)->Unit(benchmark::kMicrosecond);
BENCHMARK(PlainWalk)->Unit(benchmark::kMicrosecond);
BENCHMARK(ReadFile)->Unit(benchmark::kMillisecond)->Iterations(20)->UseRealTime();
BENCHMARK(PlainCopy)->Unit(benchmark::kMillisecond);
}
