#pragma once
#include "entities/FightEntity.h"

namespace Orvane {

class BulletCoreData;

// What a skill sends out: something that flies, a trap, an area that strikes later. It follows its path, strikes the
// enemies of its owner with boxes of its own, and goes when its time is over, when it has hit, or with its owner.
class BulletEntity : public FightEntity {
public:
    void Init() override;
    void Uninit() override;
    void Loop() override;
    bool SetPosition(const Vector3& pos) override;
    FightData* GetFightData() override;    // the owner's
    void UpdateShadow() override {}        // it has none
    void RemoveSelf();

protected:
    void GenEntityConfig() override;
    void InitComponent() override;
    void OnGameObjectChanged(ValueList args) override;
    void OnMotionKey(int64_t type, int32_t index) override;
    void OnBehit(VxData*) override {}
    void OnAttack(const HitBoxStruct& hitBoxData) override;
    void GenTargetList(AoiSkillData& data, const CheckBoxStruct& boxData) override;
    const BulletCoreData& core() const;

    FlxMap mBulletConfig;    // the row of "frame_bullet"

private:
    void StartPath();
    void AddBullet(int32_t bulletId);    // one that comes after this one, from where it is; 0: none
    bool IsOnOwner() const;

    bool mIsRemoved = false;    // it has asked for its removal
    double mStartTime = 0;
};

// That of the hero. Where the server decides the fight, it is told whom the bullet hits.
class HeroBulletEntity : public BulletEntity {
protected:
    void OnMotionKey(int64_t type, int32_t index) override;
    void OnCheckBox(const CheckBoxStruct& boxData, int32_t step) override;
};

}
