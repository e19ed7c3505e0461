#include "data/FightData.h"

#include "context/SceneHelper.h"
#include "data/AoiSkillData.h"
#include "data/BaseCoreData.h"
#include "data/BuffData.h"
#include "data/DamageData.h"
#include "data/EntityHandlers.h"
#include "data/EntityTables.h"
#include "data/FeatureData.h"
#include "data/GestSkillData.h"
#include "data/PropData.h"
#include "data/SkillCDData.h"
#include "data/SpecialSkillData.h"
#include "engine/system/Time.h"
#include "resources/ConfigHelper.h"

namespace Orvane {

FightData::FightData(std::shared_ptr<BaseCoreData> core)
    : EntityData(std::move(core)), RECOVER_INTERVAL(EntityTables::GetReversionDuration()) {}

void FightData::OnCreate() {
    EntityData::OnCreate();
    AddNode(cosPlayData);
    AddNode(damage);
    AddNode(featureData);
    AddNode(buffData);
    AddNode(aoiSkillData);
    AddNode(skillCDData);
    AddNode(skillHandler);
    AddNode(gestData);
    changeProp = Make<PropData>();
    changeProp->set_name(DataDefine::ChangeProp);
    AddData(changeProp);
    changeProp->SetNotifyType(PropNotifyType::PART);
    changeProp->SetUseLocal(true);
    AddNode(clickData);
}

void FightData::Loop() {
    EntityData::Loop();
    if (cosPlayData->isChangeProp && changeProp->IsNeedAsyn()) changeProp->DirtyData();
    OnUpdateReversion();
}

void FightData::Destroy() {
    ClearSpecialSkill();
    EntityData::Destroy();
}

Camp FightData::camp() { return coreProp ? Camp(coreProp->GetIntProp("campId", true)) : Camp::Unknown; }
void FightData::set_camp(Camp camp) {
    if (coreProp) coreProp->SetProp("campId", camp);
}

void FightData::ParseProp(const ValueMap& values) {
    EntityData::ParseProp(values);
    if (cosPlayData && cosPlayData->isChangeProp) changeProp->Parse(values);
}

void FightData::SetMode(EntityMode mode) {
    EntityData::SetMode(mode);
    buffData->SetMode(mode);
    featureData->SetMode(mode);
}

void FightData::SwichPropData(bool isCore) { mCurProp = isCore ? coreProp : changeProp; }
bool FightData::IsFightState() { return coreProp->GetKnownProp("fightState", mFightProp).IntWithVariation() == 1; }
void FightData::SetFightState(int32_t value) { coreProp->SetProp("fightState", value); }

void FightData::CreateSpecialSkill(int32_t skillId) {
    FlxMap row = ConfigHelper::GetFlxConfig("expression_skill", skillId);
    ClearSpecialSkill();
    specialSkillData = SkillFactory::CreateSkill(coreData, row);
    AddData(specialSkillData);
}

void FightData::ClearSpecialSkill() {
    auto skill = std::exchange(specialSkillData, nullptr);
    if (!skill) return;
    skill->Trigger(SkillTriggerType::OnSkillEnd, nullptr);
    RemoveData(skill.get());
}

float FightData::Recover() {
    if (isDead || !SceneHelper::IsOldAysnMode()) return 0;
    int32_t recovery = coreProp->GetIntProp("reversion", true);
    if (recovery <= 0 || Time::now() - mReversionTime < RECOVER_INTERVAL) return 0;
    mReversionTime = Time::now();
    return mCurProp->AddVar("hp", float(recovery));
}

void FightData::OnUpdateReversion() { Recover(); }

}
