#pragma once
#include "data/FeatureInfo.h"

namespace Orvane {

// One passive feature: its rules, its cooldown and its charge. Times are seconds.
class FeatureList : public Living {
public:
    FeatureList(FightData* owner, int32_t featureId, bool isCosPlay)
        : featureId(featureId), isCosPlay(isCosPlay), mSelfData(owner) {}

    bool Init();     // false if "feature" has no such row
    void Begin();    // called once, after the feature was added
    void Loop();
    void Charge(ChargeType type);
    // Gives the event to rule `index`, if the feature is ready and one of its rules waits for such an event.
    void Trigger(FeaTriggerType type, FightData* target, const FightList* targetList, size_t index);

    const int32_t featureId;
    const bool isCosPlay;    // added while the entity was transformed; acts only then
    const int64_t number = ++sCount;
    int32_t mCurPower = 0;

private:
    Ref<FightData> mSelfData;
    std::vector<FeatureInfo> mListInfo;
    FeatureInfoConfig mConfig;    // the first rule: charge and cooldown of the whole feature
    double mReadyTime = 0;        // time at which the cooldown ends
    double mChargeLastTime = 0;
    static inline int64_t sCount = 0;
};

}
