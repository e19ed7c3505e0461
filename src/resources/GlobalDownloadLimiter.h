#pragma once
#include <cstdint>

#include "base/Task.h"

namespace Orvane {

// Keeps the downloads that call it, taken together, below a rate. None does so far, so it limits nothing.
class GlobalDownloadLimiter {
public:
    static inline int64_t globalDownloadedBytes = 0;    // since the last check
    static inline double lastGlobalCheckTime = 0;
    static inline int32_t globalSpeedLimit = 102400;    // bytes per second; 0: none

    // Called after each `diff` bytes; waits while the rate is above the limit.
    static Task<> LimitGlobalDownloadSpeed(int64_t diff);
};

}
