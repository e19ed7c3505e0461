#pragma once
#include <benchmark/benchmark.h>

#include <atomic>
#include <cerrno>
#include <cstdint>
#include <cstdlib>

// Counts all allocations of a program, on all threads and in libraries, too: every `new` and those of the scripts.
// Included once in each program.
static std::atomic<int64_t> allocations = 0;

extern "C" {
void* __libc_malloc(size_t size);
void* __libc_calloc(size_t count, size_t size);
void* __libc_realloc(void* memory, size_t size);
void* __libc_memalign(size_t alignment, size_t size);

void* malloc(size_t size) noexcept {
    allocations.fetch_add(1, std::memory_order_relaxed);
    return __libc_malloc(size);
}
void* calloc(size_t count, size_t size) noexcept {
    allocations.fetch_add(1, std::memory_order_relaxed);
    return __libc_calloc(count, size);
}
void* realloc(void* memory, size_t size) noexcept {
    allocations.fetch_add(1, std::memory_order_relaxed);
    return __libc_realloc(memory, size);
}
void* aligned_alloc(size_t alignment, size_t size) noexcept {
    allocations.fetch_add(1, std::memory_order_relaxed);
    return __libc_memalign(alignment, size);
}
int posix_memalign(void** memory, size_t alignment, size_t size) noexcept {
    *memory = aligned_alloc(alignment, size);
    return *memory ? 0 : ENOMEM;
}
}

// Measures `work` and its allocations. What it allocates in its first runs, and keeps, doesn't count.
template <class Work> void Measure(benchmark::State& state, Work&& work) {
    for (int i = 0; i < 10; ++i) work();
    int64_t before = allocations;
    for (auto _ : state) work();
    state.counters["allocations"] = double(allocations - before) / double(state.iterations());
}
