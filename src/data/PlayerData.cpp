#include "data/PlayerData.h"

#include "context/SceneHelper.h"
#include "data/BaseCoreData.h"
#include "data/OutLookData.h"
#include "data/PropData.h"

namespace Orvane {

void PlayerData::OnCreate() {
    FightData::OnCreate();
    set_isShowEffect(SceneHelper::CanShowPlayerEffect());
    outlook->UpdateModelID(coreData->prof);
    coreProp->SetProp("level", coreData->level);
    coreProp->SetNotifyType(PropNotifyType::PART);
    phaseData = coreProp->SetProp("isPhase", 0);
    coreProp->SetProp("profession", coreData->prof);
}

void PlayerData::Init() {
    FightData::Init();
    set_camp(Camp::Player);
}

void PlayerData::UpdatePropData() {
    ParseProp(Record<PlayerCoreData>().propExtras);
    FightData::UpdatePropData();
}

}
