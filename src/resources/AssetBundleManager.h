#pragma once
#include <deque>
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <unordered_set>
#include <vector>

#include "base/OrderedMap.h"
#include "core/VxSingleton.h"
#include "resources/AssetBundleLoader.h"
#include "resources/AssetBundlePathResolver.h"

namespace Orvane {

class AssetBundleDataReader;

struct AssetBundleLoadProgress {    // of the bundles that were asked for lately
    int32_t total = 0, complete = 0;
    Ref<AssetBundleLoader> loader;    // the last one
};

// Loads bundles with all that they depend on, the urgent ones first, and unloads those that nobody uses any more.
class AssetBundleManager : public VxSingleton<AssetBundleManager> {
public:
    static inline bool enableLog = false;          // logs each unloaded bundle
    static inline int32_t SYNC_LOAD_BUNDLE = 0;    // 1: bundles of the device are loaded at once
    static inline int32_t MAX_REQUEST = 50;        // loads at a time
    static inline int32_t MAX_UNLOAD = 100;        // bundles that one scan unloads
    static inline int32_t MAX_WEBREQUEST = 10;     // downloads for loaders, above which no further load starts
    static constexpr const char* LAST_VERSION_NAME = "LAST_VERSION_NAME";    // stored setting: the full manifest's file
    static constexpr const char* DOWNLOAD_TIPS =
        "E122 下载更新文件失败，请检查切换网络后重试或截图联系客服。\n点击确定按钮重试";

    void Init() override;
    void Loop() override;
    void Uninit() override;
    void DoClean() override;
    void InitMaxRequestCount() { mRequestRemain = MAX_REQUEST; }

    // The manifest: of what is needed first, or the full one. Asks the player to try again until there is one.
    void Init(bool isFull, Delegate<void()> callback);
    void InitVersionInfo(std::string bytes);    // another manifest; the old one stays when this one is damaged
    // Called when it may be damaged, as its digests match no file of the server, or the loading window or the tables
    // that it names can't be loaded: the next start of the login fetches it anew.
    void DistrustManifest();
    const std::shared_ptr<AssetBundleDataReader>& depInfoReader() const { return mDepInfoReader; }    // null: none yet
    BundleRecord FindRecord(const std::string& path) const;    // of the bundle with this asset; null: none known

    // The handler is called once, inside this call if the bundle is loaded already. Priority 0: by the bundle's name.
    // Null when the manifest doesn't know the bundle.
    Ref<AssetBundleLoader> Load(const std::string& path, LoadAssetCompleteHandler handler) {
        return Load(path, 0, std::move(handler));
    }
    Ref<AssetBundleLoader> Load(const std::string& path, int32_t priority, LoadAssetCompleteHandler handler);
    Ref<AssetBundleLoader> Load(const BundleRecord& record, int32_t priority, LoadAssetCompleteHandler handler);
    std::shared_ptr<AssetBundleLoader> CreateLoader(const std::string& abFileName, int32_t bundleId);
    static int32_t InitLoaderPrority(std::string_view bundleName);
    bool isCurrentLoading() const { return mIsCurrentLoading; }
    Delegate<void(AssetBundleLoadProgress)> onProgress;

    // For the loaders.
    void Enqueue(AssetBundleLoader& loader);      // LoadBundle is called when a place is free
    void FreePlace(AssetBundleLoader& loader);    // it waits before its next try: others may load meanwhile
    void SortQueueLater() { mIsQueueSorted = false; }
    void LoadBundle(AssetBundleLoader& loader);
    void LoadComplete(AssetBundleLoader& loader);
    void LoadError(AssetBundleLoader& loader);
    AssetBundleInfo* CreateBundleInfo(AssetBundleLoader& loader, Bundle& bundle);
    AssetBundlePathResolver pathResolver;

