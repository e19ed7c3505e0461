#include "context/ServerClock.h"

#include "base/Clock.h"
#include "core/GlobalConstant.h"

namespace Orvane {

namespace {
    int64_t told = 0;     // milliseconds
    double toldAt = 0;    // by Clock::Stopwatch

    bool IsKnown() { return GlobalConstant::IS_NETWORK && told != 0; }
    // Since the server told its time, in parts of a second.
    int64_t Passed(int64_t parts) { return int64_t((Clock::Stopwatch() - toldAt) * double(parts)); }
}

void ServerClock::Set(int64_t milliseconds) {
    told = milliseconds;
    toldAt = Clock::Stopwatch();
}

int64_t ServerClock::Seconds() { return IsKnown() ? told / 1000 + Passed(1) : Clock::WallSeconds(); }
int64_t ServerClock::Milliseconds() { return IsKnown() ? told + Passed(1000) : Clock::Wall() / 1000; }

}
