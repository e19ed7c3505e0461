#include "entities/DeputyEntity.h"

#include "components/PlayerModel.h"
#include "data/BaseCoreData.h"
#include "data/EntityTables.h"
#include "data/FightKinds.h"
#include "data/OutLookData.h"
#include "data/PropData.h"
#include "data/StateData.h"
#include "entities/AvatarParts.h"
#include "entities/PetSM.h"
#include "entities/StateParam.h"
#include "resources/ConfigHelper.h"

namespace Orvane {

std::shared_ptr<VxModel> DeputyEntity::CreateModel() { return Make<PlayerModel>(); }

void DeputyEntity::InitComponent() {
    FightEntity::InitComponent();
    mState = AddCom(Make<DeputySM>());
}

void DeputyEntity::GenEntityConfig() {
    mDeputyConfig = mConfigData.config = ConfigHelper::GetFlxConfig("deputy", mEntityData->coreData->configID);
}

void DeputyEntity::Init() {
    FightEntity::Init();
    FightData* data = mFightData;
    if (!data) return;
    data->UpdatePropData();
    if (!mIsNetwork()) {
        int64_t hp = data->coreProp->GetLongProp("hpMax");
        data->coreProp->SetProp("hp", hp);
        SetParamValue(StateParam::PARAM_HP, hp);
        FlxVector skills = mDeputyConfig["skillIds"].AsVector();
        for (int32_t i = 0; i < skills.length(); ++i) CreatGestSkill(EntityTables::GetGestSkill(skills[i].AsInt(), 1));
        if (int32_t normal = mDeputyConfig["normalSkillId"].AsInt(); normal > 0)
            CreatGestSkill(EntityTables::GetGestSkill(normal, 1));
    }
    SetCurState(EntityState::Stand);
}

void DeputyEntity::Uninit() {
    FightEntity::Uninit();
    mDeputyConfig = {};
}

void DeputyEntity::MoveToPoint(const Vector3& targetPos, bool isForce, bool isIngroneObstruct) {
    MoveAndTell(targetPos, isForce, isIngroneObstruct);
}

void DeputyEntity::UpdateOutLook(OutLookData* outlook) {
    FightEntity::UpdateOutLook(outlook);
    FightData* data = mFightData;
    if (!data) return;
    bool isTransformed = data->cosPlayData->afterID() > 0;
    if (!isTransformed && AvatarParts::Update(static_cast<PlayerModel&>(*mModel), *outlook))
        SetParamValue(StateParam::PARAM_ATTACK, false);
    data->modelData->modelId = outlook->curModel();
    data->modelData->DirtyData();
    if (data == mFightData) OnEquipEffectChange();
}

}
