/*
 * Exposes asset loading, bundle bookkeeping, version checks, downloads and HTTP requests to
 * scripts. Most entries bind a manager's member directly; the small functions above the
 * registration adapt the rest, by turning script tables into form fields, unwrapping handles, or
 * dropping results. ReadBinary and GetAllFilePaths also pass the script's path through
 * ScriptLibraries::CheckSource before touching the disk, so they must stay bound in place of the
 * C++ functions they wrap. Loading is mostly by callback: the script hands over a delegate, which
 * the adapter moves into the manager.
 */
#include "scriptapi/ResourcesScript.h"

#include "base/File.h"
#include "engine/drawing/Shader.h"
#include "engine/objects/SceneObject.h"
#include "engine/objects/TextAsset.h"
#include "engine/system/App.h"
#include "resources/AssetBundleDataReader.h"
#include "resources/AssetBundleManager.h"
#include "resources/HttpDownloadMgr.h"
#include "resources/HttpManager.h"
#include "resources/ResLoaderMgr.h"
#include "resources/ResourceDownloadTrigger.h"
#include "resources/ResourceHelper.h"
#include "resources/StreamManager.h"
#include "resources/VersionMgr.h"
#include "script/ScriptLibraries.h"
#include "script/ScriptState.h"
#include "scriptapi/VxLuaHelper.h"

