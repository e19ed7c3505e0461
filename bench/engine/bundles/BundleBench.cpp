// The longest frame while a model is loaded for several, of whom one asks in each frame. Plain: the load without
// waiting.
#include <benchmark/benchmark.h>
#include <time.h>

#include <algorithm>
#include <filesystem>
#include <thread>

#include "base/File.h"
#include "base/Json.h"
#include "engine/bundles/Bundle.h"
#include "engine/bundles/BundleFile.h"
#include "engine/bundles/Template.h"
#include "engine/objects/Frame.h"

using namespace Orvane;

namespace {
constexpr int CORNERS = 3000;

// Writes a bundle with two assets, where the model names the mesh by its path, so loading the
// model involves the mesh too. Each call writes to the same path again.
std::string Pack() {
    Value vertices = Value::List(), indices = Value::List();
    for (int i = 0; i < CORNERS; ++i) {
        Value corner = Value::List();
        // The remainders give varied corners without random numbers: corner 10 lies at 0.3, 1.0,
        // 0.
        for (float part : {float(i % 7) * 0.1f, float(i % 19) * 0.1f, float(i % 5) * 0.1f}) corner.Add(part);
        vertices.Add(corner);
        indices.Add(i);
    }
    Value triangles = Value::List();
    triangles.Add(indices);
    std::string mesh = Json::Write(Value::Map({{"vertices", vertices}, {"triangles", triangles}}));
    std::string path = std::filesystem::temp_directory_path() / "bundlebench.bundle";
    std::string model = R"({"MeshRenderer": {"mesh": "Assets/body.mesh"}})";
    WriteFile(path,
              BundleFile::Write({{{"Assets/model.prefab", {}, {}}, model}, {{"Assets/body.mesh", {}, {}}, mesh}}));
    return path;
}

// Processor time of the calling thread only: sleeping and the work of other threads don't count.
double Work() {    // seconds of the main thread
    timespec now{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &now);
    return double(now.tv_sec) + double(now.tv_nsec) * 1e-9;
}

void LoadForSeveral(benchmark::State& state) {
    std::string path = Pack();
    for (auto _ : state) {
        Bundle* bundle = Bundle::LoadFile(path);
        std::vector<Task<Asset<Template>>> loads;
        double longest = 0;
        // Each pass is one frame with one more request. The test comes last because all_of is true
        // for an empty list, which would end the loop before the first request.
        do {
            double begin = Work();
            loads.push_back(bundle->LoadAsync<Template>("Assets/model.prefab"));
            Frame::Run(0.01);
            // Taken before the pause, so that the frame consists of the request and Frame::Run
            // alone.
            longest = std::max(longest, Work() - begin);
            std::this_thread::sleep_for(std::chrono::microseconds(100));
        } while (!std::ranges::all_of(loads, [](auto& load) { return load.IsDone(); }));
        // The longest frame counts as the time of the iteration, which is why the benchmark is
        // registered with UseManualTime.
        state.SetIterationTime(longest);
        // Unloading and the frame after it come once the time is set, so cleaning up is not part
        // of the result.
        bundle->Unload(true);
        Frame::Run(0.01);
    }
}
void LoadWithoutWaiting(benchmark::State& state) {
    std::string path = Pack();
    for (auto _ : state) {
        Bundle* bundle = Bundle::LoadFile(path);
        // The clock starts after LoadFile, as in LoadForSeveral, so opening the bundle is not
        // measured in either.
        double begin = Work();
        bundle->Load<Template>("Assets/model.prefab");
        state.SetIterationTime(Work() - begin);
        bundle->Unload(true);
        Frame::Run(0.01);
    }
}
}

BENCHMARK(LoadForSeveral)->UseManualTime()->Unit(benchmark::kMicrosecond);
BENCHMARK(LoadWithoutWaiting)->UseManualTime()->Unit(benchmark::kMicrosecond);
