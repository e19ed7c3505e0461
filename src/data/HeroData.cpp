#include "data/HeroData.h"

#include "base/Numbers.h"
#include "context/PlayerInfo.h"
#include "data/BaseCoreData.h"
#include "data/BuffData.h"
#include "data/DamageData.h"
#include "data/EntityHandlers.h"
#include "data/FeatureData.h"
#include "data/PropData.h"
#include "engine/system/Settings.h"

namespace Orvane {

HeroData::HeroData(std::shared_ptr<BaseCoreData> core)
    : PlayerData(std::move(core)), isSkillLock(Settings::GetInt("isSkillLock", 1) == 1) {}

void HeroData::OnCreate() {
    PlayerData::OnCreate();
    set_isShowEffect(true);
    AddNode(stickData);
    AddNode(jumpPartData);
    coreProp->GetProp("exp")->alwaysUpdate = true;
    for (auto& bag : {coreProp, changeProp}) {
        bag->SetNotifyType(PropNotifyType::ALL);
        bag->SetUseLocal(true);
    }
    coreData->posData->set_aysnState(true);
    coreData->forwardData->set_aysnState(true);
}

void HeroData::Loop() {
    PlayerData::Loop();
    if (buffData->IsNeedAsyn()) buffData->DirtyData();
}

void HeroData::UpdatePropData() {
    const PlayerInfo& player = PlayerInfo::player();
    ParseProp(player.props());
    featureData->InitList(player.features);
    PlayerData::UpdatePropData();
}

void HeroData::set_magicalList(std::vector<int32_t> list) {
    PlayerData::set_magicalList(std::move(list));
    PlayerInfo::player().magicalList = coreData->magicalList;
}

void HeroData::ParseProp(const ValueMap& values) {
    if (const Value* hp = values.Find("hp"); hp && !hp->IsNone()) isDead = hp->ToLong() <= 0;
    PlayerData::ParseProp(values);
}

void HeroData::OnUpdateReversion() {
    int32_t amount = IsSingleMode() ? Truncate<int32_t>(Recover()) : 0;
    if (amount <= 0) return;
    damage->value = amount;
    damage->type = DamageType::CURE;
    damage->hitId = mID;
    damage->isShake = false;
    damage->DirtyData();
}

void HeroData::set_stickDirection(const Vector3& direction) {
    stickData->value = direction;
    stickData->DirtyData();
    mStickDirection = direction;
}

void HeroData::SetFightTarget(int64_t id) { coreProp->SetProp("fightID", id); }

void HeroData::UpdateFeaturesList() { PlayerInfo::player().features = featureData->GetFeatureList(); }

}
