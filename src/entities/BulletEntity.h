#pragma once
#include "entities/FightEntity.h"

namespace Orvane {

class BulletCoreData;

// What a skill shoots or places: a projectile, a trap, an area that hits later. It follows its path, hits enemies of
// its owner with its own boxes, and is removed when its time is over, when it has hit (if its row says so), or with its
// owner.
class BulletEntity : public FightEntity {
public:
    void Init() override;
    void Uninit() override;
    void Loop() override;
    bool SetPosition(const Vector3& pos) override;
    FightData* GetFightData() override;    // data of its owner
    void UpdateShadow() override {}        // it has no shadow
    void RemoveSelf();

protected:
    void GenEntityConfig() override;
    void InitComponent() override;
    void OnGameObjectChanged(ValueList args) override;
    void OnMotionKey(int64_t type, int32_t index) override;
    void OnBehit(VxData*) override {}
    void OnAttack(const HitBoxStruct& hitBoxData) override;
    void GenTargetList(AoiSkillData& data) override;
    const BulletCoreData& core() const;

    FlxMap mBulletConfig;    // the row of "frame_bullet"

private:
    void StartPath();
    void AddBullet(int32_t bulletId);    // creates the bullet that follows this one, at the same place; 0: none
    bool IsOnOwner() const;

    bool mIsRemoved = false;    // its removal was requested
    double mStartTime = 0;
};

// A bullet of the hero. In MULT mode it reports the targets to the server.
class HeroBulletEntity : public BulletEntity {
protected:
    void OnMotionKey(int64_t type, int32_t index) override;
    void OnCheckBox(const CheckBoxStruct& boxData, int32_t step) override;
};

}
