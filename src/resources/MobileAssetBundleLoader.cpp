#include "resources/MobileAssetBundleLoader.h"

#include "context/AppMgr.h"
#include "context/GlobalContext.h"
#include "core/LogHelper.h"
#include "engine/system/Background.h"
#include "engine/system/Http.h"
#include "engine/system/Waits.h"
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
        case State_Complete: return Complete();    // already loaded: answers the requests that came since
    }
}

void MobileAssetBundleLoader::LoadDepends() {
    if (depLoaders.empty()) {
        for (int32_t id : bundleData->dependencies()) depLoaders.push_back(bundleManager->CreateLoader("", id));
        RefreshPrority();
    }
    mIsStarting = true;
    mCurrentLoadingDepCount = 1;    // one more than there are, since dependencies may end inside this loop
    for (auto& dependency : depLoaders) {
        auto* other = dynamic_cast<MobileAssetBundleLoader*>(dependency.get());
        if (dependency->isComplete()) continue;
        // The two depend on each other, and that bundle waits for this one already.
        if (other && other->mIsStarting) {
            other->onComplete.push_back(Bind<&MobileAssetBundleLoader::OnMutualDepComplete>(this));
            continue;
        }
        ++mCurrentLoadingDepCount;
        dependency->onComplete.push_back(Bind<&MobileAssetBundleLoader::OnDepComplete>(this));
        dependency->Start();
    }
    mIsStarting = false;
    OnDepComplete({});
}

// Also called for a dependency that has failed: the bundle is loaded without it.
void MobileAssetBundleLoader::OnDepComplete(Ref<AssetBundleInfo>) {
    if (--mCurrentLoadingDepCount == 0 && state == State_Loading) bundleManager->Enqueue(*this);
}

void MobileAssetBundleLoader::OnMutualDepComplete(Ref<AssetBundleInfo> info) {
    if (bundleInfo) bundleInfo->AddDependency(info.get());
}

void MobileAssetBundleLoader::LoadBundle() {
    AssetBundleLoader::LoadBundle();
    LoadFromNextPlace();
}

// Loads from the first of device, package and server that has the file. Fails when none is left.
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

// Called when the file can't be opened. If its digest is right, the other places have the same one, and the load fails;
// else the next place is tried.
Task<> MobileAssetBundleLoader::GiveUpPlace(std::string path) {
    auto self = shared_from_this();
    bool isWhole =
        co_await Background([record = bundleData, path] { return HttpDownloadMgr::VertifyingFile(*record, path); });
    if (state != State_Loading) co_return;
    if (isWhole) co_return Error();
    GlobalContext::verMgr->GiveUpPlace(bundleData, path);
    LoadFromNextPlace();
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
    GiveUpPlace(path);
}

void MobileAssetBundleLoader::LoadFromCachedFileSync(const std::string& path) {
    if (!Take(Bundle::LoadFile(path))) GiveUpPlace(path);
}

Task<> MobileAssetBundleLoader::LoadFromPackage(std::string path) {
    auto self = shared_from_this();
    if (!Take(co_await Bundle::LoadFileAsync(path)) && state == State_Loading) GiveUpPlace(path);
}

// One try. Until the next one others may use its place among the loads.
Task<> MobileAssetBundleLoader::LoadFromServer() {
    using enum HttpDownloadMgr::Fetched;
    auto self = shared_from_this();
    auto& downloads = GlobalContext::downloadMgr;
    const std::string& name = bundleData->name();
    if (!Http::IsUrl(GlobalContext::appMgr->serverResFilesRootUrl())) co_return Error();    // there is no server
    bundleManager->InsertServerLoadSet(name);
    auto fetched = NotYet;
    if (!downloads->IsPausing(name)) fetched = co_await downloads->DownloadServerAB(bundleData);
    if (fetched == NotYet && state == State_Loading) {
        bundleManager->FreePlace(*this);
        while (downloads->IsPausing(name)) co_await NextFrame();
        if (state == State_Loading) co_return EnqueueAgain();
    }
    bundleManager->RemovePathInServerLoadSet(name);
    if (state != State_Loading) co_return;
    if (fetched == Yes) LoadFromDevice(VersionMgr::GetSdFilePath(name));
    else Error();
}

bool MobileAssetBundleLoader::Take(Ref<Bundle> bundle) {
    if (!bundle) return false;
    if (state == State_Loading) {
        mBundle = bundle;
        Complete();
    } else {
        bundle->Unload(true);    // the load was given up meanwhile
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
    } else if (mBundle) {
        state = State_Complete;
        bundleInfo->Replace(*std::exchange(mBundle, {}));
    }
    AssetBundleLoader::Complete();
}

void MobileAssetBundleLoader::OnBundleUnload(AssetBundleInfo*) {
    bundleInfo = {};
    state = State_None;
    set_priority(0);
}

Task<> AndroidAssetBundleLoader::LoadFromPackage(std::string) {
    return MobileAssetBundleLoader::LoadFromPackage(bundleManager->pathResolver.GetBundleSourceFile(bundleName, false));
}

}
