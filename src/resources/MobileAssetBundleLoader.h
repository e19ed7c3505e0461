#pragma once
#include "base/Task.h"
#include "resources/AssetBundleLoader.h"

namespace Orvane {

// Finds a bundle on the device, in the package, or has it downloaded.
class MobileAssetBundleLoader : public AssetBundleLoader {
public:
    using AssetBundleLoader::AssetBundleLoader;
    void Start() override;
    void LoadBundle() override;
    void Complete() override;

protected:
    virtual Task<> LoadFromCachedFile(std::string path);
    virtual void LoadFromCachedFileSync(const std::string& path);
    virtual Task<> LoadFromServer();
    virtual Task<> LoadFromPackage(std::string path);

private:
    void LoadDepends();
    void OnDepComplete(Ref<AssetBundleInfo> info);
    void OnMutualDepComplete(Ref<AssetBundleInfo> info);
    void LoadFromDevice(const std::string& path);
    void LoadFromNextPlace();
    Task<> GiveUpPlace(std::string path);
    bool Take(Ref<Bundle> bundle);    // false when there is none
    void OnBundleUnload(AssetBundleInfo* info);

    Ref<Bundle> mBundle;    // until it is recorded
    int32_t mCurrentLoadingDepCount = 0;
    bool mIsStarting = false;
};

// Reads what came with an Android application from within its archive.
class AndroidAssetBundleLoader : public MobileAssetBundleLoader {
public:
    using MobileAssetBundleLoader::MobileAssetBundleLoader;

protected:
    Task<> LoadFromPackage(std::string path) override;
};

class IOSAssetBundleLoader : public MobileAssetBundleLoader {
public:
    using MobileAssetBundleLoader::MobileAssetBundleLoader;
};

}
