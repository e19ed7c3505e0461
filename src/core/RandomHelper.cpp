#include "core/RandomHelper.h"

#include <cmath>

#include "base/Numbers.h"
#include "core/TimerHelper.h"

namespace Orvane {

RandomHelper::Random RandomHelper::CreateRandom() {
    uint64_t ticks = uint64_t(TimerHelper::GetCurrMSeconds()) * 10000;
    return Random(uint32_t(ticks >> 32) | uint32_t(ticks));
}

RandomHelper::Random& RandomHelper::globalRandom() {
    static Random& random = *new Random(CreateRandom());
    return random;
}

float RandomHelper::RandomFloat() { return float(globalRandom()() >> 8) * 0x1p-24f; }

float RandomHelper::RandomFloat(float max, float min) { return max > min ? (max - min) * RandomFloat() + min : max; }

int32_t RandomHelper::RandomInt(int32_t max, int32_t min) {
    return min < max ? std::uniform_int_distribution<int32_t>(min, max - 1)(globalRandom()) : min;
}

int32_t RandomHelper::RandomSigned(bool positive) {
    int32_t first = RandomInt(INT32_MAX, 0);
    if (positive) return first;
    int32_t second = RandomInt(INT32_MAX, 0);
    return first % 2 ? -second : second;
}

// The middle digits of the seed's square. The servers compute the same number, so keep every rounding.
int32_t RandomHelper::RandomIntA(int32_t seed, int32_t max, int32_t min) {
    if (max < min || max < 0 || min < 0) return -1;
    int32_t s = seed < max ? Low32(int64_t(seed) + max) : seed;
    if (s <= 0 || max == min) return min;
    float digits = std::floor(float(std::log10(double(float(s)))) + 1.0f);
    double square = double(int64_t(s) * s) / std::pow(10.0, std::floor(digits * 0.5f));
    return min + Floor<int32_t>(std::fmod(square, std::pow(10.0, digits))) % (max - min);
}

float RandomHelper::RandomFloatA(int32_t seed, float max, float min) {
    return float(RandomIntA(seed, Floor<int32_t>(max * 10000.0f), Floor<int32_t>(min * 10000.0f))) * 0.0001f;
}

}
