#include "resources/AssetBundleLoader.h"

#include <algorithm>

#include "core/LogHelper.h"
#include "resources/AssetBundleManager.h"

namespace Orvane {

AssetBundleLoader::AssetBundleLoader(AssetBundleManager& manager, std::string bundleName, BundleRecord bundleData)
    : bundleManager(&manager), bundleName(std::move(bundleName)), bundleData(std::move(bundleData)) {}

void AssetBundleLoader::set_priority(int32_t priority) {
    if (priority == mPriority) return;
    mPriority = priority;
    RefreshPrority();
}

void AssetBundleLoader::RefreshPrority() {
    bundleManager->SortQueueLater();
    for (auto& dependency : depLoaders) {
        if (dependency->mPriority == 0) {
            dependency->set_priority(mPriority);
        } else {
            dependency->set_priority(std::min(dependency->mPriority, mPriority));
            dependency->mId = std::max(dependency->mId, mId);
        }
    }
}

int32_t AssetBundleLoader::CompareTo(const AssetBundleLoader& other) const {
    return mPriority == other.mPriority ? mId - other.mId : mPriority - other.mPriority;
}

void AssetBundleLoader::EnqueueAgain() {
    mId = idCounter++;
    bundleManager->Enqueue(*this);
}

void AssetBundleLoader::Complete() {
    FireEvent();
    bundleManager->LoadComplete(*this);
}

void AssetBundleLoader::Error() {
    state = LoadState::State_Error;
    bundleInfo = {};
    FireEvent();
    bundleManager->LoadError(*this);
}

void AssetBundleLoader::FireEvent() {
    for (auto& handler : std::exchange(onComplete, {})) {
        try {
            handler(bundleInfo);
        } catch (...) { LogHelper::Exception(std::current_exception()); }
    }
}

}
