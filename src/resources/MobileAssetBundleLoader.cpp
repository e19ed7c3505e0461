#include "resources/MobileAssetBundleLoader.h"

#include "context/GlobalContext.h"
#include "core/LogHelper.h"
#include "engine/Waits.h"
#include "resources/AssetBundleManager.h"
#include "resources/HttpDownloadMgr.h"
#include "resources/VersionMgr.h"

namespace Orvane {

using enum LoadState;

void MobileAssetBundleLoader::Start() {
    switch (state) {
        case State_None: state = State_Loading; return LoadDepends();
        case State_Loading: return;
        case State_Error: return Error();
        case State_Complete: return Complete();    // somebody has asked since
    }
}

void MobileAssetBundleLoader::LoadDepends() {
    if (depLoaders.empty()) {
        for (int32_t id : bundleData->dependencies()) depLoaders.push_back(bundleManager->CreateLoader("", id));
        RefreshPrority();
    }
    mIsStarting = true;
    mCurrentLoadingDepCount = 1;    // held until all are counted: some end at once
    for (auto& dependency : depLoaders) {
        auto* other = dynamic_cast<MobileAssetBundleLoader*>(dependency.get());
        if (dependency->isComplete() || (other && other->mIsStarting))
            continue;    // that one waits for this one, in a circle
        ++mCurrentLoadingDepCount;
        dependency->onComplete.push_back(Bind<&MobileAssetBundleLoader::OnDepComplete>(this));
        dependency->Start();
    }
    mIsStarting = false;
    OnDepComplete({});
}

void MobileAssetBundleLoader::OnDepComplete(Ref<AssetBundleInfo>) {    // without a failed one it goes on all the same
    if (--mCurrentLoadingDepCount == 0 && state == State_Loading) bundleManager->Enqueue(*this);
}

void MobileAssetBundleLoader::LoadBundle() {
    AssetBundleLoader::LoadBundle();
    LoadFromNextPlace();
}

// The device, the package or the server, whichever is the first to have it.
void MobileAssetBundleLoader::LoadFromNextPlace() {
    int32_t source = 0;
    std::string_view key = bundleData->key();
    std::string path = GlobalContext::verMgr->GetBundleFilePath(key.empty() ? bundleName : key, source);
    switch (source) {
        case 1: return LoadFromDevice(path);
        case 2: return void(LoadFromPackage(path));
        case 3: return void(LoadFromServer());
        default: Error();    // the manifest has changed since
    }
}

void MobileAssetBundleLoader::LoadFromDevice(const std::string& path) {
    if (AssetBundleManager::SYNC_LOAD_BUNDLE != 0) LoadFromCachedFileSync(path);
    else LoadFromCachedFile(path);
}

Task<> MobileAssetBundleLoader::LoadFromCachedFile(std::string path) {
    auto self = shared_from_this();
    for (int32_t attempt = 0; attempt < 3; ++attempt)
        if (Take(co_await Bundle::LoadFileAsync(path))) co_return;
    if (state != State_Loading) co_return;
    LogHelper::Error("bundle load failed:" + bundleName);
    GiveUpDevice();
}

// A file that is lost or damaged is none: the next place has it. One that is whole can't be had better elsewhere.
void MobileAssetBundleLoader::GiveUpDevice() {
    auto& versions = GlobalContext::verMgr;
    bool wasListed = versions->IsFileInSd(bundleData->name(), bundleData->md5());
    versions->DeleteFileRecordInSd(bundleData);
    if (wasListed && !versions->IsFileInSd(bundleData->name(), bundleData->md5())) LoadFromNextPlace();
    else Error();
}

void MobileAssetBundleLoader::LoadFromCachedFileSync(const std::string& path) {
    if (!Take(Bundle::LoadFile(path))) GiveUpDevice();
}

Task<> MobileAssetBundleLoader::LoadFromPackage(std::string path) {
    auto self = shared_from_this();
    if (!Take(co_await Bundle::LoadFileAsync(path)) && state == State_Loading) Error();
}

Task<> MobileAssetBundleLoader::LoadFromServer() {
    auto self = shared_from_this();
    const std::string& name = bundleData->name();
    auto& downloads = GlobalContext::downloadMgr;
    bundleManager->InsertServerLoadSet(name);
    const bool isOnItsWay = downloads->GetFileIsDowning(name);
    if (!isOnItsWay) downloads->DownloadServerAB(bundleData);
    bool isLent = false;
    while (state == State_Loading && bundleManager->IsInServerLoadSet(name)) {
        if (downloads->IsPausing(name) != isLent) bundleManager->LendPlace(isLent = !isLent);
        co_await NextFrame();
    }
    if (isLent) bundleManager->LendPlace(false);
    if (isOnItsWay && state == State_Loading && !GlobalContext::verMgr->IsFileInSd(name, bundleData->md5()))
        co_await downloads->DownloadServerAB(bundleData);    // what came was asked for before an update
    if (state == State_Loading) LoadFromDevice(VersionMgr::GetSdFilePath(name));
}

bool MobileAssetBundleLoader::Take(Ref<Bundle> bundle) {
    if (!bundle) return false;
    if (state == State_Loading) {
        mBundle = bundle;
        Complete();
    } else {
        bundle->Unload(true);    // nobody waits for it any more
    }
    return true;
}

void MobileAssetBundleLoader::Complete() {
    if (!bundleInfo) {
        state = State_Complete;
        bundleInfo = bundleManager->CreateBundleInfo(*this, *std::exchange(mBundle, {}));
        bundleInfo->set_isReady(true);
        bundleInfo->onUnloaded = Bind<&MobileAssetBundleLoader::OnBundleUnload>(this);
        for (auto& dependency : depLoaders) bundleInfo->AddDependency(dependency->bundleInfo.get());
    }
    AssetBundleLoader::Complete();
}

void MobileAssetBundleLoader::OnBundleUnload(AssetBundleInfo*) {
    bundleInfo = {};
    state = State_None;
    set_prority(0);
}

Task<> AndroidAssetBundleLoader::LoadFromPackage(std::string) {
    return MobileAssetBundleLoader::LoadFromPackage(bundleManager->pathResolver.GetBundleSourceFile(bundleName, false));
}

}
