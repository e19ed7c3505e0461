#pragma once
#include <concepts>
#include <cstdint>
#include <random>

namespace Orvane {

// Random numbers from min (included) to max (excluded). The arguments come as (max, min).
class RandomHelper {
public:
    using Random = std::mt19937;
    static Random CreateRandom();     // begins with the current time
    static Random& globalRandom();    // the one of the process, made on first use

    static float RandomFloat();                            // from 0 to 1
    static float RandomFloat(float max, float min);        // an empty range gives max
    static int32_t RandomInt(int32_t max, int32_t min);    // an empty range gives min
    template <std::same_as<bool> B> static int32_t RandomInt(B positive) { return RandomSigned(positive); }
    static bool RandomBool() { return RandomInt(2, 0) != 0; }

    // The same seed and range always give the same number; a negative bound or an empty range -1.
    static int32_t RandomIntA(int32_t seed, int32_t max, int32_t min);
    static float RandomFloatA(int32_t seed, float max, float min);    // in steps of 0.0001

private:
    static int32_t RandomSigned(bool positive);
};

}
