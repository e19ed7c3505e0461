#include "entities/HeroEntity.h"

#include "components/MaterialPreset.h"
#include "components/PlayerModel.h"
#include "components/VxAnimation.h"
#include "components/VxAttack.h"
#include "components/VxAudio.h"
#include "components/VxListener.h"
#include "components/VxMaterial.h"
#include "components/VxMove.h"
#include "context/EventDispatcher.h"
#include "context/GlobalContext.h"
#include "context/PlayerInfo.h"
#include "context/Whereabouts.h"
#include "core/LogHelper.h"
#include "core/TweenUtil.h"
#include "data/BaseCoreData.h"
#include "data/BuffData.h"
#include "data/HeroData.h"
#include "data/OutLookData.h"
#include "data/PropData.h"
#include "entities/EntityUtil.h"
#include "entities/StateParam.h"
#include "net/ProtoHelper.h"
#include "resources/ConfigHelper.h"
#include "resources/ParamConfigHelper.h"

namespace Orvane {

namespace {
    enum RollType : int32_t { ROLL = 1, SPRINT, SPRINT_END };         // RollHandler::type
    enum MountKind : int32_t { DRIVER = 1, PASSENGER, OWN_MOUNT };    // argument of the event OnUpdateMuchMount
}

int32_t HeroEntity::ROLL_DIS() { return ParamConfigHelper::GetInt("rollDis", 0); }
float HeroEntity::ADD_SPEED_MULT() { return ParamConfigHelper::GetFloat("quickAddSpped"); }
float HeroEntity::MOUNT_SPEED_MULT() { return ParamConfigHelper::GetFloat("mountAddSpped"); }
int32_t HeroEntity::RUN_AUDIO_ID() { return ParamConfigHelper::GetInt("runAudio", 0); }
int32_t HeroEntity::SPEED_RUN_AUDIO_ID() { return ParamConfigHelper::GetInt("runQuickAudio", 0); }

void HeroEntity::GenEntityConfig() {
    mHeroData = static_cast<HeroData*>(mEntityData.get());
    PlayerEntity::GenEntityConfig();
}

std::shared_ptr<VxModel> HeroEntity::CreateModel() { return Make<HeroModel>(); }

void HeroEntity::Init() {
    mAnimation->set_alwaysActive(true);
    PlayerEntity::Init();
    std::shared_ptr<EntityData> data = mEntityData;
    if (!data) return;
    mPlayerModel->SetAlwaysEffect();
    mHeroData->stickData->Bind(Bind<&HeroEntity::OnHeroStickChange>(this));
    mListener->AddEvent(ComEvent::ATTACK_TRIGGER_ACTION, Bind<&HeroEntity::OnTriggerAction>(this));
    data->coreProp->SetProp("isFobidSprint", false);
    data->coreProp->SetProp("hadeState", false);
    data->outlook->set_materialId(1);
}

void HeroEntity::Uninit() {
    if (!mHeroData) return;
    mHeroData->stickData->UnBind(Bind<&HeroEntity::OnHeroStickChange>(this));
    mHeroData->UpdateFeaturesList();
    PlayerEntity::Uninit();
    mHeroData = nullptr;
    mIsStickDue = false;
    mRunAudioID = mRideSoundId = 0;
    mAddSpeed = mOldSpeed = mRaisedSpeed = 0;
    mSpeedProps = {};
}

void HeroEntity::ResetLocalData() {
    if (!mHeroData) return;
    if (std::exchange(mHeroData->isAwaitingPlace, false)) mHeroData->isLocked = false;    // no answer will come now
    EndJump();
    if (GetBoolValue(StateParam::PARAM_ATTACK)) {
        EndSkill();
        StopAttack();
    }
    mAttack->ResetAttackState();
    if (IsStateOn(EntityState::Run)) SetCurState(EntityState::Stand);    // also ends the sound of his steps
    ResetAddSpeed();
    if (mHeroData) mHeroData->buffData->ClearData();
}

// Movement.

void HeroEntity::Loop() {
    PlayerEntity::Loop();
    if (!mIsStickDue || !CanMove(false) || !mMove->HasAgent() || IsActionDue()) return;
    mIsStickDue = false;
    if (mHeroData->stickData->IsHaveDir()) mHeroData->stickData->DirtyData();
}

bool HeroEntity::IsActionDue() const {
    using S = EntityState;
    if (GetBoolValue(StateParam::PARAM_MOVE)) return false;    // a newer move comes first
    bool isRoll = GetBoolValue(StateParam::PARAM_ROLL), isSkill = GetBoolValue(StateParam::PARAM_ATTACK);
    switch (GetCurState()) {
        case S::Run:    // by way of Stand
        case S::Stand:
        case S::Rigidity:
        case S::RigiditySlight:
        case S::Show:
        case S::Throne:
        case S::Emoji: return isRoll || isSkill;
        case S::Skill: return isRoll;
        default: return false;
    }
}

void HeroEntity::OnHeroStickChange(VxData*) {
    if (!mHeroData) return;
    constexpr float NONE = 1e-10f;
    Vector3 direction = mHeroData->stickData->value;
    Vector3 before = std::exchange(mHeroData->preStickDirection, direction);
    bool isHeld = SqrLength(direction) >= NONE;
    mIsStickDue = isHeld && (IsActionDue() || mHeroData->isLocked || !mMove->HasAgent());
    if (mIsStickDue) return;
    if (isHeld) MoveToDir(direction, {}, true);
    else if (SqrLength(before) >= NONE) StopMove();
}

void HeroEntity::FaceToStick() {
    if (mHeroData->stickData->IsHaveDir()) FaceToDirection(mHeroData->stickData->value);
}

bool HeroEntity::CanMove(bool isForce) { return mHeroData && !mHeroData->isLocked && PlayerEntity::CanMove(isForce); }

void HeroEntity::OnTriggerAction(int64_t) {
    if (!mHeroData || (IsStateOn(EntityState::Skill) && !mAttack->IsAllowAllAction())) return;
    SetParamValue(StateParam::PARAM_NO_MOVE, false);
    if (mHeroData->stickData->IsHaveDir()) mHeroData->stickData->DirtyData();
}

void HeroEntity::OnMovePointEnd(int64_t value) {
    PlayerEntity::OnMovePointEnd(value);
    if (mHeroData && mHeroData->stickData->IsHaveDir()) OnTriggerAction(0);
}

void HeroEntity::StopMove() {
    if (mHeroData && mMove->IsMove()) mHeroData->clickData->VisibleTag();
    PlayerEntity::StopMove();
}

void HeroEntity::UpdateToPoint(const Vector3& target) {
    PlayerEntity::UpdateToPoint(target);
    mIsStickDue = true;
}

void HeroEntity::MoveToPoint(const Vector3& targetPos, bool isForce, bool isIngroneObstruct) {
    MoveAndTell(targetPos, isForce, isIngroneObstruct);
}

Vector3 HeroEntity::OnUpdateMotionOffset(const Vector3& offset, float duration) {
    Vector3 target = PlayerEntity::OnUpdateMotionOffset(offset, duration);
    if (!mIsNetwork()) return target;
    Vector3 last;
    target = EntityUtil::CanReach(position(), target, 0.5f, last) ? last : position();
    ProtoHelper::SendMotionMoveData(target);
    return target;
}

void HeroEntity::Transmit(int32_t type, const Vector3& scenePos) {
    if (!mHeroData) return;
    if (!mIsNetwork()) return UpdateToPoint(scenePos);
    StopAttack();
    mHeroData->isLocked = mHeroData->isAwaitingPlace = mIsStickDue = true;
    if (mMoveData.moveType == MoveType::DIR) StopMove();
    ProtoHelper::SendTransmitData(type, scenePos);
}

void HeroEntity::OnJumpIDChange(VxData* node) {
    auto* prop = dynamic_cast<PropBaseData*>(node);
    int32_t jump = prop ? prop->GetIntValue() : 0;
    if (jump > 0 && Whereabouts::player().isChangingScene) {
        LogHelper::Warning("hero is tryScene ing................");
        // Reset, so that the hero can jump there later: listeners aren't called for an equal value.
        if (mHeroData && !IsStateOn(EntityState::Jump)) mHeroData->coreProp->SetProp("jumpId", 0);
        return;
    }
    PlayerEntity::OnJumpIDChange(node);
    if (jump > 0 && mIsNetwork()) ProtoHelper::SendJumpData(jump);
}

void HeroEntity::SetEntityJumpPart(int32_t part) { mHeroData->jumpPartData->set_part(part); }

void HeroEntity::OnStateChange(int64_t curState) {
    PlayerEntity::OnStateChange(curState);
    UpdateRunAudio();
}

// Speeds and steps.

void HeroEntity::AddSpeed(float multiplier) {
    if (!mHeroData) return;
    PropData* props = mHeroData->propertyData();
    bool isRaised = mOldSpeed > 0 && props == mSpeedProps.get() && props->GetFloatProp("speed") == mRaisedSpeed;
    if (isRaised && multiplier == mAddSpeed) return;
    RevertSpeed();
    if (!mHeroData || props != mHeroData->propertyData()) return;    // a listener has removed or transformed the hero
    float speed = props->GetFloatProp("speed");
    mAddSpeed = multiplier;
    mOldSpeed = speed;
    mSpeedProps = props;
    mRaisedSpeed = speed + speed * multiplier;
    props->SetProp("speed", mRaisedSpeed);
}

void HeroEntity::RevertSpeed() {
    float speed = std::exchange(mOldSpeed, 0);
    mAddSpeed = 0;
    // If the speed was changed meanwhile, the new value stays.
    if (speed > 0 && mSpeedProps && mSpeedProps->GetFloatProp("speed") == mRaisedSpeed)
        mSpeedProps->SetProp("speed", speed);
}

void HeroEntity::ResetAddSpeed() {
    if (mAddSpeed > 0) AddSpeed(mAddSpeed);
}

void HeroEntity::UpdateRunAudio() {
    if (!mHeroData) return;
    int32_t sound = 0;
    if (IsStateOn(EntityState::Run)) {
        float speed = mHeroData->propertyData()->GetFloatProp("speed", true);
        bool isQuick = speed >= mPlayerConfig["quickRunSpeed"].AsFloat();
        sound = mRideSoundId != 0 ? mRideSoundId : isQuick ? SPEED_RUN_AUDIO_ID() : RUN_AUDIO_ID();
    }
    if (sound == mRunAudioID) return;
    if (mRunAudioID != 0) mAudio->StopAudio(mRunAudioID);
    mRunAudioID = sound;
    PlayAudio(sound);
}

void HeroEntity::OnRoll(VxData* node) {
    auto* roll = dynamic_cast<RollHandler*>(node);
    std::shared_ptr<EntityData> data = mEntityData;
    if (!roll || !data) return;
    RevertSpeed();
    data->propertyData()->SetProp("rideId", 0);
    if (data != mEntityData || data->IsSoulState()) return;
    if (roll->type == SPRINT) return StartSprint();
    if (roll->type == SPRINT_END) return EndSprint();
    if (IsStateOn(EntityState::Skill) && !mAttack->IsAllowAllAction()) return;
    if (mHeroData->buffData->IsHaveEffect(BuffEffectType::ForbidSprint)) return;
    PlayerEntity::OnRoll(node);
    mIsStickDue = true;
    if (mHeroData) mHeroData->clickData->VisibleTag();
}

void HeroEntity::StartSprint() {
    AddSpeed(ADD_SPEED_MULT());
    if (!IsStateOn(EntityState::Run) || mStateMotion.size() < 2) return;
    if (mHeroData->propertyData()->GetFloatProp("speed", true) < mPlayerConfig["quickRunSpeed"].AsFloat()) return;
    PlayMotion(mStateMotion[1], true, "");
    UpdateRunAudio();
}

void HeroEntity::EndSprint() {
    if (!IsStateOn(EntityState::Run) || mStateMotion.empty()) return;
    PlayMotion(mStateMotion[0], true, "");
    UpdateRunAudio();
}

void HeroEntity::OnRollHandler() {
    const StickData& stick = *mHeroData->stickData;
    Vector3 direction = forward();
    if (stick.IsHaveDir()) direction = SqrLength(stick.value) > 1e-10f ? Normalized(stick.value) : Vector3();
    RollHandler& roll = *mHeroData->rollHandler;
    roll.forward = direction;
    roll.pos = position();
    roll.type = ROLL;
    FaceToDirection(direction);
    OnTweenPos(position() + direction * float(ROLL_DIS()), ROLL_TIME(), EaseType::OutQuad, 0);
    if (mIsNetwork()) ProtoHelper::SendSprintData(roll.forward, roll.pos);
}

// Mounts.

bool HeroEntity::Ride(int32_t magicType) {
    if (!mHeroData) return false;
    if (mHeroData->rollHandler->type == SPRINT) {
        mHeroData->rollHandler->type = SPRINT_END;
        RevertSpeed();
        EndSprint();
    }
    if (!PlayerEntity::Ride(magicType) || !mHeroData) return false;
    mRideSoundId = mRideModelConfig["soundId"].AsInt();
    AddSpeed(MOUNT_SPEED_MULT());
    UpdateRunAudio();
    return true;
}

bool HeroEntity::UnRide() {
    if (!PlayerEntity::UnRide()) return false;
    mRideSoundId = 0;
    RevertSpeed();
    ShowFade();
    UpdateRunAudio();
    return true;
}

void HeroEntity::OnUpdateMoreMountInfo() {
    std::shared_ptr<EntityData> data = mEntityData;
    PropData& props = *data->coreProp;
    int64_t driver = props.GetLongProp("driverId");
    int32_t kind = IsPassenger() ? PASSENGER : driver != 0 && PassengerProfs() ? DRIVER : OWN_MOUNT;
    bool canRide = !IsTransformed() && !mHeroData->IsSoulState();
    bool isRiding =
        kind == PASSENGER || (canRide && props.GetIntProp("rideId") == 1 && props.GetIntProp("rideMagicId") > 0);
    if (isRiding) AddSpeed(MOUNT_SPEED_MULT());
    else if (mHeroData->rollHandler->type == SPRINT) ResetAddSpeed();
    else RevertSpeed();
    if (data != mEntityData) return;
    GlobalContext::eventDispatcher->Execute(VxEventType::OnUpdateMuchMount, kind, int32_t(driver));
    if (data == mEntityData) PlayerEntity::OnUpdateMoreMountInfo();
}

// Looks.

void HeroEntity::ShowFade() {
    if (!mHeroData) return;
    bool isFaded = mHeroData->IsSoulState() || mHeroData->IsHideState();
    mHeroData->effect->Trigger({int32_t(SpecialEffect::Fade), id(), id(), isFaded});
}

void HeroEntity::OnSoulChange(VxData*) {
    if (!mHeroData) return;
    if (mHeroData->IsSoulState()) StopAttack();
    ShowFade();
}

void HeroEntity::OnSubProfChange(VxData* node) {
    auto* prop = dynamic_cast<PropBaseData*>(node);
    if (prop && prop->GetIntValue() != 0) PlayerInfo::player().prof = prop->GetIntValue();
    PlayerEntity::OnSubProfChange(node);
}

void HeroEntity::OnGameObjectChanged(ValueList args) {
    PlayerEntity::OnGameObjectChanged(std::move(args));
    SetMaterialEffectXray();
    mRunAudioID = 0;    // the sound of his steps has ended with the last model
    UpdateRunAudio();
}

void HeroEntity::OnMaterialsRead(int64_t value) {
    SetMaterialEffectXray();
    PlayerEntity::OnMaterialsRead(value);
}

// Draws the hero's outline through everything that hides it from the camera.
void HeroEntity::SetMaterialEffectXray() {
    if (!mHeroData) return;
    auto set = [this, color = std::make_shared<Color>(0.05f, 0.82f, 0.93f, 0.5f)](
                   std::initializer_list<ShaderType> shaders, int32_t effect, std::initializer_list<bool> flags) {
        ValueList filters, args{color, 2.0f, 10.0f};
        for (ShaderType shader : shaders) filters.push_back(int32_t(shader));
        for (bool flag : flags) args.push_back(flag);
        mMaterial->SetShaderTypeFilters(filters);
        mMaterial->SetMaterialEffect(effect, args);
    };
    set({ShaderType::VxCharacter, ShaderType::VxPlayer}, MaterialPreset::Xray, {false, true});
    set({ShaderType::VxCharacterTransparent}, MaterialPreset::Xray, {true, true});
    set({ShaderType::VxCharacterCubemap}, MaterialPreset::CharacterCubemapXray, {true});
    mMaterial->ClearShaderTypeFilters();
}

}
