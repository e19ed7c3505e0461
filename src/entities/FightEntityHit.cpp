#include <algorithm>

#include "base/Borrowed.h"
#include "base/Text.h"
#include "components/BaseEffect.h"
#include "components/VxAttack.h"
#include "components/VxBehit.h"
#include "components/VxEffect.h"
#include "context/SceneHelper.h"
#include "core/LogHelper.h"
#include "core/MathHelper.h"
#include "core/Setting.h"
#include "core/TweenUtil.h"
#include "data/ActionConfig.h"
#include "data/AoiSkillData.h"
#include "data/BaseCoreData.h"
#include "data/BuffData.h"
#include "data/DamageData.h"
#include "data/DamageHelper.h"
#include "data/EffectData.h"
#include "data/EntityTables.h"
#include "data/FeatureData.h"
#include "data/HeroData.h"
#include "data/OutLookData.h"
#include "data/PropData.h"
#include "data/SkillCDData.h"
#include "engine/system/Settings.h"
#include "entities/EntityUtil.h"
#include "entities/FightEntity.h"
#include "entities/StateParam.h"
#include "resources/ConfigHelper.h"

namespace Orvane {

namespace {
    constexpr int32_t WORD_ONLY = -1;    // the value of a damage number that is a word, such as "blocked"

