#pragma once
#include <memory>
#include <optional>
#include <vector>

#include "data/ArithParser.h"
#include "data/FeatureConfig.h"

namespace Orvane {

class FightData;
class PropData;
using FightList = std::vector<FightData*>;

// Calculates the formulas of conditions. The names are properties; their variation is included.
class PropParser : public ArithParser {
public:
    explicit PropParser(std::shared_ptr<PropData> bag) : propData(std::move(bag)) {}
    float GetValue(const std::string& word) override;
    void SetValue(const std::string&, float) override {}

    std::shared_ptr<PropData> propData;
};

// What a feature does when its rule applies, a row of "feature_effect".
struct FeatureEffect {
    bool Trigger(FightData* self, FightData* target, const FightList* targetList) const;

    FeatureEffectConfig mConfig;
    int32_t mValue = 0;
};

// One rule of a feature: the event that triggers it, its conditions, and what happens if they hold or don't.
class FeatureInfo {
public:
    FeatureInfo(FightData* owner, FeatureInfoConfig config);

    bool Trigger(FeaTriggerType type, FightData* target, const FightList* targetList);
    bool TimeTrigger();    // for TIME_UP: true once in each period
    FeaTriggerType triggerType() const { return mConfig.triggerOccasion; }

private:
    bool OnJudge(FightData* target);
    bool Holds(const FeatureJudgeOneConfig& judge, FightData* target);

    Ref<FightData> mSelfData;
    FeatureInfoConfig mConfig;
    std::vector<FeatureJudgeOneConfig> mJudges;
    std::optional<FeatureEffect> mTrueEffect, mFalseEffect;
    PropParser mPropParser;
    double mPreTimeSpan = 0;
};

}
