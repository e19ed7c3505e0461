#pragma once
#include <memory>
#include <string>
#include <vector>

#include "base/Delegate.h"
#include "resources/AssetBundleInfo.h"

namespace Orvane {

class AssetBundleManager;

enum class LoadState { State_None, State_Loading, State_Error, State_Complete };    // a failed one stays so
using LoadAssetCompleteHandler = Delegate<void(Ref<AssetBundleInfo>)>;              // null: it can't be had

// Loads one bundle, and loads it again when it is asked for after an unload: first the bundles that it depends on,
// then, when the manager has a free place, the bundle itself.
class AssetBundleLoader : public Living, public std::enable_shared_from_this<AssetBundleLoader> {
public:
    AssetBundleLoader(AssetBundleManager& manager, std::string bundleName, BundleRecord bundleData = nullptr);
    virtual ~AssetBundleLoader() = default;

    const Ref<AssetBundleManager> bundleManager;
    const std::string bundleName;                        // its file
    const BundleRecord bundleData;                       // null when the manifest has none
    std::vector<LoadAssetCompleteHandler> onComplete;    // told once
    Ref<AssetBundleInfo> bundleInfo;                     // while it is loaded
    LoadState state = LoadState::State_None;
    bool isLoading = false;    // the file itself: counted by the manager
    std::vector<std::shared_ptr<AssetBundleLoader>> depLoaders;

    virtual void Start() = 0;
    virtual void LoadBundle() { isLoading = true; }
    virtual bool isComplete() const { return state >= LoadState::State_Error; }
    virtual void Complete();    // calls the handlers
    virtual void Error();

    // The queue goes by priority, then by id, the lowest first. What it depends on is never less urgent.
    int32_t priority() const { return mPriority; }
    void set_priority(int32_t priority);
    void RefreshPrority();
    int32_t id() const { return mId; }
    int32_t CompareTo(const AssetBundleLoader& other) const;

protected:
    void EnqueueAgain();    // after a failure: behind those that were not tried yet

private:
    void FireEvent();

    static inline int32_t idCounter = 0;
    int32_t mId = idCounter++;
    int32_t mPriority = 0;    // 0: none yet
};

// In place of a bundle that the manifest doesn't list.
class MissAssetBundleLoader : public AssetBundleLoader {
public:
    using AssetBundleLoader::AssetBundleLoader;
    void Start() override { Error(); }
};

}
