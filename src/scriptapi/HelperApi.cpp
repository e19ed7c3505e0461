#include "base/Clock.h"
#include "context/GlobalContext.h"
#include "core/LogHelper.h"
#include "engine/AudioClip.h"
#include "engine/Material.h"
#include "engine/Sprite.h"
#include "engine/Template.h"
#include "engine/VideoClip.h"
#include "hud/HUDTitleInfo.h"
#include "hud/HudSettings.h"
#include "hud/UIFont.h"
#include "net/ConnectHelper.h"
#include "platform/LogManager.h"
#include "platform/ToolManager.h"
#include "resources/HttpManager.h"
#include "resources/ResLoaderMgr.h"
#include "resources/ResourceHelper.h"
#include "resources/StreamManager.h"
#include "resources/VersionMgr.h"
#include "script/LuaManager.h"
#include "script/ScriptState.h"
#include "scriptapi/Forward.h"
#include "scriptapi/ScriptApi.h"
#include "scriptapi/VxLuaHelper.h"
#include "scriptapi/VxLuaSetting.h"

namespace Orvane {

namespace {
    constexpr auto& logs = GlobalContext::logManager;
    constexpr auto& resources = GlobalContext::resMgr;
    constexpr auto& versions = GlobalContext::verMgr;

    template <class T> void Load(std::string path, Delegate<void(Asset<T>)> callback) {
        ResourceHelper::LoadResourceAsync<T>(std::move(path), std::move(callback));
    }
    void LoadGameObject(std::string path, Delegate<void(SceneObject*)> callback) {
        ResourceHelper::LoadGameObjectAsync(std::move(path), std::move(callback));
    }
    void LoadSubSprite(std::string path, std::string subName, Delegate<void(Asset<Sprite>)> callback) {
        ResourceHelper::resLoader->LoadSubSpriteAsync(std::move(path), std::move(subName), std::move(callback));
    }
    bool ReleaseGameObject(Ref<SceneObject> object) { return ResourceHelper::ReleaseGameObject(object.get()); }
    using TextAssets = ResLoaderInterface::TextAssets;
    TextAssets LoadTexts(const std::string& label) { return ResourceHelper::resLoader->LoadTextAssets(label); }
    void LoadTextsAsync(std::string label, Delegate<void(TextAssets)> callback) {
        ResourceHelper::resLoader->LoadTextAssetsAsync(std::move(label), std::move(callback));
    }
    void LoadFromPackageFirst(bool value) { resources->mLoadFromStreamingAssetsFirst = value; }
    void LoadAllConfigTextAssets() { GlobalContext::streamManager->LoadAllConfigTextAssets(); }
}

void RegisterHelperForScripts() {
    Class<VxLuaHelper>("Orvane.VxLuaHelper")
        // Time and device.
        .Method<&VxLuaHelper::GetTimeTick>("GetTimeTick")
        .Method<&Clock::Wall>("GetTimeTickInUs")
        .Method<&VxLuaHelper::GetDelayTime>("GetDelayTime")
        .Method<On<GlobalContext::toolManager, &ToolManager::batteryLevel>>("GetBatteryLevel")
        .Method<&VxLuaHelper::IsDebugMode>("IsDebugMode")
        .Method<&Always<false>>("IsDllMode")
        .Method<&VxLuaHelper::IsLuaProfileEnabled>("IsLuaProfileEnabled")
        .Method<&VxLuaHelper::isMD5CheckSerMode>("isMD5CheckSerMode")
        .Method<On<logs, &LogManager::getCheckSerJson>>("GetCheckSerDataPath")
        .Method<&VxLuaSetting::IsOn>("IsSettingOn")
        .Method<&Always<true>>("IsVideoOpen")
        .Method<&Always<true>>("IsNewLoot")
        .Method<&Always<true>>("SettingShowMonsterIsOpen")

        // Login, entering and leaving the game.
        .Method<&VxLuaHelper::DoSchemeLoginGame>("DoSchemeLoginGame")
        .Method<&VxLuaHelper::DoSchemeEnterGame>("DoSchemeEnterGame")
        .Method<&VxLuaHelper::DoSchemeChangeScene>("DoSchemeChangeScene")
        .Method<&VxLuaHelper::DownloadMissingFiles>("DownloadMissingFiles")
        .Method<&VxLuaHelper::GetCreatePlayerProf>("GetCreatePlayerProf")
        .Method<&VxLuaHelper::DeleteLoadingUICamera>("DeleteLoadingUICamera")
        .Method<&VxLuaHelper::SetConnectParam>("SetConnectParam")
        .Method<&VxLuaHelper::GetConnectParam>("GetConnectParam")
        .Method<&VxLuaHelper::Relogin>("Relogin")
        .Method<&VxLuaHelper::ReStart>("ReStart")
        .Method<&VxLuaHelper::Reconnect>("Reconnect")
        .Method<&VxLuaHelper::Disconnect>("Disconnect")

        // Scripts and logs.
        .Method<On<GlobalContext::luaManager, &LuaManager::RemoveLuaCache>>("RemoveLuaCache")
        .Method<&VxLuaHelper::CreateKVData>("CreateKVData")
        .Method<&VxLuaHelper::RunCase>("RunCase")
        .Method<&VxLuaHelper::StopCase>("StopCase")
        .Method<&LogHelper::Info>("LogInfo")
        .Method<&LogHelper::Warning>("LogWarn")
        .Method<&LogHelper::Error>("LogError")

        // Files.
        .Method<&VxLuaHelper::MakeSureDirExists>("MakeSureDirExists")
        .Method<&VxLuaHelper::WriteText>("WriteText")
        .Method<&VxLuaHelper::ReadText>("ReadText")
        .Method<&VxLuaHelper::ReadText>("ReadTxtFile")
        .Method<&VxLuaHelper::DeleteFile>("DeleteFile")
        .Method<&VxLuaHelper::DeleteDirectory>("DeleteDirectory")
        .Method<&VxLuaHelper::ClearDirectory>("ClearDirectory")
        .Method<&VxLuaHelper::GetMD5>("GetMD5")
        .Method<&VxLuaHelper::CheckUpdateFileIsExists>("CheckUpdateFileIsExists")
        .Method<&VxLuaHelper::GetPathInAppUpdatePath>("GetPathInAppUpdatePath")
        .Method<&VxLuaHelper::WriteTexture2D>("WriteTexture2D")
        .Method<&VxLuaHelper::GetLogoTexture>("GetLogoTexture")
        .Method<&Always<nullptr>>("GetSubLogoTexture")
        .Method<&VxLuaHelper::GetLoginBgTextureAsync>("GetLoginBgTextureAsync")

        // Assets. Functions without "Async" return what is loaded already, or nil.
        .Method<&LoadGameObject>("LoadGameObjectAsync")
        .Method<&Load<Template>>("LoadPrefabAsync")
        .Method<&Load<AudioClip>>("LoadClipAsync")
        .Method<&Load<Sprite>>("LoadSpriteAsync")
        .Method<&Load<Material>>("LoadMaterialAsync")
        .Method<&Load<Texture2D>>("LoadTextureAsync")
        .Method<&Load<TextAsset>>("LoadTextAssetAsync")
        .Method<&Load<VideoClip>>("LoadVideoClipAsync")
        .Method<&LoadSubSprite>("LoadSubSpriteAsync", Delegate<void(Asset<Sprite>)>())
        .Method<&LoadTextsAsync>("LoadTextAssetsAsync", Delegate<void(TextAssets)>())
        .Method<&ResourceHelper::LoadResource<Template>>("LoadPrefab")
        .Method<&ResourceHelper::LoadResource<TextAsset>>("LoadTextAsset")
        .Method<&ResourceHelper::LoadResource<VideoClip>>("LoadVideoClip")
        .Method<&LoadTexts>("LoadTextAssets")
        .Method<&Always<nullptr>>("LoadGameObject")
        .Method<&Always<nullptr>>("LoadClip")
        .Method<&Always<nullptr>>("LoadSprite")
        .Method<&Always<nullptr>>("LoadMaterial")
        .Method<&Always<nullptr>>("LoadTexture")
        .Method<&Always<nullptr>>("LoadSubSprite")
        .Method<&VxLuaHelper::LoadShader>("LoadShader")
        .Method<&VxLuaHelper::LoadShaderForHud>("LoadShader")
        .Method<&VxLuaHelper::LoadUIFont>("LoadUIFont")
        .Method<&VxLuaHelper::LoadHudSetting>("LoadHudSetting")
        .Method<&VxLuaHelper::PreLoadCacheAsync>("PreLoadCacheAsync", true)
        .Method<&VxLuaHelper::ShowMsgPanel>("ShowMsgPanel")
        .Method<&ReleaseGameObject>("ReleaseGameObject")
        .Method<&ResourceHelper::Release>("ReleaseAsset")
        .Method<&LoadFromPackageFirst>("SetLoadFromStreamingAssetsFirst")
        .Method<On<versions, &VersionMgr::GetUseResVersion>>("GetResVersion")
        .Method<On<versions, &VersionMgr::GetCodeVersion>>("GetCodeVersion")
        .Method<On<resources, &ResLoaderMgr::GetSubpackSize>>("CountSubPackSize")

        // Tables and the web.
        .Method<&LoadAllConfigTextAssets>("LoadAllConfigTextAssets")
        .Method<&VxLuaHelper::GetConfigText>("GetConfigText")
        .Method<&Nothing>("UnloadConfigTextAsset")
        .Method<&VxLuaHelper::GetDistConfig>("GetDistConfig")
        .Method<&VxLuaHelper::GetDistConfig>("LoadLoadDynamicConfig")
        .Method<On<GlobalContext::httpManager, As<void(int32_t, std::string)>(&HttpManager::Get)>>("HttpGet")
        .Method<&VxLuaHelper::HttpPost>("HttpPost")

        // Positions.
        .Method<&VxLuaHelper::HudSetOffset>("HudSetOffset")
        .Method<&VxLuaHelper::PointIsRight>("PointIsRight")
        .Method<&VxLuaHelper::GetScrollBound>("GetScrollBound");
}

}
