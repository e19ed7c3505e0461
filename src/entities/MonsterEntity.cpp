#include "entities/MonsterEntity.h"

#include "context/GlobalContext.h"
#include "context/SceneHelper.h"
#include "platform/PerformManager.h"

namespace Orvane {

void MonsterEntity::SetActive(bool value, bool) {
    bool isShown = SceneHelper::IsPhaseMode() || GlobalContext::performManager->GetShowMonster();
    SpawnEntity::SetActive(value && isShown, false);
}

bool MonsterEntity::CanShowSkillEffect() {
    return mMonsterConfig["monsterType"].AsInt() == MonsterType::BOSS || SpawnEntity::CanShowSkillEffect();
}

void MonsterEntity::MoveToPoint(const Vector3& targetPos, bool isForce, bool isIngroneObstruct) {
    MoveAndTell(targetPos, isForce, isIngroneObstruct);
}

void MonsterEntity::OnMoveHandler() {
    PlayRunMotion(QUICK_SPEED_CHECK());
    SpawnEntity::OnMoveHandler();
}

void MonsterEntity::OnGameObjectChanged(ValueList args) {
    SpawnEntity::OnGameObjectChanged(std::move(args));
    PlayEffect(mMonsterConfig["appearEffectID"].AsInt(), BindType::Origin, nullptr, false, 0);
}

}