namespace Orvane {

namespace {
    // Turns a script table into form fields. Each value becomes text through ToText, so {page =
    // "2"} gives the one field page with the text 2, and an empty table gives no fields. Assigning
    // through [] means a repeated name would keep its last value.
    HttpManager::Fields ToFields(const ValueMap& param) {
        HttpManager::Fields fields;
        for (auto& [name, value] : param) fields[name] = value.ToText();
        return fields;
    }
    // The form with an id: no callback is taken, and nothing is returned to the script.
    void Post(HttpManager* http, int32_t id, std::string url, ValueMap param) {
        http->Post(id, std::move(url), ToFields(param));
    }
    // The form with a callback. It has its own C++ name so that &Post and &PostFor each name a
    // single function in the registration; scripts see both as Post.
    void PostFor(HttpManager* http, std::string url, ValueMap param, HttpCallback callback) {
        http->Post(std::move(url), ToFields(param), std::move(callback));
    }
    // Returns nothing to the script, whatever LoadAllConfigTextAssets itself returns.
    void LoadConfigTexts(StreamManager* tables) { tables->LoadAllConfigTextAssets(); }
    // The manager parameter is unused but has to stay: it is what makes this register as a method
    // of StreamManager. The text comes from VxLuaHelper, and a missing result turns into "", so a
    // script cannot tell a missing table from an empty one.
    std::string TableText(StreamManager*, const std::string& fileName) {    // "" without a name
        return VxLuaHelper::GetConfigText(fileName).value_or("");
    }
    void WarmUpShaderVariants(ResLoaderMgr* resources) { resources->WarmUpShaderVariants(); }
    // Load's result is not passed back, so the handler is the script's only way to learn the
    // outcome.
    void LoadBundle(AssetBundleManager* bundles, std::string path, int32_t priority, LoadAssetCompleteHandler handler) {
        bundles->Load(path, priority, std::move(handler));
    }
    // This and the next two return std::string by value, so the script gets its own text and not a
    // reference into the record. data is used unchecked and must not be null.
    std::string BundleName(AssetBundleData* data) { return data->name(); }
    std::string Key(AssetBundleData* data) { return data->key(); }
    std::string Md5(AssetBundleData* data) { return data->md5(); }
    void ReadBinary(const std::string& path, Delegate<void(Bytes)> callback) {
        // The path that is read is the one CheckSource returns, not the one the script passed. If
        // the check throws, no read starts and the callback is not called.
        ResourceHelper::ReadBinary(ScriptLibraries::CheckSource(path), std::move(callback));
    }
    std::vector<std::string> GetAllFilePaths(const std::string& dir, bool containsSub) {
        // Only the check itself matters here, as its result is dropped. It gets the folder joined
        // to dataPath, while the listing below gets dir as passed. It must run first, so that a
        // folder it rejects by throwing is never listed.
        ScriptLibraries::CheckSource(JoinPath(App::dataPath, dir));    // `dir` may be a link to a folder elsewhere
        return ResLoaderMgr::GetAllFilePaths(dir, containsSub);
    }
    // Assigns rather than adds: a second call replaces the first delegate, so a trigger has one
    // listener at a time.
    void SetDownloadDelegate(ResourceDownloadTrigger* trigger, Delegate<void(int64_t)> function) {
        trigger->downloadDelegate = std::move(function);
    }
    void SetOnDownloadFinished(ResourceDownloadTrigger* trigger, Delegate<void()> function) {
        trigger->onDownloadFinished = std::move(function);
    }
    // Unwraps the script's handle to the raw pointer that ReleaseGameObject takes, and passes its
    // bool back unchanged.
    bool ReleaseObject(Ref<SceneObject> object) { return ResourceHelper::ReleaseGameObject(object.get()); }
    void LoadGameObjectAsync(std::string path, Delegate<void(SceneObject*)> callback, int32_t priority) {
        ResourceHelper::LoadGameObjectAsync(std::move(path), std::move(callback), priority);
    }
}

void RegisterResourcesForScripts() {
    Enum<ResourceLabel>("Orvane.ResourceLabel");
    // The adapters used here take no ResourceHelper argument, so scripts call them on the class
    // and not on an instance. No default is given for priority.
    Class<ResourceHelper>("Orvane.ResourceHelper")
        .Method<&LoadGameObjectAsync>("LoadGameObjectAsync(path, callback, priority)")
        .Method<&ReleaseObject>("ReleaseGameObject")
        .Method<&ResourceHelper::LoadTxt>("LoadTxt")
        .Method<&ReadBinary>("ReadBinary(path, callback)")
        .Method<&ResourceHelper::Release>("Release");

    // LoadFromStreamingAssetsFirst and its m-prefixed twin are one flag under two names, so a
    // change through either shows in both. Release takes a path and ReleaseInstance an object, and
    // both return a bool. GetAllFilePaths is bound to the adapter; binding the member instead
    // would skip CheckSource.
    Class<ResLoaderMgr>("Orvane.Game.ResLoaderMgr")
        .Field<&ResLoaderMgr::preDownLoadType>("preDownLoadType")
        .Field<&ResLoaderMgr::subPackageType>("subPackageType")
        .Field<&ResLoaderMgr::maxLoadAssetCount>("maxLoadAssetCount")
        .Field<&ResLoaderMgr::mLoadFromStreamingAssetsFirst>("LoadFromStreamingAssetsFirst")
        .Field<&ResLoaderMgr::mLoadFromStreamingAssetsFirst>("mLoadFromStreamingAssetsFirst")
        .Field<&ResLoaderMgr::shaderloaded>("shaderloaded")
        .Field<&ResLoaderMgr::fontTextureWarmedUp>("fontTextureWarmedUp")
        .Method<&ResLoaderMgr::IsNewLoadAssetFlag>("IsNewLoadAssetFlag")
        .Method<&ResLoaderMgr::GetConvertAddressName>("GetConvertAddressName")
        .Method<&ResLoaderMgr::GetShader>("GetShader")
        .Method<&ResLoaderMgr::GetShaderAsset>("GetShaderAsset")
        .Method<&ResLoaderMgr::GetShaderByPath>("GetShaderByPath")
        .Method<&ResLoaderMgr::LoadShader>("LoadShader")
        .Method<&WarmUpShaderVariants>("WarmUpShaderVariants")
        .Method<&ResLoaderMgr::WarmUpFontTexture>("WarmUpFontTexture")
        .Method<&ResLoaderMgr::SetmSubpackageResDicValue>("SetmSubpackageResDicValue")
        .Method<&ResLoaderMgr::GetSubpackSize>("GetSubpackSize")
        .Method<&ResLoaderMgr::SetPreDownDicValue>("SetPreDownDicValue")
        .Method<&ResLoaderMgr::WritePreDownFile>("WritePreDownFile")
        .Method<As<bool(const std::string&)>(&ResLoaderMgr::Release)>("Release")
        .Method<As<bool(SceneObject*)>(&ResLoaderMgr::ReleaseInstance)>("ReleaseInstance")
        .Method<&ResLoaderMgr::ReleaseAll>("ReleaseAll")
        .Method<&ResLoaderMgr::ReleaseAllConfig>("ReleaseAllConfig")
        .Method<&ResLoaderMgr::IsIndispensableRes>("IsIndispensableRes")
        .Method<&ResLoaderMgr::SetCatalogName>("SetCatalogName")
        .Method<&ResLoaderMgr::LoadLocalScene>("LoadLocalScene")
        .Method<&ResLoaderMgr::GetNoAssetsPath>("GetNoAssetsPath")
        .Method<&GetAllFilePaths>("GetAllFilePaths(dir, containsSub)");

    Class<AssetBundleManager>("Orvane.AssetBundleManager")
        .Field<&AssetBundleManager::enableLog>("enableLog")
        .Field<&AssetBundleManager::SYNC_LOAD_BUNDLE>("SYNC_LOAD_BUNDLE")
        .Field<&AssetBundleManager::MAX_REQUEST>("MAX_REQUEST")
        .Field<&AssetBundleManager::MAX_UNLOAD>("MAX_UNLOAD")
        .Field<&AssetBundleManager::MAX_WEBREQUEST>("MAX_WEBREQUEST")
        .Property<&AssetBundleManager::isCurrentLoading>("isCurrentLoading")
        .Method<&AssetBundleManager::InitMaxRequestCount>("InitMaxRequestCount")
        .Method<&LoadBundle>("Load(path, priority, handler)")
        .Method<&AssetBundleManager::GetBundleInfo>("GetBundleInfo")
        .Method<&AssetBundleManager::RemoveBundle>("RemoveBundle")
        .Method<&AssetBundleManager::GetAssetBundleRefCount>("GetAssetBundleRefCount")
        .Method<&AssetBundleManager::GetLoadedAssetBundleCount>("GetLoadedAssetBundleCount")
        .Method<&AssetBundleManager::CheckUnusedBundle>("CheckUnusedBundle")
        .Method<&AssetBundleManager::UnloadUnusedBundle>("UnloadUnusedBundle")
        .Method<&AssetBundleManager::IsInServerLoadSet>("IsInServerLoadSet")
        .Method<&AssetBundleManager::HasAnyFileInServerLoad>("HasAnyFileInServerLoad");

    // Instantiate has two overloads, and only the bool one has a default: Instantiate() becomes
    // Instantiate(true), while a text argument selects the other. Retain and Release are the
    // overloads without arguments, so a script has to balance its own calls. PreLoadRetain is
    // paired with ReleasePreLoad; AlwaysRetain has no counterpart in this list. GetObject is fixed
    // to Resource, since a script cannot supply a template argument.
    Class<AssetBundleInfo>("Orvane.AssetBundleInfo")
        .Field<&AssetBundleInfo::minLifeTime>("minLifeTime")
        .Field<&AssetBundleInfo::refCount>("refCount")
        .Field<&AssetBundleInfo::preloadRef>("preloadRef")
        .Field<&AssetBundleInfo::alwaysRef>("alwaysRef")
        .Property<&AssetBundleInfo::isReady>("isReady")
        .Property<&AssetBundleInfo::isUnused>("isUnused")
        .Property<&AssetBundleInfo::allAbNames>("allAbNames")
        .Property<&AssetBundleInfo::mainObject>("mainObject")
        .Property<&AssetBundleInfo::mainObjects>("mainObjects")
        .Method<As<Asset<Resource>(const std::string&)>(&AssetBundleInfo::GetObject<Resource>)>("GetObject")
        .Method<As<void()>(&AssetBundleInfo::Retain)>("Retain")
        .Method<As<void()>(&AssetBundleInfo::Release)>("Release")
        .Method<&AssetBundleInfo::PreLoadRetain>("PreLoadRetain")
        .Method<&AssetBundleInfo::ReleasePreLoad>("ReleasePreLoad")
        .Method<&AssetBundleInfo::AlwaysRetain>("AlwaysRetain")
        .Method<&AssetBundleInfo::GetRefCount>("GetRefCount")
        .Method<&AssetBundleInfo::ResetLifeTime>("ResetLifeTime")
        .Method<As<SceneObject*(bool)>(&AssetBundleInfo::Instantiate)>("Instantiate", true)
        .Method<As<SceneObject*(const std::string&)>(&AssetBundleInfo::Instantiate)>("Instantiate");

    // downSort is the only entry bound as a field. The others are properties with a getter alone,
    // three of them through the text adapters above.
    Class<AssetBundleData>("Orvane.AssetBundleData")
        .Property<&BundleName>("name")
        .Property<&Key>("key")
        .Property<&Md5>("md5")
        .Property<&AssetBundleData::id>("id")
        .Property<&AssetBundleData::dependencies>("dependencies")
        .Property<&AssetBundleData::fileType>("fileType")
        .Property<&AssetBundleData::ver>("ver")
        .Property<&AssetBundleData::size>("size")
        .Field<&AssetBundleData::downSort>("downSort")
        .Property<&AssetBundleData::isCore>("isCore")
        .Property<&AssetBundleData::isEss>("isEss")
        .Property<&AssetBundleData::isCreatePlayer>("isCreatePlayer")
        .Property<&AssetBundleData::isEssGame>("isEssGame");

    // SetServerVersion takes the app version before the resource version, and the two file checks
    // take the name before the md5. GetMissingABsCount is also what Orvane.VxLuaResource offers as
    // GetMissingFilesCount.
    Class<VersionMgr>("Orvane.VersionMgr")
        .Field<&VersionMgr::currentResVersion>("currentResVersion")
        .Field<&VersionMgr::mCoreUpdateSize>("mCoreUpdateSize")
        .Field<&VersionMgr::mAfterUpdateSize>("mAfterUpdateSize")
        .Property<&VersionMgr::isNeedRestartApp>("isNeedRestartApp")
        .Method<&VersionMgr::GetResVersion>("GetResVersion")
        .Method<&VersionMgr::GetUseResVersion>("GetUseResVersion")
        .Method<&VersionMgr::GetAppVersionInPack>("GetAppVersionInPack")
        .Method<&VersionMgr::GetCodeVersion>("GetCodeVersion")
        .Method<&VersionMgr::GetResVersionInPack>("GetResVersionInPack")
        .Method<&VersionMgr::GetServerAppVersion>("GetServerAppVersion")
        .Method<&VersionMgr::GetServerResVersion>("GetServerResVersion")
        .Method<&VersionMgr::SetServerVersion>("SetServerVersion(app, res)")
        .Method<&VersionMgr::GetPublishDate>("GetPublishDate")
        .Method<&VersionMgr::GetInitPreloadList>("GetInitPreloadList")
        .Method<&VersionMgr::GetCurVersionFilePath>("GetCurVersionFilePath")
        .Method<&VersionMgr::IsFileInApp>("IsFileInApp(name, md5)")
        .Method<&VersionMgr::IsFileInSd>("IsFileInSd(name, md5)")
        .Method<&VersionMgr::GetSdFilePath>("GetSdFilePath")
        .Method<&VersionMgr::GetBundleFilePath>("GetBundleFilePath")
        .Method<&VersionMgr::GetCoreUpdateList>("GetCoreUpdateList")
        .Method<&VersionMgr::GetCoreABsCount>("GetCoreABsCount")
        .Method<&VersionMgr::GetMissingABsCount>("GetMissingABsCount")
        .Method<&VersionMgr::GetAfterUpdateSize>("GetAfterUpdateSize")
        .Method<&VersionMgr::IsMissingBundleFile>("IsMissingBundleFile")
        .Method<&VersionMgr::IsMissingResourceFile>("IsMissingResourceFile");

    // StopAllDownload is also reached by scripts as StopDownload on Orvane.VxLuaResource, so a
    // change to it affects both.
    Class<HttpDownloadMgr>("Orvane.HttpDownloadMgr")
        .Field<&HttpDownloadMgr::MAX_DOWNLOAD_COUNT>("MAX_DOWNLOAD_COUNT")
        .Field<&HttpDownloadMgr::MAX_RETRY_DOWNLOAD_COUNT>("MAX_RETRY_DOWNLOAD_COUNT")
        .Field<&HttpDownloadMgr::mMaxOverSpeedTimes>("mMaxOverSpeedTimes")
        .Field<&HttpDownloadMgr::coCount>("coCount")
        .Field<&HttpDownloadMgr::maxPing>("maxPing")
        .Method<&HttpDownloadMgr::InitDownloadParam>("InitDownloadParam")
        .Method<&HttpDownloadMgr::GetDownloadId>("GetDownloadId")
        .Method<&HttpDownloadMgr::DownloadAfterABs>("DownloadAfterABs")
        .Method<&HttpDownloadMgr::UpdateDownLoadDatas>("UpdateDownLoadDatas")
        .Method<&HttpDownloadMgr::StopAllDownload>("StopAllDownload")
        .Method<&HttpDownloadMgr::GetFileIsDowning>("GetFileIsDowning")
        .Method<&HttpDownloadMgr::GetDownloadSpeed>("GetDownloadSpeed")
        .Method<&HttpDownloadMgr::ChangeLimitSpeed>("ChangeLimitSpeed");

    // Both delegates are registered with Setter, so scripts can assign them but get no getter to
    // read them back. Behaviour is named as the base class.
    Class<ResourceDownloadTrigger, Behaviour>("Orvane.ResourceDownloadTrigger")
        .Setter<&SetDownloadDelegate>("downloadDelegate")
        .Setter<&SetOnDownloadFinished>("onDownloadFinished")
        .Method<&ResourceDownloadTrigger::StartDownload>("StartDownload")
        .Method<&ResourceDownloadTrigger::ContinueDonwload>("ContinueDonwload");

    // Get and Post each come in two forms told apart by the first argument. Post(5, url, {page =
    // "2"}) goes to the id form, and Post(url, {page = "2"}, callback) to PostFor; both build
    // their fields with ToFields.
    Class<HttpManager>("Orvane.HttpManager")
        .Method<As<void(int32_t, std::string)>(&HttpManager::Get)>("Get(id, url)")
        .Method<As<void(std::string, HttpCallback)>(&HttpManager::Get)>("Get(url, callback)")
        .Method<&Post>("Post(id, url, param)")
        .Method<&PostFor>("Post(url, param, callback)")
        .Method<&HttpManager::AddResponseData>("AddResponseData(id, text)");

    // GetConfigText goes through TableText, so a script receives a plain string and never an empty
    // optional.
    Class<StreamManager>("Orvane.StreamManager")
        .Property<&StreamManager::firstLoaded>("firstLoaded")
        .Method<&StreamManager::ReLoad>("ReLoad")
        .Method<&LoadConfigTexts>("LoadAllConfigTextAssets")
        .Method<&TableText>("GetConfigText");
}

}
