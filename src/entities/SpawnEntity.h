#pragma once
#include "entities/FightEntity.h"

namespace Orvane {

class SpawnData;

// A fighter made from a row of "monster": monsters, and those who look like players and fight like monsters.
class SpawnEntity : public FightEntity {
public:
    static float QUICK_SPEED_CHECK();    // from this speed on it runs with its second motion

    void Init() override;
    void Uninit() override;
    bool LoadError(std::string path) override;

protected:
    void GenEntityConfig() override;
    void InitComponent() override;    // as FightEntity, and MonsterSM
    void OnFly(VxData* node) override;
    void OnBehitStateHandler(BeHitBoxData* data) override;
    void OnGotDamage(int64_t hitId, int32_t hurt, const HitBoxStruct* hitBoxData) override;

    SpawnData* mSpawnData = nullptr;
    FlxMap mMonsterConfig;

private:
    void OnDeathFlyCheck();    // decides, once, whether the body flies away
};

}
