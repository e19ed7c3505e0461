#include "resources/GlobalDownloadLimiter.h"

#include "base/Numbers.h"
#include "engine/system/Time.h"
#include "engine/system/Waits.h"

namespace Orvane {

Task<> GlobalDownloadLimiter::LimitGlobalDownloadSpeed(int64_t diff) {
    globalDownloadedBytes += diff;
    double elapsed = Time::realtime() - lastGlobalCheckTime;
    if (elapsed < 0.05) co_return;
    int64_t allowed = Truncate(elapsed * globalSpeedLimit);
    if (globalSpeedLimit != 0 && allowed < globalDownloadedBytes)
        co_await RealSeconds(double(globalDownloadedBytes - allowed) / globalSpeedLimit);
    lastGlobalCheckTime = Time::realtime();
    globalDownloadedBytes = 0;
}

}
