#include "data/FightKinds.h"

#include "data/BaseCoreData.h"
#include "data/EffectData.h"
#include "data/EntityHandlers.h"
#include "data/EntityTables.h"
#include "data/FeatureData.h"
#include "data/OutLookData.h"
#include "data/PropData.h"

namespace Orvane {

void SpawnData::OnCreate() {
    FightData::OnCreate();
    set_isInHide(false);
    isDeathFlyCheck = isNeedDeathFly = false;
    coreProp->SetNotifyType(PropNotifyType::PART);
    coreProp->SetUseLocal(true);
}

void SpawnData::UpdatePropData() {
    coreProp->Parse(Record<SpawnCoreData>().propList);
    EntityTables::ParseMonsterProp(config, this, false, false);
    FightData::UpdatePropData();
}

int32_t SpawnData::initState() const { return Record<SpawnCoreData>().initState; }

void HelperData::OnCreate() {
    FightData::OnCreate();
    coreProp->SetProp("level", coreData->level);
    coreProp->SetNotifyType(PropNotifyType::PART);
    coreProp->SetUseLocal(IsSingleMode());
}

void HelperData::UpdatePropData() {
    auto& record = Record<HelperCoreData>();
    coreProp->Parse(record.propExtras);
    if (record.fightAttrs) coreProp->UpdateFightProps(*record.fightAttrs);
    if (!record.features.empty()) featureData->InitList(record.features);
    FightData::UpdatePropData();
}

void PetData::OnCreate() {
    HelperData::OnCreate();
    TakeSettings();
}

void PetData::Init() {
    HelperData::Init();
    set_camp(Camp::Player);
}

int64_t PetData::belongID() const { return Record<PetCoreData>().belongID; }

void DeputyData::OnCreate() {
    HelperData::OnCreate();
    outlook->UpdateModelID(coreData->prof);
    coreProp->SetProp("profession", coreData->prof);
}

void DeputyData::Init() {
    HelperData::Init();
    set_camp(Camp::Deputy);
}

void DeputyData::UpdatePropData() {
    HelperData::UpdatePropData();
    if (Record<HelperCoreData>().fightAttrs) coreProp->SetUseLocal(true);
}

void BulletData::OnCreate() {
    FightData::OnCreate();
    auto& record = Record<BulletCoreData>();
    effect->belongID = record.belongID;
    if (record.skillData) skillHandler->skillData = record.skillData;
}

void BulletData::Init() {
    FightData::Init();
    set_camp(Camp::Player);
}

int64_t BulletData::belongID() const { return Record<BulletCoreData>().belongID; }

}
