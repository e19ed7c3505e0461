#include "data/CosplayBuffEffect.h"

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

namespace {
    void TellHp(PropData& props) {
        for (auto* name : {"hp", "hpMax"}) props.GetProp(name)->isNeedAysn = true;
    }
}

bool CosplayBuffEffect::isLatest(int32_t turn) const { return mSelfData && mSelfData->cosPlayData->turns == turn; }

void CosplayBuffEffect::Excute() {
    FlxMap monster = ConfigHelper::GetFlxConfig("monster", intValue());
    if (monster.length() == 0)
        return LogHelper::Error(Format("BuffData:Cosplay() can't find monsterID = {0} !!", intValue()));
    CosPlayData& cosPlay = *mSelfData->cosPlayData;
    OutLookData& outlook = *mSelfData->outlook;
    int32_t turn = ++cosPlay.turns, modelId = monster["modelId"].AsInt();
    bool isFirst = cosPlay.mBeforeModelID < 1 && outlook.mModelID != 0;
    if (isFirst) cosPlay.mBeforeModelID = outlook.mModelID;
    cosPlay.set_monsterID(monster["configId"].AsInt());
    cosPlay.set_afterID(modelId);
    bool isOther = std::exchange(outlook.mModelID, modelId) != modelId;
    SetCosPlay(true);

    mSelfData->coreProp->SetProp("rideId", 0);
    if (isFirst) cosPlay.DirtyData();
    if (isOther) outlook.DirtyData();
    if (mSelfData) StopAll();
    if (effectType() == BuffEffectType::CosPlayProp && isLatest(turn)) ChangeProp(monster, turn);
}

void CosplayBuffEffect::Destroy() {
    if (buffs().IsHaveEffect(BuffEffectType::CosPlay) || buffs().IsHaveEffect(BuffEffectType::CosPlayProp)) return;
    CosPlayData& cosPlay = *mSelfData->cosPlayData;
    OutLookData& outlook = *mSelfData->outlook;
    int32_t turn = ++cosPlay.turns, before = std::exchange(cosPlay.mBeforeModelID, 0);
    bool isProp = std::exchange(cosPlay.isChangeProp, false), isOther = false;
    if (isProp) mSelfData->SwichPropData(true);
    if (before > 0) {
        cosPlay.aysnHp = true;
        cosPlay.set_monsterID(0);
        cosPlay.set_afterID(0);
        isOther = std::exchange(outlook.mModelID, before) != before;
        SetCosPlay(false);
    }

    if (isProp) RevertProp(turn);
    if (isOther) outlook.DirtyData();
    if (before > 0) cosPlay.DirtyData();
    if (before > 0 && mSelfData) StopAll();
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
    auto set = [&](PropData& bag, const char* name, int64_t value) {
        if (isLatest(turn)) bag.SetProp(name, value);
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
    if (!isLatest(turn)) return;
    TellHp(props);
    props.SetProp("fightState", 1);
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
    TellHp(own);
    own.DirtyData();
    if (mSelfData) ProtoHelper::QueryPlayerData(mSelfData->id());
}

}
