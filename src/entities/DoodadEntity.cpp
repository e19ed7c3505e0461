#include "entities/DoodadEntity.h"

#include "components/VxModel.h"
#include "components/VxMove.h"
#include "core/GlobalConstant.h"
#include "data/BaseCoreData.h"
#include "data/EntityData.h"
#include "resources/ConfigHelper.h"

namespace Orvane {

void DoodadEntity::GenEntityConfig() {
    mConfigData.config = ConfigHelper::GetFlxConfig("doodad", mEntityData->coreData->configID);
}

void DoodadEntity::Init() {
    BaseEntity::Init();
    mModel->UpdateLayer(GlobalConstant::ENTITY_LAYER_VALUE);
}

void DoodadEntity::OnGameObjectChanged(ValueList args) {
    BaseEntity::OnGameObjectChanged(std::move(args));
    if (!mEntityData) return;
    const FlxMap& row = mConfigData.config;
    Vector3 size = row["obstructSize"].AsVector().ToVector3();
    if (DoodadType(row["doodadType"].AsInt()) == DoodadType::AirBlock && SqrLength(size) >= 1e-10f) {
        mMove->UpdateToObstruct(row["obstructCenter"].AsVector().ToVector3(), size);
        // VxMove has put it on the navigation mesh, which may still have the hole of a doodad that is gone.
        Vector3 told = mEntityData->coreData->position();
        SetPosition({told.x, position().y, told.z});
    }
    OnStateChange(EntityState::Appear);
}

}
