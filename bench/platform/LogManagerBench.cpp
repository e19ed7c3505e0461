// Writing lines of the log into the file, ten thousand in each write.
#include "platform/LogManager.h"

#include <benchmark/benchmark.h>
#include <time.h>

#include <cstdio>

#include "base/File.h"
#include "engine/system/App.h"

using namespace Orvane;

namespace {
constexpr int LINES = 10000;
const std::string TEXT = "the quick brown fox jumps over the lazy dog", FOLDER = "/tmp/orvane-bench";

void LogLines(benchmark::State& state) {
    // Keeps the console out of the measurement. The paths are set before the log is used and lie
    // inside FOLDER, so removing that folder at the end takes them along.
    Log::isOnConsole = false;
    App::dataPath = App::packagePath = App::persistentPath = FOLDER + "/data";
    auto& log = *LogManager::Instance();
    for (int user = 0; auto _ : state) {
        // The name changes between "1" and "0", so no iteration starts with the name of the one
        // before.
        log.InitLog(std::to_string(++user % 2));
        for (int i = 0; i < LINES; ++i) log.LogCallbackFunc(TEXT, {}, LogKind::Warning);
    }
    // The log has to be shut down before its folder goes.
    log.Destroy();
    RemoveFolder(FOLDER);
    state.SetItemsProcessed(state.iterations() * LINES);
}

void PrintLines(benchmark::State& state) {
    MakeFolders(FOLDER);
    for (auto _ : state) {
        FILE* file = fopen((FOLDER + "/log.txt").c_str(), "a");
        for (int i = 0; i < LINES; ++i) {
            timespec now{};
            clock_gettime(CLOCK_REALTIME, &now);
            tm parts{};
            localtime_r(&now.tv_sec, &parts);
            // tm counts years from 1900 and months from 0. 123456789 nanoseconds are printed as
            // 123 milliseconds.
            fprintf(file, "%04d-%02d-%02d %02d:%02d:%02d,%03d [%s]: %s\n", parts.tm_year + 1900, parts.tm_mon + 1,
                    parts.tm_mday, parts.tm_hour, parts.tm_min, parts.tm_sec, int(now.tv_nsec / 1000000), "WARNING",
                    TEXT.c_str());
        }
        // Closing writes out what is still buffered, so this belongs to the measured time.
        fclose(file);
    }
    RemoveFolder(FOLDER);
    state.SetItemsProcessed(state.iterations() * LINES);
}
}
BENCHMARK(LogLines);
BENCHMARK(PrintLines);
