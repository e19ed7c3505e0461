#include "data/PropData.h"

#include <cmath>

#include "base/Numbers.h"
#include "base/Text.h"
#include "core/GlobalConstant.h"
#include "core/LogHelper.h"
#include "data/BaseCoreData.h"
#include "data/BuffData.h"
#include "data/EntityTables.h"
#include "data/FightData.h"
#include "data/SkillConfig.h"
#include "engine/system/Time.h"
#include "net/ProtoHelper.h"

namespace Orvane {

namespace {
    constexpr std::pair<const char*, const char*> CAPPED[] = {{"hp", "hpMax"},
                                                              {"darkHp", "darkHpMax"},
                                                              {"godHp", "godHpMax"},
                                                              {"shield", "shieldMax"},
                                                              {"starsShield", "starsShieldMax"}};

    int64_t Sum(int64_t a, int64_t b) {
        int64_t sum;
        return __builtin_add_overflow(a, b, &sum) ? (b > 0 ? INT64_MAX : INT64_MIN) : sum;
    }
}

PropData::PropData() : VxData(DataDefine::Prop, true, false) {}

void PropData::OnCreate() {
    for (auto [current, max] : CAPPED) {
        SetProp(current, 0)->maxRelativeKey = max;
        SetProp(max, 0)->minRelativeKey = current;
    }
}

void PropData::Destroy() {
    mPropDic.clear();
    mRecent = {};
    mAysnList.clear();
    VxData::Destroy();
}

// Properties call their listeners at once, so Loop needn't visit them.
void PropData::Loop() {
    mIsLoopAsked = false;
    if (mIsDirty) DirtyData();
}

std::string PropData::ToStr() { return Format("\t{0} 's prop", mID); }

PropBaseData& PropData::GetKnownProp(std::string_view name, Ref<PropBaseData>& known) {
    PropBaseData* prop = known.get();
    if (!prop || !prop->isCreate() || prop->parent() != this) known = prop = GetProp(name);
    return *prop;
}

PropBaseData* PropData::GetProp(std::string_view name) {
    if (name.empty()) return nullptr;
    PropBaseData*& recent = mRecent[uint32_t(uintptr_t(name.data())) * 2654435769u >> 28];
    if (recent && recent->name() == name) return recent;
    if (auto known = mPropDic.find(name); known != mPropDic.end()) return recent = known->second;
    auto prop = Make<PropBaseData>(std::string(name));
    mPropDic[prop->name()] = prop.get();
    AddData(prop);
    return prop.get();
}

int64_t PropData::MaxOf(const PropBaseData& prop) {
    PropBaseData* max = GetProp(prop.maxRelativeKey);
    return Sum(max->mLongValue, std::max<int64_t>(Truncate(max->mVar), 0));
}

PropBaseData* PropData::SetProp(std::string_view name, Value value) {
    PropBaseData* prop = value.IsNone() ? nullptr : GetProp(name);
    if (!prop) return nullptr;
    if (!prop->maxRelativeKey.empty()) {
        int64_t max = MaxOf(*prop);
        prop->set_value(std::move(value));
        value = std::min(max, prop->mLongValue);
    }
    prop->set_value(std::move(value));
    if (prop->isNeedAysn) SetAsyn();
    return prop;
}

void PropData::Parse(const ValueMap& values) {
    const std::string_view last[] = {"hp", "starsShield"};
    for (size_t i = 0; i < values.size(); ++i) {    // listeners may change `values`, so it is read by index
        auto& [name, value] = values.At(i);
        if (value.IsNone()) LogHelper::Error(Format("key = {0} is null", name));
        else if (name != last[0] && name != last[1]) SetProp(name, value);
    }
    for (auto name : last)
        if (const Value* value = values.Find(name)) SetProp(name, *value);
}

void PropData::UpdateFightProps(const ValueMap& values) {
    Parse(values);
    mUpdateTime = Time::now();
    mIsTimeOut = false;
    HandleBuffCalc();
}

float PropData::AddVar(std::string_view name, float step) {
    PropBaseData* prop = GetProp(name);
    if (!prop) return 0;
    step = std::isfinite(step) ? std::ceil(step) : 0;
    int64_t change = Truncate(step);
    if (!prop->maxRelativeKey.empty()) {
        int64_t old = prop->mLongValue;
        int64_t now = std::min(std::max<int64_t>(Sum(old, change), 0), MaxOf(*prop));
        if (change > 0) now = std::max(now, old);
        prop->set_value(now);
        return float(double(now) - double(old));
    }
    if (!prop->minRelativeKey.empty()) {
        Value before = prop->totalValue();
        int64_t total = before.type() == Value::LONG ? before.ToLong() : Round(before.ToDouble());
        prop->set_variation(prop->mVar + step);
        PropBaseData* current = GetProp(prop->minRelativeKey);
        int64_t now = Sum(current->mLongValue, change);
        if (name == "shieldMax" && change > 0) now = Sum(now, change);
        current->set_value(std::max<int64_t>(std::min(Sum(total, change), now), 0));
        return step;
    }
    if (prop->valueType == PropValueType::LONG && prop->mLongValue > 0)
        step = std::min(step, float(INT64_MAX - prop->mLongValue));
    prop->set_variation(prop->mVar + step);
    return step;
}

void PropData::ClearVar(std::string_view name) {
    if (PropBaseData* prop = GetProp(name)) prop->set_variation(0);
}

float PropData::GetFloatProp(std::string_view name, bool withVariation) {
    PropBaseData* prop = GetProp(name);
    if (!prop) return 0;
    if (prop->valueType == PropValueType::LONG) return float(prop->mLongValue);
    return withVariation ? prop->mFloatValue + prop->mVar : prop->mFloatValue;
}

int32_t PropData::GetIntProp(std::string_view name, bool withVariation) {
    PropBaseData* prop = GetProp(name);
    if (!prop) return 0;
    return withVariation ? prop->IntWithVariation() : prop->mIntValue;
}

int64_t PropData::GetLongProp(std::string_view name) {
    PropBaseData* prop = GetProp(name);
    return prop ? prop->mLongValue : 0;
}

std::string PropData::GetStringProp(std::string_view name) {
    PropBaseData* prop = GetProp(name);
    return prop ? prop->mStringValue : std::string();
}

bool PropData::GetBoolProp(std::string_view name) {
    PropBaseData* prop = GetProp(name);
    return prop && prop->mBoolValue;
}

bool PropData::GenAysnData(PropBaseData* prop) {
    if (!prop || !prop->isNeedAysn) return false;
    if (prop->aysnData) prop->aysnData->value = prop->totalValue();
    else prop->aysnData = Make<VxKeyValue>(prop->name(), prop->totalValue());
    prop->isNeedAysn = false;
    return true;
}

const VxKeyValues& PropData::GenAysnList() {
    mAysnList.clear();
    auto add = [&](PropBaseData* prop) {
        if (GenAysnData(prop)) mAysnList.push_back(prop->aysnData);
    };
    if (mNotifyType == PropNotifyType::ALL) {
        for (auto& child : mChilds) add(static_cast<PropBaseData*>(child.get()));
    } else if (auto* entity = dynamic_cast<EntityData*>(parent())) {
        if (auto* names = EntityTables::GetPropNotifyDic(entity->coreData->etype))
            for (auto& name : *names) add(GetProp(name));
    }
    if (!mAysnList.empty()) {
        if (!idPair) idPair = Make<VxKeyValue>(VxListValue::ID_DEFINE, Value());
        idPair->value = mID;    // the hero gets a new id in each scene
        mAysnList.push_back(idPair);
    }
    return mAysnList;
}

bool PropData::IsNeedReq() const { return !mIsUseLocal && (mIsTimeOut || Time::now() - mUpdateTime > UPDATE_TIME); }
bool PropData::CanReq() const { return Time::now() - mReqTime > REQ_TIME; }
void PropData::SetReqTime() { mReqTime = Time::now(); }

void PropData::ReqData() {
    if (!IsNeedReq() || !CanReq()) return;
    ProtoHelper::QueryPlayerData(mID);
    SetReqTime();
}

void PropData::SetTimeOut(bool isTimeOut) {
    mIsTimeOut = isTimeOut;
    if (GlobalConstant::IS_DEBUG_FIGHT) LogHelper::Info(Format("aoi {0} prop is change ", mID));
}

void PropData::AddBuffCalc() {
    mBuffCheck = true;
    ReqData();
}

void PropData::HandleBuffCalc() {
    if (!mBuffCheck) return;
    if (FightData* fight = FighterOf(dynamic_cast<EntityData*>(parent()))) fight->buffData->DelayExcute();
    mBuffCheck = false;
}

}
