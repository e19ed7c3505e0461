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
    void OnMoveHandler() override;

protected:
    void GenEntityConfig() override;
    void InitComponent() override;    // as FightEntity, and the colour of hits; kinds add VxState
    void OnFly(VxData* node) override;
    void OnGameObjectChanged(ValueList args) override;
    void OnBehitStateHandler(BeHitBoxData* data) override;
    void OnGotDamage(int64_t hitId, int32_t hurt, const HitBoxStruct* hitBoxData) override;
    void OnDeathFlyCheck();    // decides once whether the body flies away
    void UpdateRunMotion();    // that for its speed
    bool IsBoss() const;       // whatever fails to load, a boss is seen

    SpawnData* mSpawnData = nullptr;
    FlxMap mMonsterConfig;
};

}
