#include "data/PropEffect.h"

#include <cmath>

#include "core/LogHelper.h"
#include "data/FightData.h"
#include "data/PropData.h"

namespace Orvane {

float BuffArithParser::GetValue(const std::string& word) { return mPropData->GetFloatProp(word, false); }

void BuffArithParser::SetValue(const std::string&, float value) { mPerValue = std::ceil(value); }

void BuffArithParser::Apply(std::shared_ptr<PropData> bag) {
    if (key().empty()) return LogHelper::Error("expression can't find the keyword!!");
    for (auto* own : {"hp", "darkHp", "godHp", "starsShield"})
        if (key() == own) return;    // buffs can't change these
    mChanged = nullptr;              // Restore undoes only the last change
    mPerValue = std::ceil(bag->AddVar(key(), mPerValue));
    mChanged = std::move(bag);
}

void BuffArithParser::Restore() {
    if (auto bag = std::exchange(mChanged, nullptr); bag && isRevert) bag->AddVar(key(), -mPerValue);
    mPerValue = 0;
}

PropEffect::PropEffect(FightData* owner, BuffLayerEffectConfig config)
    : BuffEffect(owner, std::move(config)),
      mParser(owner->mCurProp, effectType() == BuffEffectType::PropChangeRevert) {}

void PropEffect::Excute() {
    if (mSelfData->IsSingleMode() || !mSelfData->mCurProp->IsNeedReq()) return CalcProp();
    ++mDelayExcuteCount;
    mSelfData->mCurProp->AddBuffCalc();
}

void PropEffect::DelayExcute() {
    while (mDelayExcuteCount > 0) {
        --mDelayExcuteCount;
        CalcProp();
    }
}

void PropEffect::CalcProp() {
    if (effectValue().empty()) return;
    mParser.Parse(effectValue());
    mParser.Apply(mSelfData->mCurProp);
    // A listener of the change has ended the buff: the change is undone at once.
    if (!isRunning()) mParser.Restore();
}

}
