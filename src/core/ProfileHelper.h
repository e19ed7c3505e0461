#pragma once
#include <string_view>
#include <vector>

namespace Orvane {

// Marks the begin and end of expensive steps for a profiler.
class ProfileHelper {
public:
    static inline bool enabled = false;
    // For `enabledSelf`.
    static inline bool profileLuaManager = true, profileSceneManager = true, profileLua = true, profileLoad = true;

    static void BeginSample(std::string_view name, bool enabledSelf) {
        (void)name;
        if (enabled) sampleStack.push_back(enabledSelf);
    }
    static void EndSample() {
        if (enabled && !sampleStack.empty()) sampleStack.pop_back();
    }
    static void EndAllSample() {
        if (enabled) sampleStack.clear();
    }

    static inline std::vector<bool>& sampleStack = *new std::vector<bool>;    // one for each open sample
};

}
