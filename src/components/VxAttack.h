#pragma once
#include <vector>

#include "base/Vector.h"
#include "components/VxComponent.h"
#include "resources/FlxValue.h"

namespace Orvane {

class BoxCollider;
inline namespace Config {
    struct CheckBoxStruct;
}

// The skill that an entity uses, its combos and cooldowns, and the box in which it looks for targets. Damage is
// calculated by FightEntity.
class VxAttack : public VxComponent {
public:
    VxAttack() : VxComponent("attack") {}

    virtual Bounds bound() const;        // the attack box in world space; empty without one
    virtual int32_t curSkill() const;    // 0: none
    virtual void StopAttack();
    // `isCheckOneTime` false: targets that were hit can be hit again.
    virtual void ActiveBox(const CheckBoxStruct& boxData, bool isCheckOneTime);
    // The skill to cast when `headSkillId` is asked for: this skill, or the next one of its combo; 0 or less: none now.
    // With `refresh` always this skill.
    virtual int32_t TurnToSkill(int32_t headSkillId, bool refresh);
    virtual bool IsHaveTarget() const { return !mHitTargets.empty(); }
    virtual bool IsWork(int64_t id);    // true if the box has hit this entity before; otherwise it is remembered as hit
    virtual bool IsSkillAtCD(int32_t skillId) const;
    virtual bool IsAllowAllAction() const { return mAllowAll; }
    virtual void SetSkillStart(int32_t skillId);
    // MaxTime in seconds; 0: the cooldown of the skill's row.
    virtual void SetSkillCD(int32_t skillId, float maxTime);
    virtual void ClearCD(int32_t skillId);    // the cooldown ends in the next Loop
    virtual void SetCDSpeed(float speed) { mCDSpeed = speed < 1 ? 1 : speed; }
    virtual void ResetAttackState();
    virtual void OnMotionKey(int64_t type, int32_t index);
    virtual bool OnMotionPlayOver(std::string motionName);

    void OnSkillReady(int32_t skillId);
    void OnSkillEnd();
    void OnAtHitBackPoint();

    void Init() override;
    void UnInit() override;
    void Loop() override;

protected:
    void OnUpdateComponent() override;
    void OnReleaseObject() override;

private:
    struct CDData {
        int32_t skillId;
        double curTime;    // time of the last Loop
        float passTime, maxTime;
    };
    CDData* FindCD(int32_t skillId);

    std::vector<CDData> mCDs;
    std::vector<int32_t> mRemoveList;    // skills whose cooldowns have ended in this Loop
    float mCDSpeed = 1;
    std::vector<int64_t> mHitTargets;    // entities that the current box has hit
    Ref<BoxCollider> mHitCollider;
    FlxMap mSkillData;          // the row of the skill in "expression_skill"
    int32_t mRecordID = -1;     // the skill that is cast at the next key frame HITBACK; 0 or less: none
    bool mIsSkillEnd = true;    // no skill is being cast
    // The motion has passed the key frame RECORD_NEXT, or HITBACK.
    bool mIsAtRecordPoint = false, mIsAtHitBackPoint = false;
    bool mAllowAll = true;    // another skill may begin
};

}
