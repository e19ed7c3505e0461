#pragma once
#include "entities/SpawnEntity.h"

namespace Orvane {

class MonsterEntity : public SpawnEntity {
public:
    void SetActive(bool value, bool isForce) override;    // a setting of the player can hide all monsters
    bool CanShowSkillEffect() override;                   // the effects of a boss are always shown
    void MoveToPoint(const Vector3& targetPos, bool isForce, bool isIngroneObstruct) override;
    void OnMoveHandler() override;

protected:
    void OnGameObjectChanged(ValueList args) override;
};

}
