#pragma once
#include <memory>
#include <string>
#include <unordered_set>
#include <vector>

#include "base/Delegate.h"
#include "base/Vector.h"
#include "engine/bundles/Bundle.h"
#include "resources/AssetBundleData.h"

namespace Orvane {

class Component;
class SceneObject;
class Template;

// A loaded bundle: its assets, and who still needs them. The manager owns it, and unloads it once nobody does.
class AssetBundleInfo : public Living, public std::enable_shared_from_this<AssetBundleInfo> {
public:
    AssetBundleInfo(std::string bundleName, Bundle& bundle, BundleRecord data)
        : bundle(&bundle), bundleName(std::move(bundleName)), data(std::move(data)) {}

    Ref<Bundle> bundle;              // false once it is unloaded
    const std::string bundleName;    // its file, in lower case
    const BundleRecord data;
    Delegate<void(AssetBundleInfo*)> onUnloaded;
    const std::vector<std::string>& allAbNames() const { return bundle->AssetNames(); }

    // Who needs it: those who hold a reference, among them the bundles that depend on it; and engine objects, until
    // they are destroyed.
    int32_t refCount = 0;
    int32_t preloadRef = 0;    // 1: stays until somebody has used it
    bool alwaysRef = false;    // stays for good
    void Retain() { ++refCount, preloadRef = 0; }
    void Release() { --refCount, preloadRef = 0; }
    void PreLoadRetain() { preloadRef = 1; }
    void ReleasePreLoad() { preloadRef = 0; }
    void AlwaysRetain() { alwaysRef = true; }
    int32_t GetRefCount() const { return refCount; }
    void Retain(Living* owner);    // throws when there is none
    void Release(Living* owner);
    int32_t UpdateReference();    // how many of them are left
    void AddDependency(AssetBundleInfo* target);
    const std::vector<Ref<AssetBundleInfo>>& deps() const { return mDeps; }
    const std::unordered_set<std::string>& depChildren() const { return mDepChildren; }    // bundles that depend on it

    float minLifeTime = 5;    // seconds that it stays after it was loaded, even without users
    bool isReady() const { return mIsReady; }
    void set_isReady(bool isReady) { mIsReady = isReady; }
    void ResetLifeTime();    // they begin now
    bool isUnused();

    // Assets go by their paths: "UI/ok.png" is "Assets/Res/UI/ok.png". In a bundle with a single asset every path is
    // that one. What isn't there is remembered.
    Asset<Resource> GetObject(const std::string& path, Bundle::Kind kind);
    Task<Asset<Resource>> GetObjectAsync(std::string path, Bundle::Kind kind);
    template <class T = Resource> Asset<T> GetObject(const std::string& path) {
        return GetObject(path, Bundle::Is<T>).template As<T>();
    }
    template <class T = Resource>
    Task<Asset<T>> GetObjectAsync(std::string path, Delegate<void(Asset<T>)> callback = {}) {
        Reading reading(*this);
        Asset<T> asset = (co_await GetObjectAsync(std::move(path), Bundle::Is<T>)).template As<T>();
        callback(asset);
        co_return asset;
    }
    template <class T> Task<Asset<T>> GetChildData(std::string name) {    // by its own name
        Reading reading(*this);
        for (auto& asset : co_await mainObjectsAsync())
            if (asset && asset->name == name)
                if (auto found = asset.template As<T>()) co_return found;
        co_return Asset<T>();
    }
    template <class T> Asset<T> LoadAsset(Living* user, std::string_view name) {
        Asset<T> asset = bundle ? bundle->Load<T>(name) : Asset<T>();
        if (asset) Retain(user);
        return asset;
    }
    Asset<Resource> mainObject();    // the first
    std::vector<Asset<Resource>> mainObjects();
    Task<std::vector<Asset<Resource>>> mainObjectsAsync();
    Asset<Resource> Require(Living* user) { return Retain(user), mainObject(); }
    Asset<Resource> Require(Component* user, bool isBoundToObject);
    template <class T> Asset<T> Require(Living* user) {
        Asset<T> asset = mainObject().template As<T>();
        if (asset) Retain(user);
        return asset;
    }

    // Copies of its templates in the scene, which need it as long as they are there. Null when it is no template.
    SceneObject* Instantiate() { return Instantiate(true); }
    SceneObject* Instantiate(bool enable);
    SceneObject* Instantiate(const Vector3& position, const Quaternion& rotation, bool enable);
    SceneObject* Instantiate(const std::string& assetPath);
    SceneObject* Instantiate(const char* assetPath) { return Instantiate(std::string(assetPath)); }
    SceneObject* Instantiate(const Asset<Template>& source, bool enable = true);
    Task<Ref<SceneObject>> InstantiateAsync(std::string assetPath);

    // For the manager, when an asset could not be read.
    bool isVerified = false;                    // its file was found whole, or is being mended
    void Replace(Bundle& renewed);              // the same from a file that is whole; what was loaded stays
    Task<bool> IsReplaced(Ref<Bundle> read);    // after a repair: what was read from `read` has to be read again

    void UnloadBundle(bool unloadAllLoadedObjects);
    void Dispose(bool unloadAllLoadedObjects);    // and lets go of what it depends on

private:
    // Held while an asset of the bundle is being read: keeps the bundle in use, and this record in memory if it is
    // unloaded all the same.
    struct Reading {
        std::shared_ptr<AssetBundleInfo> info;
        explicit Reading(AssetBundleInfo& read) : info(read.shared_from_this()) { ++info->refCount; }
        ~Reading() { --info->refCount; }
    };
    std::string AssetName(const std::string& path) const;
    bool IsMissing(const std::string& path, Bundle::Kind kind) const;

    std::vector<Ref<AssetBundleInfo>> mDeps;
    std::unordered_set<std::string> mDepChildren;
    std::vector<Ref<Living>> mReferences;
    std::vector<std::pair<std::string, Bundle::Kind>> mMissing;
    double mReadyTime = 0;
    bool mIsReady = false;
};

}
