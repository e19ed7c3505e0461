#include "data/FeatureInfo.h"

#include <algorithm>

#include "base/Text.h"
#include "base/Vector.h"
#include "core/RandomHelper.h"
#include "data/AoiSkillData.h"
#include "data/BuffData.h"
#include "data/FeatureData.h"
#include "data/FightData.h"
#include "data/PropData.h"
#include "data/VectorData.h"
#include "engine/system/Time.h"
#include "resources/ConfigHelper.h"
#include "resources/FlxFields.h"

namespace Orvane {

namespace {
    std::optional<FeatureEffect> EffectOf(int32_t id) {
        FlxVector entry = ConfigHelper::GetFlxConfigVector("feature_effect", id);
        if (entry.length() == 0) return std::nullopt;
        FeatureEffect effect;
        ReadRow(entry[0].AsMap(), effect.mConfig);
        effect.mValue = ParseNumber<int32_t>(effect.mConfig.value).value_or(0);
        return effect;
    }
}

float PropParser::GetValue(const std::string& word) {
    std::string_view name = word;
    if (name.starts_with("final_")) name.remove_prefix(6);
    return propData ? propData->GetFloatProp(name, true) : 0;
}

bool FeatureEffect::Trigger(FightData* self, FightData* target, const FightList* targetList) const {
    if (mConfig.type == FeaEffectType::ADD_PROP) return true;
    auto targets = FeatureData::GetTargets(mConfig.effectTarget, self, target, mConfig.area, targetList);
    for (FightData* one : targets) {
        switch (mConfig.type) {
            case FeaEffectType::ADD_BUFF:
            case FeaEffectType::ADD_BUFF_CHECK: one->buffData->AddBuff(mValue); break;
            case FeaEffectType::REMOVE_BUFF: one->buffData->RemoveBuff(mValue); break;
            case FeaEffectType::REMOVE_BUFFS: one->buffData->RemoveBuffByType(mValue); break;
            default: break;
        }
    }
    return !targets.empty();
}

FeatureInfo::FeatureInfo(FightData* owner, FeatureInfoConfig config)
    : mSelfData(owner),
      mConfig(std::move(config)),
      mTrueEffect(EffectOf(mConfig.trueEffect)),
      mFalseEffect(EffectOf(mConfig.falseEffect)),
      mPropParser(owner->mCurProp) {
    FeatureJudgeConfig judges;
    ReadRow(ConfigHelper::GetFlxConfigVector("feature_judge", mConfig.judgeId)[0].AsMap(), judges);
    mJudges = std::move(judges.judges);
}

bool FeatureInfo::TimeTrigger() {
    if (triggerType() != FeaTriggerType::TIME_UP || Time::now() - mPreTimeSpan <= mConfig.triggerValue * 0.001)
        return false;
    mPreTimeSpan = Time::now();
    return true;
}

bool FeatureInfo::Trigger(FeaTriggerType type, FightData* target, const FightList* targetList) {
    if (type != triggerType()) return false;
    if (mConfig.executeChance != 10000 && mConfig.executeChance < RandomHelper::RandomInt(10000, 0)) return false;
    auto& effect = OnJudge(target) ? mTrueEffect : mFalseEffect;
    return effect && effect->Trigger(mSelfData.get(), target, targetList);
}

bool FeatureInfo::OnJudge(FightData* target) {
    if (mConfig.judgeId <= 0) return true;
    for (auto& judge : mJudges)
        if (judge.judgeMethod != FeaJudgeType::NONE && !Holds(judge, target)) return false;
    return true;
}

bool FeatureInfo::Holds(const FeatureJudgeOneConfig& judge, FightData* target) {
    FightData* self = mSelfData.get();
    auto targets = FeatureData::GetTargets(judge.judgeTarget, self, target, 0, nullptr);
    if (targets.empty() || (targets.size() > 1 && judge.judgeMethod != FeaJudgeType::COUNT_TARGET)) return false;
    auto valueOf = [&](FightData* data) { return data->mCurProp->GetFloatProp(judge.parameter1, true); };
    auto number = ParseNumber<int32_t>(judge.parameter1);
    switch (judge.judgeMethod) {
        case FeaJudgeType::HAVE_BUFF: {
            auto layer = judge.parameter2.empty() ? 0 : ParseNumber<int32_t>(judge.parameter2);
            return number && layer && targets[0]->buffData->IsHaveBuff(*number, *layer);
        }
        case FeaJudgeType::HAVE_BUFF_TYPES: return number && targets[0]->buffData->IsHaveBuffType(*number);
        case FeaJudgeType::PROP_BIGGER: return valueOf(targets[0]) <= valueOf(self);
        case FeaJudgeType::PROP_COMPARE: return valueOf(self) >= mPropParser.Parse(judge.parameter2);
        case FeaJudgeType::SKILL: return number == self->aoiSkillData->skillID;
        case FeaJudgeType::USE_TYPE_SKILL: return number == self->aoiSkillData->skillType;
        case FeaJudgeType::COUNT_TARGET: {
            auto radius = ParseNumber<float>(judge.parameter2);
            if (!number || !radius || !target) return false;
            auto& center = target->GetPosData()->GetPos();
            return std::count_if(targets.begin(), targets.end(), [&](FightData* one) {
                       return Distance(one->GetPosData()->GetPos(), center) <= *radius;
                   }) > *number;
        }
        default: return false;
    }
}

}