    // Loaded bundles, by their files in lower case.
    AssetBundleInfo* GetBundleInfo(std::string_view key) const;
    AssetBundleInfo* FindBundleInfo(const std::string& assetPath) const;    // of an asset or a label; null is logged
    // Its file, or that of a bundle that it needs, is being fetched anew: assets that can't be read wait for it.
    bool IsInRepair(AssetBundleInfo& info) const;
    // A bundle that it needs is still being loaded. Of those that need each other, one is there before the others.
    bool LacksOthers(const AssetBundleInfo& info) const;
    void RemoveBundleInfo(AssetBundleInfo* abi);    // with all that was loaded from it
    void RemoveBundle(std::string_view key) { RemoveBundleInfo(GetBundleInfo(key)); }
    int32_t GetAssetBundleRefCount(const std::string& assetPath) const;
    int32_t GetLoadedAssetBundleCount() const { return int32_t(mLoadedAssetBundle.size()); }
    void CheckUnusedBundle() { UnloadUnusedBundle(false); }
    void UnloadUnusedBundle(bool force);

    // Files that a loader waits for, until the download manager takes them out.
    void InsertServerLoadSet(const std::string& path) { mCurLoadByServerFile.insert(path); }
    bool IsInServerLoadSet(std::string_view path) const { return mCurLoadByServerFile.contains(path); }
    void RemovePathInServerLoadSet(const std::string& path) { mCurLoadByServerFile.erase(path); }
    bool HasAnyFileInServerLoad() const { return !mCurLoadByServerFile.empty(); }

protected:
    virtual std::shared_ptr<AssetBundleLoader> CreateLoader(const BundleRecord& record);

private:
    void OnDamaged(const std::string& path);
    Task<> Mend(Ref<AssetBundleInfo> info);    // a file that isn't the manifest's is fetched anew
    std::vector<Ref<AssetBundleInfo>> WithDependents(Ref<AssetBundleInfo> info) const;    // itself first
    using LoaderPtr = std::shared_ptr<AssetBundleLoader>;
    Task<> LoadManifest(bool isFull);
    bool TryVersionInfo(std::optional<std::string> bytes, const std::string& from);
    LoaderPtr LoaderOf(const BundleRecord& record);
    void StartQueued();
    void InitComplete() { std::exchange(mInitCallback, {})(); }
    // Returns the loaders that had not finished.
    std::vector<LoaderPtr> RemoveAll(bool unloadAllLoadedObjects, std::string_view except);
    void EndBatch();
    void ResetLifeTimes();
    bool IsStalled() const;    // all that is still loading waits for files that can't be had at the moment
    bool MayUnload() const { return !mIsCurrentLoading || IsStalled(); }
    std::vector<Ref<AssetBundleInfo>> UnneededBundles() const;

    std::shared_ptr<AssetBundleDataReader> mDepInfoReader;
    int32_t mManifestVersion = 0;    // of the resources; 0: no manifest was loaded yet
    Ref<Routine> mManifestLoad;
    Delegate<void()> mInitCallback;

    OrderedMap<std::string, LoaderPtr> mLoaderCache;             // one for each bundle
    std::vector<LoaderPtr> mNonCompleteLoaders;                  // asked for since the last frame
    std::unordered_set<AssetBundleLoader*> mCurrentLoadQueue;    // asked for, and not there yet
    std::vector<LoaderPtr> mThisTimeLoaders;                     // all since there was nothing to load
    std::deque<LoaderPtr> mRequestQueue;                         // ready to be loaded
    int32_t mRequestRemain = MAX_REQUEST;                        // how many more may be loaded now
    bool mIsQueueSorted = true;
    bool mIsCurrentLoading = false;
    AssetBundleLoadProgress mProgress;

    std::map<std::string, std::shared_ptr<AssetBundleInfo>, std::less<>> mLoadedAssetBundle;
    std::vector<Ref<AssetBundleInfo>> mInRepair;
    std::set<std::string, std::less<>> mCurLoadByServerFile;
};

}
