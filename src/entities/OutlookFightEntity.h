#pragma once
#include "entities/SpawnEntity.h"

namespace Orvane {

class PlayerModel;

// Looks like a player and fights like a monster; its config row is that of a monster. It never walks to a point.
class OutlookFightEntity : public SpawnEntity {
public:
    void Init() override;
    bool CanShowSkillEffect() override;
    void MoveToPoint(const Vector3&, bool, bool) override {}
    void OnMoveHandler() override { PlayRunMotion(QUICK_SPEED_CHECK()); }
    void UpdateOutLook(OutLookData* outlook) override;

protected:
    std::shared_ptr<VxModel> CreateModel() override;
    void OnGameObjectChanged(ValueList args) override;
};

}
