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

// The skill that an entity uses, its combos, the cooldowns, and the box in which it finds its targets. What damage it
// does is decided elsewhere.
class VxAttack : public VxComponent {
public:
    VxAttack() : VxComponent("attack") {}

    virtual Bounds bound() const;        // of the attack box, in the world; empty without one
    virtual int32_t curSkill() const;    // 0: none
    virtual void StopAttack();
    virtual void ActiveBox(const CheckBoxStruct& boxData, bool isCheckOneTime);    // off: targets can be hit once more
    // The skill that follows when `headSkillId` is asked for: itself, or the next of its combo; 0 or less: none now.
    // With `refresh` it is always itself.
    virtual int32_t TurnToSkill(int32_t headSkillId, bool refresh);
    virtual bool IsHaveTarget() const { return !mHitTargets.empty(); }
    virtual bool IsWork(int64_t id);    // the box has hit it already; if not, now it has
    virtual bool IsSkillAtCD(int32_t skillId) const;
    virtual bool IsAllowAllAction() const { return mAllowAll; }
    virtual void SetSkillStart(int32_t skillId);
    virtual void SetSkillCD(int32_t skillId, float maxTime);    // seconds; 0: as its row says
    virtual void ClearCD(int32_t skillId);                      // it ends with the next loop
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
        double curTime;    // Time::now() of the last loop
        float passTime, maxTime;
    };
    CDData* FindCD(int32_t skillId);

    std::vector<CDData> mCDs;
    std::vector<int32_t> mRemoveList;    // whose cooldowns have ended in this loop
    float mCDSpeed = 1;
    std::vector<int64_t> mHitTargets;    // of the current box
    Ref<BoxCollider> mHitCollider;
    FlxMap mSkillData;                                           // the row of the skill in "expression_skill"
    int32_t mRecordID = -1;                                      // the skill that follows at the next HITBACK; 0: none
    bool mIsSkillEnd = true;                                     // no skill is under way
    bool mIsAtRecordPoint = false, mIsAtHitBackPoint = false;    // the motion has passed RECORD_NEXT, HITBACK
    bool mAllowAll = true;                                       // another skill may begin
};

}
