#pragma once
#include <memory>
#include <optional>
#include <vector>

#include "entities/BaseEntity.h"

namespace Orvane {

class AoiSkillData;
class BeHitBoxData;
class BulletCoreData;
class FightData;
class PosData;
class PropBaseData;
class VxAttack;
class VxBehit;
struct ActionBoxes;
inline namespace Config {
    struct CheckBoxStruct;
    struct HitBoxStruct;
}

// Base of all entities that fight: bullets, monsters, pets, deputies and players. It uses skills (FightEntity.cpp),
// finds targets in the check boxes of a skill's motion (FightEntityTarget.cpp), and hits and is hit
// (FightEntityHit.cpp). In SINGLE mode, and in the scene's old asynchronous mode, the client decides the fight: check
// boxes calculate the damage, and hit boxes apply it. Otherwise the server does, and its commands arrive at the data's
// `skillHandler`. Listeners may remove the entity inside a call: then mFightData is null.
class FightEntity : public BaseEntity {
public:
    static constexpr int32_t MAX_ATTACK_NUM = 29;    // most targets of one check box
    static float ROLL_TIME();                        // seconds

    void InitData(std::shared_ptr<EntityData> data) override;
    void Init() override;
    void Uninit() override;
    void Loop() override;

    // Skills: rows of "expression_skill". False if it can't use one now, or there is no such skill.
    bool UseSkill(int32_t exprID, int32_t skillLvl, int64_t targetID, bool autoNext);    // asked for by a script
    // `refresh`: even if another skill is running or this one cools down.
    virtual bool UseSkill(int32_t id, bool refresh);
    virtual void StopSkill() { mAutoNextSkill = false; }
    void StopAttack();    // stops the skill at once
    virtual bool CanAttack();
    int64_t neerTargetID() const { return mNeerTargetID; }

    // Data of who attacks (for a bullet its owner); null: the owner is gone.
    virtual FightData* GetFightData() { return mFightData; }
    // Angle in degrees; null: nobody is there.
    virtual PosData* GetNeerTarget(float searchRadius, float searchAngle, bool isCheckHide);
    Transform* GetTargetTransform() override;
    virtual Transform* GetWeekBuddyTransform() { return nullptr; }    // where bullets for an ally start
    bool CanMove(bool isForce) override;
    void CallOffWay(bool goesOn = false) override;
    void UpdateOutLook(OutLookData* outlook) override;
    void OnEquipEffectChange() override;

protected:
    void InitComponent() override;    // adds VxBehit and VxAttack; subclasses add VxState and their model

    // Listeners of the data's nodes.
    virtual void OnReleaseSkill(VxData* node);    // a skill that the server, or a script, lets this entity cast
    virtual void OnRoll(VxData* node);
    void OnSkillCDChange(VxData* node);
    void OnBuffHandler(VxData* node);
    void OnFly(VxData* node) override;
    void OnBehit(VxData* node) override;
    void OnEffectChange(VxData* node) override;
    void OnInHideChange(VxData* node) override;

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

    // Functions that the state machine calls to decide whether a state begins.
    virtual bool OnDeadCheck();
    virtual bool OnStunCheck();
    virtual bool OnFrozenCheck();
    bool HasDied();    // it has no hp, and OnDeadCheck is true: what the state Die needs

    // Targets: a check box finds them, the hit boxes that follow hit them.
    void ActiveCheckBox(const CheckBoxStruct& box, int32_t step, bool isCheckOneTime);
    virtual void GenTargetList(AoiSkillData& data);
    virtual void OnCheckBox(const CheckBoxStruct& boxData, int32_t step);    // calculates the damage for each target
    virtual void OnAttackTarget(FightData* target) { (void)target; }         // called for each of them, in SINGLE mode
    void ActiveAttackBox(const std::shared_ptr<const HitBoxStruct>& boxData);      // applies the damage
    virtual void OnAttack(const HitBoxStruct& hitBoxData) { (void)hitBoxData; }    // called after that

    // A hit on this entity.
    virtual void OnBehitStateHandler(BeHitBoxData* data);    // chooses the state in which it reacts
    // Changes the hp and shows the number.
    virtual void OnGotDamage(int64_t hitId, int32_t hurt, const HitBoxStruct* hitBoxData);

    // Moves, and writes the way into `clickData`.
    void MoveAndTell(const Vector3& targetPos, bool isForce, bool isIngroneObstruct);
    void CreatGestSkill(const FlxMap& gestSkillConfig);    // adds the passive features of a skill's level
    void OnBuffListInit();        // adds the buffs of its core record, once, as soon as it has a model and properties
    void ShowBuffEffects();       // called when it, or its effects, are shown again
    FlxMap EndSkill();            // forgets the skill and its target; returns the skill's row
    bool IsLocalFight() const;    // the client decides the fight: in SINGLE mode or the old asynchronous mode
    void CreateBullet(const std::shared_ptr<BulletCoreData>& core);    // the bullet gets this entity's mode

    std::shared_ptr<const ActionBoxes> CurrentBoxes() const;    // the boxes of mMotionConfig

    FightData* mFightData = nullptr;    // the entity's data; null: it has none, or its kind doesn't fight
    VxBehit* mBehit = nullptr;          // null: it can't be hit
    VxAttack* mAttack = nullptr;
    FlxMap mSkillConfig;           // row of the skill that it is using
    int64_t mNeerTargetID = -1;    // id of the target; -1: none
    int32_t mModelID = 0;          // id of the model that it shows
    // Where the roll or flight leads that the server has told last and that hasn't begun. If the state ends in which it
    // can't begin, the entity is only put there.
    std::optional<Vector3> mDuePlace;
    bool mHasProps = false;         // Loop has been called: the entity has its properties
    bool mAutoNextSkill = false;    // its combo continues by itself at the next key frame RECORD_NEXT

private:
    Ref<PropBaseData> mHp;

    void ListenToData(bool isOn);
    bool IsLed() const;                  // the server says where it is
    void EndWay(bool goesOn = false);    // ends its walk, unless it goes on, and a roll that hasn't begun
    void StartReplacedCD(int32_t skillId);
    void UseAutoNextSkill();
    void ShootBullet(int32_t index);
    void OnDie();
    static int32_t SkillTypeOf(const FlxMap& gestSkill);

    std::vector<PosData*> mAround;       // used by GenTargetList and GetNeerTarget; kept for its memory
    std::vector<FightData*> mTargets;    // used by OnCheckBox; kept for its memory
};

}
