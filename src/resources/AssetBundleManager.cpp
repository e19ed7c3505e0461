#include "resources/AssetBundleManager.h"

#include <algorithm>

#include "base/File.h"
#include "base/Text.h"
#include "context/AppMgr.h"
#include "context/GlobalContext.h"
#include "core/CommonHelper.h"
#include "core/LogHelper.h"
#include "core/MessageCode.h"
#include "engine/bundles/BundleDamage.h"
#include "engine/system/Background.h"
#include "engine/system/Http.h"
#include "engine/system/Log.h"
#include "engine/system/Settings.h"
#include "engine/system/Waits.h"
#include "resources/AssetBundleDataReader.h"
#include "resources/DynamicAtlasMgr.h"
#include "resources/FileList.h"
#include "resources/HttpDownloadMgr.h"
#include "resources/MobileAssetBundleLoader.h"
#include "resources/Notices.h"
#include "resources/ResLoaderMgr.h"
#include "resources/VersionMgr.h"
#include "resources/WaitNotice.h"

namespace Orvane {

namespace {
    constexpr const char* DIGEST = ".md5";

    std::string ManifestName(bool isFull) {
        return Format(isFull ? "{0}_res_version.bytes" : "{0}_res_init_version.bytes",
                      GlobalContext::verMgr->GetUseResVersion());
    }
    void RemoveManifest(const std::string& name) {
        for (auto* ending : {"", DIGEST}) RemoveFile(VersionMgr::GetSdFilePath(name) + ending);
    }
}

void AssetBundleManager::Init() {
    Repeat(Bind<&AssetBundleManager::CheckUnusedBundle>(this), 0, 5);
    BundleDamage::onFound = Bind<&AssetBundleManager::OnDamaged>(this);
}

void AssetBundleManager::OnDamaged(const std::string& path) {
    for (auto& [name, info] : mLoadedAssetBundle) {
        if (!info->bundle || info->bundle->path() != path || std::exchange(info->isVerified, true)) continue;
        Mend(info.get());
        return;
    }
}

// Called when an asset of the bundle can't be read. Others may have been made without it: they are read again, too.
Task<> AssetBundleManager::Mend(Ref<AssetBundleInfo> info) {
    const BundleRecord record = info->data;
    const std::string path = info->bundle->path();
    mInRepair.push_back(info);

    Ref<Bundle> damaged = info->bundle;
    if (!co_await Background([=] { return HttpDownloadMgr::VertifyingFile(*record, path); })) {
        auto* loader = mLoaderCache.Find(record->name());
        if (info && loader && (*loader)->bundleInfo == info && (*loader)->state == LoadState::State_Complete) {
            GlobalContext::verMgr->GiveUpPlace(record, path);
            (*loader)->state = LoadState::State_None;
            co_await Answer<Ref<AssetBundleInfo>>([&](auto answer) { Load(record, 0, answer); });
        }
    }
    const bool isMended = info && info->bundle && !damaged;
    const auto affected = isMended ? WithDependents(info) : std::vector<Ref<AssetBundleInfo>>();
    for (size_t i = 1; i < affected.size(); ++i) {
        if (!affected[i] || !affected[i]->bundle) continue;
        Ref<Bundle> again = co_await Bundle::LoadFileAsync(affected[i]->bundle->path());
        if (again && affected[i] && affected[i]->bundle) affected[i]->Replace(*again);
        else if (again) again->Unload(true);
    }
    mInRepair.erase(std::ranges::find(mInRepair, info));
}

std::vector<Ref<AssetBundleInfo>> AssetBundleManager::WithDependents(Ref<AssetBundleInfo> info) const {
    std::vector<Ref<AssetBundleInfo>> all{info};
    for (size_t i = 0; i < all.size(); ++i)
        for (auto& name : all[i]->depChildren())
            if (Ref child = GetBundleInfo(name); child && !std::ranges::count(all, child)) all.push_back(child);
    return all;
}

bool AssetBundleManager::IsInRepair(AssetBundleInfo& info) const {
    return std::ranges::any_of(
        mInRepair, [&](auto& damaged) { return damaged && std::ranges::count(WithDependents(damaged), Ref(&info)); });
}

bool AssetBundleManager::LacksOthers(const AssetBundleInfo& info) const {
    auto* own = mIsCurrentLoading ? mLoaderCache.Find(info.data->name()) : nullptr;
    if (!own) return false;
    std::vector<const AssetBundleLoader*> needed{own->get()};
    std::unordered_set<const AssetBundleLoader*> known{own->get()};
    for (size_t i = 0; i < needed.size(); ++i) {
        if (needed[i]->state == LoadState::State_Loading) return true;
        for (auto& dependency : needed[i]->depLoaders)
            if (known.insert(dependency.get()).second) needed.push_back(dependency.get());
    }
    return false;
}

// The manifest.

void AssetBundleManager::Init(bool isFull, Delegate<void()> callback) {
    if (mManifestLoad) mManifestLoad->Stop();
    mInitCallback = std::move(callback);
    if (auto load = LoadManifest(isFull).routine()) mManifestLoad = load;
}

Task<> AssetBundleManager::LoadManifest(bool isFull) {
    for (int32_t failures = 0;; ++failures) {
        if (failures > 0)
            co_await CommonHelper::WaitForConfirm(
                Notices::Get(MessageCode::ERROR_RESOURCES_DOWNLOAD_VERSION, DOWNLOAD_TIPS));
        if (failures > 2) co_return GlobalContext::appMgr->Relogin(false);    // the server may name another version now
        const std::string name = ManifestName(isFull);
        std::string onDevice = VersionMgr::GetSdFilePath(name),
                    inPackage = JoinPath(GlobalContext::appMgr->appAbPath, name);
        if (std::string last = Settings::GetText(LAST_VERSION_NAME); isFull && !last.empty() && last != name)
            RemoveManifest(last);

        auto digest = ReadFile(onDevice + DIGEST);    // as it was after the download; the server has no digest of it
        bool isWhole = !digest || IsSameMd5(*digest, CommonHelper::GetFileMD5(onDevice).value_or(""));
        if (isWhole && TryVersionInfo(ReadFile(onDevice), onDevice)) break;
        RemoveManifest(name);
        if (TryVersionInfo(ReadFile(inPackage), inPackage)) break;
        auto request = Http::Get(JoinPath(GlobalContext::appMgr->serverVersionFilesRootUrl(), name),
                                 isFull ? 0 : GlobalContext::versionDownLoadTime);
        for (WaitNotice notice; !request->isDone(); co_await NextFrame()) notice.Await("awaitFiles");
        if (!request->isGood()) LogHelper::Warning(name + ": " + request->failure());
        if (!request->isGood() || !TryVersionInfo(request->body(), name)) continue;
        // A manifest without its digest would be trusted also when it is damaged later.
        std::string newDigest = CommonHelper::GetMD5Code(ToBytes(request->body()), request->body().size());
        if (!WriteFile(onDevice + DIGEST, newDigest) || !WriteFile(onDevice, request->body())) RemoveManifest(name);
        if (isFull) {
            Settings::SetText(LAST_VERSION_NAME, name);
            Settings::Save();
        }
        break;
    }
    // Another version may have other pictures by the same names.
    const int32_t version = GlobalContext::verMgr->GetUseResVersion();
    if (std::exchange(mManifestVersion, version) != version) GlobalContext::dynamicAtlasMgr->DoClean();
    InitComplete();
}

void AssetBundleManager::DistrustManifest() {
    for (bool isFull : {false, true}) RemoveManifest(ManifestName(isFull));
}

bool AssetBundleManager::TryVersionInfo(std::optional<std::string> bytes, const std::string& from) {
    if (!bytes) return false;
    try {
        auto before = mDepInfoReader;
        InitVersionInfo(std::move(*bytes));
        if (!mDepInfoReader->isNull()) return true;
        mDepInfoReader = before;
        throw std::runtime_error("it holds nothing");    // a file that was cut off can read like that
    } catch (const std::exception& error) {
        LogHelper::Error("The manifest " + from + " is damaged: " + error.what());
        return false;
    }
}

void AssetBundleManager::InitVersionInfo(std::string bytes) {
    auto reader = std::make_shared<AssetBundleDataReader>();
    reader->Init(std::move(bytes));
    mDepInfoReader = reader;
    // Large manifests need some milliseconds for it, too long for a frame that looks for an unknown asset.
    RunInBackground([reader] { reader->PrepareNames(); });
}

// Requests.

BundleRecord AssetBundleManager::FindRecord(const std::string& path) const {
    return mDepInfoReader ? mDepInfoReader->GetAssetBundleData(GlobalContext::resMgr->GetConvertAddressName(path))
                          : nullptr;
}

Ref<AssetBundleLoader> AssetBundleManager::Load(const std::string& path, int32_t priority,
                                                LoadAssetCompleteHandler handler) {
    return Load(FindRecord(path), priority, std::move(handler));
}

Ref<AssetBundleLoader> AssetBundleManager::Load(const BundleRecord& record, int32_t priority,
                                                LoadAssetCompleteHandler handler) {
    if (!record || record->name().empty()) return handler(nullptr), nullptr;
    LoaderPtr loader = LoaderOf(record);
    if (loader->isComplete()) return handler(loader->bundleInfo), loader.get();
    loader->set_priority(priority != 0 ? priority : InitLoaderPrority(loader->bundleName));
    loader->onComplete.push_back(std::move(handler));
    mIsCurrentLoading = true;
    mNonCompleteLoaders.push_back(loader);
    mThisTimeLoaders.push_back(loader);
    return loader.get();
}

std::shared_ptr<AssetBundleLoader> AssetBundleManager::CreateLoader(const std::string& abFileName, int32_t bundleId) {
    BundleRecord record = abFileName.empty() ? nullptr : FindRecord(abFileName);
    if (!record && mDepInfoReader)
        record = mDepInfoReader->GetAssetBundleDataByBundleId(abFileName.empty() ? bundleId : 0, abFileName);
    if (record && !record->name().empty()) return LoaderOf(record);
    if (record) LogHelper::Error("bundleName is null:" + abFileName);
    return Make<MissAssetBundleLoader>(*this, abFileName.empty() ? std::to_string(bundleId) : "unknow res");
}

std::shared_ptr<AssetBundleLoader> AssetBundleManager::LoaderOf(const BundleRecord& record) {
    LoaderPtr& loader = mLoaderCache[record->name()];
    if (!loader) loader = CreateLoader(record);
    return loader;
}

std::shared_ptr<AssetBundleLoader> AssetBundleManager::CreateLoader(const BundleRecord& record) {
    return Make<MobileAssetBundleLoader>(*this, record->name(), record);
}

int32_t AssetBundleManager::InitLoaderPrority(std::string_view bundleName) {
    static constexpr std::pair<std::string_view, int32_t> PRIORITIES[] = {
        {"res_prefab_assets_prefab/ui", 1},
        {"res_material_assets_material", 1},
        {"scene_scenes_levels", 2},
        {"scene_scenes_worlds", 2},
        {"res_prefab_assets_prefab/roleneed/npc", 4},
        {"res_prefab_assets_prefab/roleneed/monster", 5},
        {"res_prefab_assets_prefab/roleneed/player", 3},
        {"res_map_assets_map/", 101},
        {"res_prefab_assets_prefab/effect", 102}};
    for (auto& [begin, priority] : PRIORITIES)
        if (bundleName.starts_with(begin)) return priority;
    return 100;
}

// Each frame, while something is to be loaded.

void AssetBundleManager::Loop() {
    if (!mIsCurrentLoading) return;
    if (!mNonCompleteLoaders.empty()) {
        auto loaders = std::exchange(mNonCompleteLoaders, {});
        for (auto& loader : loaders) mCurrentLoadQueue.insert(loader.get());
        mProgress = {};
        mProgress.total = int32_t(mCurrentLoadQueue.size());
        for (auto& loader : loaders) loader->Start();
    }
    StartQueued();
}

void AssetBundleManager::StartQueued() {
    auto hasRoom = [this] {
        return mRequestRemain > 0 && !mRequestQueue.empty() && GlobalContext::downloadMgr->coCount <= MAX_WEBREQUEST;
    };
    if (!mIsQueueSorted && hasRoom()) {
        std::ranges::sort(mRequestQueue, [](auto& a, auto& b) { return a->CompareTo(*b) < 0; });
        mIsQueueSorted = true;
    }
    while (hasRoom()) {
        LoaderPtr loader = std::move(mRequestQueue.front());
        mRequestQueue.pop_front();
        LoadBundle(*loader);
    }
}

void AssetBundleManager::Enqueue(AssetBundleLoader& loader) {
    mRequestQueue.push_back(loader.shared_from_this());
    mIsQueueSorted = false;
}

void AssetBundleManager::LoadBundle(AssetBundleLoader& loader) {
    if (loader.isComplete()) return;
    --mRequestRemain;
    loader.LoadBundle();
}

void AssetBundleManager::FreePlace(AssetBundleLoader& loader) {
    if (std::exchange(loader.isLoading, false)) ++mRequestRemain;
}

void AssetBundleManager::LoadComplete(AssetBundleLoader& loader) {
    FreePlace(loader);
    mCurrentLoadQueue.erase(&loader);
    mProgress.loader = &loader;
    mProgress.complete = mProgress.total - int32_t(mCurrentLoadQueue.size());
    onProgress(mProgress);
    if (mCurrentLoadQueue.empty() && mNonCompleteLoaders.empty()) EndBatch();
}

void AssetBundleManager::LoadError(AssetBundleLoader& loader) {
    Log::Warning("Cant load AB : " + loader.bundleName);
    LoadComplete(loader);
}

void AssetBundleManager::EndBatch() {
    mIsCurrentLoading = false;
    ResetLifeTimes();
    mThisTimeLoaders.clear();
}

void AssetBundleManager::ResetLifeTimes() {
    std::erase_if(mThisTimeLoaders, [](auto& loader) {
        if (loader->bundleInfo) loader->bundleInfo->ResetLifeTime();
        return bool(loader->bundleInfo);
    });
}

bool AssetBundleManager::IsStalled() const {
    return mNonCompleteLoaders.empty() && mRequestQueue.empty() &&
           std::ranges::none_of(mLoaderCache, [](auto& entry) { return entry.second->isLoading; });
}

// Loaded bundles.

AssetBundleInfo* AssetBundleManager::CreateBundleInfo(AssetBundleLoader& loader, Bundle& bundle) {
    auto info = Make<AssetBundleInfo>(ToLower(loader.bundleName), bundle, loader.bundleData);
    mLoadedAssetBundle[info->bundleName] = info;
    GlobalContext::onLoadResourceAB(loader.bundleName);
    return info.get();
}

AssetBundleInfo* AssetBundleManager::GetBundleInfo(std::string_view key) const {
    auto found = mLoadedAssetBundle.find(key);
    return found == mLoadedAssetBundle.end() ? nullptr : found->second.get();
}

AssetBundleInfo* AssetBundleManager::FindBundleInfo(const std::string& assetPath) const {
    auto record = AssetBundleDataReader::GetAssetBundleDataByLabelValue(assetPath);
    if (!record) record = FindRecord(assetPath);
    if (!record)
        return LogHelper::Warning("=======can't get bundle data ：" +
                                  GlobalContext::resMgr->GetConvertAddressName(assetPath)),
               nullptr;
    AssetBundleInfo* info = GetBundleInfo(ToLower(record->name()));
    if (!info) LogHelper::Warning("=======can't get bundle info ：" + assetPath);
    return info;
}

int32_t AssetBundleManager::GetAssetBundleRefCount(const std::string& assetPath) const {
    AssetBundleInfo* info = FindBundleInfo(assetPath);
    return info ? info->refCount : 0;
}

void AssetBundleManager::RemoveBundleInfo(AssetBundleInfo* abi) {
    auto known = abi ? mLoadedAssetBundle.find(abi->bundleName) : mLoadedAssetBundle.end();
    if (known == mLoadedAssetBundle.end()) return;
    auto info = std::move(known->second);
    mLoadedAssetBundle.erase(known);
    info->Dispose(true);
}

// All loaded bundles but those on which a bundle depends that is still being loaded.
std::vector<Ref<AssetBundleInfo>> AssetBundleManager::UnneededBundles() const {
    std::unordered_set<const AssetBundleInfo*> needed;
    for (auto& [name, loader] : mLoaderCache)
        if (loader->state == LoadState::State_Loading)
            for (auto& dependency : loader->depLoaders) needed.insert(dependency->bundleInfo.get());
    std::vector<Ref<AssetBundleInfo>> others;
    for (auto& [name, info] : mLoadedAssetBundle)
        if (!needed.contains(info.get())) others.push_back(info.get());
    return others;
}

void AssetBundleManager::UnloadUnusedBundle(bool force) {
    if (!force && !MayUnload()) return;
    ResetLifeTimes();    // of bundles that have loaded while others still wait for their files
    auto loaded = UnneededBundles();
    int32_t unloaded = 0;
    for (int32_t before = -1; before != unloaded;) {    // what the last ones needed may be unused now
        before = unloaded;
        for (auto& info : loaded) {
            if (unloaded >= MAX_UNLOAD || !MayUnload()) return;
            if (!info || !info->isUnused()) continue;
            RemoveBundleInfo(info.get());
            ++unloaded;
        }
    }
}

// The end, of a login or of all.

std::vector<std::shared_ptr<AssetBundleLoader>> AssetBundleManager::RemoveAll(bool unloadAllLoadedObjects,
                                                                              std::string_view except) {
    if (mManifestLoad) mManifestLoad->Stop();
    mNonCompleteLoaders.clear();
    mCurrentLoadQueue.clear();
    mRequestQueue.clear();
    mCurLoadByServerFile.clear();

    auto loaders = std::exchange(mLoaderCache, {});
    std::vector<LoaderPtr> unfinished;
    for (auto& [name, loader] : loaders) {
        loader->depLoaders.clear();
        if (loader->isComplete()) continue;
        loader->state = LoadState::State_Error;
        unfinished.push_back(loader);
    }
    auto loaded = std::exchange(mLoadedAssetBundle, {});
    for (auto& [name, info] : loaded) {
        if (name == except) mLoadedAssetBundle[name] = info;
        else info->Dispose(unloadAllLoadedObjects);
    }
    if (GetBundleInfo(except)) mLoaderCache[except] = loaders[except];
    return unfinished;
}

void AssetBundleManager::DoClean() {
    for (auto& loader : RemoveAll(false, AssetBundleDataReader::fontName))
        loader->AssetBundleLoader::Complete();    // calls the handlers with null
}

void AssetBundleManager::Uninit() { RemoveAll(true, {}); }

}
