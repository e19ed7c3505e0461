#include "entities/FightEntity.h"

#include "base/Text.h"
#include "components/VxAnimation.h"
#include "components/VxAttack.h"
#include "components/VxBehit.h"
#include "components/VxListener.h"
#include "components/VxModel.h"
#include "components/VxMountAnimation.h"
#include "components/VxMove.h"
#include "context/SceneHelper.h"
#include "core/GlobalConstant.h"
#include "core/LogHelper.h"
#include "core/TweenUtil.h"
#include "data/ActionConfig.h"
#include "data/AoiSkillData.h"
#include "data/BaseCoreData.h"
#include "data/BuffData.h"
#include "data/EntityTables.h"
#include "data/FeatureData.h"
#include "data/GestSkillData.h"
#include "data/HeroData.h"
#include "data/PropData.h"
#include "data/SkillCDData.h"
#include "entities/ActionBoxes.h"
#include "entities/StateParam.h"
#include "resources/ConfigHelper.h"
#include "resources/ParamConfigHelper.h"

namespace Orvane {

float FightEntity::ROLL_TIME() { return ParamConfigHelper::GetFloat("rollTime"); }

void FightEntity::InitComponent() {
    mBehit = AddCom(Make<VxBehit>());
    mAttack = AddCom(Make<VxAttack>());
    BaseEntity::InitComponent();
}

void FightEntity::InitData(std::shared_ptr<EntityData> data) {
    mFightData = data->AsFight();
    BaseEntity::InitData(std::move(data));
}

void FightEntity::Init() {
    if (mModel) mModel->UpdateLayer(GlobalConstant::ENTITY_LAYER_VALUE);
    mListener->AddEvent(ComEvent::BEHIT_BOX_UPDATE_EVENT, Bind<&FightEntity::OnUpdateBehitBox>(this));
    mListener->AddEvent(ComEvent::ATTACK_READY_EVENT, Bind<&FightEntity::OnAttackReady>(this));
    mListener->AddEvent(ComEvent::ATTACK_OVER_EVENT, Bind<&FightEntity::OnAttackOver>(this));
    mListener->AddEvent(ComEvent::ATTACK_HIT_BACK_EVENT, Bind<&FightEntity::OnAttackHitBack>(this));
    mListener->AddEvent(ComEvent::ATTACK_USE_NEXT_EVENT, Bind<&FightEntity::OnUseNextPart>(this));
    mListener->AddEvent(ComEvent::ATTACK_CD_EVENT, Bind<&FightEntity::OnCDChange>(this));
    ListenToData(true);
    BaseEntity::Init();
    SetParamValue(StateParam::PARAM_CHECK_DIE, Bind<&FightEntity::OnDeadCheck>(this));
    SetParamValue(StateParam::PARAM_CHECK_STUN, Bind<&FightEntity::OnStunCheck>(this));
    SetParamValue(StateParam::PARAM_CHECK_FROZEN, Bind<&FightEntity::OnFrozenCheck>(this));
}

void FightEntity::ListenToData(bool isOn) {
    if (!mFightData) return;
    auto listen = [isOn](VxData& node, const OnDataNotify& func) { isOn ? node.Bind(func) : node.UnBind(func); };
    listen(*mFightData->skillHandler, Bind<&FightEntity::OnReleaseSkill>(this));
    listen(*mFightData->rollHandler, Bind<&FightEntity::OnRoll>(this));
    listen(*mFightData->buffData->notify, Bind<&FightEntity::OnBuffHandler>(this));
    listen(*mFightData->skillCDData, Bind<&FightEntity::OnSkillCDChange>(this));
}

void FightEntity::Uninit() {
    ListenToData(false);
    BaseEntity::Uninit();
    mFightData = nullptr;
    mSkillConfig = {};
    mNeerTargetID = -1;
    mModelID = 0;
    mAutoNextSkill = mHasProps = false;
    mDuePlace.reset();
}

void FightEntity::Loop() {
    BaseEntity::Loop();
    if (!mFightData) return;
    PropData& props = *mFightData->propertyData();
    if (mMove && mMove->IsMove()) mMove->SetSpeed(props.GetFloatProp("speed", true));
    int64_t hp = props.GetKnownProp("hp", mHp).GetLongValue();
    SetParamValue(StateParam::PARAM_HP, mFightData->IsSoulState() ? 1 : hp);    // a soul gets up and walks
    if (hp <= 0 && !mIsNetwork()) mFightData->isDead = true;
    if (mDuePlace && !GetBoolValue(StateParam::PARAM_FLY) && !GetBoolValue(StateParam::PARAM_ROLL))
        OnTweenPos(*std::exchange(mDuePlace, std::nullopt), 0.1f, EaseType::Linear, 0);
    if (!std::exchange(mHasProps, true)) OnBuffListInit();    // if the model came at once
}

void FightEntity::MoveAndTell(const Vector3& targetPos, bool isForce, bool isIngroneObstruct) {
    FightData* data = mFightData;
    if (!data) return;
    data->clickData->targetPos = targetPos;
    data->clickData->type = 0;
    if (mMove) mMove->CalculatePath(targetPos, data->clickData->path);
    BaseEntity::MoveToPoint(targetPos, isForce, isIngroneObstruct);
    data->clickData->DirtyData();
}

bool FightEntity::IsLocalFight() const { return !mIsNetwork() || SceneHelper::IsOldAysnMode(); }

// Using skills.

bool FightEntity::CanAttack() {
    if (!mFightData || IsStateOn(EntityState::Jump)) return false;
    BuffData& buffs = *mFightData->buffData;
    return !buffs.IsHaveEffect(BuffEffectType::Stun) && !buffs.IsHaveEffect(BuffEffectType::Frozen);
}

int32_t FightEntity::SkillTypeOf(const FlxMap& gestSkill) {
    return ConfigHelper::GetFlxConfig("initiative_skill", gestSkill["id"].AsInt())["type"].AsInt();
}

bool FightEntity::UseSkill(int32_t exprID, int32_t skillLvl, int64_t targetID, bool autoNext) {
    if (!CanAttack()) return false;
    FlxMap gestSkill = EntityTables::GetGestSkill(exprID, skillLvl);
    if (gestSkill.length() == 0) {
        LogHelper::Error(Format("FightEntity::UseSkill() {0} can't find skill ! lvl = {1}", exprID, skillLvl));
        return false;
    }
    FightData* data = mFightData;
    int32_t gestID = gestSkill["id"].AsInt();
    if (int32_t other = data->gestData->GetSkill(gestID); other > 0) {
        if (mAttack->IsSkillAtCD(exprID) || mAttack->IsSkillAtCD(other)) return false;
        data->gestData->AddCDSkill(gestID, exprID);
        exprID = other;
    }
    mNeerTargetID = targetID;
    mAutoNextSkill = autoNext;
    if (!UseSkill(exprID, false) || data != mFightData) return false;
    data->aoiSkillData->skillID = exprID;
    data->aoiSkillData->skillLvl = skillLvl;
    data->aoiSkillData->skillType = SkillTypeOf(gestSkill);
    return true;
}

bool FightEntity::UseSkill(int32_t id, bool refresh) {
    if (ConfigHelper::GetFlxConfig("expression_skill", id).length() == 0) {
        LogHelper::Error(Format("FightEntity:: can't find skill in config !!! skillID = {0}", id));
        return false;
    }
    if (mAttack->TurnToSkill(id, refresh) <= 0) return false;
    StopMove();
    return true;
}

void FightEntity::OnAttackReady(int64_t skillId) {
    SetParamValue(StateParam::PARAM_ATTACK, true);
    mSkillConfig = ConfigHelper::GetFlxConfig("expression_skill", skillId);
    // Otherwise the state machine calls it when it enters the state Skill.
    if (IsStateOn(EntityState::Skill)) OnUseSkill();
}

void FightEntity::OnUseSkill() {
    FightData* data = mFightData;
    if (!data) return;
    FlxMap row = mSkillConfig;
    if (row.length() == 0) return StopAttack();
    SetParamValue(StateParam::PARAM_NO_MOVE, true);
    FaceToDirection(data->aoiSkillData->forward);
    int32_t id = row["id"].AsInt();
    if (id > 0) data->CreateSpecialSkill(id);
    if (data == mFightData) mAttack->SetSkillStart(id);
    if (data == mFightData) StartReplacedCD(id);
    for (FeaTriggerType type : {FeaTriggerType::BEFORE_USE_SKILL, FeaTriggerType::USE_SKILL})
        if (data == mFightData && !mIsNetwork()) data->featureData->Trigger(type, data);
    if (data != mFightData) return;
    PlayerData* player = data->AsPlayer();
    if (player && player->isRide && player->isMagicFightMount && mMountAnimation)
        if (std::string motion = row["actionKing"].AsString(); !motion.empty())
            mMountAnimation->AppendMixMotion(motion);

    std::string motion = EntityTables::GetSkillOnMountNameById(this->id(), row);
    PlayMotion(motion, true, "");
    if (data != mFightData) return;
    if (!mAnimation || mAnimation->motionName() != motion) return StopAttack();
    const std::pair<KeyFrameType, const char*> points[] = {{KeyFrameType::RECORD_NEXT, "recordPoint"},
                                                           {KeyFrameType::HITBACK, "hitBackPoint"},
                                                           {KeyFrameType::TRIGGER_ACTION, "canRunPoint"},
                                                           {KeyFrameType::NEXT_PART, "nextPartPoint"}};
    for (auto& [type, name] : points)
        if (float point = row[name].AsFloat(); point != -1) AddKeyFrame(type, point * mAnimation->length());
}

// Called when a skill is cast that replaces another one: starts the cooldown of the replaced skill, too.
void FightEntity::StartReplacedCD(int32_t skillId) {
    GestSkillData& gest = *mFightData->gestData;
    int32_t asked = gest.GetCDSkill(mFightData->aoiSkillData->skillID);
    if (asked <= 0) asked = gest.GetCDSkill(EntityTables::GetGestSkill(skillId, 1)["id"].AsInt());
    if (asked <= 0) return;
    mAttack->SetSkillCD(asked, 0);
    if (HeroData* hero = SceneHelper::GetHeroData()) hero->skillCDData->UpdateWillCdData(asked, false);
}

void FightEntity::StopAttack() {
    mSkillConfig = {};
    mAutoNextSkill = false;
    if (mFightData) {
        mFightData->aoiSkillData->canMove = 0;
        mFightData->ClearSpecialSkill();
    }
    SetParamValue(StateParam::PARAM_NO_MOVE, false);
    SetParamValue(StateParam::PARAM_ATTACK, false);
    mAttack->StopAttack();
}

FlxMap FightEntity::EndSkill() {
    FlxMap row = std::exchange(mSkillConfig, {});
    mNeerTargetID = -1;
    SetParamValue(StateParam::PARAM_ATTACK, false);
    if (!mFightData) return row;
    mFightData->checkBoxStep = 0;
    mFightData->aoiSkillData->skillType = 0;
    mFightData->ClearSpecialSkill();
    return row;
}

void FightEntity::OnAttackOver(int64_t) {
    int32_t next = EndSkill()["hitNextPartSkill"].AsInt();
    if (next > 0 && mAttack->IsHaveTarget()) UseSkill(next, false);
}

void FightEntity::OnAttackHitBack(int64_t skillId) { UseSkill(int32_t(skillId), true); }

// Called when the motion of a skill's part has ended or was broken off by that of another state.
void FightEntity::OnUseNextPart(int64_t skillId) {
    if (!mFightData) return;
    if (!IsStateOn(EntityState::Skill)) {
        EndSkill();
        return mAttack->StopAttack();
    }
    FlxMap row = ConfigHelper::GetFlxConfig("expression_skill", skillId);
    if (mFightData->propertyData()->GetLongProp("hp") <= 0 || row.length() == 0) return StopAttack();
    mSkillConfig = row;
    // If it returns more than 0, it has called OnAttackReady, which has started the skill.
    if (mAttack->TurnToSkill(int32_t(skillId), false) <= 0) OnUseSkill();
}

void FightEntity::UseAutoNextSkill() {
    if (!std::exchange(mAutoNextSkill, false)) return;
    int32_t current = mAttack->curSkill();
    FlxMap row = current >= 1 ? ConfigHelper::GetFlxConfig("expression_skill", current) : FlxMap();
    if (row["nextInputSkill"].AsInt() < 1) return;
    EntityData* target = SceneHelper::GetEntityData(mNeerTargetID);
    if (!target || !target->AsFight() || target->propertyData()->GetLongProp("hp") < 1) return;
    FaceToPoint(target->coreData->position());
    AoiSkillData& record = *mFightData->aoiSkillData;
    record.forward = forward();
    UseSkill(row["headInputSkill"].AsInt(), record.skillLvl, mNeerTargetID, true);
}

// Skills that the server or a script lets it cast.

void FightEntity::OnReleaseSkill(VxData* node) {
    auto* command = dynamic_cast<SkillHandler*>(node);
    FightData* data = mFightData;
    if (!command || !data) return;
    if (command->stopAttack) return StopAttack();
    if (!command->skillData) return;
    AoiSkillData& record = *data->aoiSkillData;
    command->skillData->Copy(&record);
    if (IsLed()) EndWay();    // else an older walk or roll would lead away from there
    OnTweenPos(record.pos, 0.1f, EaseType::Linear, 0);
    if (data != mFightData) return;

    int32_t id = record.skillID;
    FlxMap row = ConfigHelper::GetFlxConfig("expression_skill", id);
    if (row.length() == 0) return LogHelper::Warning(Format("FightEntity:: can't find skill {0} in config !", id));
    bool isLocal = IsLocalFight();
    if (isLocal) {
        FlxMap gestSkill = EntityTables::GetGestSkill(id, record.skillLvl);
        if (gestSkill.length() == 0)
            return LogHelper::Warning(
                Format("FightEntity::OnReleaseSkill() {0} can't find skill ! lvl = {1}", id, record.skillLvl));
        record.skillType = SkillTypeOf(gestSkill);
    }
    bool isNew = mSkillConfig.length() == 0 || mSkillConfig["id"].AsInt() != row["id"].AsInt();
    if (mNeerTargetID == -1 && !record.targetList.empty()) mNeerTargetID = record.targetList[0];
    FlxMap action = GetActionFrameCfg(EntityTables::GetSkillOnMountNameById(this->id(), row));
    if (action.length() != 0) mMotionConfig = action;
    if (isLocal) {
        int32_t step = record.step;
        if (mMotionConfig.length() == 0) {
            LogHelper::Warning(
                Format("FightEntity:: OnReleaseSkill() can't find skill = {0} 's checkBox ! step = {1}", id, step));
        } else if (auto boxes = CurrentBoxes(); step >= 1 && size_t(step) <= boxes->checks.size()) {
            mSkillConfig = row;
            OnCheckBox(boxes->checks[size_t(step) - 1], step - 1);
        }
    }
    if (isNew && data == mFightData) UseSkill(id, true);
}

// Cooldowns.

void FightEntity::OnCDChange(int64_t skillId, int32_t cdType) {
    if (mFightData) mFightData->skillCDData->Change(int32_t(skillId), CDHandleType(cdType));
}

void FightEntity::OnSkillCDChange(VxData* node) {
    auto* command = dynamic_cast<SkillCDData*>(node);
    if (!command) return;
    switch (command->cdType) {
        case CDHandleType::SPEED: return mAttack->SetCDSpeed(command->speed);
        case CDHandleType::CLEAR: return mAttack->ClearCD(command->skillId);
        case CDHandleType::SET_CD: return mAttack->SetSkillCD(command->skillId, command->speed);
        default: return;
    }
}

void FightEntity::CreatGestSkill(const FlxMap& gestSkillConfig) {
    FlxVector features = gestSkillConfig["addFeature"].AsVector();
    for (int32_t i = 0; i < features.length() && mFightData; ++i)
        mFightData->featureData->AddFeature(features[i].AsInt(), false);
}

}
