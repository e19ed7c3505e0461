#include "scriptapi/ScriptApi.h"

#include "core/CommonHelper.h"
#include "hud/HUDTitleInfo.h"
#include "hud/HudSettings.h"
#include "hud/UIFont.h"
#include "net/ConnectHelper.h"
#include "script/ScriptLibraries.h"
#include "script/ScriptState.h"
#include "scriptapi/ThumbData.h"
#include "scriptapi/UIEventScript.h"
#include "scriptapi/VxLuaHelper.h"
#include "scriptapi/VxLuaWrapper.h"

namespace Orvane {

namespace {
    std::string ReadText(const std::string& path) {
        return CommonHelper::ReadTxtFile(ScriptLibraries::CheckPath(path));
    }
}

void RegisterApiForScripts() {
    Class<VxLuaHelper>("Orvane.VxLuaHelper")
        .Method<&VxLuaHelper::DoSchemeLoginGame>("DoSchemeLoginGame")
        .Method<&VxLuaHelper::DoSchemeEnterGame>("DoSchemeEnterGame")
        .Method<&VxLuaHelper::DoSchemeChangeScene>("DoSchemeChangeScene")
        .Method<&VxLuaHelper::GetCreatePlayerProf>("GetCreatePlayerProf")
        .Method<&VxLuaHelper::SetConnectParam>("SetConnectParam")
        .Method<&VxLuaHelper::GetConnectParam>("GetConnectParam")
        .Method<&VxLuaHelper::Relogin>("Relogin")
        .Method<&VxLuaHelper::ReStart>("ReStart")
        .Method<&VxLuaHelper::Reconnect>("Reconnect")
        .Method<&VxLuaHelper::Disconnect>("Disconnect")
        .Method<&VxLuaHelper::PreLoadCacheAsync>("PreLoadCacheAsync", true)
        .Method<&VxLuaHelper::LoadShader>("LoadShader")
        .Method<&VxLuaHelper::LoadShaderForHud>("LoadShader")
        .Method<&VxLuaHelper::LoadUIFont>("LoadUIFont")
        .Method<&VxLuaHelper::LoadHudSetting>("LoadHudSetting")
        .Method<&VxLuaHelper::HudSetOffset>("HudSetOffset")
        .Method<&ReadText>("ReadText")
        .Method<&ReadText>("ReadTxtFile");

    Class<VxLuaWrapper>("Orvane.VxLuaWrapper")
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
        .Method<&VxLuaWrapper::UpdateCamera>("UpdateCamera")
        .Method<&VxLuaWrapper::JoystickControl>("JoystickControl")
        .Method<&VxLuaWrapper::SetHeroLocked>("SetHeroLocked")
        .Method<&VxLuaWrapper::TouchScene>("TouchScene")
        .Method<&VxLuaWrapper::TouchLock>("TouchLock")
        .Method<&VxLuaWrapper::AudioPlayAndStop>("AudioPlayAndStop")
        .Method<&VxLuaWrapper::SetSourceVolume>("SetSourceVolume")
        .Method<&VxLuaWrapper::SetBgSourceVolume>("SetBgSourceVolume")
        .Method<&VxLuaWrapper::UpdateSetting>("UpdateSetting")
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
        .Method<&VxLuaWrapper::AddEffectToEntity>("AddEffectToEntity", false)
        .Method<&VxLuaWrapper::RemoveEffectToEntity>("RemoveEffectToEntity")
        .Method<&VxLuaWrapper::RoleSkill>("RoleSkill")
        .Method<&VxLuaWrapper::RoleStopSkill>("RoleStopSkill")
        .Method<&VxLuaWrapper::RoleBuff>("RoleBuff", true)
        .Method<&VxLuaWrapper::RoleFeature>("RoleFeature", true)
        .Method<&VxLuaWrapper::RoleFightState>("RoleFightState")
        .Method<&VxLuaWrapper::RoleRevive>("RoleRevive")
        .Method<&VxLuaWrapper::RoleUpdateMode>("RoleUpdateMode")
        .Method<&VxLuaWrapper::RoleHideState>("RoleHideState")
        .Method<&VxLuaWrapper::CanReach>("CanReach");

    RegisterUIEventsForScripts();
}

}
