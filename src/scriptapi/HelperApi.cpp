/*
 * Puts one long list of functions on the script class Orvane.VxLuaHelper, through which scripts
 * reach time, login, logs, files, assets, tables and the web. An entry leads to a static function,
 * to a method of a service that GlobalContext holds, or to a fixed answer. Loads of single assets
 * and game objects by path pass through Warn, which wraps the script's callback so that a failed
 * load is logged with the script line that asked for it. The functions here keep no state of their
 * own; what they change belongs to the services.
 */
#include "base/Clock.h"
#include "context/ConnectParams.h"
#include "context/GlobalContext.h"
#include "core/LogHelper.h"
#include "engine/bundles/Template.h"
#include "engine/drawing/Material.h"
#include "engine/drawing/Sprite.h"
#include "engine/sound/AudioClip.h"
#include "engine/sound/VideoClip.h"
#include "hud/HUDTitleInfo.h"
#include "hud/HudSettings.h"
#include "hud/UIFont.h"
#include "platform/LogManager.h"
#include "platform/ToolManager.h"
#include "resources/HttpManager.h"
#include "resources/ResLoaderMgr.h"
#include "resources/ResourceHelper.h"
#include "resources/StreamManager.h"
#include "resources/VersionMgr.h"
#include "script/LuaManager.h"
#include "script/ScriptRun.h"
#include "script/ScriptState.h"
#include "scriptapi/Forward.h"
#include "scriptapi/ScriptApi.h"
#include "scriptapi/VxLuaHelper.h"
#include "scriptapi/VxLuaSetting.h"

namespace Orvane {

namespace {
    // Short names for the places where GlobalContext holds its services, not for the services
    // themselves. On needs such a reference as a template argument, fixed at compile time, and
    // looks up the service on each call, so a service that is created or replaced after
    // registration is still found.
    constexpr auto& logs = GlobalContext::logManager;
    constexpr auto& resources = GlobalContext::resMgr;
    constexpr auto& versions = GlobalContext::verMgr;

