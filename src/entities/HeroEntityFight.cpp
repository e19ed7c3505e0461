#include <algorithm>

#include "components/VxAttack.h"
#include "components/VxBehit.h"
#include "data/AoiSkillData.h"
#include "data/BaseCoreData.h"
#include "data/DamageData.h"
#include "data/HeroData.h"
#include "data/PropData.h"
#include "entities/ActionBoxes.h"
#include "entities/EntityUtil.h"
#include "entities/HeroEntity.h"
#include "entities/StateParam.h"

namespace Orvane {

bool HeroEntity::CanAttack() {
    return mHeroData && !mHeroData->isLocked && !mHeroData->isDead && !mHeroData->IsSoulState() &&
           PlayerEntity::CanAttack();
}

void HeroEntity::OnAttackReady(int64_t skillId) {
    mIsStickDue = true;    // also if the server refuses the skill
    PlayerEntity::OnAttackReady(skillId);
}

void HeroEntity::OnUseSkill() {
    if (mHeroData && mSkillConfig.length() != 0) {
        AoiSkillData& record = *mHeroData->aoiSkillData;
        if (auto& command = mHeroData->skillHandler->skillData) command->canMove = 0;
        if (mNeerTargetID < 0) {
            FlxVector range = mSkillConfig["triggerDistance"].AsVector();
            PosData* target = GetNeerTarget(range[1].AsFloat(), range[2].AsFloat(), true);
            bool isFacingTarget = target && mHeroData->isSkillLock;
            if (isFacingTarget) FaceToPoint(target->GetPos());
            else FaceToStick();
            // The skill is cast in the direction in which the hero looks now.
            if (isFacingTarget || mHeroData->stickData->IsHaveDir()) record.forward = forward();
            if (target) mNeerTargetID = target->id();
        }
        mHeroData->coreData->set_forward(forward());
    }
    PlayerEntity::OnUseSkill();
}

void HeroEntity::OnAttackOver(int64_t) {
    if (!mHeroData) return;
    bool hasHit = mAttack->IsHaveTarget();
    mHeroData->aoiSkillData->canMove = 0;
    FlxMap row = EndSkill();
    int32_t next = row["nextPartSkill"].AsInt();
    if (next == 0 && hasHit) next = row["hitNextPartSkill"].AsInt();
    if (!mHeroData) return;
    if (mHeroData->stickData->IsHaveDir()) OnTriggerAction(0);
    else if (next > 0) UseSkill(next, false);
}

// Targets.

void HeroEntity::Target::Take(const Target& other) {
    if (!pos || std::tie(other.rank, other.distance) < std::tie(rank, distance)) *this = other;
}

HeroEntity::Targets HeroEntity::FindTargets(float searchRadius, float searchAngle, bool isCheckHide) {
    constexpr int32_t KINDS[] = {EntityType::PLAYER, EntityType::DEPUTY, EntityType::PET, EntityType::MONSTER};
    Targets found;
    if (!mHeroData) return found;
    Vector3 own = position(), ahead = forward();
    for (PosData* pos : mHeroData->GetAttackList(searchRadius, isCheckHide)) {
        auto* core = dynamic_cast<BaseCoreData*>(pos->parent());
        auto kind = core ? std::ranges::find(KINDS, core->etype) : std::end(KINDS);
        if (kind == std::end(KINDS)) continue;
        Vector3 way = pos->GetPos() - own;
        Target target{pos, int32_t(kind - KINDS), Distance(EntityUtil::GetPositionIgnoreY(way), {})};
        // The list may come from an earlier search with a greater radius.
        if (target.distance > searchRadius) continue;
        found.all.Take(target);
        if (AngleBetween(ahead, way) < searchAngle / 2) found.inFront.Take(target);
    }
    return found;
}

PosData* HeroEntity::GetNeerTarget(float searchRadius, float searchAngle, bool isCheckHide) {
    if (mHeroData && mHeroData->isSkillLock) return GetNeerByUnLock(searchRadius, searchAngle, isCheckHide);
    return GetNeerByLockSkill(searchRadius, searchAngle, isCheckHide);
}

PosData* HeroEntity::GetNeerByLockSkill(float searchRadius, float searchAngle, bool isCheckHide) {
    return FindTargets(searchRadius, searchAngle, isCheckHide).inFront.pos;
}

PosData* HeroEntity::GetNeerByUnLock(float searchRadius, float searchAngle, bool isCheckHide) {
    Targets found = FindTargets(searchRadius, searchAngle, isCheckHide);
    return !found.inFront.pos || found.all.rank < found.inFront.rank ? found.all.pos : found.inFront.pos;
}

// The first id in the list is the locked target, as the server expects it; 0: none is locked.
void HeroEntity::GenTargetList(AoiSkillData& data) {
    PlayerEntity::GenTargetList(data);
    std::vector<int64_t>& targets = data.targetList;
    if (targets.empty()) return;
    if (mNeerTargetID <= 0) {
        targets.insert(targets.begin(), 0);
        return;
    }
    auto locked = std::ranges::find(targets, mNeerTargetID);
    if (locked != targets.end()) std::rotate(targets.begin(), locked, locked + 1);
}

void HeroEntity::OnMotionKey(int64_t type, int32_t index) {
    if (mMotionConfig.length() == 0 || !mHeroData) return;
    switch (KeyFrameType(type)) {
        case KeyFrameType::AUDIO:
            return PlayAudio(mMotionConfig["audios"].AsVector()[index].AsMap()["audioId"].AsInt());
        case KeyFrameType::CHECK_BOX: {
            auto boxes = CurrentBoxes();
            if (size_t(index) >= boxes->checks.size()) return;
            const CheckBoxStruct& box = boxes->checks[size_t(index)];
            ActiveCheckBox(box, index, mMotionConfig["isCheckOneTime"].AsBool());
            return OnCheckBox(box, index);
        }
        default: return PlayerEntity::OnMotionKey(type, index);
    }
}

void HeroEntity::OnCheckBox(const CheckBoxStruct& boxData, int32_t step) {
    if (!mHeroData || mHeroData->isDead || mHeroData->IsSoulState()) return;
    std::shared_ptr<AoiSkillData> record = mHeroData->aoiSkillData;
    GenTargetList(*record);
    record->forward = forward();
    mHeroData->skillHandler->skillData = record;
    if (mIsNetwork()) {
        record->step = step + 1;
        record->bullet = 0;
        if (!record->targetList.empty() || step == 0) record->DirtyData();    // HeroMgr sends it
    }
    if (mHeroData && IsLocalFight()) PlayerEntity::OnCheckBox(boxData, step);
}

// Hits on the hero.

void HeroEntity::OnBehit(VxData* node) {
    auto* hit = dynamic_cast<BeHitBoxData*>(node);
    if (hit && mHeroData && mIsNetwork() && hit->isShowDamage && hit->isBlock)    // otherwise OnGotDamage shows it
        mHeroData->damage->Trigger(DamageType::BLOCK, hit->hitId, -1, false);
    PlayerEntity::OnBehit(node);
}

void HeroEntity::OnGotDamage(int64_t hitId, int32_t hurt, const HitBoxStruct* hitBoxData) {
    if (!mHeroData) return;
    if (!mIsNetwork()) return PlayerEntity::OnGotDamage(hitId, hurt, hitBoxData);
    std::shared_ptr<BeHitBoxData> hit = mHeroData->coreData->behitBox;
    mBehit->HandleEffects(hitId, hitBoxData);
    if (mHeroData && hit->isShowDamage) mHeroData->damage->Trigger(DamageType::HERO_HURT, hitId, hurt, hit->isShake);
}

}
