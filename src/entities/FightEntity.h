#pragma once
#include <memory>
#include <vector>

#include "entities/BaseEntity.h"

namespace Orvane {

class AoiSkillData;
class BeHitBoxData;
class BulletCoreData;
class FightData;
class PosData;
class VxAttack;
class VxBehit;
struct ActionBoxes;
inline namespace Config {
    struct CheckBoxStruct;
    struct HitBoxStruct;
}

// Whoever can fight: bullets, monsters, pets, deputies and players. It uses skills (FightEntity.cpp), finds targets in
// the check boxes of a skill's motion (FightEntityTarget.cpp), and strikes and is struck (FightEntityHit.cpp).
//
// In single mode, and in the scene's old asynchronous mode, the client decides the fight: check boxes work out the
// damage, hit boxes deal it. Else the server does, and its commands arrive at the data's `skillHandler`.
//
// Handlers may remove the entity inside a call: it has no mFightData then.
class FightEntity : public BaseEntity {
public:
    static constexpr int32_t MAX_ATTACK_NUM = 29;    // targets of one check box
    static constexpr float TURN_SPEED = 5;           // required by the call; has no effect on turns without animation
    static float ROLL_TIME();                        // seconds

    void InitData(std::shared_ptr<EntityData> data) override;
    void Init() override;
    void Uninit() override;
    void Loop() override;

    // Skills: rows of "expression_skill". False: it can't now, or there is no such skill.
    bool UseSkill(int32_t exprID, int32_t skillLvl, int64_t targetID, bool autoNext);    // a script's request
    virtual bool UseSkill(int32_t id, bool refresh);    // `refresh`: whatever runs, waits or cools down
    virtual void StopSkill() { mAutoNextSkill = false; }
    void StopAttack();    // at once
    virtual bool CanAttack();
    const FlxMap& skillConfig() const { return mSkillConfig; }
    int64_t neerTargetID() const { return mNeerTargetID; }

    virtual FightData* GetFightData() { return mFightData; }    // whose enemies it strikes; null: he is gone
    virtual PosData* GetNeerTarget(float searchRadius, float searchAngle, bool isCheckHide);    // degrees; null: nobody
    Transform* GetTargetTransform() override;
    virtual Transform* GetWeekBuddyTransform() { return nullptr; }    // bullets for an ally begin there
    bool CanMove(bool isForce) override;
    void UpdateOutLook(OutLookData* outlook) override;
    void OnEquipEffectChange() override;

protected:
    void InitComponent() override;    // VxBehit and VxAttack, then those of all entities; kinds add VxState and models

    // Listeners of the data's nodes.
    virtual void OnReleaseSkill(VxData* node);    // a skill that the server or a simulation reports
    virtual void OnRoll(VxData* node);
    void OnSkillCDChange(VxData* node);
    void OnBuffHandler(VxData* node);
    void OnFly(VxData* node) override;
    void OnBehit(VxData* node) override;
    void OnEffectChange(VxData* node) override;

    // Listeners of the bus (ComEvent).
    virtual void OnAttackReady(int64_t skillId);
    virtual void OnAttackOver(int64_t);
    virtual void OnAttackHitBack(int64_t skillId);
    virtual void OnUseNextPart(int64_t skillId);
    void OnCDChange(int64_t skillId, int32_t cdType);
    void OnUpdateBehitBox(int64_t);
    void OnMotionKey(int64_t type, int32_t index) override;
    void OnStateChange(int64_t curState) override;
    void OnGameObjectChanged(ValueList args) override;

    // States that the state machine has entered.
    virtual void OnUseSkill();
    virtual void OnFlyHandler();

    // The questions of the state machine.
    virtual bool OnDeadCheck();
    virtual bool OnStunCheck();
    virtual bool OnFrozenCheck();

    // Targets. A check box selects those who are in it, the hit boxes that follow strike them.
    void ActiveCheckBox(const CheckBoxStruct& box, int32_t step, bool isCheckOneTime);
    virtual void GenTargetList(AoiSkillData& data, const CheckBoxStruct& boxData);
    virtual void OnCheckBox(const CheckBoxStruct& boxData, int32_t step);        // works out the damage for each target
    virtual void OnAttackTarget(FightData* target) { (void)target; }             // ... has damaged it, in single mode
    void ActiveAttackBox(const std::shared_ptr<const HitBoxStruct>& boxData);    // deals it
    virtual void OnAttack(const HitBoxStruct& hitBoxData) { (void)hitBoxData; }    // ... has dealt it

    // A hit on this entity.
    virtual void OnBehitStateHandler(BeHitBoxData* data);                                     // how it reacts
    virtual void OnGotDamage(int64_t hitId, int32_t hurt, const HitBoxStruct* hitBoxData);    // hp and numbers

    void MoveAndTell(const Vector3& targetPos, bool isForce,
                     bool isIngroneObstruct);              // its way stands in `clickData`
    void CreatGestSkill(const FlxMap& gestSkillConfig);    // takes the passive features of a skill's level
    void OnBuffListInit();                                 // takes the buffs of its core record, once
    FlxMap EndSkill();                                     // forgets the skill and its target; returns the row
    bool IsLocalFight() const;                             // the client decides: single or old asynchronous mode
    void CreateBullet(const std::shared_ptr<BulletCoreData>& core);    // it has this entity's mode

    std::shared_ptr<const ActionBoxes> CurrentBoxes() const;    // of mMotionConfig

    FightData* mFightData = nullptr;    // the entity's data; null: it has none, or not that of a fighter
    VxBehit* mBehit = nullptr;          // null: it can't be hit
    VxAttack* mAttack = nullptr;
    FlxMap mSkillConfig;            // the row of the skill that it uses
    int64_t mNeerTargetID = -1;     // the locked target; -1: none
    int32_t mModelID = 0;           // the model that it shows
    bool mAutoNextSkill = false;    // its combo goes on by itself at the next RECORD_NEXT

private:
    void ListenToData(bool isOn);
    void StartReplacedCD(int32_t skillId);
    void UseAutoNextSkill();
    void ShootBullet(int32_t index);
    void OnDie();
    static int32_t SkillTypeOf(const FlxMap& gestSkill);

    std::vector<PosData*> mAround;       // memory for GenTargetList and GetNeerTarget
    std::vector<FightData*> mTargets;    // ... and OnCheckBox
};

}
