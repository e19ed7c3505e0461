#include <benchmark/benchmark.h>

#include <set>
#include <thread>

#include "base/Clock.h"
#include "base/File.h"
#include "context/EventDispatcher.h"
#include "context/GlobalContext.h"
#include "engine/App.h"
#include "engine/Bundle.h"
#include "engine/Frame.h"
#include "engine/Graphics.h"
#include "engine/Scenes.h"
#include "flow/ClientTypes.h"
#include "resources/PackageWriter.h"
#include "server/SampleServers.h"

using namespace Orvane;

namespace {
// Hears which chains are done.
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

// Frames without a pause until the chain is done. A player's client draws 30 of them in a second.
void RunUntilDone(benchmark::State& state, Ear& ear, const std::string& name, const std::string& chain) {
    double begin = Clock::Stopwatch(), longest = 0;
    int frames = 0;
    for (; !ear.done.contains(chain); ++frames) {
        double start = Clock::Stopwatch();
        Frame::Run();
        longest = std::max(longest, Clock::Stopwatch() - start);
        ear.Listen();
        std::this_thread::yield();    // to the servers
    }
    state.counters[name + " ms"] = (Clock::Stopwatch() - begin) * 1000;
    state.counters[name + " frames"] = frames;
    state.counters[name + " longest frame ms"] = longest * 1000;
}

// The sample, from its first scene to the running scripts, then to the player in the valley.
void Start(benchmark::State& state) {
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
