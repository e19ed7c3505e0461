#include "data/FeatureList.h"

#include <algorithm>
#include <utility>

#include "base/Text.h"
#include "core/LogHelper.h"
#include "data/FightData.h"
#include "engine/system/Time.h"
#include "resources/ConfigHelper.h"
#include "resources/FlxFields.h"

namespace Orvane {

bool FeatureList::Init() {
    FlxVector entry = ConfigHelper::GetFlxConfigVector("feature", featureId);
    if (entry.length() == 0) {
        LogHelper::Error(Format("FeatureData can't find featureId = {0}", featureId));
        return false;
    }
    FeatureListConfig config;
    ReadRow(entry[0].AsMap(), config);
    if (config.effects.empty()) return true;
    for (auto& row : config.effects) mListInfo.emplace_back(mSelfData.get(), row);
    mConfig = config.effects[0];
    mChargeLastTime = Time::now();
    return true;
}

void FeatureList::Begin() { Trigger(FeaTriggerType::CREATE, nullptr, nullptr, 0); }

void FeatureList::Charge(ChargeType type) {
    if (type == mConfig.chargeOccasion) mCurPower = std::min(mConfig.maxChargeNum, mCurPower + mConfig.perCharge);
}

void FeatureList::Loop() {
    if (mListInfo.empty()) return;
    if (mConfig.chargeOccasion == ChargeType::TIME_UP &&
        Time::now() - mChargeLastTime >= mConfig.chargeInterval * 0.001) {
        mChargeLastTime = Time::now();
        Charge(ChargeType::TIME_UP);
    }
    for (size_t i = 0; i < mListInfo.size(); ++i)
        if (mListInfo[i].TimeTrigger()) Trigger(FeaTriggerType::TIME_UP, mSelfData.get(), nullptr, i);
}

void FeatureList::Trigger(FeaTriggerType type, FightData* target, const FightList* targetList, size_t index) {
    if (mListInfo.empty() || !mSelfData || !mSelfData->IsSingleMode() ||
        (mConfig.isFightCheck == 1 && !mSelfData->IsFightState()))
        return;
    if (std::none_of(mListInfo.begin(), mListInfo.end(), [&](auto& info) { return info.triggerType() == type; }))
        return;
    if (Time::now() < mReadyTime) return;
    if (mConfig.chargeOccasion != ChargeType::NONE && mCurPower < mConfig.maxChargeNum) return;
    // The cooldown starts before the rule acts, since a listener may raise the same event. It is taken back if the rule
    // had nothing to do.
    double readyTime = std::exchange(mReadyTime, Time::now() + mConfig.cd * 0.001);
    int32_t power = std::exchange(mCurPower, 0);
    if (mListInfo[index].Trigger(type, target, targetList)) return;
    mReadyTime = readyTime;
    mCurPower = power;
}

}
