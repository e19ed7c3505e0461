#pragma once
#include <string>
#include <string_view>

namespace Orvane {

// Where the bundles of an installed package lie.
class AssetBundlePathResolver {
public:
    AssetBundlePathResolver() { instance = this; }
    virtual ~AssetBundlePathResolver() {
        if (instance == this) instance = nullptr;
    }
    static inline AssetBundlePathResolver* instance = nullptr;    // the latest

    virtual std::string BundleSaveDirName() const { return "AssetBundles"; }
    virtual std::string GetBundleSourceFile(std::string_view path, bool forWWW) const;    // within an Android package
    virtual std::string DependFileName();    // the full manifest; as it was when first asked for
    virtual std::string BundleCacheDir();    // made if need be

private:
    std::string mDependFileName;
};

}
