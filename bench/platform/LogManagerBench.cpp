#include "platform/LogManager.h"

#include <benchmark/benchmark.h>
#include <time.h>

#include <cstdio>

#include "core/GlobalContext.h"
#include "engine/App.h"

using namespace Orvane;

// Lines that wait for the next write.
static void FormatLine(benchmark::State& state) {
    App::dataPath = "/tmp/orvane-bench/data";
    App::persistentPath = App::packagePath = "/tmp/orvane-bench";
    auto& log = *LogManager::Instance();
    log.InitLog("bench");
    std::string text = "the quick brown fox jumps over the lazy dog";
    for (auto _ : state) log.LogCallbackFunc(text, {}, LogKind::Warning);
    state.SetItemsProcessed(state.iterations());
}
BENCHMARK(FormatLine);

static void Snprintf(benchmark::State& state) {
    std::string lines;
    for (auto _ : state) {
        timespec now{};
        clock_gettime(CLOCK_REALTIME, &now);
        tm parts{};
        localtime_r(&now.tv_sec, &parts);
        char line[256];
        int size = snprintf(line, sizeof line, "%04d-%02d-%02d %02d:%02d:%02d,%03d [%s]: %s\n", parts.tm_year + 1900, parts.tm_mon + 1, parts.tm_mday,
                            parts.tm_hour, parts.tm_min, parts.tm_sec, int(now.tv_nsec / 1000000), "WARNING", "the quick brown fox jumps over the lazy dog");
        lines.append(line, size_t(size));
    }
    state.SetItemsProcessed(state.iterations());
}
BENCHMARK(Snprintf);
