#include "resources/AssetBundleInfo.h"

#include <algorithm>

#include "context/GlobalContext.h"
#include "engine/bundles/Template.h"
#include "engine/objects/SceneObject.h"
#include "engine/system/Log.h"
#include "engine/system/Time.h"
#include "engine/system/Waits.h"
#include "resources/AssetBundleManager.h"

namespace Orvane {

// Users.

void AssetBundleInfo::Retain(Living* owner) {
    if (!owner) throw std::runtime_error("Please set the user!");
    if (std::ranges::count(mReferences, Ref<Living>(owner))) return;
    mReferences.push_back(owner);
    preloadRef = 0;
}

void AssetBundleInfo::Release(Living* owner) {
    auto known = std::ranges::find(mReferences, Ref<Living>(owner));
    if (owner && known != mReferences.end()) mReferences.erase(known);
}

int32_t AssetBundleInfo::UpdateReference() {
    std::erase_if(mReferences, [](auto& owner) { return !owner; });
    return int32_t(mReferences.size());
}

void AssetBundleInfo::AddDependency(AssetBundleInfo* target) {
    if (!target || std::ranges::count(mDeps, Ref<AssetBundleInfo>(target))) return;
    mDeps.push_back(target);
    target->Retain();
    target->mDepChildren.insert(bundleName);
}

void AssetBundleInfo::ResetLifeTime() {
    if (mIsReady) mReadyTime = Time::now();
}

bool AssetBundleInfo::isUnused() {
    return mIsReady && refCount <= 0 && UpdateReference() == 0 && Time::now() - mReadyTime > minLifeTime &&
           preloadRef <= 0 && !alwaysRef;
}

// Assets.

std::string AssetBundleInfo::AssetName(const std::string& path) const {
    return allAbNames().size() == 1 ? allAbNames()[0] : "Assets/Res/" + path;
}

bool AssetBundleInfo::IsMissing(const std::string& path, Bundle::Kind kind) const {
    return !bundle || std::ranges::count(mMissing, std::pair(path, kind));
}

Asset<Resource> AssetBundleInfo::GetObject(const std::string& path, Bundle::Kind kind) {
    if (IsMissing(path, kind)) return {};
    auto asset = bundle->Load(AssetName(path), kind);
    if (!asset && !GlobalContext::assetBundleManager->IsInRepair(*this)) mMissing.emplace_back(path, kind);
    return asset;
}

Task<Asset<Resource>> AssetBundleInfo::GetObjectAsync(std::string path, Bundle::Kind kind) {
    Reading reading(*this);
    Asset<Resource> asset;
    for (bool isAgain = true; isAgain && !IsMissing(path, kind);) {
        Ref<Bundle> read = bundle;
        asset = co_await read->LoadAsync(AssetName(path), kind);
        isAgain = (!asset || GlobalContext::assetBundleManager->IsInRepair(*this)) && co_await IsReplaced(read);
    }
    if (!asset && !IsMissing(path, kind)) mMissing.emplace_back(path, kind);
    co_return asset;
}

Asset<Resource> AssetBundleInfo::mainObject() {
    return mIsReady && bundle && !allAbNames().empty() ? bundle->Load(allAbNames()[0]) : Asset<Resource>();
}

std::vector<Asset<Resource>> AssetBundleInfo::mainObjects() {
    return mIsReady && bundle ? bundle->LoadAll() : std::vector<Asset<Resource>>();
}

Task<std::vector<Asset<Resource>>> AssetBundleInfo::mainObjectsAsync() {
    Reading reading(*this);
    std::vector<Asset<Resource>> all;
    for (bool isAgain = true; isAgain && bundle;) {
        Ref<Bundle> read = bundle;
        all = co_await read->LoadAllAsync();
        isAgain = co_await IsReplaced(read);
    }
    co_return all;
}

void AssetBundleInfo::Replace(Bundle& renewed) {
    if (bundle) bundle->Unload(false);
    bundle = &renewed;
    isVerified = false;
    mMissing.clear();
}

Task<bool> AssetBundleInfo::IsReplaced(Ref<Bundle> read) {
    while (GlobalContext::assetBundleManager->IsInRepair(*this) && bundle) co_await NextFrame();
    co_return bundle && !(bundle == read);
}

Asset<Resource> AssetBundleInfo::Require(Component* user, bool isBoundToObject) {
    return Require(user && isBoundToObject ? static_cast<Living*>(&user->object()) : user);
}

// Copies.

SceneObject* AssetBundleInfo::Instantiate(const Asset<Template>& source, bool enable) {
    if (!source) return nullptr;
    source->root().SetActive(enable);
    Ref<SceneObject> copy = source->Instantiate();
    if (copy) Retain(copy.get());
    return copy.get();
}

SceneObject* AssetBundleInfo::Instantiate(bool enable) { return Instantiate(mainObject().As<Template>(), enable); }
SceneObject* AssetBundleInfo::Instantiate(const std::string& assetPath) {
    return Instantiate(GetObject<Template>(assetPath));
}

SceneObject* AssetBundleInfo::Instantiate(const Vector3& position, const Quaternion& rotation, bool enable) {
    SceneObject* copy = Instantiate(enable);
    if (!copy) return nullptr;
    copy->transform.set_position(position);
    copy->transform.set_rotation(rotation);
    return copy;
}

Task<Ref<SceneObject>> AssetBundleInfo::InstantiateAsync(std::string assetPath) {
    Reading reading(*this);
    co_return Instantiate(co_await GetObjectAsync<Template>(std::move(assetPath)));
}

// Unloading.

void AssetBundleInfo::UnloadBundle(bool unloadAllLoadedObjects) {
    if (!bundle) return;
    if (AssetBundleManager::enableLog) Log::Info("Unload :  >> " + std::string(data->name()));
    bundle->Unload(unloadAllLoadedObjects);
}

void AssetBundleInfo::Dispose(bool unloadAllLoadedObjects) {
    UnloadBundle(unloadAllLoadedObjects);
    for (auto& dependency : std::exchange(mDeps, {})) {
        if (!dependency) continue;
        dependency->mDepChildren.erase(bundleName);
        dependency->Release();
    }
    mDepChildren.clear();
    mReferences.clear();
    onUnloaded(this);
}

}
