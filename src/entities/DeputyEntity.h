#pragma once
#include "entities/FightEntity.h"

namespace Orvane {

class DeputyData;

// A companion that fights for a player and looks like a player.
class DeputyEntity : public FightEntity {
public:
    void Init() override;
    void Uninit() override;
    void MoveToPoint(const Vector3& targetPos, bool isForce, bool isIngroneObstruct) override;
    void UpdateOutLook(OutLookData* outlook) override;

protected:
    void GenEntityConfig() override;
    void InitComponent() override;
    std::shared_ptr<VxModel> CreateModel() override;

private:
    FlxMap mDeputyConfig;
};

}
