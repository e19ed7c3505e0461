#pragma once
#include "data/ArithParser.h"
#include "data/BuffEffect.h"

namespace Orvane {

class PropData;

// Works out the formula of a buff from the properties of its owner, without what buffs have changed, and keeps the
// result as the step to make.
class BuffArithParser : public ArithParser {
public:
    BuffArithParser(std::shared_ptr<PropData> bag, bool isRevert) : mPropData(std::move(bag)), isRevert(isRevert) {}

    float GetValue(const std::string& word) override;
    void SetValue(const std::string& word, float value) override;
    void Apply(std::shared_ptr<PropData> bag);
    void Restore();    // the last step, if it is one that ends with its buff

    const std::string& key() const { return resultKey; }
    float value() const { return mPerValue; }

private:
    std::shared_ptr<PropData> mPropData;
    std::shared_ptr<PropData> mChanged;    // where the last step was made; the owner may have others by now
    float mPerValue = 0;
    bool isRevert;
};

// Changes a property, for good or for as long as the buff lasts.
class PropEffect : public BuffEffect {
public:
    PropEffect(FightData* owner, BuffLayerEffectConfig config);
    void DelayExcute() override;

protected:
    void Excute() override;
    void Destroy() override {
        mDelayExcuteCount = 0;
        mParser.Restore();
    }

private:
    void CalcProp();

    BuffArithParser mParser;
    int32_t mDelayExcuteCount = 0;    // steps that wait for fresh properties
};

}