    DamageType NumberOf(const BeHitBoxData& hit) {
        constexpr int32_t FIRST_PVP = int32_t(DamageType::HH_HURT) - 1;
        if (hit.pvpAttr >= 1 && hit.pvpAttr <= 7) return DamageType(FIRST_PVP + hit.pvpAttr);
        if (hit.isRout) return hit.isCrit ? DamageType::ROUT_CRIT : DamageType::ROUT;
        return hit.isCrit ? DamageType::CRIT : DamageType::HURT;
    }
}

// Hits by this entity.

void FightEntity::OnCheckBox(const CheckBoxStruct& boxData, int32_t step) {
    FightData *data = mFightData, *attacker = GetFightData();
    if (!data) return;
    data->checkBoxStep = step + 1;
    AoiSkillData& record = *data->aoiSkillData;
    std::shared_ptr<AoiSkillData> command = data->skillHandler->skillData;
    if (!command || mSkillConfig.length() == 0 || record.skillID <= 0 || !attacker) return;
    HitBoxData& attackBox = *data->coreData->attackBox;
    attackBox.ClearDamage();
    if (command->targetList.empty() || boxData.hurtRate == 0 || data != mFightData) return;
    if (EntityTables::GetGestSkill(record.skillID, record.skillLvl).length() == 0) {
        LogHelper::Error(
            Format("FightEntity::OnCheckBox() {0} can't find skill ! lvl = {1}", record.skillID, record.skillLvl));
        return StopAttack();
    }

    Borrowed targets(mTargets);
    for (int64_t id : command->targetList)
        if (FightData* target = id != 0 ? FighterOf(SceneHelper::GetEntityData(id)) : nullptr)
            targets->push_back(target);
    command->targetList.clear();
    bool isSingle = !mIsNetwork();
    if (isSingle) attacker->featureData->Trigger(FeaTriggerType::CHECK_BOX, attacker, &*targets);
    for (FightData* target : *targets) {
        if (data != mFightData) return;
        if (FighterOf(SceneHelper::GetEntityData(target->id())) != target) continue;    // a listener has removed it
        if (target->buffData->IsHaveEffect(BuffEffectType::Invincible)) {
            target->damage->Trigger(DamageType::DEFENSE, id(), WORD_ONLY, false);
            continue;
        }
        if (!attacker->IsEnemy(target)) continue;
        target->buffData->SetHurtState();
        int32_t damage = DamageHelper::CalcDamage(attacker, target);
        if (damage < 0) continue;
        attackBox.belongType = mType;
        attackBox.AddDamage(target->id(), damage);
        if (!isSingle) continue;
        if (target->propertyData()->GetLongProp("hp") - damage <= 0) {
            target->dieHandler->set_killerID(attacker->id());
            target->featureData->Trigger(FeaTriggerType::SELF_DEAD, attacker);
            attacker->featureData->Trigger(FeaTriggerType::TARGET_DEAD, target);
        }
        OnAttackTarget(target);
    }
}

void FightEntity::ActiveAttackBox(const std::shared_ptr<const HitBoxStruct>& box) {
    FightData *data = mFightData, *attacker = GetFightData();
    if (!data || !attacker) return;
    HitBoxData& attackBox = *data->coreData->attackBox;
    if (attackBox.damageList.empty()) return;
    for (size_t i = 0; i < attackBox.damageList.size(); ++i) {    // a listener may add new damage
        auto& [id, prepared] = attackBox.damageList[i];
        FightData* target = FighterOf(SceneHelper::GetEntityData(id));
        if (!target || !attacker->IsEnemy(target)) continue;
        BeHitBoxData& hit = *target->coreData->behitBox;
        int32_t hurt = hit.hurt = prepared.GetDamage(box->hurtRate);
        if (hurt < 0) continue;
        HurtData damage = prepared;
        FlxMap effect = ConfigHelper::GetFlxConfig("effect", box->hitEffectId);
        if (effect.length() != 0) PlayAudio(effect["soundId"].AsInt());
        if (!mIsNetwork() && box->flyParams &&
            EntityUtil::IsEffectBehit(attacker->coreData->etype, target->coreData->etype)) {
            BaseCoreData& core = *target->coreData;
            target->flyHandler->pos = core.position() + core.forward() * box->flyParams->dis;
            target->flyHandler->duration = box->flyParams->duration;
            target->flyHandler->DirtyData();
        }
        hit.Damage({damage, attacker->id(), hurt, attacker->coreData->etype, box, true, attacker->isInHide(),
                    attacker->isShowEffect()});
        if (data != mFightData) return;
    }
    OnAttack(*box);
}

// Hits on this entity.

void FightEntity::OnBehit(VxData* node) {
    FightData* data = mFightData;
    auto* hit = dynamic_cast<BeHitBoxData*>(node);
    if (!hit || !data) return;
    auto box = hit->hitBoxConfig;
    int64_t hitId = hit->hitId;
    int32_t hurt = hit->hurt;
    OnBehitStateHandler(hit);
    if (data == mFightData) OnGotDamage(hitId, hurt, box.get());
}

void FightEntity::OnBehitStateHandler(BeHitBoxData* hit) {
    using S = EntityState;
    using P = StateParam;
    if (mFightData->isDead || IsStateOn(S::Sprint)) return;
    int32_t state = EntityUtil::GetState(hit->targetMotion());
    BuffData& buffs = *mFightData->buffData;
    if ((state == S::Float || state == S::Fly) &&
        (buffs.IsHaveEffect(BuffEffectType::Endure) || buffs.IsHaveEffect(BuffEffectType::Frozen)))
        return;
    if (!EntityUtil::IsEffectBehit(hit->belongType, mType)) state = S::Rigidity;
    if ((state == S::Rigidity || state == S::RigiditySlight) && IsStateOn(state)) return OnStateChange(state);
    switch (state) {
        case S::Rigidity: return SetParamValue(P::PARAM_RIGIDITY, true);
        case S::RigiditySlight: return SetParamValue(P::PARAM_RIGIDITY_SLIGHT, true);
        case S::Float: return SetParamValue(P::PARAM_FLOAT, true);
        case S::Fly:
            if (!mIsNetwork()) SetParamValue(P::PARAM_FLY, true);
            return;
        case S::Stun: return SetParamValue(P::PARAM_STUN, true);
        default: return;
    }
}

void FightEntity::OnGotDamage(int64_t hitId, int32_t hurt, const HitBoxStruct* hitBoxData) {
    FightData* data = mFightData;
    BeHitBoxData& hit = *data->coreData->behitBox;
    if (hurt > 0 && hit.isShowDamage && !std::exchange(data->cosPlayData->aysnHp, false)) {
        int64_t hp = data->propertyData()->GetLongProp("hp");
        if (hp > 0) data->propertyData()->SetProp("hp", std::max<int64_t>(0, hp - hurt));
    }
    if (!hit.isAttackerHide && hit.isShowBehitEffect && mBehit) mBehit->HandleEffects(hitId, hitBoxData);
    if (!hit.isShowDamage || data != mFightData) return;
    DamageType number = NumberOf(hit);
    bool isShake = hit.isShake;
    if (hit.isBlock) data->damage->Trigger(DamageType::BLOCK, hitId, WORD_ONLY, false);
    data->damage->Trigger(number, hitId, hurt, isShake);
}

void FightEntity::OnUpdateBehitBox(int64_t) {
    if (mFightData && mBehit && mBehit->enabled()) mFightData->coreData->behitBox->SetBound(mBehit->bound());
}

// Its reactions to a hit.

void FightEntity::OnFly(VxData*) {
    if (IsStateOn(EntityState::Fly)) return OnStateChange(EntityState::Fly);    // knocked away again in the air
    SetParamValue(StateParam::PARAM_FLY, true);
    if (mFightData && IsLed()) mDuePlace = mFightData->flyHandler->pos;
}

void FightEntity::OnFlyHandler() {
    if (!mFightData) return;
    FlyHandler& command = *mFightData->flyHandler;
    Vector3 target = command.pos;
    FaceToDirection(Normalized(position() - target));    // towards the attacker
    StopMove();
    OnTweenPos(target, command.duration, EaseType::OutQuad, 0);
}

void FightEntity::OnRoll(VxData*) {
    if (IsStateOn(EntityState::Sprint)) return OnStateChange(EntityState::Sprint);
    StopMove();
    SetParamValue(StateParam::PARAM_ROLL, true);
    if (mFightData && IsLed()) mDuePlace = mFightData->rollHandler->pos;
}

bool FightEntity::IsLed() const { return mIsNetwork() && !SceneHelper::IsHero(id()); }

void FightEntity::CallOffWay(bool goesOn) {
    SetParamValue(StateParam::PARAM_FLY, false);
    if (!SceneHelper::IsHero(id())) EndWay(goesOn);    // the hero's own roll and walk begin at the new place
}

void FightEntity::EndWay(bool goesOn) {
    SetParamValue(StateParam::PARAM_ROLL, false);
    mDuePlace.reset();
    BaseEntity::CallOffWay(goesOn);
}

void FightEntity::OnStateChange(int64_t curState) {
    FightData* data = mFightData;
    BaseEntity::OnStateChange(curState);
    if (!data || data != mFightData) return;
    // A move has replaced the skill: it can be reported again.
    if (curState != EntityState::Skill && !GetBoolValue(StateParam::PARAM_ATTACK)) mSkillConfig = {};
    if (mEffect) mEffect->MoveStateChange(curState == EntityState::Run);
    if (curState == EntityState::Fly || curState == EntityState::Sprint) mDuePlace.reset();
    switch (curState) {
        case EntityState::Run: return OnMoveHandler();
        case EntityState::Skill: return OnUseSkill();
        case EntityState::Fly: return OnFlyHandler();
        case EntityState::Show: return StopMove();
        case EntityState::Die: return OnDie();
        default: return;
    }
}

void FightEntity::OnDie() {
    FightData* data = mFightData;
    if (!mIsNetwork()) data->buffData->mLastEnemyID = data->dieHandler->killerID();
    data->ClearSpecialSkill();
    HeroData* hero = SceneHelper::GetHeroData();
    if (!hero) return;
    std::vector<int32_t> skills;    // collected first: scripts are told of each cooldown and may change the list
    for (auto& [id, isWill] : hero->skillCDData->_willCdData)
        if (isWill) skills.push_back(id);
    for (int32_t id : skills) {
        if (data != mFightData) return;
        mAttack->SetSkillCD(id, 0);
        hero->skillCDData->UpdateWillCdData(id, false);
    }
}

bool FightEntity::OnDeadCheck() {
    if (!mFightData || GetBoolValue(StateParam::PARAM_FLOAT) || GetBoolValue(StateParam::PARAM_FLY)) return false;
    return !mFightData->IsSoulState() && (!mIsNetwork() || mFightData->isDead);
}
bool FightEntity::HasDied() {
    return OnDeadCheck() && mFightData->propertyData()->GetKnownProp("hp", mHp).GetLongValue() <= 0;
}
bool FightEntity::OnStunCheck() { return mFightData && mFightData->buffData->IsHaveEffect(BuffEffectType::Stun); }
bool FightEntity::OnFrozenCheck() { return mFightData && mFightData->buffData->IsHaveEffect(BuffEffectType::Frozen); }

bool FightEntity::CanMove(bool isForce) {
    if (!mFightData || mFightData->buffData->IsHaveEffect(BuffEffectType::LockMove)) return false;
    if (mFightData->isDead && !mFightData->IsSoulState()) return false;
    return BaseEntity::CanMove(isForce);
}

// Buffs and looks.

void FightEntity::OnBuffListInit() {
    FightData* data = mFightData;
    if (!data || !mHasProps || !transform() || data->coreData->isInitBuff || data->coreData->buffList.empty()) return;
    data->coreData->isInitBuff = true;
    for (const Buff& buff : std::exchange(data->coreData->buffList, {}))
        if (data == mFightData) data->buffData->AddBuff(buff);
    if (data != mFightData || !data->cosPlayData->isChangeProp) return;
    for (const char* name : {"hpMax", "hp"})
        data->changeProp->SetProp(name, data->coreProp->GetLongProp(name))->isNeedAysn = true;
    data->changeProp->SetAsyn();
}

void FightEntity::OnBuffHandler(VxData* node) {
    auto* event = dynamic_cast<BuffNotifyData*>(node);
    if (!event || !mFightData || !mEffect) return;
    int32_t buff = event->buffID;
    if (event->buffEvent == BuffEvent::DEL) mEffect->RemoveByTagID(buff);
    if (mFightData->isInHide() || !mFightData->isShowEffect() || Settings::GetInt(Setting::IS_SHOW_BUFFEFF, 1) != 1)
        return;
    if (BaseEffect* effect = PlayEffect(event->effectID, BindType::Origin, nullptr, false, 0)) effect->SetTagID(buff);
}

void FightEntity::UpdateOutLook(OutLookData* outlook) {
    FightData* data = mFightData;
    if (!data) return;
    int32_t changed = data->cosPlayData->afterID(), modelId = changed > 0 ? changed : outlook->curModel();
    if (changed > 0) ClearEquipEffect();
    if (modelId != mModelID) {
        mModelID = modelId;
        if (mEffect) mEffect->RemoveAll();
        ChangeModel(modelId, true);
    }
    if (data == mFightData) OnCreateFollowEntity();
}

void FightEntity::OnEquipEffectChange() {
    if (mFightData && mFightData->cosPlayData->afterID() <= 0) BaseEntity::OnEquipEffectChange();
}

void FightEntity::OnEffectChange(VxData* node) {
    auto* effect = dynamic_cast<EffectData*>(node);
    if (!effect || !mFightData || (effect->type == SpecialEffect::BehitColor && mFightData->IsSoulState())) return;
    BaseEntity::OnEffectChange(node);
}

void FightEntity::OnInHideChange(VxData* node) {
    BaseEntity::OnInHideChange(node);
    ShowBuffEffects();
}

void FightEntity::ShowBuffEffects() {
    FightData* data = mFightData;
    if (!data || data->isInHide()) return;
    data->buffData->UpdateAllBuffEffect();
    if (data == mFightData) data->buffData->ShowLastingEffects();
}

void FightEntity::OnGameObjectChanged(ValueList args) {
    BaseEntity::OnGameObjectChanged(std::move(args));
    if (mFightData) mFightData->buffData->ShowLastingEffects();
    OnBuffListInit();    // last: these buffs show their effects themselves
}

}