    // Returns a function that calls `callback`. If there is no asset of this kind at the path, it first logs a warning
    // with the line of the script that asked for the asset.
    template <class T> Delegate<void(T)> Warn(const std::string& path, Delegate<void(T)> callback) {
        // An empty callback stays empty. Wrapped, it would look like one that can be called, and
        // hear would then call nothing.
        if (!callback) return callback;
        // The script's position is taken now, while the script that asks is still running; when
        // the asset arrives, that call may be long over. The path is copied for the same reason,
        // since the reference may no longer be valid by then.
        auto hear = [path, callback, where = ScriptRun::Where()](T loaded) {
            // A failed load is logged and still reported: the callback runs with the empty result,
            // so a script has to test what it receives.
            if (!loaded) LogHelper::Warning(where + path + " can't be loaded: is it in a bundle, and of this kind?");
            callback(std::move(loaded));
        };
        // The wrapper takes over the life of the script's callback, so it stays tied to the same
        // owner as the callback it stands in for.
        return {hear, callback.life()};
    }
    // One template serves the kinds of assets that are registered below, from Template to
    // VideoClip. T decides both what the loader looks for and what the callback receives, so an
    // asset of another kind at that path counts as not loaded.
    template <class T> void Load(const std::string& path, Delegate<void(Asset<T>)> callback) {
        ResourceHelper::LoadResourceAsync<T>(path, Warn(path, std::move(callback)));
    }
    // Separate from Load because the callback gets a pointer to an object in place of an Asset.
    // Warn works for both, as it needs nothing more than a test for empty.
    void LoadGameObject(const std::string& path, Delegate<void(SceneObject*)> callback) {
        ResourceHelper::LoadGameObjectAsync(path, Warn(path, std::move(callback)));
    }
    // Goes straight to the loader and not through Warn, so a result that is empty reaches the
    // callback without the warning that Load would log. The callback may be left out: its default
    // in the registration is an empty Delegate.
    void LoadSubSprite(std::string path, std::string subName, Delegate<void(Asset<Sprite>)> callback) {
        ResourceHelper::resLoader->LoadSubSpriteAsync(std::move(path), std::move(subName), std::move(callback));
    }
    bool ReleaseGameObject(Ref<SceneObject> object) { return ResourceHelper::ReleaseGameObject(object.get()); }
    using TextAssets = ResLoaderInterface::TextAssets;
    // Returns the texts to the script directly, whereas LoadTextsAsync hands them to a callback.
    // Both choose by a label and not by a path, so they can yield several texts.
    TextAssets LoadTexts(const std::string& label) { return ResourceHelper::resLoader->LoadTextAssets(label); }
    void LoadTextsAsync(std::string label, Delegate<void(TextAssets)> callback) {
        ResourceHelper::resLoader->LoadTextAssetsAsync(std::move(label), std::move(callback));
    }
    // A function of its own because On forwards to methods, and this sets a field. The field
    // belongs to the shared resource manager, so the choice holds for the whole program until the
    // next call.
    void LoadFromPackageFirst(bool value) { resources->mLoadFromStreamingAssetsFirst = value; }
    void LoadAllConfigTextAssets() { GlobalContext::streamManager->LoadAllConfigTextAssets(); }
}

// The names on the right are what scripts call, so renaming or removing one breaks the scripts
// that use it, while the C++ side can change freely. Some functions therefore have two names:
// ReadText is also ReadTxtFile, and GetDistConfig is also LoadLoadDynamicConfig. Always gives a
// fixed answer, so IsDllMode is false and IsVideoOpen is true on every call. With nullptr it gives
// nil, for which Forward.h defines the conversion; LoadSprite and its neighbours thus return nil,
// and scripts get such assets through the functions with Async in their names.
void RegisterHelperForScripts() {
    // LoadShader is registered twice with different parameters: a path alone, or a key with a
    // callback, which leads to LoadShaderForHud. Both entries have to stay for both kinds of call
    // to work. As picks the HttpManager::Get that takes an id and an address, because the name
    // alone wouldn't tell the compiler which overload is meant. Values after a name are defaults
    // for the last parameters: PreLoadCacheAsync treats a call without isUIPreload as true.
    // Entries that use On throw if their service doesn't exist at the time of the call, not during
    // registration.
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
        .Method<&VxLuaSetting::IsOn>("IsSettingOn(setting)")
        .Method<&Always<true>>("IsVideoOpen")
        .Method<&Always<true>>("IsNewLoot")
        .Method<&Always<true>>("SettingShowMonsterIsOpen")

        // Login, entering and leaving the game.
        .Method<&VxLuaHelper::DoSchemeLoginGame>("DoSchemeLoginGame")
        .Method<&VxLuaHelper::DoSchemeEnterGame>("DoSchemeEnterGame")
        .Method<&VxLuaHelper::DoSchemeChangeScene>("DoSchemeChangeScene(sceneId, x, y, z, type)")
        .Method<&VxLuaHelper::DownloadMissingFiles>("DownloadMissingFiles")
        .Method<&VxLuaHelper::GetCreatePlayerProf>("GetCreatePlayerProf")
        .Method<&VxLuaHelper::DeleteLoadingUICamera>("DeleteLoadingUICamera")
        .Method<&VxLuaHelper::SetConnectParam>("SetConnectParam(params)")
        .Method<&VxLuaHelper::GetConnectParam>("GetConnectParam")
        .Method<&VxLuaHelper::Relogin>("Relogin")
        .Method<&VxLuaHelper::ReStart>("ReStart")
        .Method<&VxLuaHelper::Reconnect>("Reconnect")
        .Method<&VxLuaHelper::Disconnect>("Disconnect")

        // Scripts and logs.
        .Method<On<GlobalContext::luaManager, &LuaManager::RemoveLuaCache>>("RemoveLuaCache(name)")
        .Method<&VxLuaHelper::CreateKVData>("CreateKVData(key, value)")
        .Method<&VxLuaHelper::RunCase>("RunCase(className, param)")
        .Method<&VxLuaHelper::StopCase>("StopCase")
        .Method<&LogHelper::Info>("LogInfo(message)")
        .Method<&LogHelper::Warning>("LogWarn(message)")
        .Method<&LogHelper::Error>("LogError(message)")

        // Files.
        .Method<&VxLuaHelper::MakeSureDirExists>("MakeSureDirExists(path)")
        .Method<&VxLuaHelper::WriteText>("WriteText(path, text)")
        .Method<&VxLuaHelper::ReadText>("ReadText(path)")
        .Method<&VxLuaHelper::ReadText>("ReadTxtFile(path)")
        .Method<&VxLuaHelper::DeleteFile>("DeleteFile(path)")
        .Method<&VxLuaHelper::DeleteDirectory>("DeleteDirectory(dirPath)")
        .Method<&VxLuaHelper::ClearDirectory>("ClearDirectory(dirPath, makeSureExists)")
        .Method<&VxLuaHelper::GetMD5>("GetMD5(content)")
        .Method<&VxLuaHelper::CheckUpdateFileIsExists>("CheckUpdateFileIsExists(folderPath, name)")
        .Method<&VxLuaHelper::GetPathInAppUpdatePath>("GetPathInAppUpdatePath(folderPath, name)")
        .Method<&VxLuaHelper::WriteTexture2D>("WriteTexture2D(folderPath, fileName, texture)")
        .Method<&VxLuaHelper::GetLogoTexture>("GetLogoTexture(texturePath)")
        .Method<&Always<nullptr>>("GetSubLogoTexture")
        .Method<&VxLuaHelper::GetLoginBgTextureAsync>("GetLoginBgTextureAsync(texturePath, callback)")

        // Assets. Functions without "Async" return what is loaded already, or nil.
        .Method<&LoadGameObject>("LoadGameObjectAsync(path, callback)")
        .Method<&Load<Template>>("LoadPrefabAsync(path, callback)")
        .Method<&Load<AudioClip>>("LoadClipAsync(path, callback)")
        .Method<&Load<Sprite>>("LoadSpriteAsync(path, callback)")
        .Method<&Load<Material>>("LoadMaterialAsync(path, callback)")
        .Method<&Load<Texture2D>>("LoadTextureAsync(path, callback)")
        .Method<&Load<TextAsset>>("LoadTextAssetAsync(path, callback)")
        .Method<&Load<VideoClip>>("LoadVideoClipAsync(path, callback)")
        .Method<&LoadSubSprite>("LoadSubSpriteAsync(path, subName, callback)", Delegate<void(Asset<Sprite>)>())
        .Method<&LoadTextsAsync>("LoadTextAssetsAsync(label, callback)", Delegate<void(TextAssets)>())
        .Method<&ResourceHelper::LoadResource<Template>>("LoadPrefab(path)")
        .Method<&ResourceHelper::LoadResource<TextAsset>>("LoadTextAsset(path)")
        .Method<&ResourceHelper::LoadResource<VideoClip>>("LoadVideoClip(path)")
        .Method<&LoadTexts>("LoadTextAssets(label)")
        .Method<&Always<nullptr>>("LoadGameObject")
        .Method<&Always<nullptr>>("LoadClip")
        .Method<&Always<nullptr>>("LoadSprite")
        .Method<&Always<nullptr>>("LoadMaterial")
        .Method<&Always<nullptr>>("LoadTexture")
        .Method<&Always<nullptr>>("LoadSubSprite")
        .Method<&VxLuaHelper::LoadShader>("LoadShader(path)")
        .Method<&VxLuaHelper::LoadShaderForHud>("LoadShader(key, callback)")
        .Method<&VxLuaHelper::LoadUIFont>("LoadUIFont(key, callback)")
        .Method<&VxLuaHelper::LoadHudSetting>("LoadHudSetting(key, callback)")
        .Method<&VxLuaHelper::PreLoadCacheAsync>("PreLoadCacheAsync(path, callback, isUIPreload)", true)
        .Method<&VxLuaHelper::ShowMsgPanel>("ShowMsgPanel(text, action, cancelAction, okStr, cancelStr)")
        .Method<&ReleaseGameObject>("ReleaseGameObject(object)")
        .Method<&ResourceHelper::Release>("ReleaseAsset(assetPath)")
        .Method<&LoadFromPackageFirst>("SetLoadFromStreamingAssetsFirst(value)")
        .Method<On<versions, &VersionMgr::GetUseResVersion>>("GetResVersion")
        .Method<On<versions, &VersionMgr::GetCodeVersion>>("GetCodeVersion")
        .Method<On<resources, &ResLoaderMgr::GetSubpackSize>>("CountSubPackSize")

        // Tables and the web.
        .Method<&LoadAllConfigTextAssets>("LoadAllConfigTextAssets")
        .Method<&VxLuaHelper::GetConfigText>("GetConfigText(fileName)")
        .Method<&Nothing>("UnloadConfigTextAsset")
        .Method<&VxLuaHelper::GetDistConfig>("GetDistConfig(key)")
        .Method<&VxLuaHelper::GetDistConfig>("LoadLoadDynamicConfig(key)")
        .Method<On<GlobalContext::httpManager, As<void(int32_t, std::string)>(&HttpManager::Get)>>("HttpGet(id, url)")
        .Method<&VxLuaHelper::HttpPost>("HttpPost(id, url, paramTable)")

        // Positions.
        .Method<&VxLuaHelper::HudSetOffset>("HudSetOffset(hudObject, nStart, nEnd, fOffsetX, fOffsetY)")
        .Method<&VxLuaHelper::PointIsRight>("PointIsRight(x, y, z, x1, y1, z1)")
        .Method<&VxLuaHelper::GetScrollBound>("GetScrollBound(scrollRt, rt, worldCorners)");
}

}
