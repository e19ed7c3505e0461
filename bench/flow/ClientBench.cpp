// Frames of the whole client with the servers of the sample, in a fight: the hero, Ilsa and 128 boars around them. Run
// it in the folder that has sample/. Plain: the engine alone moves and draws the same figures while the services rest.
#include <benchmark/benchmark.h>

#include <algorithm>
#include <cstdlib>
#include <ctime>
#include <filesystem>
#include <thread>

#include "base/Clock.h"
#include "base/File.h"
#include "base/Json.h"
#include "context/GlobalContext.h"
#include "data/EntityData.h"
#include "engine/bundles/Bundle.h"
#include "engine/drawing/Graphics.h"
#include "engine/objects/Frame.h"
#include "engine/objects/SceneObject.h"
#include "engine/objects/Scenes.h"
#include "engine/system/App.h"
#include "pack/PackageWriter.h"
#include "scene/DataMgr.h"
#include "scene/SceneManager.h"
#include "scriptapi/ClientTypes.h"
#include "server/SampleServers.h"

using namespace Orvane;

namespace {
constexpr int BOARS = 128;
constexpr double FRAME = 1 / 60.0;

// A copy of the sample whose first map has more boars, in rows around the place where the hero appears.
std::string CrowdedSample() {
    std::string folder = JoinPath(App::temporaryPath, "sample");
    std::filesystem::remove_all(folder);
    std::filesystem::create_directories(folder);
    std::filesystem::copy("sample", folder, std::filesystem::copy_options::recursive);
    std::string place = JoinPath(folder, "Assets/Res/Config/distributestream/1001.json");
    Value rows = Json::Parse(ReadFile(place).value());
    Value boars = Value::Map();
    for (int i = 0; i < BOARS; ++i) {
        Value spot = Value::List({float(i % 13) * 1.5f - 9, 0, float(i / 13) * 1.5f - 5});
        boars.Set(std::to_string(i + 1), Value::Map({{"id", i + 1},
                                                     {"configId", 101},
                                                     {"groupId", 1},
                                                     {"spawnPos", spot},
                                                     {"spawnRot", Value::List({0, 180, 0})},
                                                     {"spawnOnStart", true},
                                                     {"patrolPathId", 0},
                                                     {"clientOnly", false}}));
    }
    rows.Set("monster", boars);
    WriteFile(place, Json::Write(rows));
    return folder;
}

double Processor() {    // seconds that this thread has worked
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return double(time.tv_sec) + double(time.tv_nsec) * 1e-9;
}

// One frame, 60 in a second, since the servers run by the real time. Returns how long it worked.
double Pass() {
    double start = Clock::Stopwatch(), begin = Processor();
    Frame::Run();
    double worked = Processor() - begin;
    std::this_thread::sleep_for(std::chrono::duration<double>(FRAME - (Clock::Stopwatch() - start)));
    return worked;
}

size_t Figures() {
    SceneManager* scene = GlobalContext::sceneManager.get();
    return scene && scene->mDataMgr ? scene->mDataMgr->mEntityDatas.size() : 0;
}

// The driver accepts all calls and draws nothing.
void StartFight() {
    static bool isStarted = false;
    if (std::exchange(isStarted, true)) return;
    setenv("GALLIUM_NOOP", "1", 1);
    setenv("GALLIUM_THREAD", "0", 1);
    App::Start({"game"});
    App::packagePath = JoinPath(App::temporaryPath, "package");
    App::persistentPath = JoinPath(App::temporaryPath, "data");
    RemoveFolder(App::persistentPath);
    AddClientTypes();
    std::string sample = CrowdedSample();
    PackageWriter(sample, App::packagePath).Write();
    new SampleServers(sample, App::packagePath);
    Graphics::Start(Output::Headless, "");
    Bundle::LoadFile(JoinPath(App::packagePath, "builtin.bundle"));
    Scenes::Load("loading");
    double end = Clock::Stopwatch() + 120;
    while (Figures() < BOARS) {
        if (Clock::Stopwatch() > end) throw std::runtime_error("only " + std::to_string(Figures()) + " have come");
        Pass();
    }
    for (int i = 0; i < 600; ++i) Pass();
}

template <bool IsWhole> void Fight(benchmark::State& state) {
    StartFight();
    static Ref<SceneObject> managers = SceneObject::Find("Managers");
    managers->SetActive(IsWhole);
    size_t figures = 0, inView = 0;
    std::vector<double> times;
    for (auto _ : state) {
        times.push_back(Pass());
        state.SetIterationTime(times.back());
        figures += Figures();
        for (auto& [id, data] : GlobalContext::sceneManager->mDataMgr->mEntityDatas) inView += data->isInView;
    }
    std::sort(times.begin(), times.end());
    state.counters["quarter"] = times[times.size() / 4];    // seconds: a quarter of the frames took less
    state.counters["figures"] = benchmark::Counter(double(figures), benchmark::Counter::kAvgIterations);
    state.counters["in view"] = benchmark::Counter(double(inView), benchmark::Counter::kAvgIterations);
}
}
BENCHMARK(Fight<true>)->Name("WholeClient")->UseManualTime()->Iterations(1200)->Unit(benchmark::kMicrosecond);
BENCHMARK(Fight<false>)->Name("EngineAlone")->UseManualTime()->Iterations(300)->Unit(benchmark::kMicrosecond);
