#pragma once
#include "entities/FightEntity.h"

namespace Orvane {

class PetData;

// A companion: it follows its master, fights beside him, and never dies.
class PetEntity : public FightEntity {
public:
    static float FOLLOW_DIS();      // so near it stays, behind its master
    static float FOLLOW_CHILD();    // ... a child
    static float AWAY_RADIUS();     // from there on it is put behind him at once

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
    bool UpdateHide(const FightData& master, bool isHeroPet);    // whether it is hidden
    void OnShowEffectChange(VxData* node);

    PetData* mPetData = nullptr;
    FlxMap mPetConfig;
    Ref<FightData> mMasterData;
    float mMasterSpeed = 0;       // his last one; who has arrived has none
    int32_t mFollowCount = 10;    // loops until it decides anew
};

}
