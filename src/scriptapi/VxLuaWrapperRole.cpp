// VxLuaWrapper: functions for single entities.
#include "components/SkinManager.h"
#include "components/VxAnimation.h"
#include "context/GlobalContext.h"
#include "context/SceneHelper.h"
#include "core/LogHelper.h"
#include "data/AoiSkillData.h"
#include "data/BuffData.h"
#include "data/EntityHandlers.h"
#include "data/FeatureData.h"
#include "data/HeroData.h"
#include "data/OutLookData.h"
#include "data/PropData.h"
#include "entities/EntityUtil.h"
#include "entities/PlayerEntity.h"
#include "scene/SceneManager.h"
#include "script/ScriptRun.h"
#include "scriptapi/ThumbData.h"
#include "scriptapi/VxLuaWrapper.h"

namespace Orvane {

namespace {
    BaseEntity* Entity(int64_t id) { return GlobalContext::sceneManager->GetEntity(id); }
    EntityData* Data(int64_t id) { return GlobalContext::sceneManager->GetEntityData(id); }
    VxAnimation* AnimationOf(int64_t id) {
        BaseEntity* entity = Entity(id);
        return entity ? dynamic_cast<VxAnimation*>(entity->GetComponent("animation")) : nullptr;
    }
}

ThumbData VxLuaWrapper::GetThumbData(int64_t eid) { return {Data(eid)}; }

// Movement.

void VxLuaWrapper::JoystickControl(float x, float y, float z) {
    GlobalContext::sceneManager->JoystickControl({x, y, z});
}

void VxLuaWrapper::SetHeroLocked(bool isLocked) {
    HeroData* hero = GlobalContext::sceneManager->GetHeroData();
    if (!hero) return;
    Ref<HeroData> data = hero;
    BaseEntity* entity = isLocked ? Entity(hero->id()) : nullptr;
    if (entity) entity->StopMove();
    if (data) data->isLocked = isLocked;
}

bool VxLuaWrapper::RoleMove(int64_t id, float x, float y, float z, float, bool isIngroneObstruct) {
    BaseEntity* entity = Entity(id);
    if (entity) entity->MoveToPoint({x, y, z}, false, isIngroneObstruct);
    return entity != nullptr;
}

bool VxLuaWrapper::RoleSpeed(int64_t id, float speed) {
    EntityData* data = Data(id);
    if (data) data->coreProp->SetProp("speed", speed);
    return data != nullptr;
}

void VxLuaWrapper::RoleStop(int64_t entityId) {
    if (BaseEntity* entity = Entity(entityId)) entity->StopMove();
}

void VxLuaWrapper::RolePosition(int64_t entityId, float x, float y, float z) {
    if (BaseEntity* entity = Entity(entityId)) entity->UpdateToPoint({x, y, z});
}

void VxLuaWrapper::Transmit(int64_t entityId, int32_t type, float x, float y, float z) {
    SceneManager& scene = *GlobalContext::sceneManager;
    if (BaseEntity* entity = Entity(entityId)) entity->Transmit(type, {x, y, z});
    BaseEntity* entity = scene.IsHero(entityId) ? Entity(entityId) : nullptr;
    if (!entity || !entity->data() || !entity->data()->IsSingleMode()) return;
    Vector3 pos = entity->position();
    scene.SendEvent(MgrEvent::OnHeroTransmited, pos.x, pos.y, pos.z);
}

void VxLuaWrapper::RoleJump(int64_t id, int32_t jumpID) {
    if (EntityData* data = Data(id)) data->coreProp->SetProp("jumpId", jumpID);
}

void VxLuaWrapper::RoleSlide(int64_t id, int32_t type) {
    EntityData* data = Data(id);
    if (!data || (type != 1 && type == data->rollHandler->type)) return;
    data->rollHandler->type = type;
    data->rollHandler->DirtyData();
}

void VxLuaWrapper::HeroRide() {
    HeroData* hero = GlobalContext::sceneManager->GetHeroData();
    if (!hero || hero->outlook->rideModelId() <= 0) return;
    hero->coreProp->SetProp("rideId", hero->mCurProp->GetIntProp("rideId", true) != 0 ? 0 : 1);
}

bool VxLuaWrapper::RoleCanReach(int64_t id, float x, float y, float z) {
    BaseEntity* entity = Entity(id);
    return entity && entity->CanReach({x, y, z});
}

void VxLuaWrapper::FaceToPoint(int64_t entityId, float x, float y, float z, bool isAnim, float rotateSpeed) {
    if (BaseEntity* entity = Entity(entityId)) entity->FaceToPoint({x, y, z}, isAnim, rotateSpeed);
}

void VxLuaWrapper::RoleRotation(int64_t entityId, float x, float y, float z, bool isAnim, float rotateSpeed) {
    if (BaseEntity* entity = Entity(entityId))
        entity->FaceToDirection(FromEuler(x, y, z) * FORWARD, isAnim, rotateSpeed);
}

Quaternion VxLuaWrapper::GetRoleRotation(int64_t entityId) {
    BaseEntity* entity = Entity(entityId);
    Transform* transform = entity ? entity->transform() : nullptr;
    return transform ? transform->rotation() : Quaternion();
}

// Motions, sounds and effects.

void VxLuaWrapper::PlayMotion(int64_t entityId, const std::string& motionName, const std::string& extraMotionPath) {
    BaseEntity* entity = Entity(entityId);
    if (!entity) return;
    entity->PlayMotion(motionName, false, extraMotionPath);
    VxAnimation* animation = AnimationOf(entityId);
    bool isMissing = extraMotionPath.empty() && animation && animation->motionName() == motionName &&
                     !animation->IsHaveMotion(motionName);
    if (isMissing) LogHelper::Warning(ScriptRun::Where() + "the entity has no motion " + motionName);
}

void VxLuaWrapper::PlayDanceMotion(int64_t entityId, const std::string& motionName) {
    if (auto* player = GlobalContext::sceneManager->GetObjectById<PlayerEntity>(entityId))
        player->PlayDanceMotion(motionName);
}

void VxLuaWrapper::RoleMotion(int64_t id, int32_t state, const std::string& motion, const std::string& path) {
    EntityData* data = Data(id);
    if (!data) return;
    if (motion.empty()) data->RevertMotion(state);
    else data->ChangeMotion(state, motion, path);
}

bool VxLuaWrapper::IsEntityHaveMotion(int64_t entityId, const std::string& motionName) {
    VxAnimation* animation = AnimationOf(entityId);
    return animation && animation->IsHaveMotion(motionName);
}
float VxLuaWrapper::GetEntityMotionLength(int64_t entityId, const std::string& motionName) {
    VxAnimation* animation = AnimationOf(entityId);
    return animation ? animation->GetMotionLength(motionName) : 0;
}

void VxLuaWrapper::PauseSM(int64_t entityId, bool enable) {
    if (BaseEntity* entity = Entity(entityId)) entity->PauseSM(enable);
}
void VxLuaWrapper::PlayGpuMotion(int64_t entityId, const std::string& motion) {
    GlobalContext::skinManager->PlayAnimation(entityId, motion, 0);
}
void VxLuaWrapper::SetDeathFade(int64_t entityId, float duration) {
    GlobalContext::skinManager->SetAlphaEffect(entityId, 0, duration);
}
void VxLuaWrapper::SetEntityMaterialEffect(int64_t entityId, int32_t effectType, const ValueList& args) {
    if (BaseEntity* entity = Entity(entityId)) entity->SetMaterialEffect(SpecialEffect(effectType), args);
}
void VxLuaWrapper::RoleChangeNameRelation(int64_t entityId, bool addOrRemove) {
    if (BaseEntity* entity = Entity(entityId)) entity->ChangeNameRelation(addOrRemove);
}

void VxLuaWrapper::PlayAudio(int64_t entityId, int32_t soundId) {
    CheckRow("sound", soundId);
    BaseEntity* entity = soundId != 0 ? Entity(entityId) : nullptr;
    if (entity) entity->PlayAudio(soundId);
}

int64_t VxLuaWrapper::AddEffectToEntity(int64_t entityId, int32_t effectId, int32_t bindType, bool isLoadWait) {
    CheckRow("effect", effectId);
    BaseEntity* entity = Entity(entityId);
    return entity ? entity->OnCreateEffectToEntity(effectId, bindType, isLoadWait) : 0;
}

int64_t VxLuaWrapper::AddEffectFacePoint(int64_t entityId, int32_t effectId, int32_t bindType, float x, float y,
                                         float z, bool isLoadWait) {
    CheckRow("effect", effectId);
    BaseEntity* entity = Entity(entityId);
    return entity ? entity->OnCreateEffectFaceToPoint(effectId, bindType, {x, y, z}, isLoadWait) : 0;
}

void VxLuaWrapper::RemoveEffectToEntity(int64_t entityId, int64_t effectId) {
    if (BaseEntity* entity = Entity(entityId)) entity->OnRemoveEffectToEntity(effectId);
}

// Fights.

bool VxLuaWrapper::RoleSkill(int64_t id, int32_t exprID, float x, float y, float z, int32_t skillLvl, int64_t targetId,
                             bool autoNext) {
    CheckRow("expression_skill", exprID);
    auto* entity = GlobalContext::sceneManager->GetObjectById<FightEntity>(id);
    FightData* data = FighterOf(Data(id));
    if (!entity || !data) return false;
    data->aoiSkillData->forward = {x, y, z};
    entity->UseSkill(exprID, skillLvl, targetId, autoNext);
    return true;
}

void VxLuaWrapper::RoleStopSkill(int64_t entityId) {
    if (auto* entity = GlobalContext::sceneManager->GetObjectById<FightEntity>(entityId)) entity->StopSkill();
}

void VxLuaWrapper::RoleBuff(int64_t id, int32_t buffID, bool isAdd) {
    FightData* data = FighterOf(Data(id));
    if (!data) return;
    auto buffs = data->buffData;
    isAdd ? buffs->AddBuff(buffID) : buffs->RemoveBuff(buffID);
}

void VxLuaWrapper::RoleFeature(int64_t id, int32_t featureID, bool isAdd) {
    FightData* data = FighterOf(Data(id));
    if (!data) return;
    isAdd ? data->featureData->AddFeature(featureID, false) : data->featureData->RemoveFeature(featureID);
}

void VxLuaWrapper::RoleFightState(int64_t entityId, bool flag) {
    if (FightData* data = FighterOf(Data(entityId))) data->SetFightState(flag);
}

void VxLuaWrapper::RoleRevive(int64_t id) {
    EntityData* data = Data(id);
    if (!data) return;
    data->isDead = false;
    data->dieHandler->ClearKiller();
    data->mCurProp->SetProp("hp", data->coreProp->GetLongProp("hpMax"));
}

void VxLuaWrapper::RoleUpdateMode(int64_t id, int32_t mode) {
    EntityData* data = Data(id);
    if (!data || int32_t(data->GetMode()) == mode) return;
    data->SetMode(EntityMode(mode));
    GlobalContext::sceneManager->SendEvent(MgrEvent::OnEntityModeChange, id);
}

void VxLuaWrapper::RoleHideState(int64_t entityId, bool isHide) {
    EntityData* data = SceneHelper::GetEntityData(entityId);
    if (data) data->Hide(isHide);
}

bool VxLuaWrapper::CanReach(const Vector3& sourcePosition, const Vector3& targetPosition, float checkDis,
                            Vector3& lastPosition) {
    return EntityUtil::CanReach(sourcePosition, targetPosition, checkDis, lastPosition);
}

}
