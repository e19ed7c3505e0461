#include "scriptapi/ScriptApi.h"

#include "components/SkinManager.h"
#include "hud/HUDTitleInfo.h"
#include "net/PlayerProto.h"
#include "net/ProtoManager.h"
#include "scene/SceneHelper.h"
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
        .Method<&VxLuaWrapper::GetPlayerBrief>("GetPlayerBrief")
        .Method<&VxLuaWrapper::GetPlayerId>("GetPlayerId")
        .Method<&VxLuaWrapper::GetPlayerLevel>("GetPlayerLevel")
        .Method<&VxLuaWrapper::SetPlayerProfData>("SetPlayerProfData")
        .Method<On<scene, &SceneManager::set_serverLevel>>("SetServerLevel")
        .Method<&VxLuaWrapper::SetAllowQuitting>("SetAllowQuitting")
        .Method<&ScriptRoutine::Start>("StartCoroutine")
        .Method<&ScriptRoutine::StartHeld>("StartCoroutine")
        .Method<&ScriptRoutine::Stop>("StopCoroutine")
        .Method<&ScriptRoutine::StopHeld>("StopCoroutine")

        // Titles, talk bubbles and numbers above heads.
        .Method<&VxLuaWrapper::InitHudSetting>("InitHudSetting")
        .Method<&VxLuaWrapper::InitNumberSetting>("InitNumberSetting")
        .Method<&VxLuaWrapper::RegisterHudNumber>("RegisterHudNumber")
        .Method<&VxLuaWrapper::RegisterHud>("RegisterHud", nullptr)
        .Method<&VxLuaWrapper::RemoveHud>("RemoveHud")
        .Method<&VxLuaWrapper::ShowHudTitle>("ShowHudTitle")
        .Method<&VxLuaWrapper::EntityTalk>("EntityTalk", 0, nullptr)
        .Method<&VxLuaWrapper::UpdateEntityTalk>("UpdateEntityTalk", true)
        .Method<&VxLuaWrapper::CreateEntityHudMesh>("CreateEntityHudMesh")
        .Method<&VxLuaWrapper::DestroyHudMesh>("DestroyHudMesh")
        .Method<&VxLuaWrapper::DestroyEntityHudMeshes>("DestroyEntityHudMeshes")
        .Method<&VxLuaWrapper::SetActiveEntityHudMeshes>("SetActiveEntityHudMeshes")
        .Method<&VxLuaWrapper::ShowHudMesh>("ShowHudMesh")
        .Method<&VxLuaWrapper::GetHudMeshSize>("GetHudMeshSize")
        .Method<&VxLuaWrapper::SetHudMeshAnchorOffset>("SetHudMeshAnchorOffset")
        .Method<&VxLuaWrapper::SetHudMeshPixelOffset>("SetHudMeshPixelOffset")
        .Method<&VxLuaWrapper::SetTextMeshProperties>("SetTextMeshProperties")
        .Method<&VxLuaWrapper::SetSpriteMeshProperties>("SetSpriteMeshProperties")
        .Method<&VxLuaWrapper::AddSpriteMeshSprite>("AddSpriteMeshSprite")
        .Method<&VxLuaWrapper::SetSpriteImage>("SetSpriteImage")
        .Method<&VxLuaWrapper::SetSpriteFillAmount>("SetSpriteFillAmount")
        .Method<&VxLuaWrapper::SetSpritePixelOffset>("SetSpritePixelOffset")

        // The camera and the scene.
        .Method<&VxLuaWrapper::UpdateCamera>("UpdateCamera")
        .Method<&VxLuaWrapper::LerpCameraRot>("LerpCameraRot")
        .Method<&VxLuaWrapper::SetChunkLoadParams>("SetChunkLoadParams", 16.0f, 2)
        .Method<On<scene, &SceneManager::SetPhaseMode>>("SetPhaseMode")
        .Method<On<scene, &SceneManager::SetStoryMode>>("SetStoryMode")
        .Method<On<scene, &SceneManager::UpdateFollowEntityVisible>>("SetFollowEntityVisible")
        .Method<On<scene, &SceneManager::UpdateShadowVisible>>("SetShadowVisible")
        .Method<&VxLuaWrapper::SetGOLayer>("SetGOLayer")
        .Method<&VxLuaWrapper::GetRaycastHitPos>("GetRaycastHitPos")
        .Method<On<scene, &SceneManager::GetGyroVector>>("GetGyroVector")
        .Method<&VxLuaWrapper::JoystickControl>("JoystickControl")
        .Method<&VxLuaWrapper::SetHeroLocked>("SetHeroLocked")
        .Method<&VxLuaWrapper::TouchScene>("TouchScene")
        .Method<On<scene, &SceneManager::TouchLock>>("TouchLock")

        // Sounds.
        .Method<&VxLuaWrapper::AudioPlayAndStop>("AudioPlayAndStop")
        .Method<&VxLuaWrapper::SetSourceVolume>("SetSourceVolume")
        .Method<&VxLuaWrapper::SetBgSourceVolume>("SetBgSourceVolume")
        .Method<&VxLuaWrapper::UpdateSetting>("UpdateSetting")
        .Method<&VxLuaWrapper::AudioPlayAndStopAsync>("AudioPlayAndStopAsync")
        .Method<&VxLuaWrapper::TurnOffBgm>("TurnOffBgm")

        // Effects.
        .Method<&VxLuaWrapper::SetScreenEffect>("SetScreenEffect")
        .Method<On<scene, &SceneManager::SetCustomScreenEffect>>("SetCustomScreenEffect")
        .Method<On<scene, &SceneManager::ScreenEffectFadeIn>>("ScreenEffectFadeIn")
        .Method<On<scene, &SceneManager::GetSceneRenderTexture>>("GetSceneRenderTexture")
        .Method<&VxLuaWrapper::EnableReflectionTex>("EnableReflectionTex")
        .Method<&VxLuaWrapper::EnableModelRTBloom>("EnableModelRTBloom")
        .Method<On<scene, &SceneManager::PlaySceneMaskEffect>>("PlaySceneMaskEffect")
        .Method<On<scene, &SceneManager::StopSceneMaskEffect>>("StopSceneMaskEffect")
        .Method<&VxLuaWrapper::AddEffectToScene>("AddEffectToScene", 0, false)
        .Method<On<scene, &SceneManager::SetAllSceneEffectHide>>("SetAllSceneEffectHide")
        .Method<On<scene, As<void(int32_t, int32_t)>(&SceneManager::RemoveSceneEffect)>>("RemoveSceneEffect")
        .Method<On<scene, As<void(int64_t)>(&SceneManager::RemoveSceneEffect)>>("RemoveEffectToScene")
        .Method<&VxLuaWrapper::AddEffectToEntity>("AddEffectToEntity", false)
        .Method<&VxLuaWrapper::AddEffectFacePoint>("AddEffectFacePoint", false)
        .Method<&VxLuaWrapper::RemoveEffectToEntity>("RemoveEffectToEntity")

        // Entities.
        .Method<As<int64_t(int32_t, const std::string&)>(&SceneHelper::CreateEntity)>("CreateEntity")
        .Method<&VxLuaWrapper::CreateEntity>("CreateEntity")
        .Method<&VxLuaWrapper::CreatePlayerEntityByHero>("CreatePlayerEntityByHero")
        .Method<&VxLuaWrapper::CopyTargetEntity>("CopyTargetEntity")
        .Method<&VxLuaWrapper::RemoveEntity>("RemoveEntity")
        .Method<&VxLuaWrapper::CreateAloneEntity>("CreateAloneEntity")
        .Method<&VxLuaWrapper::CreateAloneByHero>("CreateAloneByHero")
        .Method<&VxLuaWrapper::CreateRoleOutlookEntity>("CreateRoleOutlookEntity", true)
        .Method<&VxLuaWrapper::CreateNewOutlookEntity>("CreateNewOutlookEntity")
        .Method<&VxLuaWrapper::GetOutlookEntityObj>("GetOutlookEntityObj")
        .Method<&VxLuaWrapper::GetOutlookFightEntityObj>("GetOutlookFightEntityObj")
        .Method<&VxLuaWrapper::GetRoleModelsById>("GetRoleModelsById")
        .Method<&VxLuaWrapper::GetRoleModelsByProfession>("GetRoleModelsByProfession")
        .Method<&VxLuaWrapper::CreateSinglePet>("CreateSinglePet")
        .Method<&VxLuaWrapper::CreateLootEntity>("CreateLootEntity")
        .Method<&SceneHelper::UpdateHeroMagicalList>("UpdateHeroMagicalList")
        .Method<&VxLuaWrapper::UpdateEntityProp>("UpdateEntityProp")
        .Method<&VxLuaWrapper::OnSetEntityName>("OnSetEntityName")
        .Method<&VxLuaWrapper::OnSetEntityCampId>("OnSetEntityCampId")
        .Method<&VxLuaWrapper::OnUpdateCollectState>("OnUpdateCollectState")
        .Method<&VxLuaWrapper::OnSetFollowerId>("OnSetFollowerId")
        .Method<&VxLuaWrapper::GetThumbData>("GetThumbData")
        .Method<&VxLuaWrapper::RoleMove>("RoleMove", 5.0f, false)
        .Method<&VxLuaWrapper::RoleSpeed>("RoleSpeed")
        .Method<&VxLuaWrapper::RoleStop>("RoleStop")
        .Method<&VxLuaWrapper::RolePosition>("RolePosition")
        .Method<&VxLuaWrapper::Transmit>("Transmit")
        .Method<&VxLuaWrapper::RoleJump>("RoleJump")
        .Method<&VxLuaWrapper::RoleSlide>("RoleSlide")
        .Method<&VxLuaWrapper::HeroRide>("HeroRide")
        .Method<&VxLuaWrapper::RoleCanReach>("RoleCanReach")
        .Method<&VxLuaWrapper::FaceToPoint>("FaceToPoint", false, 5.0f)
        .Method<&VxLuaWrapper::RoleRotation>("RoleRotation", false, 5.0f)
        .Method<&VxLuaWrapper::GetRoleRotation>("GetRoleRotation")
        .Method<&VxLuaWrapper::PlayMotion>("PlayMotion", "")
        .Method<&VxLuaWrapper::PlayAudio>("PlayAudio")
        .Method<&VxLuaWrapper::PlayDanceMotion>("PlayDanceMotion")
        .Method<&VxLuaWrapper::RoleMotion>("RoleMotion", "")
        .Method<&VxLuaWrapper::IsEntityHaveMotion>("IsEntityHaveMotion")
        .Method<&VxLuaWrapper::GetEntityMotionLength>("GetEntityMotionLength")
        .Method<&VxLuaWrapper::PauseSM>("PauseSM")
        .Method<&VxLuaWrapper::PlayGpuMotion>("PlayGpuMotion")
        .Method<&VxLuaWrapper::SetDeathFade>("SetDeathFade")
        .Method<On<GlobalContext::skinManager, &SkinManager::RegisterCamera>>("RegisterCamera")
        .Method<&VxLuaWrapper::SetEntityMaterialEffect>("SetEntityMaterialEffect")
        .Method<&VxLuaWrapper::RoleChangeNameRelation>("RoleChangeNameRelation")
        .Method<&VxLuaWrapper::RoleSkill>("RoleSkill")
        .Method<&VxLuaWrapper::RoleStopSkill>("RoleStopSkill")
        .Method<&VxLuaWrapper::RoleBuff>("RoleBuff", true)
        .Method<&VxLuaWrapper::RoleFeature>("RoleFeature", true)
        .Method<&VxLuaWrapper::RoleFightState>("RoleFightState")
        .Method<&VxLuaWrapper::RoleRevive>("RoleRevive")
        .Method<&VxLuaWrapper::RoleUpdateMode>("RoleUpdateMode")
        .Method<&VxLuaWrapper::RoleHideState>("RoleHideState")
        .Method<&VxLuaWrapper::CanReach>("CanReach")
        .Method<&detail::Operators::Multiply<Quaternion, Quaternion>>("QuaternionMultiply")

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
