#include "entities/EntityScript.h"

#include "components/BaseEffect.h"
#include "data/FightData.h"
#include "data/VectorData.h"
#include "engine/objects/SceneObject.h"
#include "entities/BulletEntity.h"
#include "entities/DeputyEntity.h"
#include "entities/HeroEntity.h"
#include "entities/MonsterEntity.h"
#include "entities/OutlookFightEntity.h"
#include "entities/PetEntity.h"
#include "script/ScriptState.h"

namespace Orvane {

namespace {
    using Entity = BaseEntity;
    using Fighter = FightEntity;

    void SetActive(VxObject* object, bool value, bool isForce) { object->SetActive(value, isForce); }
    void SetLong(Entity* entity, int32_t name, int64_t value) { entity->SetParamValue(name, value); }
    void SetFlag(Entity* entity, int32_t name, bool value) { entity->SetParamValue(name, value); }

    void RegisterEntities() {
        Class<Entity, VxObject>("Orvane.BaseEntity")
            .Property<&Entity::entityType>("entityType")
            .Property<&Entity::data>("data")
            .Property<&Entity::inView, &Entity::set_inView>("inView")
            .Property<&Entity::transform>("transform")
            .Property<&Entity::forward>("forward")
            .Property<&Entity::position, &Entity::set_position>("position")
            .Method<&Entity::GetGameObject>("GetGameObject")
            .Method<&Entity::IsModelMotionReady>("IsModelMotionReady")
            .Method<&SetActive>("SetActive(object, value, isForce)", false)
            .Method<&Entity::UpdateVisible>("UpdateVisible(visible, isForce)")
            // Its state machine.
            .Method<&Entity::GetCurState>("GetCurState")
            .Method<&Entity::SetCurState>("SetCurState")
            .Method<&Entity::IsStateOn>("IsStateOn")
            .Method<&SetLong>("SetParamValue(name, value)")
            .Method<&SetFlag>("SetParamValue(name, value)")
            .Method<&Entity::GetBoolValue>("GetBoolValue")
            .Method<&Entity::PauseSM>("PauseSM")
            // Looks.
            .Method<&Entity::ChangeModel>("ChangeModel(modelId, updateAction)")
            .Method<&Entity::UpdateMotionData>("UpdateMotionData")
            .Method<&Entity::ShutDownShadow>("ShutDownShadow")
            .Method<&Entity::UpdateShadow>("UpdateShadow")
            .Method<&Entity::UpdateFollowList>("UpdateFollowList")
            .Method<As<void(int32_t, const ValueList&)>(&Entity::SetMaterialEffect)>(
                "SetMaterialEffect(effectType, args)")
            .Method<&Entity::IsShowName>("IsShowName")
            .Method<&Entity::GetNamePos>("GetNamePos")
            .Method<&Entity::UpdateName>("UpdateName")
            .Method<&Entity::AddHudRelation>("AddHudRelation")
            .Method<&Entity::ClearHudRelations>("ClearHudRelations")
            .Method<&Entity::ChangeNameRelation>("ChangeNameRelation")
            // Motions, effects and sounds.
            .Method<&Entity::PlayMotion>("PlayMotion(motionName, isFix, extraMotionPath)")
            .Method<&Entity::GetFixMotion>("GetFixMotion")
            .Method<&Entity::PlayAudio>("PlayAudio")
            .Method<&Entity::OnCreateEffectToEntity>("OnCreateEffectToEntity(effectId, bindType, isLoadWait)")
            .Method<&Entity::OnCreateEffectFaceToPoint>(
                "OnCreateEffectFaceToPoint(effectId, bindType, point, isLoadWait)")
            .Method<&Entity::OnRemoveEffectToEntity>("OnRemoveEffectToEntity")
            // Movement.
            .Method<&Entity::SetPosition>("SetPosition")
            .Method<&Entity::CanMove>("CanMove")
            .Method<&Entity::CanReach>("CanReach")
            .Method<&Entity::MoveToDir>("MoveToDir(moveDir, targetPosi, faceOn)")
            .Method<&Entity::MoveToPoint>("MoveToPoint(targetPos, isForce, ignoreObstacles)")
            .Method<&Entity::UpdateToPoint>("UpdateToPoint")
            .Method<&Entity::StopMove>("StopMove")
            .Method<&Entity::Transmit>("Transmit(type, scenePos)")
            .Method<&Entity::SetRotation>("SetRotation(rotation, isAnim, rotateSpeed)")
            .Method<&Entity::FaceToDirection>("FaceToDirection(uiDirection, isAnim, rotateSpeed)")
            .Method<&Entity::FaceToPoint>("FaceToPoint(worldPoint, isAnim, rotateSpeed)")
            .Method<&Entity::StopRotationAnim>("StopRotationAnim")
            .Method<&Entity::StopMoveTween>("StopMoveTween")
            .Method<&Entity::GoTrack>("GoTrack(path, endCallBack)");

        Class<Fighter, Entity>("Orvane.FightEntity")
            .Property<&Fighter::neerTargetID>("neerTargetID")
            .Method<As<bool(int32_t, int32_t, int64_t, bool)>(&Fighter::UseSkill)>(
                "UseSkill(exprID, skillLvl, targetID, autoNext)")
            .Method<As<bool(int32_t, bool)>(&Fighter::UseSkill)>("UseSkill(id, refresh)")
            .Method<&Fighter::StopSkill>("StopSkill")
            .Method<&Fighter::StopAttack>("StopAttack")
            .Method<&Fighter::CanAttack>("CanAttack")
            .Method<&Fighter::GetFightData>("GetFightData")
            .Method<&Fighter::GetNeerTarget>("GetNeerTarget(searchRadius, searchAngle, isCheckHide)");
        Class<MonsterEntity, Fighter>("Orvane.MonsterEntity");
        Class<PetEntity, Fighter>("Orvane.PetEntity");
        Class<DeputyEntity, Fighter>("Orvane.DeputyEntity");
        Class<BulletEntity, Fighter>("Orvane.BulletEntity");
        Class<HeroBulletEntity, BulletEntity>("Orvane.HeroBulletEntity");
        Class<OutlookFightEntity, Fighter>("Orvane.OutlookFightEntity");
        Class<PlayerEntity, Fighter>("Orvane.PlayerEntity")
            .Method<&PlayerEntity::Ride>("Ride")
            .Method<&PlayerEntity::UnRide>("UnRide")
            .Method<&PlayerEntity::Throne>("Throne")
            .Method<&PlayerEntity::UnThrone>("UnThrone")
            .Method<&PlayerEntity::PlayDanceMotion>("PlayDanceMotion");
        Class<HeroEntity, PlayerEntity>("Orvane.HeroEntity")
            .Method<&HeroEntity::AddSpeed>("AddSpeed")
            .Method<&HeroEntity::RevertSpeed>("RevertSpeed");
    }

    void RegisterEffects() {
        using Effect = BaseEffect;
        Class<Effect, VxObject>("Orvane.BaseEffect")
            .Property<&Effect::entityId>("entityId")
            .Property<&Effect::effectID>("effectID")
            .Property<&Effect::transform>("transform")
            .Property<&Effect::position>("position")
            .Method<&Effect::Play>("Play")
            .Method<&Effect::Pause>("Pause")
            .Method<&Effect::Continue>("Continue")
            .Method<&Effect::Stop>("Stop")
            .Method<&Effect::IsPlaying>("IsPlaying")
            .Method<&Effect::IsDestory>("IsDestory")
            .Method<&Effect::PlayMotion>("PlayMotion")
            .Method<&Effect::Scale>("Scale")
            .Method<&Effect::SetDuration>("SetDuration")
            .Method<&Effect::SetRotation>("SetRotation(rotation, isAnim, rotateSpeed)")
            .Method<&Effect::FaceToDirection>("FaceToDirection(direction, isAnim, rotateSpeed)");
    }
}

void RegisterEntitiesForScripts() {
    RegisterEntities();
    RegisterEffects();
}

}
