// A scene with 65,536 objects at distances of 4 units: the camera flies over it, it moves into the next chunk, and the
// chunk file is read.
#include "support/Allocations.h"

#include <benchmark/benchmark.h>

#include <time.h>

#include "context/Whereabouts.h"
#include "core/GlobalConstant.h"
#include "engine/drawing/Camera.h"
#include "engine/objects/TextAsset.h"
#include "engine/system/Waits.h"
#include "net/LoginManager.h"
#include "platform/PerformManager.h"
#include "resources/AssetBundleResLoader.h"
#include "resources/ResourceHelper.h"
#include "resources/StreamManager.h"
#include "resources/VersionMgr.h"
#include "scene/ChunkSystem.h"
#include "support/SceneServices.h"

using namespace Orvane;

namespace {
// Lays out a square grid of stones, writes it as a chunk file and drives the ChunkSystem with it.
// World makes the bytes, Loader hands them out in place of real resources, and Stage sets up the
// managers and the camera. Fly, StepIntoChunk and ReadFile measure the system itself, and the
// functions with Plain in their names do a simple counterpart. All share one Stage, so whoever
// loads the scene also clears it at the end.
constexpr int SIDE = 256;
// MIDDLE is 256 * 4 / 2 = 512, the middle of the grid on both x and z.
constexpr float STEP = 4, MIDDLE = SIDE * STEP / 2;

std::string World() {
    ChunkScene scene;
    scene.name = "Stones";
    // The size is 256 * 4 + 64 = 1088. The extra 64 leaves room for the outermost stones, which
    // stand at 0 and 1020 and reach up to 2.9 beyond that.
    scene.tree = Octree({MIDDLE, 0, MIDDLE}, Vector3(SIDE * STEP + 64), 8);
    for (int i = 0; i < SIDE * SIDE; ++i) {
        ChunkObject piece;
        piece.parent = "map/low/prefab";
        piece.name = "stone";
        piece.prefab = "Model/Scenery/stone.prefab";
        // The remainder counts along x and the quotient along z: i = 257 stands at (4, 0, 4).
        piece.pos = piece.center = Vector3(float(i % SIDE) * STEP, 0, float(i / SIDE) * STEP);
        // Seven sizes in turn, with extents from 0.5 to 0.5 + 6 * 0.4 = 2.9.
        piece.extents = Vector3(0.5f + float(i % 7) * 0.4f);
        piece.lights.resize(1);
        scene.items.push_back(piece);
        // The index into scene.items is passed with 16 bits. The last one is 65,535, so this grid
        // just fits, and a larger SIDE would make indices wrap around.
        scene.tree.AddObject(piece, uint16_t(i));
    }
    return scene.Write();
}

struct Loader : AssetBundleResLoader {
    Asset<TextAsset> file = std::shared_ptr<TextAsset>(Make<TextAsset>(World()));
    // Static, so that Fly can read it without access to the loader object. It is never set back.
    static inline int loads = 0;
    // Answers each path with the same chunk file, but one frame later, so that the caller has to
    // wait as for a real load.
    Task<Asset<Resource>> LoadResourceAsync(std::string, int32_t, Bundle::Kind) override {
        co_await NextFrame();
        co_return file;
    }
    Task<Ref<SceneObject>> LoadGameObjectAsync(std::string, Vector3 position, Quaternion, Transform*) override {
        ++loads;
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
        // The world row points to scene 1, whose name is the one that Enter and ReadFile load.
        add("world", Value::Map({{"1001", Value::Map({{"sceneId", 1}})}}));
        add("scene", Value::Map({{"1", Value::Map({{"sceneName", "Stones"}})}}));
        GlobalContext::eventDispatcher = EventDispatcher::Instance();
        GlobalContext::appMgr = AppMgr::Instance();
        GlobalContext::protoManager = ProtoManager::Instance();
        GlobalContext::performManager = PerformManager::Instance();
        GlobalContext::loginManager = LoginManager::Instance();
        GlobalContext::verMgr = VersionMgr::Instance();
        StartScene();
        ResourceHelper::resLoader = std::make_unique<Loader>();
        GlobalConstant::NEW_SCENE_CHUNK = true;
        Whereabouts::player().ShowHero(true);
        GlobalContext::chunkSystem = ChunkSystem::Instance();
        camera = SceneObject::Create("camera")->AddComponent<Camera>();
        // The component stays off, since the benchmarks need only its transform and its frustum.
        camera->set_enabled(false);
    }
    void Enter() {
        // The loader answers only after the next frame, so frames must run until the task is done.
        // ChangeScene comes after that, when the file has been read.
        auto load = system().LoadSceneConfig("Stones");
        while (!load.IsDone()) Frame::Run();
        system().ChangeScene();
        system().SetChunkLoadParams(&camera->transform(), 10, 2);
    }
};
Stage& stage() {
    // Never deleted, so that no destructor runs at the end of the program, when other static
    // objects may be gone already.
    static auto& stage = *new Stage;
    return stage;
}

// Processor time of this thread, so that other programs don't count.
double Microseconds(auto&& work) {
    auto now = [] {
        timespec time;
        clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
        return double(time.tv_sec) * 1e6 + double(time.tv_nsec) * 1e-3;
    };
    double begin = now();
    work();
    return now() - begin;
}

// Measures one frame at a time.
void Fly(benchmark::State& state) {
    stage().Enter();
    double longest = 0;
    int64_t made = 0;
    float angle = 0;
    for (auto _ : state) {
        // The frame runs before the clock starts, so what the engine does in it isn't counted,
        // only the Loop of the chunk system.
        Frame::Run(1.0 / 30);
        angle += 0.001f;    // 9 units a second
        Vector3 place(MIDDLE + 300 * std::cos(angle), 12, MIDDLE + 300 * std::sin(angle));
        stage().camera->transform().set_position(place);
        // Looks along the circle and slightly down: at angle 0 the camera stands at (812, 12, 512)
        // and looks in the direction (0, -0.3, 1).
        stage().camera->transform().set_rotation(LookRotation({-std::sin(angle), -0.3f, std::cos(angle)}));
        int64_t before = allocations;
        int loads = Loader::loads;
        double time = Microseconds([] { stage().system().Loop(); });
        // Frames in which a load began are left out, because a new object has to allocate anyway.
        if (loads == Loader::loads) made += allocations - before;
        longest = std::max(longest, time);
        state.SetIterationTime(time * 1e-6);
    }
    state.counters["longest us"] = longest;
    // The total since the program started, not just that of this benchmark.
    state.counters["loads"] = Loader::loads;
    state.counters["allocations without loads"] = double(made);
    stage().system().ClearScene();
}

void PlainTest(benchmark::State& state) {
    std::vector<Bounds> boxes;
    for (int i = 0; i < SIDE * SIDE; ++i)
        boxes.push_back({Vector3(float(i % SIDE) * STEP, 0, float(i / SIDE) * STEP), Vector3(1)});
    // Takes the camera where the benchmark before has left it, and tests each box without a tree
    // or chunks.
    auto planes = FrustumPlanes(*stage().camera);
    for (auto _ : state) {
        int inside = 0;
        for (auto& box : boxes) inside += IsInside(planes, box);
        benchmark::DoNotOptimize(inside);
    }
}

// The camera goes to and fro over the border of two chunks while no pass runs.
void StepIntoChunk(benchmark::State& state) {
    stage().Enter();
    // Gives the objects around the camera time to load. No frame runs in the measured loop, so a
    // load that waits for one couldn't finish there.
    for (int i = 0; i < 1000; ++i) {
        Frame::Run(1.0 / 30);
        stage().system().Loop();
    }
    stage().camera->transform().set_rotation({});
    bool isThere = false;
    int64_t before = allocations;
    for (auto _ : state) {
        isThere = !isThere;
        // x changes between 513 and 511, so each iteration crosses the border at 512 once.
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
    // Neighbours in a chunk lie 97 pieces, or 97 * 121 = 11,737 bytes, apart, so that the walk
    // jumps through memory. The largest index is 575 * 97 = 55,775, so no piece comes twice.
    for (size_t i = 0; i < 9 * 64; ++i) chunks[i / 64].push_back(&pieces[i * 97 % pieces.size()]);
    for (auto _ : state)
        for (auto& chunk : chunks)
            for (Piece* piece : chunk) benchmark::DoNotOptimize(piece->isWanted = !piece->isWanted);
}

void ReadFile(benchmark::State& state) {
    double longest = 0, change = 0;
    for (auto _ : state) {
        // What runs within this call counts for the benchmark's time but not for the longest
        // frame, which covers only the frames after it.
        auto load = stage().system().LoadSceneConfig("Stones");
        while (!load.IsDone()) longest = std::max(longest, Microseconds([] { Frame::Run(); }));
        change = std::max(change, Microseconds([] { stage().system().ChangeScene(); }));
        state.PauseTiming();
        // Clearing is kept out of the benchmark's time, yet it still counts for the longest
        // change.
        change = std::max(change, Microseconds([] { stage().system().ClearScene(); }));
        state.ResumeTiming();
    }
    state.counters["longest frame us"] = longest;
    state.counters["longest change us"] = change;
}

void PlainCopy(benchmark::State& state) {
    std::string bytes = World();
    for (auto _ : state) benchmark::DoNotOptimize(std::string(bytes));
    state.counters["KB"] = double(bytes.size()) / 1024;
}

// 3000 steps of 0.001 make 3 radians, a little less than half the circle, so the camera doesn't
// come to the same place twice.
BENCHMARK(Fly)->UseManualTime()->Iterations(3000)->Unit(benchmark::kMicrosecond);
BENCHMARK(PlainTest)->Unit(benchmark::kMicrosecond);
BENCHMARK(StepIntoChunk)->Unit(benchmark::kMicrosecond);
BENCHMARK(PlainWalk)->Unit(benchmark::kMicrosecond);
BENCHMARK(ReadFile)->Unit(benchmark::kMillisecond)->Iterations(20)->UseRealTime();
BENCHMARK(PlainCopy)->Unit(benchmark::kMillisecond);
}
