#pragma once
#include <cstdint>
#include <cstdlib>
#include <new>

// Counts what a program allocates. One include per program.
static int64_t allocations = 0;

void* operator new(size_t size) {
    ++allocations;
    return malloc(size);
}
void operator delete(void* memory) noexcept { free(memory); }
void operator delete(void* memory, size_t) noexcept { free(memory); }
