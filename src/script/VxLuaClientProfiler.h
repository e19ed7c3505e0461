#pragma once
#include <algorithm>
#include <cstdint>
#include <string>
#include <unordered_map>

namespace Orvane {

// Scripts mark the begin and end of their own work. Only the nesting depth and the names are kept; nothing is measured.
class VxLuaClientProfiler {
public:
    static void BeginSample(int32_t) { ++_sampleDepth; }
    static void BeginSample(int32_t id, const std::string& name) {
        _showNames[id] = name;
        ++_sampleDepth;
    }
    static void BeginSample(const std::string&) { ++_sampleDepth; }
    static void EndSample() { _sampleDepth = std::max(_sampleDepth - 1, 0); }

    static inline int32_t _sampleDepth = 0;
    static inline auto& _showNames = *new std::unordered_map<int32_t, std::string>;
};

}
