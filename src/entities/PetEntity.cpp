#include "entities/PetEntity.h"

#include "context/SceneHelper.h"
#include "core/CommonHelper.h"
#include "core/LogHelper.h"
#include "data/BaseCoreData.h"
#include "data/BuffData.h"
#include "data/FeatureData.h"
#include "data/FightKinds.h"
#include "data/PropData.h"
#include "entities/PetSM.h"
#include "entities/StateParam.h"
#include "resources/ConfigHelper.h"
#include "resources/ParamConfigHelper.h"

namespace Orvane {

float PetEntity::FOLLOW_DIS() { return ParamConfigHelper::GetFloat("petFollowMinDis"); }
float PetEntity::FOLLOW_CHILD() { return ParamConfigHelper::GetFloat("childrenFollowMinDis"); }
float PetEntity::AWAY_RADIUS() { return ParamConfigHelper::GetFloat("petConstraintDis"); }

void PetEntity::InitComponent() {
    FightEntity::InitComponent();
    mState = AddCom(Make<PetSM>());
}

void PetEntity::GenEntityConfig() {
    mPetData = static_cast<PetData*>(mFightData);
    mPetConfig = ConfigHelper::GetFlxConfig("pet_base", mPetData->coreData->configID);
    if (mPetConfig.length() == 0) return;
    mConfigData.config = mPetConfig;
    mConfigData.configId = mPetConfig["id"].AsInt();
    mConfigData.modelId = 0;
}

void PetEntity::Init() {
    FightEntity::Init();
    if (!mPetData) return;
    PropData& prop = *mPetData->coreProp;
    prop.SetProp("hpMax", int64_t(1));
    prop.SetProp("hp", int64_t(1));
    prop.SetProp("speed", mPetConfig["base_speed"].AsFloat());
    SetParamValue(StateParam::PARAM_HP, int64_t(1));
    mPetData->UpdatePropData();
    if (!mPetData) return;
    prop.GetProp("isShowEffect")->Bind(Bind<&PetEntity::OnShowEffectChange>(this));
    SetCurState(EntityState::Stand);
}

void PetEntity::Uninit() {
    if (mPetData) mPetData->coreProp->GetProp("isShowEffect")->UnBind(Bind<&PetEntity::OnShowEffectChange>(this));
    FightEntity::Uninit();
    mPetData = nullptr;
    mPetConfig = {};
    mMasterData = {};
    mHasSoughtMaster = false;
    mMasterSpeed = 0;
    mFollowCount = 10;
}

void PetEntity::OnShowEffectChange(VxData*) {
    if (!mPetData->isShowEffect()) mPetData->buffData->DelAllBuffEffect();
    else ShowBuffEffects();
}

void PetEntity::OnAttackTarget(FightData* target) {
    if (mMasterData) mMasterData->featureData->Trigger(FeaTriggerType::PET_HURT, target);
}

void PetEntity::Loop() {
    FightEntity::Loop();
    if (mPetData) FollowMaster();
}

bool PetEntity::UpdateHide(const FightData& master, bool isHeroPet) {
    bool isShown = mPetData->isAirWarShow() && (isHeroPet || (mPetData->isCanShow() && !master.isInHide()));
    mPetData->set_isInHide(!isShown);
    return !isShown;
}

void PetEntity::FollowMaster() {
    if (!mMasterData) {
        mMasterData = FighterOf(SceneHelper::GetEntityData(mPetData->belongID()));
        bool isFirst = !std::exchange(mHasSoughtMaster, true);
        if (!mMasterData && isFirst)
            LogHelper::Warning(
                Format("Pet {0} stays hidden until its owner {1} is known.", mPetData->id(), mPetData->belongID()));
        if (!mMasterData) return;
    }
    FightData& master = *mMasterData;
    bool isHeroPet = master.coreData->etype == EntityType::HERO;
    if (float speed = master.propertyData()->GetFloatProp("speed", true); speed > 0) mMasterSpeed = speed;
    if (UpdateHide(master, isHeroPet) || !mPetData || mFollowCount-- >= 0) return;
    mFollowCount = -1;
    if (mPetData->IsFightState() || master.IsSoulState() || master.coreProp->GetIntProp("jumpId") > 0) return;

    Vector3 own = position(), place = master.coreData->position();
    float distance = Distance(own, place), wanted = mPetConfig["isChild"].AsBool() ? FOLLOW_CHILD() : FOLLOW_DIS();
    if (distance < wanted) {
        StopMove();
        return FaceToPoint(place);
    }
    Vector3 goal = place - master.coreData->forward() * wanted;
    if (Distance(own, goal) <= wanted) return;
    mFollowCount = isHeroPet ? 5 : 10;
    if (distance >= AWAY_RADIUS()) return UpdateToPoint(goal);
    if (mMasterSpeed > 0) mPetData->coreProp->SetProp("speed", mMasterSpeed);
    MoveToPoint(CommonHelper::GetGroundPosition(goal, 10), true, false);
}

}
