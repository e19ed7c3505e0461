#pragma once
#include <cmath>
#include <cstdint>
#include <limits>

namespace Orvane {

// Rounds towards zero. A value beyond the type's range gives the nearest number within it, NaN gives 0.
template <class Integer = int64_t> Integer Truncate(double value) {
    constexpr double LIMIT = double(uint64_t(1) << (std::numeric_limits<Integer>::digits - 1)) * 2;
    if (value != value) return 0;
    if (value >= LIMIT) return std::numeric_limits<Integer>::max();
    if (value <= double(std::numeric_limits<Integer>::min())) return std::numeric_limits<Integer>::min();
    return Integer(value);
}

template <class Integer = int64_t> Integer Floor(double value) { return Truncate<Integer>(std::floor(value)); }
template <class Integer = int64_t> Integer Ceil(double value) { return Truncate<Integer>(std::ceil(value)); }

// Rounds to the nearest whole number; halves go to the even neighbour. With `decimals` it keeps that many of them.
inline double RoundEven(double value) { return std::nearbyint(value); }
template <class Integer = int64_t> Integer Round(double value) { return Truncate<Integer>(RoundEven(value)); }
inline double RoundEven(double value, int decimals) {
    double scale = std::pow(10.0, decimals);
    return RoundEven(value * scale) / scale;
}

inline int32_t Low32(int64_t value) { return int32_t(uint32_t(uint64_t(value))); }

}
