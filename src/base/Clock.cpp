#include "base/Clock.h"

#include <time.h>

#include <atomic>
#include <string_view>

#include "base/Numbers.h"

namespace Orvane {

namespace {
    std::atomic<bool> isSet;
    std::atomic<int64_t> setStopwatch, setWall;    // microseconds

    int64_t Micros(clockid_t clock) {
        timespec now{};
        clock_gettime(clock, &now);
        return int64_t(now.tv_sec) * 1000000 + now.tv_nsec / 1000;
    }
}

double Clock::Stopwatch() { return double(isSet ? setStopwatch.load() : Micros(CLOCK_BOOTTIME)) / 1e6; }
int64_t Clock::Wall() { return isSet ? setWall.load() : Micros(CLOCK_REALTIME); }

void Clock::Set(double stopwatch, int64_t wall) {
    setStopwatch = Round(stopwatch * 1e6);
    setWall = wall;
    isSet = true;
}

void Clock::Advance(double seconds) {
    setStopwatch += Round(seconds * 1e6);
    setWall += Round(seconds * 1e6);
}

void Clock::Release() { isSet = false; }
bool Clock::IsSet() { return isSet; }

DateTime DateTime::Local(int64_t wall) {
    time_t seconds = time_t(Floor(double(wall) / 1e6));
    tm parts{};
    localtime_r(&seconds, &parts);
    return {parts.tm_year + 1900,
            parts.tm_mon + 1,
            parts.tm_mday,
            parts.tm_hour,
            parts.tm_min,
            parts.tm_sec,
            int((wall % 1000000 + 1000000) % 1000000 / 1000)};
}

std::string DateTime::ToText(std::string_view pattern) const {
    std::string text;
    for (size_t i = 0; i < pattern.size();) {
        size_t end = std::min(pattern.find_first_not_of(pattern[i], i), pattern.size());
        int value = -1;
        switch (pattern[i]) {
            case 'y': value = year; break;
            case 'M': value = month; break;
            case 'd': value = day; break;
            case 'H': value = hour; break;
            case 'm': value = minute; break;
            case 's': value = second; break;
            case 'f': value = millisecond; break;
        }
        if (value < 0) text.append(pattern.substr(i, end - i));
        else {
            std::string digits = std::to_string(value);
            if (digits.size() < end - i) digits.insert(0, end - i - digits.size(), '0');
            text += digits;
        }
        i = end;
    }
    return text;
}

}
