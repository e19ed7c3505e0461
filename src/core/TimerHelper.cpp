/*
 * Shifts the microsecond wall clock by the zone's current offset and by the seconds from year 1 to
 * 1970.
 */
#include "core/TimerHelper.h"

#include <time.h>

#include "base/Clock.h"

namespace Orvane {

int64_t TimerHelper::GetCurrMSeconds() {
    constexpr int64_t SECONDS_TO_1970 = 62135596800;
    int64_t wall = Clock::Wall();
    time_t seconds = wall / 1000000;
    tm local{};
    localtime_r(&seconds, &local);
    return wall / 1000 + (local.tm_gmtoff + SECONDS_TO_1970) * 1000;
}

}
