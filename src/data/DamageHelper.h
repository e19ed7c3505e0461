#pragma once
#include <cstdint>

namespace Orvane {

class FightData;

// The damage that the client works out by itself, and the seeds of skill casts.
class DamageHelper {
public:
    static constexpr float BASE_PERCENT = 0.0001f;
    static constexpr int32_t BASE_MULTIPLE = 10000;
    static constexpr double TIME = 1469980800;    // when the clock of the seeds began

    static int32_t serverTime();    // seconds since then
    static int32_t randomseed();
    static int32_t CalcDamage(FightData* hitterData,
                              FightData* behitData);    // a share of the hp that the target can have
};

}
