#include "entities/NpcEntity.h"

#include "components/VxModel.h"
#include "core/GlobalConstant.h"
#include "data/BaseCoreData.h"
#include "data/EntityData.h"
#include "entities/NpcSM.h"
#include "resources/ConfigHelper.h"
#include "resources/ParamConfigHelper.h"

namespace Orvane {

float NpcEntity::QUICK_SPEED_CHECK() { return ParamConfigHelper::GetFloat("monsterQuickRunSpeed"); }

void NpcEntity::GenEntityConfig() {
    mConfigData.config = ConfigHelper::GetFlxConfig("npc", mEntityData->coreData->configID);
}

void NpcEntity::InitComponent() {
    BaseEntity::InitComponent();
    mState = AddCom(Make<NpcSM>());
}

void NpcEntity::Init() {
    BaseEntity::Init();
    mModel->UpdateLayer(GlobalConstant::ENTITY_LAYER_VALUE);
    SetCurState(EntityState::Stand);
}

void NpcEntity::OnMoveHandler() {
    PlayRunMotion(QUICK_SPEED_CHECK());
    BaseEntity::OnMoveHandler();
}

void NpcEntity::OnStateChange(int64_t curState) {
    BaseEntity::OnStateChange(curState);
    if (curState == EntityState::Run) OnMoveHandler();
}

}
