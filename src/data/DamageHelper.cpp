#include "data/DamageHelper.h"

#include <cmath>

#include "base/Numbers.h"
#include "context/ServerClock.h"
#include "core/RandomHelper.h"
#include "data/BaseCoreData.h"
#include "data/FightData.h"
#include "data/PropData.h"

namespace Orvane {

int32_t DamageHelper::serverTime() { return Truncate<int32_t>(double(ServerClock::Seconds()) - TIME); }
int32_t DamageHelper::randomseed() { return RandomHelper::RandomInt(serverTime(), 0); }

int32_t DamageHelper::CalcDamage(FightData*, FightData* behitData) {
    int64_t multiple = 5;
    if (behitData->coreData->etype == EntityType::MONSTER)
        if (int32_t own = behitData->config["clientConsumeHp"].AsInt(); own > 0) multiple = own;
    int64_t share;
    if (__builtin_mul_overflow(behitData->mCurProp->GetLongProp("hpMax"), multiple, &share)) share = INT64_MAX;
    return Truncate<int32_t>(double(std::floor(float(share) * BASE_PERCENT)) + RandomHelper::RandomInt(50, 0));
}

}
