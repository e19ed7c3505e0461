#include <benchmark/benchmark.h>
#include <time.h>
#include <unistd.h>

#include <set>
#include <sstream>
#include <thread>

#include "base/Clock.h"
#include "base/File.h"
#include "context/EventDispatcher.h"
#include "context/GlobalContext.h"
#include "engine/bundles/Bundle.h"
#include "engine/drawing/Graphics.h"
#include "engine/objects/Frame.h"
#include "engine/objects/Scenes.h"
#include "engine/system/App.h"
#include "pack/PackageWriter.h"
#include "scriptapi/ClientTypes.h"
#include "server/SampleServers.h"

using namespace Orvane;

namespace {
// Collects the names of finished chains.
struct Ear : Living {
    std::set<std::string> done;
    bool isListening = false;
    void OnDone(int64_t, const std::string& name) { done.insert(name); }
    void Listen() {
        if (isListening || !GlobalContext::eventDispatcher) return;
        GlobalContext::eventDispatcher->Register(VxEventType::OnFlowNodeDone, Bind<&Ear::OnDone>(this));
        isListening = true;
    }
};

// Seconds since the program was started, in steps of 0.01: it is loaded and linked before main().
double ProcessAge() {
    std::string stat = ReadFile("/proc/self/stat").value_or("");
    std::istringstream fields(stat.substr(stat.rfind(')') + 1));
    std::string field;
    for (int i = 3; i <= 22; ++i) fields >> field;    // the 22nd is its begin, in ticks since the system's
    timespec now;
    clock_gettime(CLOCK_BOOTTIME, &now);
    return double(now.tv_sec) + double(now.tv_nsec) * 1e-9 - std::stod(field) / double(sysconf(_SC_CLK_TCK));
}

// Frames until the chain is done, 30 in a second as a player's client draws them. "work" is the time without the pauses.
void RunUntilDone(benchmark::State& state, Ear& ear, const std::string& name, const std::string& chain) {
    double begin = Clock::Stopwatch(), longest = 0, work = 0;
    int frames = 0;
    for (; !ear.done.contains(chain); ++frames) {
        double start = Clock::Stopwatch();
        Frame::Run();
        double passed = Clock::Stopwatch() - start;
        longest = std::max(longest, passed);
        work += passed;
        ear.Listen();
        std::this_thread::sleep_for(std::chrono::duration<double>(1.0 / 30 - passed));
    }
    state.counters[name + " ms"] = (Clock::Stopwatch() - begin) * 1000;
    state.counters[name + " work ms"] = work * 1000;
    state.counters[name + " frames"] = frames;
    state.counters[name + " longest frame ms"] = longest * 1000;
}

// The sample, from its first scene to the running scripts, then to the player in the valley.
void Start(benchmark::State& state) {
    state.counters["process ms"] = ProcessAge() * 1000;
    App::Start({"game"});
    App::packagePath = JoinPath(App::temporaryPath, "package");
    App::persistentPath = JoinPath(App::temporaryPath, "data");
    RemoveFolder(App::persistentPath);
    AddClientTypes();
    PackageWriter("sample", App::packagePath).Write();
    SampleServers servers("sample", App::packagePath);
    Ear ear;
    for (auto _ : state) {
        Graphics::Start(Output::Headless, "");
        Bundle::LoadFile(JoinPath(App::packagePath, "builtin.bundle"));
        Scenes::Load("loading");
        RunUntilDone(state, ear, "start", "InitLoad");
        RunUntilDone(state, ear, "login", "EnterGame");
        RunUntilDone(state, ear, "scene", "StartChangeSceneFlow");
    }
    Frame::Quit();
}
}

BENCHMARK(Start)->Iterations(1)->Unit(benchmark::kMillisecond);
