/*
 * Compares the MD5 of a file, read through CommonHelper, with OpenSSL's digest of equally many
 * bytes in memory. The difference is the cost of reading. Both report bytes per second.
 */
#include <benchmark/benchmark.h>
#include <openssl/evp.h>
#include <unistd.h>

#include <filesystem>

#include "base/File.h"
#include "core/CommonHelper.h"

using namespace Orvane;

namespace {
// A file of 64 MB, as large as a big bundle.
struct Bundle {
    // The process id keeps two runs at the same time from writing and removing each other's file.
    std::string path = std::filesystem::temp_directory_path() / ("md5bench-" + std::to_string(getpid()));
    // 64 << 20 is 67108864 bytes. The file lives as long as the Bundle does.
    Bundle() { WriteFile(path, std::string(64 << 20, 'x')); }
    ~Bundle() { RemoveFile(path); }
};

void FileMd5(benchmark::State& state) {
    Bundle bundle;
    for (auto _ : state) benchmark::DoNotOptimize(CommonHelper::GetFileMD5(bundle.path));
    state.SetBytesProcessed(state.iterations() * (64 << 20));
}

void PlainMd5(benchmark::State& state) {    // of what is in memory already
    std::string content(64 << 20, 'x');
    uint8_t digest[16];
    for (auto _ : state) EVP_Digest(content.data(), content.size(), digest, nullptr, EVP_md5(), nullptr);
    state.SetBytesProcessed(state.iterations() * (64 << 20));
}
}

BENCHMARK(FileMd5);
BENCHMARK(PlainMd5);
