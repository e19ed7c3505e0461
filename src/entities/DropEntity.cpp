#include "entities/DropEntity.h"

#include "components/VxModel.h"
#include "context/PlayerInfo.h"
#include "core/GlobalConstant.h"
#include "core/TweenUtil.h"
#include "data/BaseCoreData.h"
#include "data/EntityKinds.h"
#include "engine/objects/Transform.h"
#include "resources/ConfigHelper.h"

namespace Orvane {

void DropEntity::GenEntityConfig() {
    mConfigData.config = ConfigHelper::GetFlxConfig("goods_type", mEntityData->coreData->configID);
}

void DropEntity::Init() {
    std::shared_ptr<EntityData> data = mEntityData;
    Vector3 target = data->coreData->position();
    SetPosition(static_cast<DropData&>(*data).beginPos());
    BaseEntity::Init();
    mModel->UpdateLayer(GlobalConstant::ENTITY_LAYER_VALUE);
    data->UpdatePropData();
    set_inView(true);    // otherwise it wouldn't slide but be there at once
    OnTweenPos(target, 0.2f, EaseType::OutQuad, 0);
}

void DropEntity::OnGameObjectChanged(ValueList args) {
    ItemEntity::OnGameObjectChanged(std::move(args));
    if (!transform()) return;
    FlxMap row = ConfigHelper::GetMapConfig(PlayerInfo::player().mapId);
    if (row.length() != 0) transform()->Rotate({0, 180 - row["cameraParameter"].AsVector()[0].AsFloat(), 0});
}

}
