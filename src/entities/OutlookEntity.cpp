#include "entities/OutlookEntity.h"

#include "components/PlayerModel.h"
#include "components/VxAnimation.h"
#include "components/VxEffect.h"
#include "components/VxMaterial.h"
#include "data/BaseCoreData.h"
#include "data/EntityData.h"
#include "data/EntityTables.h"
#include "data/OutLookData.h"
#include "data/PropData.h"
#include "entities/AvatarParts.h"
#include "entities/EntityUtil.h"
#include "resources/ConfigHelper.h"

namespace Orvane {

void OutlookEntity::InitComponent() {
    mListener = AddCom(Make<VxListener>());
    mAnimation = AddCom(Make<VxAnimation>());
    mEffect = AddCom(Make<VxEffect>());
    mModel = mPlayerModel = AddCom(Make<PlayerModel>());
    mMaterial = AddCom(Make<VxMaterial>());
}

void OutlookEntity::Init() {
    for (auto& com : mComList) {
        com->SetID(id());
        com->Create();
    }
    mPlayerModel->SetAlwaysEffect();
    mEntityData->isInView = true;
    mEntityData->outlook->Bind(Bind<&OutlookEntity::OnChangeOutLook>(this));
    mListener->AddEvent(ComEvent::MODEL_CHANGE_EVENT, Bind<&OutlookEntity::OnGameObjectChanged>(this));
    mListener->AddEvent(ComEvent::MODEL_RELEASE_EVENT, Bind<&OutlookEntity::OnModelRelease>(this));
    mListener->AddEvent(ComEvent::LOAD_RIDE_COMPLETE, Bind<&OutlookEntity::OnRideLoadComplete>(this));
    mListener->AddEvent(ComEvent::MOTION_LOAD_COMPELTE, Bind<&OutlookEntity::OnMotionLoadCompelte>(this));
}

void OutlookEntity::Uninit() {
    BaseEntity::Uninit();
    mModelID = mRideModelId = 0;
    mRideModelConfig = {};
    isRide = false;
}

void OutlookEntity::UpdateVisible(bool, bool) { SetActive(true, false); }

void OutlookEntity::UpdateOutLook(OutLookData* outlook) {
    std::shared_ptr<EntityData> data = mEntityData;
    if (std::exchange(mModelID, outlook->curModel()) != outlook->curModel()) {
        ChangeModel(mModelID, true);
        if (data != mEntityData) return;
        std::vector<std::string> motions = EntityUtil::GetMotion(EntityState::Stand);
        if (!motions.empty()) PlayMotion(motions[0], true, "");
    }
    AvatarParts::Update(*mPlayerModel, *outlook);
    int32_t ride = data->coreProp->GetIntProp("rideId") == 1 ? outlook->rideModelId() : 0;
    if (std::exchange(mRideModelId, ride) != ride) {
        if (ride > 0) OnRide(ride);
        else UnRide();
    }
    Loop();    // so that it is shown in the same frame
    if (data == mEntityData) OnEquipEffectChange();
}

void OutlookEntity::OnRide(int32_t modelId) {
    FlxMap row = ConfigHelper::GetFlxConfig("model", modelId);
    if (row.length() == 0) return;
    UnRide();
    mRideModelConfig = row;
    isRide = true;
    mAnimation->AddMixMotionFile(ConfigHelper::GetModelMotionPath(row));
    mAnimation->AddMixMotionFile(EntityTables::GetRiderMotionPath(row, mEntityData->coreData->prof));
    // Calls OnRideLoadComplete or LoadError later.
    mPlayerModel->Ride(ConfigHelper::GetModelPath(row), MagicType::RIDE);
}

void OutlookEntity::OnRideLoadComplete(int64_t) {
    std::vector<std::string> motions = EntityUtil::GetMotion(EntityState::Stand);
    if (!isRide || motions.empty()) return;
    mAnimation->AppendMixMotion("mount_" + motions[0]);
    std::string motion = "ride_" + motions[0];
    if (IsModelMotionReady()) mAnimation->PlayMotion(motion, false, 1);
    else mAnimation->SetWaitAndReplaceAnim(motion, "");
}

void OutlookEntity::UnRide() {
    if (!std::exchange(isRide, false)) return;
    mRideModelConfig = {};
    mAnimation->StopMixMotion();
    mAnimation->ClearMixMotionFile();
    PlayMotion(normalShow, true, "");
    mPlayerModel->UnRide();
}

bool OutlookEntity::LoadError(std::string path) {
    if (mModelConfig.length() != 0 && ConfigHelper::GetModelPath(mModelConfig) == path) {
        ChangeModel(EntityTables::GetDefaultModelIDByPath(path), false);
        if (mEntityData) AvatarParts::Update(*mPlayerModel, *mEntityData->outlook);
        return true;
    }
    if (!isRide || ConfigHelper::GetModelPath(mRideModelConfig) != path) return false;
    int32_t mount = EntityTables::GetDefaultMountID();
    if (mRideModelConfig["modelId"].AsInt() == mount) return false;    // the default mount has failed, too
    OnRide(mount);
    return true;
}

}
