#pragma once
#include "data/ArithParser.h"
#include "data/BuffEffect.h"

namespace Orvane {

class PropData;

// Calculates the formula of a buff from its owner's properties without their variation, and keeps the result as the
// change to make.
class BuffArithParser : public ArithParser {
public:
    BuffArithParser(std::shared_ptr<PropData> bag, bool isRevert) : mPropData(std::move(bag)), isRevert(isRevert) {}

    float GetValue(const std::string& word) override;
    void SetValue(const std::string& word, float value) override;
    void Apply(std::shared_ptr<PropData> bag);
    void Restore();    // undoes the last change, if the buff is of a type that does so at its end

    const std::string& key() const { return resultKey; }
    float value() const { return mPerValue; }

private:
    std::shared_ptr<PropData> mPropData;
    std::shared_ptr<PropData> mChanged;    // the bag that Apply changed last; the owner may use another one by now
    float mPerValue = 0;
    bool isRevert;
};

// The effect of a buff that changes a property, for good or until the buff ends.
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
    int32_t mDelayExcuteCount = 0;    // changes that wait until the server has sent the full properties
};

}
