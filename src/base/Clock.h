#pragma once
#include <cstdint>
#include <optional>
#include <string>

namespace Orvane {

// The clocks of the machine, which go on during a frame; for the time of a frame see Time. A test can stop and set
// both. They may be read from any thread.
class Clock {
public:
    static double Stopwatch();    // seconds since some moment in the past, time asleep included
    static int64_t Wall();        // microseconds since 1970, UTC
    static int64_t WallSeconds() { return Wall() / 1000000; }

    static void Set(double stopwatch, int64_t wall);
    static void Advance(double seconds);    // moves both on, once they are set
    static void Release();                  // back to the real clocks
    static bool IsSet();                    // a test has set them: work on other threads then ends in a fixed frame
};

// A date and a time of day.
struct DateTime {
    int year = 1970, month = 1, day = 1, hour = 0, minute = 0, second = 0, millisecond = 0;

    static DateTime Local(int64_t wall = Clock::Wall());
    std::string ToText(std::string_view pattern) const;    // yyyy MM dd HH mm ss fff; the rest stands as it is
};

}
