#pragma once
#include <cstdint>

namespace Orvane {

class FightData;

// Calculates damage on the client, for fights without the server, and makes the seeds of skill casts.
class DamageHelper {
public:
    static constexpr float BASE_PERCENT = 0.0001f;
    static constexpr int32_t BASE_MULTIPLE = 10000;
    static constexpr double TIME = 1469980800;    // Unix time from which serverTime counts

    static int32_t serverTime();    // seconds since TIME, by the server's clock
    static int32_t randomseed();
    // A share of the target's hpMax and a random part.
    static int32_t CalcDamage(FightData* hitterData, FightData* behitData);
};

}
