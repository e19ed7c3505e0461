#pragma once
#include <cstddef>

namespace Orvane {

// Asks for an object's memory a little before it is used. The processor sleeps between frames, and little of what a
// frame reads is in the cache when it begins; who goes through many objects that lie apart would wait for each of them.
template <class T> void Fetch(const T* object) {
    constexpr size_t LINE = 64;
    auto* memory = reinterpret_cast<const char*>(object);
    for (size_t at = 0; object && at < sizeof(T); at += LINE) __builtin_prefetch(memory + at);
}

constexpr size_t FETCH_AHEAD = 4;    // in such a walk: Fetch is called this many objects ahead

}
