#pragma once
#include "entities/FightEntity.h"

namespace Orvane {

class SpawnData;

// Base of entities with a row of "monster": monsters, and those that look like players and fight like monsters.
class SpawnEntity : public FightEntity {
public:
    static float QUICK_SPEED_CHECK();    // at this speed or faster it runs with its second motion

    void Init() override;
    void Uninit() override;
    bool LoadError(std::string path) override;

protected:
    void GenEntityConfig() override;
    void InitComponent() override;    // adds MonsterSM
    void OnFly(VxData* node) override;
    void OnBehitStateHandler(BeHitBoxData* data) override;
    void OnGotDamage(int64_t hitId, int32_t hurt, const HitBoxStruct* hitBoxData) override;

    SpawnData* mSpawnData = nullptr;
    FlxMap mMonsterConfig;

private:
    void OnDeathFlyCheck();    // decides once whether the dead body is thrown away
};

}
