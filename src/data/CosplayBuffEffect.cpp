#include "data/CosplayBuffEffect.h"

#include "base/Text.h"
#include "core/LogHelper.h"
#include "data/BuffData.h"
#include "data/FeatureData.h"
#include "data/FightData.h"
#include "data/OutLookData.h"
#include "data/PropData.h"
#include "entities/EntityUtil.h"
#include "net/ProtoHelper.h"
#include "resources/ConfigHelper.h"

namespace Orvane {

namespace {
    void TellHp(PropData& props) {
        for (auto* name : {"hp", "hpMax"}) props.GetProp(name)->isNeedAysn = true;
    }
}

void CosplayBuffEffect::Excute() {
    if (ChangeModel() && effectType() == BuffEffectType::CosPlayProp) ChangeProp();
}

bool CosplayBuffEffect::ChangeModel() {
    mMonsterConfig = ConfigHelper::GetFlxConfig("monster", intValue());
    if (mMonsterConfig.length() == 0) {
        LogHelper::Error(Format("BuffData:Cosplay() can't find monsterID = {0} !!", intValue()));
        return false;
    }
    buffs().SetCosPlay(true);
    mSelfData->coreProp->SetProp("rideId", 0);
    CosPlayData& cosPlay = *mSelfData->cosPlayData;
    int32_t modelId = mMonsterConfig["modelId"].AsInt();
    cosPlay.set_monsterID(mMonsterConfig["configId"].AsInt());
    if (cosPlay.beforeID() < 1) cosPlay.set_beforeID(mSelfData->outlook->curModel());
    cosPlay.set_afterID(modelId);
    mSelfData->outlook->set_curModel(modelId);
    mSelfData->featureData->SetCosPlay(true);
    StopAll();
    return true;
}

void CosplayBuffEffect::ChangeProp() {
    CosPlayData& cosPlay = *mSelfData->cosPlayData;
    PropData &own = *mSelfData->coreProp, &props = *mSelfData->changeProp;
    RevertHpMax();
    cosPlay.isChangeProp = true;
    mSelfData->SwichPropData(false);
    EntityUtil::ParseMonsterProp(mMonsterConfig, mSelfData.get(), true, true);
    int64_t hpMax = own.GetLongProp("hpMax");
    if (props.GetLongProp("hpMax") == 0) props.SetProp("hpMax", hpMax);    // the server hasn't told them yet
    int64_t monsterHpMax = props.GetLongProp("hpMax");
    if (hpMax == monsterHpMax) props.SetProp("hp", own.GetLongProp("hp"));
    else {
        cosPlay.ownHpMax = hpMax;
        cosPlay.monsterHpMax = monsterHpMax;
        props.SetProp("hp", monsterHpMax);
        own.SetProp("hpMax", monsterHpMax);
    }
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

void CosplayBuffEffect::RevertProp() {
    PropData& own = *mSelfData->coreProp;
    mSelfData->SwichPropData(true);
    RevertHpMax();
    own.SetProp("hp", own.GetLongProp("hpMax"));
    TellHp(own);
    own.DirtyData();
    ProtoHelper::QueryPlayerData(mSelfData->id());
}

void CosplayBuffEffect::Destroy() {
    CosPlayData& cosPlay = *mSelfData->cosPlayData;
    if (buffs().IsHaveEffect(BuffEffectType::CosPlay) || buffs().IsHaveEffect(BuffEffectType::CosPlayProp)) return;
    if (cosPlay.isChangeProp || cosPlay.monsterHpMax) RevertProp();
    cosPlay.isChangeProp = false;
    int32_t before = cosPlay.beforeID();
    if (before < 1) return;
    cosPlay.aysnHp = true;
    cosPlay.set_monsterID(0);
    cosPlay.set_afterID(0);
    mSelfData->outlook->set_curModel(before);
    cosPlay.set_beforeID(0);
    mSelfData->featureData->SetCosPlay(false);
    buffs().SetCosPlay(false);
    StopAll();
}

}
