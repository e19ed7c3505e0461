#include "resources/AssetBundleLoader.h"

#include <algorithm>

#include "core/LogHelper.h"
#include "resources/AssetBundleManager.h"

namespace Orvane {

AssetBundleLoader::AssetBundleLoader(AssetBundleManager& manager, std::string bundleName, BundleRecord bundleData)
    : bundleManager(&manager), bundleName(std::move(bundleName)), bundleData(std::move(bundleData)) {}

void AssetBundleLoader::set_prority(int32_t priority) {
    if (priority == mPrority) return;
    mPrority = priority;
    RefreshPrority();
}

void AssetBundleLoader::RefreshPrority() {
    bundleManager->SortQueueLater();
    for (auto& dependency : depLoaders) {
        if (dependency->mPrority == 0) {
            dependency->set_prority(mPrority);
        } else {
            dependency->set_prority(std::min(dependency->mPrority, mPrority));
            dependency->mId = std::max(dependency->mId, mId);
        }
    }
}

int32_t AssetBundleLoader::CompareTo(const AssetBundleLoader& other) const {
    return mPrority == other.mPrority ? mId - other.mId : mPrority - other.mPrority;
}

void AssetBundleLoader::EnqueueAgain() {
    mId = idCounter++;
    bundleManager->Enqueue(*this);
}

void AssetBundleLoader::Complete() {
    FireEvent();
    bundleManager->LoadComplete(*this);
    isLoading = false;
}

void AssetBundleLoader::Error() {
    state = LoadState::State_Error;
    bundleInfo = {};
    FireEvent();
    bundleManager->LoadError(*this);
    isLoading = false;
}

void AssetBundleLoader::FireEvent() {
    for (auto& handler : std::exchange(onComplete, {})) {
        try {
            handler(bundleInfo);
        } catch (...) { LogHelper::Exception(std::current_exception()); }
    }
}

}
