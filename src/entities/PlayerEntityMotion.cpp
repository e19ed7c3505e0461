#include "base/Text.h"
#include "components/VxAnimation.h"
#include "components/VxListener.h"
#include "components/VxModel.h"
#include "core/CommonHelper.h"
#include "core/EffectHelper.h"
#include "core/LogHelper.h"
#include "data/BaseCoreData.h"
#include "data/EntityTables.h"
#include "data/PlayerData.h"
#include "data/PropData.h"
#include "entities/EntityUtil.h"
#include "entities/PlayerEntity.h"
#include "entities/StateParam.h"
#include "resources/ConfigHelper.h"

namespace Orvane {

void PlayerEntity::Loop() {
    TweenLoop(mJumpCurveTween.get());
    TweenLoop(mJumpStraightTween.get());
    FightEntity::Loop();
    if (HasDied()) EndPose();
    if (std::exchange(mIsBackToStand, false) && mPlayerData && mPlayerData->isRide && !CanSit())
        SetCurState(EntityState::Stand);
}

// The states of emotes, meditation and dances have no way to Die but by Stand. Collecting ends only when the server says
// so ("collectState").
void PlayerEntity::EndPose() {
    for (int32_t pose : {StateParam::PARAM_MEDIT, StateParam::PARAM_DANCEID}) SetParamValue(pose, false);
    if (IsStateOn(EntityState::Emoji)) SetCurState(EntityState::Stand);
}

void PlayerEntity::PlayStateMotion(size_t index) {
    if (index < mStateMotion.size()) PlayMotion(mStateMotion[index], true, "");
}

void PlayerEntity::OnStateChange(int64_t curState) {
    std::shared_ptr<EntityData> data = mEntityData;
    FightEntity::OnStateChange(curState);
    if (!data || data != mEntityData) return;
    if (mPlayerData->isRide) {
        if (curState == EntityState::Die) {
            data->propertyData()->SetProp("rideId", 0);
            return;
        }
        PlayMountMotion();
    }
    switch (curState) {
        case EntityState::Sprint: return OnRollHandler();
        case EntityState::Meditation: return PlayImpart();
        case EntityState::Emoji: return PlayEmoji();
        case EntityState::Jump: return PlayJumpPart();
        default: return;
    }
}

void PlayerEntity::OnMoveHandler() {
    if (mPlayerData && !mPlayerData->isRide) PlayRunMotion(mPlayerConfig["quickRunSpeed"].AsFloat());
    FightEntity::OnMoveHandler();
}

void PlayerEntity::OnRollHandler() {
    Vector3 target = mEntityData->rollHandler->pos;
    FaceToPoint(target);
    OnTweenPos(target, ROLL_TIME(), EaseType::OutQuad, 0);
}

void PlayerEntity::OnUseSkill() {
    std::shared_ptr<EntityData> data = mEntityData;
    if (data && mSkillConfig.length() != 0) {
        OnCheckGradSkill(EntityTables::GetSkillOnMountNameById(id(), mSkillConfig));
        if (data != mEntityData) return;
        if (!mPlayerData->isMagicFightMount) UnRide();
    }
    if (data == mEntityData) FightEntity::OnUseSkill();
}

// Lets the player's guardian spirit play its part of the skill.
void PlayerEntity::OnCheckGradSkill(const std::string& motion) {
    if (mSkillConfig["specialType"].AsInt() != 1) return;
    for (int32_t magic : mEntityData->coreData->magicalList) {
        FlxMap row = ConfigHelper::GetFlxConfig("magical_list", magic);
        if (row["showType"].AsInt() != MagicType::GUARDIAN_SPIRIT) continue;
        int64_t effect = row["effectId1"].AsInt();
        if (effect != 0) mListener->Post(ComEvent::MOTION_EFFECT_MOTION, effect, motion);
        return;
    }
}

void PlayerEntity::OnBehit(VxData* node) {
    auto* hit = dynamic_cast<BeHitBoxData*>(node);
    if (!hit || !mPlayerData) return;
    int32_t reaction = EntityUtil::GetState(hit->targetMotion());
    bool isLight = reaction == EntityState::Rigidity || reaction == EntityState::RigiditySlight;
    if (isLight && mPlayerData->isRide) return OnGotDamage(hit->hitId, hit->hurt, hit->hitBoxConfig.get());
    if (!isLight) UnRide();
    FightEntity::OnBehit(node);
}

// Collecting and emotes.

void PlayerEntity::OnCollectChange(VxData* node) {
    if (auto* prop = dynamic_cast<PropBaseData*>(node)) SetParamValue(StateParam::PARAM_COLLECT, prop->GetBoolValue());
}

void PlayerEntity::OnImpartChange(VxData* node) {
    auto* prop = dynamic_cast<PropBaseData*>(node);
    if (!prop) return;
    bool isMeditating = prop->GetIntValue() != 0;
    if (isMeditating) UnRide();
    SetParamValue(StateParam::PARAM_MEDIT, isMeditating);
}

void PlayerEntity::PlayImpart() {
    FaceToDirection(FORWARD);
    int32_t kind = mEntityData->coreProp->GetIntProp("impart");
    if (kind == 1) PlayStateMotion(0);
    if (kind == 2 || kind == 3) PlayStateMotion(1);
}

void PlayerEntity::OnEmojiChange(VxData* node) {
    auto* prop = dynamic_cast<PropBaseData*>(node);
    if (!prop) return;
    bool isShown = prop->GetIntValue() != 0;
    if (isShown && IsStateOn(EntityState::Emoji)) return PlayEmoji();
    if (isShown) {
        UnRide();
        StopMove();
    }
    SetParamValue(StateParam::PARAM_EMOJI, isShown);
}

void PlayerEntity::PlayEmoji() {
    int32_t emoji = mEntityData->coreProp->GetIntProp("emoji");
    if (emoji >= 1 && size_t(emoji) <= mStateMotion.size())
        PlayMotion(mStateMotion[size_t(emoji) - 1], false, EmojiPath());
}

std::string PlayerEntity::EmojiPath() const {
    return Format("{0}/motion_{1}_emoji.prefab", mModelConfig["path"].AsString(),
                  EntityTables::GetProfShortName(mEntityData->coreData->prof));
}

void PlayerEntity::PlayDanceMotion(std::string motionName) {
    if (mEntityData) PlayMotion(std::move(motionName), false, EmojiPath());
}

// Jumps.

void PlayerEntity::OnJumpIDChange(VxData* node) {
    auto* prop = dynamic_cast<PropBaseData*>(node);
    if (!prop || !mEntityData) return;
    int32_t jump = prop->GetIntValue();
    FlxVector parts = ConfigHelper::GetFlxConfigVector("jump_path", jump);
    if (jump <= 0 || parts.length() == 0) {
        bool isDue = GetBoolValue(StateParam::PARAM_JUMP) && !IsStateOn(EntityState::Jump);
        SetParamValue(StateParam::PARAM_JUMP, false);
        if (isDue) SetParamValue(StateParam::PARAM_NO_MOVE, false);
        if (mIsRideDue) OnRideChange(mEntityData->coreProp->GetProp("rideId"));
        return;
    }
    mJumpCfg = parts;
    mJumpPart = 0;
    mIsLanding = false;
    if (IsStateOn(EntityState::Throne) || IsStateOn(EntityState::Emoji)) SetCurState(EntityState::Stand);
    UnRide();
    StopMove();
    StopMoveTween();
    StopAttack();
    SetParamValue(StateParam::PARAM_NO_MOVE, true);
    SetParamValue(StateParam::PARAM_JUMP, true);
    if (IsStateOn(EntityState::Jump)) PlayJumpPart();
}

void PlayerEntity::PlayJumpPart() {
    int32_t count = mJumpCfg.length();
    if (count == 0) return;
    if (mJumpPart >= count) {
        LogHelper::Error(Format("PlayerEntity.OnStateChange jumpId = {0}, mJumpPart = {1},length = {2}",
                                mEntityData->coreProp->GetIntProp("jumpId"), mJumpPart, count));
        mJumpPart = count - 1;
    }
    int32_t part = mJumpPart++;
    FlxMap row = mJumpCfg[part].AsMap();
    Vector3 landing = row["downPos"].AsVector().ToVector3();
    if (mJumpPart == count) landing = CommonHelper::GetGroundPosition(landing, 10);
    float time = row["continueTime"].AsFloat();
    auto type = JumpTweenType(row["jumpType"].AsInt());
    if (type == JumpTweenType::None) JumpStraight(position(), landing, time);
    else JumpCurve(position(), landing, time, type, row["gravitySpeed"].AsFloat());
    FaceToPoint(landing);
    PlayStateMotion(size_t(row["jumpMotion"].AsInt()));
    SetEntityJumpPart(part);
}

void PlayerEntity::JumpCurve(const Vector3& from, const Vector3& to, float time, JumpTweenType type, float gravity) {
    if (!mJumpCurveTween) mJumpCurveTween = EffectHelper::CreateTween<JumpTween>();
    mJumpCurveTween->SetParam(from, to, time, type, gravity);
    StartJump(*mJumpCurveTween);
}

void PlayerEntity::JumpStraight(const Vector3& from, const Vector3& to, float time) {
    if (!mJumpStraightTween) mJumpStraightTween = EffectHelper::CreateTween<PositionTween>();
    mJumpStraightTween->SetParam(from, to, time, EaseType::Linear);
    StartJump(*mJumpStraightTween);
}

void PlayerEntity::StartJump(PointTween& tween) {
    tween.onChange = Bind<&PlayerEntity::OnJumpChange>(this);
    tween.onFinish = Bind<&PlayerEntity::OnJumpFinish>(this);
    tween.Reset();
    tween.Execute();
}

void PlayerEntity::OnJumpChange(Vector3 pos) { mModel->SetPosition(pos); }

void PlayerEntity::OnJumpFinish() {
    if (mJumpPart < mJumpCfg.length()) return PlayJumpPart();
    bool isMoveDue = GetBoolValue(StateParam::PARAM_MOVE);    // he was told to walk on while he was in the air
    BaseEntity::UpdateToPoint(position());    // the hero's own would end the jump before its last motion
    SetParamValue(StateParam::PARAM_MOVE, isMoveDue);
    if (isMoveDue && IsStateOn(EntityState::Run)) OnMoveHandler();
    if (!IsStateOn(EntityState::Jump)) return;    // "jumpId" became 0 in the air
    mIsLanding = true;
    PlayMotion("jump_down", true, "");
}

bool PlayerEntity::OnMotionPlayOver(std::string motionName) {
    FightEntity::OnMotionPlayOver(std::move(motionName));
    if (!mEntityData || !IsStateOn(EntityState::Jump) || mJumpPart <= 0) return true;
    PropData& props = *mEntityData->coreProp;
    if (props.GetIntProp("jumpId") <= 0) return true;
    if (mIsLanding) props.SetProp("jumpId", 0);
    else PlayMotion("jump_decline", true, "");
    return true;
}

void PlayerEntity::UpdateToPoint(const Vector3& target) {
    if (GetBoolValue(StateParam::PARAM_JUMP)) EndJump();
    FightEntity::UpdateToPoint(target);
}

void PlayerEntity::EndJump() {
    if (mJumpCurveTween) mJumpCurveTween->Destroy();
    if (mJumpStraightTween) mJumpStraightTween->Destroy();
    mJumpCfg = {};
    mJumpPart = 0;
    mEntityData->coreProp->SetProp("jumpId", 0);
    SetParamValue(StateParam::PARAM_JUMP, false);
    if (IsStateOn(EntityState::Jump)) SetParamValue(StateParam::PARAM_MOTION_DONE, true);
}

}
