#pragma once
#include "entities/FightEntity.h"

namespace Orvane {

class PetData;

// A companion that follows its owner, fights beside it and never dies.
class PetEntity : public FightEntity {
public:
    static float FOLLOW_DIS();      // distance at which it stays behind its owner
    static float FOLLOW_CHILD();    // the same for a child
    static float AWAY_RADIUS();     // from this distance on it is moved behind its owner at once

    void Init() override;
    void Uninit() override;
    void Loop() override;

protected:
    void GenEntityConfig() override;
    void InitComponent() override;
    void OnGotDamage(int64_t, int32_t, const HitBoxStruct*) override {}
    void OnAttackTarget(FightData* target) override;
    bool OnDeadCheck() override { return false; }

private:
    void FollowMaster();
    // Hides or shows it with its owner; returns whether it is hidden.
    bool UpdateHide(const FightData& master, bool isHeroPet);
    void OnShowEffectChange(VxData* node);

    PetData* mPetData = nullptr;
    FlxMap mPetConfig;
    Ref<FightData> mMasterData;
    bool mHasSoughtMaster = false;    // only the first search in vain is logged
    float mMasterSpeed = 0;           // last speed of its owner that was above 0: the owner's speed is 0 when it stands
    int32_t mFollowCount = 10;        // frames until it decides again where to go
};

}
