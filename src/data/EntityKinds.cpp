#include "data/EntityKinds.h"

#include "context/SceneHelper.h"
#include "data/BaseCoreData.h"
#include "data/EffectData.h"
#include "data/EntityHandlers.h"
#include "data/FightKinds.h"
#include "data/PropData.h"

namespace Orvane {

template <class Base> void OwnedData<Base>::TakeSettings() {
    this->effect->belongID = belongID();
    set_isShowEffect(SceneHelper::IsHero(belongID()) || SceneHelper::CanShowPlayerEffect());
    set_isCanShow(SceneHelper::CanShowPet());
}
template class OwnedData<EntityData>;
template class OwnedData<HelperData>;

void DropData::OnCreate() {
    EntityData::OnCreate();
    coreProp->SetNotifyType(PropNotifyType::PART);
}

void DropData::Init() {
    EntityData::Init();
    set_camp(Camp::Drop);
}

void DropData::UpdatePropData() { ParseProp(Record<DropCoreData>().propList); }
int64_t DropData::ownerId() const { return Record<DropCoreData>().ownerId; }
const Vector3& DropData::beginPos() const { return Record<DropCoreData>().beginPos; }

void PlantData::OnCreate() {
    EntityData::OnCreate();
    coreProp->SetNotifyType(PropNotifyType::PART);
}

void PlantData::UpdatePropData() { ParseProp(Record<PlantCoreData>().propList); }

void LootData::OnCreate() {
    EntityData::OnCreate();
    AddNode(mLootStateHandler);
}

void LootData::Init() {
    EntityData::Init();
    set_camp(Camp::Loot);
}

void FollowData::OnCreate() {
    EntityData::OnCreate();
    TakeSettings();
    coreProp->SetNotifyType(PropNotifyType::NEVER);
}

int64_t FollowData::belongID() const { return Record<FollowCoreData>().belongID; }

}
