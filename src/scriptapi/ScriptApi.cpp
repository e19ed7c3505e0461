#include "scriptapi/ScriptApi.h"

#include "components/SkinManager.h"
#include "context/GlobalContext.h"
#include "context/SceneHelper.h"
#include "hud/HUDTitleInfo.h"
#include "net/PlayerProto.h"
#include "net/ProtoManager.h"
#include "scene/SceneManager.h"
#include "script/ScriptState.h"
#include "scriptapi/Forward.h"
#include "scriptapi/ScriptRoutine.h"
#include "scriptapi/ThumbData.h"
#include "scriptapi/UIEventScript.h"
#include "scriptapi/VxLuaWrapper.h"

namespace Orvane {

namespace {
    constexpr auto& scene = GlobalContext::sceneManager;
}

void RegisterApiForScripts() {
    Class<VxLuaWrapper>("Orvane.VxLuaWrapper")
        // The account, the server, and routines.
        .Method<On<GlobalContext::protoManager, &ProtoManager::serverTimeSeconds>>("GetServerTime")
        .Method<&VxLuaWrapper::GetPlayerBriefsCount>("GetPlayerBriefsCount")
        .Method<&VxLuaWrapper::GetPlayerBrief>("GetPlayerBrief(index)")
        .Method<&VxLuaWrapper::GetPlayerId>("GetPlayerId")
        .Method<&VxLuaWrapper::GetPlayerLevel>("GetPlayerLevel")
        .Method<&VxLuaWrapper::SetPlayerProfData>("SetPlayerProfData(prof)")
        .Method<On<scene, &SceneManager::set_serverLevel>>("SetServerLevel(level)")
        .Method<&VxLuaWrapper::SetAllowQuitting>("SetAllowQuitting(isAllow)")
        .Method<&ScriptRoutine::Start>("StartCoroutine(routine)")
        .Method<&ScriptRoutine::StartHeld>("StartCoroutine(holder)")
        .Method<&ScriptRoutine::Stop>("StopCoroutine(routine)")
        .Method<&ScriptRoutine::StopHeld>("StopCoroutine(holder)")

        // Titles, talk bubbles and numbers above heads.
        .Method<&VxLuaWrapper::InitHudSetting>("InitHudSetting(properties)")
        .Method<&VxLuaWrapper::InitNumberSetting>("InitNumberSetting(types, luaTable)")
        .Method<&VxLuaWrapper::RegisterHudNumber>("RegisterHudNumber(posX, posY, posZ, damage, type, offsetX)")
        .Method<&VxLuaWrapper::RegisterHud>("RegisterHud(eid, offsetY, isMain, transform)", nullptr)
        .Method<&VxLuaWrapper::RemoveHud>("RemoveHud(entityId)")
        .Method<&VxLuaWrapper::ShowHudTitle>("ShowHudTitle(isShow)")
        .Method<&VxLuaWrapper::EntityTalk>("EntityTalk(eid, szTalk, fOffsetY, fShowTime, nColorIndex, bind)", 0,
                                           nullptr)
        .Method<&VxLuaWrapper::UpdateEntityTalk>("UpdateEntityTalk(isShow)", true)
        .Method<&VxLuaWrapper::CreateEntityHudMesh>("CreateEntityHudMesh(name, entityId, hudType, anchorType)")
        .Method<&VxLuaWrapper::DestroyHudMesh>("DestroyHudMesh(instanceId)")
        .Method<&VxLuaWrapper::DestroyEntityHudMeshes>("DestroyEntityHudMeshes(entityId)")
        .Method<&VxLuaWrapper::SetActiveEntityHudMeshes>("SetActiveEntityHudMeshes(entityId, active)")
        .Method<&VxLuaWrapper::ShowHudMesh>("ShowHudMesh(instanceId, show)")
        .Method<&VxLuaWrapper::GetHudMeshSize>("GetHudMeshSize(instanceId)")
        .Method<&VxLuaWrapper::SetHudMeshAnchorOffset>("SetHudMeshAnchorOffset(instanceId, offsetX, offsetY)")
        .Method<&VxLuaWrapper::SetHudMeshPixelOffset>("SetHudMeshPixelOffset(instanceId, offsetX, offsetY)")
        .Method<&VxLuaWrapper::SetTextMeshProperties>(
            "SetTextMeshProperties(instanceId, text, col, font, fontSize, fontStyle, effectType, outlineCol, "
            "outlineSize)")
        .Method<&VxLuaWrapper::SetSpriteMeshProperties>("SetSpriteMeshProperties(instanceId, sprite)")
        .Method<&VxLuaWrapper::AddSpriteMeshSprite>(
            "AddSpriteMeshSprite(instanceId, sprite, sliceType, spriteSizeX, spriteSizeY, spriteOffsetX, "
            "spriteOffsetY, fillAmount)")
        .Method<&VxLuaWrapper::SetSpriteImage>("SetSpriteImage(instanceId, spriteIndex, sprite)")
        .Method<&VxLuaWrapper::SetSpriteFillAmount>("SetSpriteFillAmount(instanceId, spriteIndex, fillAmount)")
        .Method<&VxLuaWrapper::SetSpritePixelOffset>("SetSpritePixelOffset(instanceId, spriteIndex, offsetX, offsetY)")

        // The camera and the scene.
        .Method<&VxLuaWrapper::UpdateCamera>("UpdateCamera(cx, cy, cz, updateRot, qx, qy, qz, qw)")
        .Method<&VxLuaWrapper::LerpCameraRot>("LerpCameraRot(qx, qy, qz, qw, time)")
        .Method<&VxLuaWrapper::SetChunkLoadParams>("SetChunkLoadParams(cameraTransform, viewDist, loadRange)", 16.0f, 2)
        .Method<On<scene, &SceneManager::SetPhaseMode>>("SetPhaseMode(isOn)")
        .Method<On<scene, &SceneManager::SetStoryMode>>("SetStoryMode(isOn, isUpdateEntity)")
        .Method<On<scene, &SceneManager::UpdateFollowEntityVisible>>("SetFollowEntityVisible(visible)")
        .Method<On<scene, &SceneManager::UpdateShadowVisible>>("SetShadowVisible(visible)")
        .Method<&VxLuaWrapper::SetGOLayer>("SetGOLayer(gameObject, layerName)")
        .Method<&VxLuaWrapper::GetRaycastHitPos>("GetRaycastHitPos(origin, direction, hitInfo, maxDistance, layerMask)")
        .Method<On<scene, &SceneManager::GetGyroVector>>("GetGyroVector")
        .Method<&VxLuaWrapper::JoystickControl>("JoystickControl(x, y, z)")
        .Method<&VxLuaWrapper::SetHeroLocked>("SetHeroLocked(isLocked)")
        .Method<&VxLuaWrapper::TouchScene>("TouchScene(x, y, z)")
        .Method<On<scene, &SceneManager::TouchLock>>("TouchLock(isLocked)")

        // Sounds.
        .Method<&VxLuaWrapper::AudioPlayAndStop>("AudioPlayAndStop(audioType, soundId, bStop)")
        .Method<&VxLuaWrapper::SetSourceVolume>("SetSourceVolume(audioType, volume)")
        .Method<&VxLuaWrapper::SetBgSourceVolume>("SetBgSourceVolume(volume)")
        .Method<&VxLuaWrapper::UpdateSetting>("UpdateSetting(type, value)")
        .Method<&VxLuaWrapper::AudioPlayAndStopAsync>("AudioPlayAndStopAsync(audioType, soundId, bStop)")
        .Method<&VxLuaWrapper::TurnOffBgm>("TurnOffBgm(isOff)")

        // Effects.
        .Method<&VxLuaWrapper::SetScreenEffect>("SetScreenEffect(effectType, param1, param2, param3)")
        .Method<On<scene, &SceneManager::SetCustomScreenEffect>>("SetCustomScreenEffect(enable, hideMainCamera)")
        .Method<On<scene, &SceneManager::ScreenEffectFadeIn>>("ScreenEffectFadeIn(time)")
        .Method<On<scene, &SceneManager::GetSceneRenderTexture>>("GetSceneRenderTexture")
        .Method<&VxLuaWrapper::EnableReflectionTex>("EnableReflectionTex(enable)")
        .Method<&VxLuaWrapper::EnableModelRTBloom>("EnableModelRTBloom(modelRTCamera, enable)")
        .Method<On<scene, &SceneManager::PlaySceneMaskEffect>>("PlaySceneMaskEffect(fadeIn, persist, fadeOut)")
        .Method<On<scene, &SceneManager::StopSceneMaskEffect>>("StopSceneMaskEffect")
        .Method<&VxLuaWrapper::AddEffectToScene>("AddEffectToScene(effectId, x, y, z, sceneEffectTagID, isLoadWait)", 0,
                                                 false)
        .Method<On<scene, &SceneManager::SetAllSceneEffectHide>>("SetAllSceneEffectHide(hide)")
        .Method<On<scene, As<void(int32_t, int32_t)>(&SceneManager::RemoveSceneEffect)>>(
            "RemoveSceneEffect(effectConfigId, tagId)")
        .Method<On<scene, As<void(int64_t)>(&SceneManager::RemoveSceneEffect)>>("RemoveEffectToScene(effectObjId)")
        .Method<&VxLuaWrapper::AddEffectToEntity>("AddEffectToEntity(entityId, effectId, bindType, isLoadWait)", false)
        .Method<&VxLuaWrapper::AddEffectFacePoint>(
            "AddEffectFacePoint(entityId, effectId, bindType, x, y, z, isLoadWait)", false)
        .Method<&VxLuaWrapper::RemoveEffectToEntity>("RemoveEffectToEntity(entityId, effectId)")

        // Entities.
        .Method<As<int64_t(int32_t, const std::string&)>(&SceneHelper::CreateEntity)>("CreateEntity(etype, key)")
        .Method<&VxLuaWrapper::CreateEntity>("CreateEntity(type, configId, x, y, z)")
        .Method<&VxLuaWrapper::CreatePlayerEntityByHero>("CreatePlayerEntityByHero(x, y, z)")
        .Method<&VxLuaWrapper::CopyTargetEntity>("CopyTargetEntity(eid, x, y, z)")
        .Method<&VxLuaWrapper::RemoveEntity>("RemoveEntity(eid)")
        .Method<&VxLuaWrapper::CreateAloneEntity>("CreateAloneEntity(eType, configId, x, y, z, magicalTable, entityId)")
        .Method<&VxLuaWrapper::CreateAloneByHero>("CreateAloneByHero(eType, configId, x, y, z, entityId)")
        .Method<&VxLuaWrapper::CreateRoleOutlookEntity>(
            "CreateRoleOutlookEntity(entityId, magicalTable, rideModelId, showEffect, outlookEntityId, "
            "showGuardianSpirit)",
            true)
        .Method<&VxLuaWrapper::CreateNewOutlookEntity>("CreateNewOutlookEntity(modelID, magicalTable, outlookEntityId)")
        .Method<&VxLuaWrapper::GetOutlookEntityObj>("GetOutlookEntityObj(entityId)")
        .Method<&VxLuaWrapper::GetOutlookFightEntityObj>("GetOutlookFightEntityObj(entityId)")
        .Method<&VxLuaWrapper::GetRoleModelsById>("GetRoleModelsById(entityId, magicalTable)")
        .Method<&VxLuaWrapper::GetRoleModelsByProfession>("GetRoleModelsByProfession(prof, magicalTable)")
        .Method<&VxLuaWrapper::CreateSinglePet>("CreateSinglePet(propTable, fightTable)")
        .Method<&VxLuaWrapper::CreateLootEntity>(
            "CreateLootEntity(configId, createPos, param, targetPos, traceEid, itemId, itemNum)")
        .Method<&SceneHelper::UpdateHeroMagicalList>("UpdateHeroMagicalList(list)")
        .Method<&VxLuaWrapper::UpdateEntityProp>("UpdateEntityProp(eid, prop, value)")
        .Method<&VxLuaWrapper::OnSetEntityName>("OnSetEntityName(entityId, name)")
        .Method<&VxLuaWrapper::OnSetEntityCampId>("OnSetEntityCampId(entityId, campId)")
        .Method<&VxLuaWrapper::OnUpdateCollectState>("OnUpdateCollectState(entityId, bState)")
        .Method<&VxLuaWrapper::OnSetFollowerId>("OnSetFollowerId(entityId, followerId)")
        .Method<&VxLuaWrapper::GetThumbData>("GetThumbData(eid)")
        .Method<&VxLuaWrapper::RoleMove>("RoleMove(id, x, y, z, speed, ignoreObstacles)", 5.0f, false)
        .Method<&VxLuaWrapper::RoleSpeed>("RoleSpeed(id, speed)")
        .Method<&VxLuaWrapper::RoleStop>("RoleStop(entityId)")
        .Method<&VxLuaWrapper::RolePosition>("RolePosition(entityId, x, y, z)")
        .Method<&VxLuaWrapper::Transmit>("Transmit(entityId, type, x, y, z)")
        .Method<&VxLuaWrapper::RoleJump>("RoleJump(id, jumpID)")
        .Method<&VxLuaWrapper::RoleSlide>("RoleSlide(id, type)")
        .Method<&VxLuaWrapper::HeroRide>("HeroRide")
        .Method<&VxLuaWrapper::RoleCanReach>("RoleCanReach(id, x, y, z)")
        .Method<&VxLuaWrapper::FaceToPoint>("FaceToPoint(entityId, x, y, z, isAnim, rotateSpeed)", false, 5.0f)
        .Method<&VxLuaWrapper::RoleRotation>("RoleRotation(entityId, x, y, z, isAnim, rotateSpeed)", false, 5.0f)
        .Method<&VxLuaWrapper::GetRoleRotation>("GetRoleRotation(entityId)")
        .Method<&VxLuaWrapper::PlayMotion>("PlayMotion(entityId, motionName, extraMotionPath)", "")
        .Method<&VxLuaWrapper::PlayAudio>("PlayAudio(entityId, soundId)")
        .Method<&VxLuaWrapper::PlayDanceMotion>("PlayDanceMotion(entityId, motionName)")
        .Method<&VxLuaWrapper::RoleMotion>("RoleMotion(id, state, motion, path)", "")
        .Method<&VxLuaWrapper::IsEntityHaveMotion>("IsEntityHaveMotion(entityId, motionName)")
        .Method<&VxLuaWrapper::GetEntityMotionLength>("GetEntityMotionLength(entityId, motionName)")
        .Method<&VxLuaWrapper::PauseSM>("PauseSM(entityId, enable)")
        .Method<&VxLuaWrapper::PlayGpuMotion>("PlayGpuMotion(entityId, motion)")
        .Method<&VxLuaWrapper::SetDeathFade>("SetDeathFade(entityId, duration)")
        .Method<On<GlobalContext::skinManager, &SkinManager::RegisterCamera>>("RegisterCamera(camera)")
        .Method<&VxLuaWrapper::SetEntityMaterialEffect>("SetEntityMaterialEffect(entityId, effectType, args)")
        .Method<&VxLuaWrapper::RoleChangeNameRelation>("RoleChangeNameRelation(entityId, addOrRemove)")
        .Method<&VxLuaWrapper::RoleSkill>("RoleSkill(id, exprID, x, y, z, skillLvl, targetId, autoNext)")
        .Method<&VxLuaWrapper::RoleStopSkill>("RoleStopSkill(entityId)")
        .Method<&VxLuaWrapper::RoleBuff>("RoleBuff(id, buffID, isAdd)", true)
        .Method<&VxLuaWrapper::RoleFeature>("RoleFeature(id, featureID, isAdd)", true)
        .Method<&VxLuaWrapper::RoleFightState>("RoleFightState(entityId, flag)")
        .Method<&VxLuaWrapper::RoleRevive>("RoleRevive(id)")
        .Method<&VxLuaWrapper::RoleUpdateMode>("RoleUpdateMode(id, mode)")
        .Method<&VxLuaWrapper::RoleHideState>("RoleHideState(entityId, isHide)")
        .Method<&VxLuaWrapper::CanReach>("CanReach(sourcePosition, targetPosition, checkDis)")
        .Method<&detail::Operators::Multiply<Quaternion, Quaternion>>("QuaternionMultiply(a, b)")

        // These have no effect any more.
        .Method<&Nothing>("CheckIsOpenMultipleMount")
        .Method<&Nothing>("CheckIsOpenMagicMount")
        .Method<&Nothing>("CheckIsOpenModelBoneHips")
        .Method<&Nothing>("CheckIsOpenAntiaddiction")
        .Method<&Nothing>("CheckIsOpenVoice")
        .Method<&Nothing>("OpenHiLog")
        .Method<&Nothing>("GetUsePrefabList")
        .Method<&Nothing>("UpdateHeroOutLookByProf");

    RegisterHelperForScripts();
    RegisterPlatformApiForScripts();
    RegisterUIEventsForScripts();
}

}
