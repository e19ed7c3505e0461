#include <benchmark/benchmark.h>
#include <time.h>
#include <unistd.h>

#include <future>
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
#include "engine/sound/AudioDevice.h"
#include "engine/system/App.h"
#include "pack/PackageWriter.h"
#include "scriptapi/ClientTypes.h"
#include "server/SampleServers.h"
#include "support/LongFrames.h"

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

// Frames while the condition holds, 30 in a second as a player's client draws them. "work" is the main thread's.
template <class F> void RunWhile(benchmark::State& state, const std::string& name, F&& goesOn) {
    double begin = Clock::Stopwatch();
    LongFrames frames;
    while (goesOn()) {
        double start = Clock::Stopwatch();
        frames.Run();
        std::this_thread::sleep_for(std::chrono::duration<double>(1.0 / 30 - (Clock::Stopwatch() - start)));
    }
    state.counters[name + " ms"] = (Clock::Stopwatch() - begin) * 1000;
    state.counters[name + " work ms"] = frames.sum * 1000;
    state.counters[name + " frames"] = frames.frames;
    state.counters[name + " longest frame ms"] = frames.longest * 1000;
    state.counters[name + " long frames"] = frames.count;
}

// The sample, from its first scene to the running scripts, then to the player in the valley, who plays there for
// PLAY_SECONDS. GALLIUM_NOOP=1 GALLIUM_THREAD=0 leaves out what a graphics card would do.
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
    auto sound = std::async(std::launch::async, AudioDevice::IsOn);
    for (auto _ : state) {
        Graphics::Start(Output::Headless, "");
        Bundle::LoadFile(JoinPath(App::packagePath, "builtin.bundle"));
        Scenes::Load("loading");
        auto isMissing = [&](const char* chain) {
            ear.Listen();
            return !ear.done.contains(chain);
        };
        RunWhile(state, "start", [&] { return isMissing("InitLoad"); });
        RunWhile(state, "login", [&] { return isMissing("EnterGame"); });
        RunWhile(state, "scene", [&] { return isMissing("StartChangeSceneFlow"); });
        const char* seconds = getenv("PLAY_SECONDS");
        double end = Clock::Stopwatch() + (seconds ? atof(seconds) : 10);
        RunWhile(state, "play", [&] { return Clock::Stopwatch() < end; });
    }
    Frame::Quit();
}
}

BENCHMARK(Start)->Iterations(1)->Unit(benchmark::kMillisecond);
