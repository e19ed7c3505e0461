#include "entities/PlantEntity.h"

#include "components/VxAnimation.h"
#include "components/VxModel.h"
#include "core/GlobalConstant.h"
#include "data/BaseCoreData.h"
#include "data/EntityData.h"
#include "entities/EntityUtil.h"
#include "resources/ConfigHelper.h"

namespace Orvane {

void PlantEntity::GenEntityConfig() {
    mConfigData.config = ConfigHelper::GetFlxConfig("plant", mEntityData->coreData->configID);
}

void PlantEntity::Init() {
    BaseEntity::Init();
    mModel->UpdateLayer(GlobalConstant::ENTITY_LAYER_VALUE);
    std::vector<std::string> motions = EntityUtil::GetMotion(EntityState::Stand);
    if (!motions.empty()) mAnimation->PlayMotion(motions[0], false, 1);
    if (mEntityData) mEntityData->UpdatePropData();
}

}
