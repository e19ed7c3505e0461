#include "base/Json.h"
#include "base/Text.h"
#include "components/PlayerModel.h"
#include "components/VxAnimation.h"
#include "components/VxMountAnimation.h"
#include "core/LogHelper.h"
#include "data/BaseCoreData.h"
#include "data/EntityTables.h"
#include "data/OutLookData.h"
#include "data/PlayerData.h"
#include "data/PropData.h"
#include "engine/objects/Transform.h"
#include "entities/AvatarParts.h"
#include "entities/PlayerEntity.h"
#include "entities/StateParam.h"
#include "resources/ConfigHelper.h"

namespace Orvane {

bool PlayerEntity::Ride(int32_t magicType) {
    UnRide();
    if (!mPlayerData || IsTransformed() || mPlayerData->IsSoulState()) return false;
    int32_t model = mPlayerData->outlook->rideModelId();
    if (model <= 0) return false;
    FlxMap row = ConfigHelper::GetFlxConfig("model", model);
    if (row.length() == 0) {
        LogHelper::Error(Format("PlayerEntity:Ride() can't find config modelID = {0}", model));
        return false;
    }
    UnThrone(false);
    int32_t profession = mPlayerData->coreData->prof;
    SetParamValue(StateParam::PARAM_SHOW, false);
    mRideModelConfig = row;
    mExtraActionListConfig =
        ConfigHelper::GetFlxConfigVectorStrKey("frame_action", Format("{0}_{1}", model, profession));
    mExtraNamePos = row["lifePosition"].AsVector().ToVector3();
    mAnimation->AddMixMotionFile(EntityTables::GetRiderMotionPath(row, profession));
    mPlayerModel->Ride(ConfigHelper::GetModelPath(row), magicType);    // calls OnRideLoadComplete or LoadError later
    return true;
}

void PlayerEntity::OnRideLoadComplete(int64_t) {
    if (!mPlayerData || mRideModelConfig.length() == 0) return;
    if (Transform* mount = transform() ? transform()->Find("mount") : nullptr) {
        mMountAnimation->UpdateComponent(&mount->object());
        mMountAnimation->AddMixMotionFile(ConfigHelper::GetModelMotionPath(mRideModelConfig));
    }
    mAnimation->AddMixMotionFile(EntityTables::GetRiderMotionPath(mRideModelConfig, mPlayerData->coreData->prof));
    mPlayerData->isRide = true;
    PlayMountMotion();
}

// A rider that enters another state goes back to Stand.
bool PlayerEntity::CanSit() const {
    switch (GetCurState()) {
        case EntityState::Stand:
        case EntityState::Run:
        case EntityState::Skill:
        case EntityState::Stun:
        case EntityState::Frozen:
        case EntityState::Collect: return true;
        default: return false;
    }
}

void PlayerEntity::PlayMountMotion() {
    int32_t state = GetCurState();
    if (state == EntityState::Die && HasDied()) {    // his mount came too late: as if he had died on it
        mEntityData->propertyData()->SetProp("rideId", 0);
        return;
    }
    if (!CanSit()) mIsBackToStand = true;
    bool isSkill = state == EntityState::Skill && mSkillConfig.length() != 0;    // skills have motions of their own
    if (isSkill || state > EntityState::Skill || mStateMotion.empty()) return;
    mMountAnimation->AppendMixMotion("mount_" + mStateMotion[0]);
    PlayMotion("ride_" + mStateMotion[0], false, "");
}

bool PlayerEntity::UnRide() {
    if (!mPlayerData || (!mPlayerData->isRide && mRideModelConfig.length() == 0)) return false;
    mPlayerData->isRide = false;
    mRideModelConfig = {};
    mExtraActionListConfig = {};
    mExtraNamePos = {};
    mMountAnimation->StopMixMotion();
    mMountAnimation->ClearMixMotionFile();
    mMountAnimation->ClearAnimation();
    mAnimation->ClearMixMotionFile();
    mAnimation->StopMixMotion();
    mPlayerModel->UnRide();
    PlayStateMotion(0);
    return true;
}

void PlayerEntity::OnRideChange(VxData* node) {
    auto* prop = dynamic_cast<PropBaseData*>(node);
    std::shared_ptr<EntityData> data = mEntityData;
    mIsRideDue = GetBoolValue(StateParam::PARAM_JUMP);
    if (!prop || !data || mIsRideDue || data->coreProp->GetIntProp("impart") != 0 || IsOutOfSight()) return;
    if (prop->GetIntValue() == 1) Ride(MagicType::RIDE);
    else UnRide();
    if (data == mEntityData) OnUpdateMoreMount(nullptr);
}

bool PlayerEntity::LoadError(std::string path) {
    if (FightEntity::LoadError(path)) {    // the default model replaces it: it gets the same equipment
        if (mEntityData && !IsOutOfSight() && !IsTransformed())
            AvatarParts::Update(*mPlayerModel, *mEntityData->outlook);
        return true;
    }
    if (!mEntityData || mRideModelConfig.length() == 0 || ConfigHelper::GetModelPath(mRideModelConfig) != path)
        return false;
    int32_t mount = EntityTables::GetDefaultMountID();
    // The default mount has failed, too.
    if (mount <= 0 || mRideModelConfig["modelId"].AsInt() == mount) return false;
    mEntityData->outlook->set_rideModelId(mount);
    return true;
}

// A mount that several players share: the driver's entity shows all of them.

bool PlayerEntity::IsPassenger() const {
    PropData& props = *mEntityData->coreProp;
    return props.GetLongProp("driverId") != 0 && props.GetIntProp("passengerId") > 1;
}

std::optional<std::vector<int32_t>> PlayerEntity::PassengerProfs() const {
    Value seats;
    Json::TryParse(mEntityData->coreProp->GetStringProp("passengerProfs"), seats);
    if (!seats.IsList()) return {};
    std::vector<int32_t> professions;
    for (const Value& seat : seats.list())
        professions.push_back(seat.IsText() ? ParseNumber<int32_t>(seat.text()).value_or(0) : seat.ToInt());
    return professions;
}

void PlayerEntity::OnUpdateMoreMount(VxData*) {
    if (!mEntityData) return;
    mPlayerModel->DeleteMoreMountModel();
    OnUpdateMoreMountInfo();
}

void PlayerEntity::OnUpdateMoreMountInfo() {
    std::shared_ptr<EntityData> data = mEntityData;
    PropData& props = *data->coreProp;
    int64_t driver = props.GetLongProp("driverId");
    int32_t magic = props.GetIntProp("driverMagicalId");
    if (driver != 0 || magic != 0) UnThrone(false);
    if (!IsStory() && mIsHiddenPassenger != IsPassenger()) {
        mIsHiddenPassenger = !mIsHiddenPassenger;
        data->Hide(mIsHiddenPassenger);
        if (data != mEntityData) return;
    }
    FlxMap row = ConfigHelper::GetFlxConfig("magical_list", magic);
    auto professions = PassengerProfs();
    if (driver == 0 || !professions || professions->empty() || row.length() == 0) return;
    FlxVector models = row["passengerModel"].AsVector();
    for (size_t i = 1; i < professions->size(); ++i) {
        int32_t profession = (*professions)[i];
        if (profession > 0)
            mPlayerModel->MoreRideMount(models[models.length() == 1 ? 0 : profession - 1].AsInt(), int32_t(i) - 1);
    }
    OnEquipEffectChange();
}

// The throne.

void PlayerEntity::OnThroneMagicChange(VxData* node) {
    auto* prop = dynamic_cast<PropBaseData*>(node);
    if (!prop || !mEntityData) return;
    if (prop->GetIntValue() <= 0 || IsOutOfSight()) UnThrone(false);
    else if (IsStateOn(EntityState::Throne)) Throne();
}

void PlayerEntity::OnThroneChange(VxData* node) {
    auto* prop = dynamic_cast<PropBaseData*>(node);
    if (!prop || !mEntityData || mEntityData->coreProp->GetIntProp("throneMagicId") == 0) return;
    if (prop->GetIntValue() == 1 && !IsOutOfSight()) Throne();
    else UnThrone(false);
}

void PlayerEntity::UpdateThrone() {
    PropData& props = *mEntityData->coreProp;
    bool isSeated = props.GetIntProp("throneStates") == 1 && props.GetIntProp("throneMagicId") > 0;
    if (isSeated && !mPlayerData->isThrone) Throne();
}

bool PlayerEntity::Throne() {
    UnThrone(false);
    UnRide();
    if (!mPlayerData || IsTransformed() || mPlayerData->IsSoulState()) return false;
    int32_t magic = mPlayerData->coreProp->GetIntProp("throneMagicId");
    FlxMap magicRow = ConfigHelper::GetFlxConfig("magical_list", magic);
    if (magic <= 0 || magicRow.length() == 0) {
        LogHelper::Warning(Format("PlayerEntity:Throne() can't find config throneMagicId = {0}", magic));
        return false;
    }
    int32_t model = magicRow["model1"].AsInt();
    FlxMap row = ConfigHelper::GetFlxConfig("model", model);
    if (row.length() == 0) {
        LogHelper::Warning(Format("PlayerEntity:Throne() can't find config modelID = {0}", model));
        return false;
    }
    mPlayerData->isThrone = true;
    mExtraNamePos = row["lifePosition"].AsVector().ToVector3();
    mAnimation->AddMixMotionFile(EntityTables::GetRiderMotionPath(row, mPlayerData->coreData->prof));
    mPlayerModel->Throne(ConfigHelper::GetModelPath(row), ConfigHelper::GetModelMotionPath(row));
    return true;
}

void PlayerEntity::OnThroneLoadComplete(int64_t) {
    if (!mStateMotion.empty()) PlayMotion("throne_" + mStateMotion[0], false, "");
}

bool PlayerEntity::UnThrone(bool needQuitState) {
    if (needQuitState) {
        SetParamValue(StateParam::PARAM_THRONE, false);
        return false;
    }
    if (!mPlayerData || !mPlayerData->isThrone) return false;
    mPlayerData->isThrone = false;
    mExtraNamePos = {};
    mPlayerModel->UnThrone();
    PlayStateMotion(0);
    return true;
}

}
