#include "entities/PlayerEntity.h"

#include "components/PlayerModel.h"
#include "components/VxAnimation.h"
#include "components/VxAttack.h"
#include "components/VxAudio.h"
#include "components/VxBehit.h"
#include "components/VxEffect.h"
#include "components/VxHud.h"
#include "components/VxMaterial.h"
#include "components/VxMountAnimation.h"
#include "components/VxMove.h"
#include "components/VxName.h"
#include "components/VxTrack.h"
#include "context/PlayerInfo.h"
#include "context/SceneHelper.h"
#include "core/PositionTween.h"
#include "data/AoiSkillData.h"
#include "data/BaseCoreData.h"
#include "data/BuffData.h"
#include "data/OutLookData.h"
#include "data/PlayerData.h"
#include "data/PropData.h"
#include "data/StateData.h"
#include "entities/AvatarParts.h"
#include "entities/PlayerSM.h"
#include "entities/StateParam.h"
#include "resources/ConfigHelper.h"

namespace Orvane {

void PlayerEntity::GenEntityConfig() {
    mPlayerData = mEntityData->AsPlayer();
    mConfigData.config = mPlayerConfig = ConfigHelper::GetFlxConfig("player", mEntityData->coreData->prof);
}

void PlayerEntity::InitComponent() {
    mMaterial = AddCom(Make<VxMaterial>());
    mName = AddCom(Make<VxName>());
    mHud = AddCom(Make<VxHud>());
    mAttack = AddCom(Make<VxAttack>());
    mListener = AddCom(Make<VxListener>());
    mAudio = AddCom(Make<VxAudio>());
    mAnimation = AddCom(Make<VxAnimation>());
    mMountAnimation = AddCom(Make<VxMountAnimation>());
    mMove = AddCom(Make<VxMove>());
    mBehit = AddCom(Make<VxBehit>());
    mTrack = AddCom(Make<VxTrack>());
    mState = AddCom(Make<PlayerSM>());
    mEffect = AddCom(Make<VxEffect>());
    mModel = AddCom(CreateModel());
    mPlayerModel = static_cast<PlayerModel*>(mModel);
}

std::shared_ptr<VxModel> PlayerEntity::CreateModel() { return Make<PlayerModel>(); }

void PlayerEntity::ListenToProps(bool isOn) {
    const std::pair<const char*, OnDataNotify> listeners[] = {
        {"isSoul", Bind<&PlayerEntity::OnSoulChange>(this)},
        {"rideId", Bind<&PlayerEntity::OnRideChange>(this)},
        {"throneMagicId", Bind<&PlayerEntity::OnThroneMagicChange>(this)},
        {"throneStates", Bind<&PlayerEntity::OnThroneChange>(this)},
        {"collectState", Bind<&PlayerEntity::OnCollectChange>(this)},
        {"impart", Bind<&PlayerEntity::OnImpartChange>(this)},
        {"emoji", Bind<&PlayerEntity::OnEmojiChange>(this)},
        {"jumpId", Bind<&PlayerEntity::OnJumpIDChange>(this)},
        {"isShowEffect", Bind<&PlayerEntity::OnShowEffectChange>(this)},
        {"rideMagicId", Bind<&PlayerEntity::OnUpdateMoreMount>(this)},
        {"driverId", Bind<&PlayerEntity::OnUpdateMoreMount>(this)},
        {"driverMagicalId", Bind<&PlayerEntity::OnUpdateMoreMount>(this)},
        {"passengerId", Bind<&PlayerEntity::OnUpdateMoreMount>(this)},
        {"passengerProfs", Bind<&PlayerEntity::OnUpdateMoreMount>(this)},
        {"subProf", Bind<&PlayerEntity::OnSubProfChange>(this)}};
    for (auto& [name, listener] : listeners) {
        PropBaseData* prop = mEntityData->coreProp->GetProp(name);
        isOn ? prop->Bind(listener) : prop->UnBind(listener);
    }
}

void PlayerEntity::Init() {
    FightEntity::Init();
    std::shared_ptr<EntityData> data = mEntityData;
    if (!data) return;
    mListener->AddEvent(ComEvent::MODEL_RENDER_EVENT, Bind<&PlayerEntity::OnRenderChanged>(this));
    mListener->AddEvent(ComEvent::LOAD_RIDE_COMPLETE, Bind<&PlayerEntity::OnRideLoadComplete>(this));
    mListener->AddEvent(ComEvent::LOAD_Throne_COMPLETE, Bind<&PlayerEntity::OnThroneLoadComplete>(this));
    SetCurState(EntityState::Stand);

    PropData& props = *data->coreProp;
    if (!mIsNetwork()) {
        int32_t level = PlayerInfo::player().level;
        FlxMap row = ConfigHelper::GetFlxConfig("level_attribute", level);
        constexpr std::pair<const char*, const char*> values[] = {{"level", "level"},   {"hpMax", "base_hpMax"},
                                                                  {"hp", "base_hpMax"}, {"atk", "base_atk"},
                                                                  {"def", "base_def"},  {"sunder", "base_sunder"}};
        for (auto& [name, column] : values)
            if (row.length() != 0) props.SetProp(name, row[column].AsInt());
        props.SetProp("rideId", 1);    // makes it mount when its outlook is first shown
    }
    props.SetProp("speed", mPlayerConfig["base_speed"].AsFloat());
    props.SetProp("isSoul", 0);
    if (data != mEntityData) return;
    ListenToProps(true);
    data->UpdatePropData();
    if (data == mEntityData) SetParamValue(StateParam::PARAM_HP, data->propertyData()->GetLongProp("hp"));
}

void PlayerEntity::Uninit() {
    if (!mEntityData) return;
    UnThrone(false);
    ListenToProps(false);
    FightEntity::Uninit();
    mPlayerData = nullptr;
    if (mJumpCurveTween) mJumpCurveTween->Destroy();
    if (mJumpStraightTween) mJumpStraightTween->Destroy();
    mJumpCfg = {};
    mJumpPart = 0;
    mRideModelConfig = {};
    mIsLanding = mIsRideDue = mIsBackToStand = mIsHiddenPassenger = false;
}

bool PlayerEntity::IsStory() const { return mEntityData->coreProp->GetIntProp("isStory") == 1; }
bool PlayerEntity::IsOutOfSight() const { return mEntityData->isInHide() && !IsStory(); }
bool PlayerEntity::IsTransformed() const {
    const BuffData& buffs = *mFightData->buffData;
    return buffs.IsHaveEffect(BuffEffectType::CosPlay) || buffs.IsHaveEffect(BuffEffectType::CosPlayProp);
}

// Equipment.

void PlayerEntity::UpdateOutLook(OutLookData* outlook) {
    std::shared_ptr<EntityData> data = mEntityData;
    FightEntity::UpdateOutLook(outlook);
    if (!data || data != mEntityData) return;
    if (IsTransformed()) {
        UnRide();    // the mount may still be there if the player was out of view when he transformed
        UnThrone(false);
        return;
    }
    if (IsOutOfSight()) return;
    int32_t ride = outlook->GetMaigicByPart(MagicType::RIDE);
    FlxMap row = ConfigHelper::GetFlxConfig("magical_list", ride);
    if (row.length() != 0) mPlayerData->isMagicFightMount = row["isMagicFightMount"].AsBool();
    data->coreProp->SetProp("rideMagicId", ride);
    if (data != mEntityData) return;
    AvatarParts::Update(*mPlayerModel, *outlook);
    data->modelData->modelId = outlook->curModel();
    UpdateThrone();
    OnRideChange(data->coreProp->GetProp("rideId"));
    if (data == mEntityData) OnEquipEffectChange();
}

void PlayerEntity::OnEquipEffectChange() {
    if (!mEntityData) return;
    if (!IsStory() && (IsPassenger() || mEntityData->isInHide() || !mEntityData->isShowEffect())) return;
    FightEntity::OnEquipEffectChange();
}

void PlayerEntity::OnShowEffectChange(VxData* node) {
    auto* prop = dynamic_cast<PropBaseData*>(node);
    if (!prop || !mFightData) return;
    if (!prop->GetBoolValue()) {
        ClearEquipEffect();
        mFightData->buffData->DelAllBuffEffect();
    } else if (!mFightData->isInHide()) {
        OnEquipEffectChange();
        ShowBuffEffects();
    }
}

void PlayerEntity::OnInHideChange(VxData* node) {
    std::shared_ptr<EntityData> data = mEntityData;
    if (!data) return;
    UpdateOutLook(data->outlook.get());
    if (data == mEntityData) FightEntity::OnInHideChange(node);
}

void PlayerEntity::OnSoulChange(VxData*) {
    if (!mEntityData) return;
    bool isSoul = mEntityData->IsSoulState();
    if (isSoul) StopAttack();
    UpdateVisible(!isSoul, false);
}

void PlayerEntity::OnMotionLoadCompelte(int64_t value) {
    FightEntity::OnMotionLoadCompelte(value);
    OnSoulChange(nullptr);
}

void PlayerEntity::OnSubProfChange(VxData* node) {
    auto* prop = dynamic_cast<PropBaseData*>(node);
    int32_t profession = prop ? prop->GetIntValue() : 0;
    std::shared_ptr<EntityData> data = mEntityData;
    if (profession == 0 || !data) return;
    data->coreData->prof = profession;
    if (IsStateOn(EntityState::Throne)) SetCurState(EntityState::Stand);
    ClearEquipEffect();
    data->outlook->UpdateModelID(profession);
}

Transform* PlayerEntity::GetWeekBuddyTransform() {
    if (!mPlayerData) return nullptr;
    auto& command = mPlayerData->skillHandler->skillData;
    const std::vector<int64_t>& targets = (command ? command : mPlayerData->aoiSkillData)->targetList;
    if (targets.empty()) return nullptr;
    auto health = [](EntityData& data) {
        PropData& props = *data.propertyData();
        return double(props.GetLongProp("hp")) / double(props.GetLongProp("hpMax"));
    };
    int64_t weakest = id();
    double least = health(*mPlayerData);
    for (int64_t target : targets) {
        EntityData* data = SceneHelper::GetEntityData(target);
        if (!data || !mPlayerData->IsTeamMember(data) || !(health(*data) < least)) continue;
        weakest = target;
        least = health(*data);
    }
    auto* view = SceneHelper::GetObjectById<BaseEntity>(weakest);
    return view ? view->transform() : nullptr;
}

}
