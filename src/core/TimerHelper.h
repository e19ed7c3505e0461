#pragma once
#include <cstdint>

namespace Orvane {

// The local date and time, counted from the first day of the year 1.
class TimerHelper {
public:
    static int64_t GetCurrMSeconds();
    static int64_t GetCurrSeconds() { return GetCurrMSeconds() / 1000; }
};

}
