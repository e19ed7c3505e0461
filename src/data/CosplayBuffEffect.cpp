#include "data/CosplayBuffEffect.h"

#include <algorithm>
#include <utility>

#include "base/Text.h"
#include "core/LogHelper.h"
#include "data/BuffData.h"
#include "data/EntityTables.h"
#include "data/FeatureData.h"
#include "data/FightData.h"
#include "data/OutLookData.h"
#include "data/PropData.h"
#include "net/ProtoHelper.h"
#include "resources/ConfigHelper.h"

namespace Orvane {

bool CosplayBuffEffect::isLatest(int32_t turn) const { return mSelfData && mSelfData->cosPlayData->turns == turn; }

FlxMap CosplayBuffEffect::monster() const { return ConfigHelper::GetFlxConfig("monster", intValue()); }

void CosplayBuffEffect::Excute() {
    FlxMap monster = this->monster();
    if (monster.length() == 0)
        return LogHelper::Error(Format("BuffData:Cosplay() can't find monsterID = {0} !!", intValue()));
    CosPlayData& cosPlay = *mSelfData->cosPlayData;
    OutLookData& outlook = *mSelfData->outlook;
    bool isFirst = cosPlay.running.empty();
    std::erase(cosPlay.running, Ref<CosplayBuffEffect>(this));
    cosPlay.running.push_back(this);
    int32_t turn = ++cosPlay.turns, modelId = monster["modelId"].AsInt();
    if (isFirst) cosPlay.mBeforeModelID = outlook.mModelID;
    cosPlay.set_monsterID(monster["configId"].AsInt());
    cosPlay.set_afterID(modelId);
    bool hasNewModel = std::exchange(outlook.mModelID, modelId) != modelId;
    SetCosPlay(true);

    mSelfData->coreProp->SetProp("rideId", 0);
    if (isFirst) cosPlay.DirtyData();
    if (hasNewModel) outlook.DirtyData();
    if (mSelfData) StopAll();
    if (isProp() && isLatest(turn)) ChangeProp(monster, turn);
}

void CosplayBuffEffect::Destroy() {
    CosPlayData& cosPlay = *mSelfData->cosPlayData;
    OutLookData& outlook = *mSelfData->outlook;
    auto& running = cosPlay.running;
    auto place = std::ranges::find(running, Ref<CosplayBuffEffect>(this));
    if (place == running.end()) return;    // there is no such monster
    auto hasProps = [](auto& effect) { return effect->isProp(); };
    bool gaveLook = place + 1 == running.end(),
         gaveProps = isProp() && std::none_of(place + 1, running.end(), hasProps);
    running.erase(place);
    if (!gaveLook && !gaveProps) return;

    auto other = std::find_if(running.rbegin(), running.rend(), hasProps);
    Ref<CosplayBuffEffect> props = other != running.rend() ? *other : nullptr;
    bool isTransformationOver = running.empty(), areOwnPropsBack = gaveProps && !props;
    int32_t turn = ++cosPlay.turns;
    FlxMap look = isTransformationOver ? FlxMap() : running.back()->monster();
    int32_t modelId = isTransformationOver ? std::exchange(cosPlay.mBeforeModelID, 0) : look["modelId"].AsInt();
    cosPlay.set_monsterID(look["configId"].AsInt());
    cosPlay.set_afterID(look["modelId"].AsInt());
    bool hasNewModel = modelId > 0 && std::exchange(outlook.mModelID, modelId) != modelId;
    if (areOwnPropsBack) {
        cosPlay.isChangeProp = false;
        mSelfData->SwichPropData(true);
    }
    if (isTransformationOver || areOwnPropsBack) cosPlay.aysnHp = true;
    if (isTransformationOver) SetCosPlay(false);

    if (areOwnPropsBack) RevertProp(turn);
    else if (gaveProps) props->ChangeProp(props->monster(), turn);
    if (hasNewModel) outlook.DirtyData();
    if (isTransformationOver) cosPlay.DirtyData();
    if (gaveLook && mSelfData) StopAll();
}

void CosplayBuffEffect::SetCosPlay(bool isCos) {
    mSelfData->featureData->SetCosPlay(isCos);
    buffs().SetCosPlay(isCos);
}

void CosplayBuffEffect::ChangeProp(const FlxMap& monster, int32_t turn) {
    CosPlayData& cosPlay = *mSelfData->cosPlayData;
    PropData &own = *mSelfData->coreProp, &props = *mSelfData->changeProp;
    cosPlay.isChangeProp = true;
    mSelfData->SwichPropData(false);
    RevertHpMax();
    if (!isLatest(turn)) return;
    EntityTables::ParseMonsterProp(monster, mSelfData.get(), true, true, [&] { return isLatest(turn); });
    auto set = [&](PropData& bag, const char* name, Value value) {
        if (isLatest(turn)) bag.SetProp(name, std::move(value));
    };
    int64_t hpMax = own.GetLongProp("hpMax");
    if (props.GetLongProp("hpMax") == 0) set(props, "hpMax", hpMax);    // the server hasn't sent the monster's hp yet
    if (!isLatest(turn)) return;
    int64_t monsterHpMax = props.GetLongProp("hpMax");
    if (hpMax == monsterHpMax) set(props, "hp", own.GetLongProp("hp"));
    else {
        cosPlay.ownHpMax = hpMax;
        cosPlay.monsterHpMax = monsterHpMax;
        set(props, "hp", monsterHpMax);
        set(own, "hpMax", monsterHpMax);
    }
    set(props, "fightState", 1);
    if (!isLatest(turn)) return;
    // The scripts know the monster's properties under the same id as the owner's. They are told again what it has got
    // here, also if the last monster had the same; its other properties may be out of date.
    std::vector<const char*> given = {"monsterType", "level", "hpMax", "hp", "fightState"};
    if (mSelfData->IsSingleMode() && !props.GetProp("speed")->value().IsNone()) given.push_back("speed");
    for (const char* name : given) {
        props.GetProp(name)->isNeedAysn = true;
        // An own value that hasn't been told yet, as when the owner has just come, would replace the monster's.
        own.GetProp(name)->isNeedAysn = false;
    }
    props.DirtyData();
}

void CosplayBuffEffect::RevertHpMax() {
    CosPlayData& cosPlay = *mSelfData->cosPlayData;
    int64_t lent = std::exchange(cosPlay.monsterHpMax, 0);
    if (lent && mSelfData->coreProp->GetLongProp("hpMax") == lent)
        mSelfData->coreProp->SetProp("hpMax", cosPlay.ownHpMax);
}

void CosplayBuffEffect::RevertProp(int32_t turn) {
    PropData& own = *mSelfData->coreProp;
    RevertHpMax();
    if (isLatest(turn)) own.SetProp("hp", own.GetLongProp("hpMax"));
    if (!isLatest(turn)) return;
    for (auto& [name, prop] : mSelfData->changeProp->mPropDic)
        if (prop->aysnData) own.GetProp(name)->isNeedAysn = true;    // the scripts know the monster's value
    own.DirtyData();
    if (mSelfData) ProtoHelper::QueryPlayerData(mSelfData->id());
}

}
