#include "entities/OutlookFightEntity.h"

#include "base/Text.h"
#include "components/PlayerModel.h"
#include "core/GlobalConstant.h"
#include "core/LogHelper.h"
#include "data/FightKinds.h"
#include "data/OutLookData.h"
#include "data/StateData.h"
#include "engine/objects/SceneObject.h"
#include "engine/physics/NavAgent.h"
#include "entities/AvatarParts.h"
#include "entities/StateParam.h"

namespace Orvane {

std::shared_ptr<VxModel> OutlookFightEntity::CreateModel() { return Make<PlayerModel>(); }

void OutlookFightEntity::Init() {
    SpawnEntity::Init();
    mModel->UpdateLayer(GlobalConstant::MODELRT_LAYER_VALUE);
}

bool OutlookFightEntity::CanShowSkillEffect() { return mSpawnData && !mSpawnData->isInHide(); }

void OutlookFightEntity::OnGameObjectChanged(ValueList args) {
    SpawnEntity::OnGameObjectChanged(std::move(args));
    SceneObject* object = GetGameObject();
    if (!mSpawnData || !object) return;
    if (int32_t effect = mMonsterConfig["appearEffectID"].AsInt(); effect > 0)
        PlayEffect(effect, BindType::Origin, nullptr, true, 0);
    auto* agent = object->GetComponent<NavAgent>();
    LogHelper::Warning(Format("{0}agent == null {1}", id(), agent ? "False" : "True"));
    DestroyNow(agent);
}

void OutlookFightEntity::UpdateOutLook(OutLookData* outlook) {
    std::shared_ptr<EntityData> data = mEntityData;
    SpawnEntity::UpdateOutLook(outlook);
    if (!data || data != mEntityData) return;
    bool isTransformed = mSpawnData->cosPlayData->afterID() > 0;
    if (!isTransformed && AvatarParts::Update(static_cast<PlayerModel&>(*mModel), *outlook))
        SetParamValue(StateParam::PARAM_ATTACK, false);
    data->modelData->modelId = outlook->curModel();
    OnEquipEffectChange();
}

}
