#include "components/VxAttack.h"

#include <algorithm>

#include "components/VxListener.h"
#include "data/ActionConfig.h"
#include "data/EntityTables.h"
#include "data/KeyFrameType.h"
#include "engine/objects/SceneObject.h"
#include "engine/physics/Collider.h"
#include "engine/system/Time.h"
#include "resources/ConfigHelper.h"

namespace Orvane {

void VxAttack::Init() {
    AddEvent(ComEvent::MOTION_KEY_EVENT, Bind<&VxAttack::OnMotionKey>(this));
    AddEvent(ComEvent::MOTION_PLAY_END_EVENT, Bind<&VxAttack::OnMotionPlayOver>(this));
    AddEvent(ComEvent::MOTION_BREAK_EVENT, Bind<&VxAttack::OnMotionPlayOver>(this));
}

void VxAttack::UnInit() {
    RemoveEvent(ComEvent::MOTION_KEY_EVENT, Bind<&VxAttack::OnMotionKey>(this));
    RemoveEvent(ComEvent::MOTION_PLAY_END_EVENT, Bind<&VxAttack::OnMotionPlayOver>(this));
    RemoveEvent(ComEvent::MOTION_BREAK_EVENT, Bind<&VxAttack::OnMotionPlayOver>(this));
    OnReleaseObject();
    ResetAttackState();
    mRemoveList.clear();
    mRecordID = -1;
    mCDSpeed = 1;
}

void VxAttack::OnUpdateComponent() {
    mHitCollider = mOriginGameObject->GetOrAddComponent<BoxCollider>();
    mHitCollider->isTrigger = true;
    mHitCollider->set_enabled(false);
}

void VxAttack::OnReleaseObject() {
    if (mHitCollider) mHitCollider->set_enabled(false);
    mHitCollider = {};
}

Bounds VxAttack::bound() const { return mHitCollider ? mHitCollider->bounds() : Bounds(); }
int32_t VxAttack::curSkill() const { return mSkillData["id"].AsInt(); }

// Ended cooldowns are removed before listeners are told: a listener may cast the skill again.
void VxAttack::Loop() {
    if (mCDs.empty()) return Rest();
    for (CDData& cd : mCDs) {
        cd.passTime += float(Time::now() - cd.curTime) * mCDSpeed;
        cd.curTime = Time::now();
        if (cd.passTime >= cd.maxTime) mRemoveList.push_back(cd.skillId);
    }
    if (mRemoveList.empty()) return;
    std::erase_if(mCDs, [](const CDData& cd) { return cd.passTime >= cd.maxTime; });
    for (size_t i = 0; i < mRemoveList.size(); ++i)
        SendEvent(ComEvent::ATTACK_CD_EVENT, int64_t(mRemoveList[i]), int32_t(0));
    mRemoveList.clear();
}

VxAttack::CDData* VxAttack::FindCD(int32_t skillId) {
    auto found = std::ranges::find(mCDs, skillId, &CDData::skillId);
    return found == mCDs.end() ? nullptr : &*found;
}

bool VxAttack::IsSkillAtCD(int32_t skillId) const {
    return std::ranges::find(mCDs, skillId, &CDData::skillId) != mCDs.end();
}

void VxAttack::SetSkillStart(int32_t skillId) {
    mSkillData = ConfigHelper::GetFlxConfig("expression_skill", skillId);
    mAllowAll = mIsSkillEnd = mIsAtRecordPoint = mIsAtHitBackPoint = false;
    mRecordID = 0;
    SetSkillCD(skillId, 0);
}

void VxAttack::SetSkillCD(int32_t skillId, float maxTime) {
    float usual = ConfigHelper::GetFlxConfig("expression_skill", skillId)["skillCD"].AsFloat();
    if (!(usual > 0)) return;
    CDData cd{skillId, Time::now(), 0, maxTime > 0 ? maxTime : usual};
    if (CDData* known = FindCD(skillId)) *known = cd;
    else mCDs.push_back(cd);
    Wake();
    SendEvent(ComEvent::ATTACK_CD_EVENT, int64_t(skillId), int32_t(1));
}

void VxAttack::ClearCD(int32_t skillId) {
    if (CDData* cd = FindCD(skillId)) cd->passTime = cd->maxTime;
}

int32_t VxAttack::TurnToSkill(int32_t headSkillId, bool refresh) {
    int32_t skill = headSkillId;
    if (!refresh) {
        if (headSkillId != 0 && headSkillId == mSkillData["headInputSkill"].AsInt() && !mIsSkillEnd) {
            skill = mSkillData["nextInputSkill"].AsInt();
            if (!mIsAtHitBackPoint) {    // too early: it is cast at the key frame HITBACK
                if (mIsAtRecordPoint) mRecordID = skill;
                skill = -1;
            }
        }
        if (!mAllowAll) return -1;
        if (skill > 0 && IsSkillAtCD(skill)) return -1;
    }
    if (skill > 0) OnSkillReady(skill);
    return skill;
}

void VxAttack::OnSkillReady(int32_t skillId) { SendEvent(ComEvent::ATTACK_READY_EVENT, int64_t(skillId)); }

void VxAttack::OnMotionKey(int64_t type, int32_t) {
    switch (KeyFrameType(type)) {
        case KeyFrameType::RECORD_NEXT: mIsAtRecordPoint = true; return;
        case KeyFrameType::HITBACK: return OnAtHitBackPoint();
        case KeyFrameType::TRIGGER_ACTION:
            mAllowAll = true;
            return SendEvent(ComEvent::ATTACK_TRIGGER_ACTION, int64_t(0));
        case KeyFrameType::NEXT_PART: OnMotionPlayOver(""); return;
        default: return;
    }
}

void VxAttack::OnAtHitBackPoint() {
    mIsAtHitBackPoint = true;
    if (int32_t recorded = std::exchange(mRecordID, 0)) SendEvent(ComEvent::ATTACK_HIT_BACK_EVENT, int64_t(recorded));
}

bool VxAttack::OnMotionPlayOver(std::string motionName) {
    if (mSkillData.length() == 0 || motionName != EntityTables::GetSkillOnMountNameById(mId, mSkillData)) return false;
    if (int32_t next = mSkillData["nextPartSkill"].AsInt()) SendEvent(ComEvent::ATTACK_USE_NEXT_EVENT, int64_t(next));
    else if (!mIsSkillEnd) OnSkillEnd();
    return true;
}

void VxAttack::OnSkillEnd() {
    mIsSkillEnd = mAllowAll = true;
    mIsAtRecordPoint = mIsAtHitBackPoint = false;
    SendEvent(ComEvent::ATTACK_OVER_EVENT, int64_t(0));
}

void VxAttack::ActiveBox(const CheckBoxStruct& boxData, bool isCheckOneTime) {
    if (!mHitCollider) return;
    mHitCollider->set_enabled(true);
    mHitCollider->set_center(boxData.hitBoxCenter);
    mHitCollider->set_size(boxData.hitBoxSize);    // 0: it hits nobody
    if (!isCheckOneTime) mHitTargets.clear();
}

bool VxAttack::IsWork(int64_t id) {
    if (std::ranges::count(mHitTargets, id)) return true;
    mHitTargets.push_back(id);
    return false;
}

void VxAttack::StopAttack() {
    mSkillData = {};
    mIsSkillEnd = mAllowAll = true;
    mIsAtRecordPoint = mIsAtHitBackPoint = false;
}

void VxAttack::ResetAttackState() {
    StopAttack();
    mCDs.clear();
    mHitTargets.clear();
}

}
