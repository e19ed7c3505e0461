#pragma once
#include "data/FeatureInfo.h"

namespace Orvane {

// One passive feature: its rules, how it cools down, and the charge that it needs. Times are seconds.
class FeatureList : public Living {
public:
    FeatureList(FightData* owner, int32_t featureId, bool isCosPlay)
        : featureId(featureId), isCosPlay(isCosPlay), mSelfData(owner) {}

    bool Init();     // false: the tables don't know it
    void Begin();    // it is there
    void Loop();
    void Charge(ChargeType type);
    // Offers the event to the rule at that place, if any rule waits for it.
    void Trigger(FeaTriggerType type, FightData* target, const FightList* targetList, size_t index);

    const int32_t featureId;
    const bool isCosPlay;    // belongs to the form into which its owner is transformed
    const int64_t number = ++sCount;
    int32_t mCurPower = 0;

private:
    Ref<FightData> mSelfData;
    std::vector<FeatureInfo> mListInfo;
    FeatureInfoConfig mConfig;    // the first rule's holds for all in what is about the whole feature
    double mReadyTime = 0;        // when it has cooled down
    double mChargeLastTime = 0;
    static inline int64_t sCount = 0;
};

}
