#pragma once
#include <string>

namespace Orvane::inline Config {

// The folders of the bundles.
class AddressableConfig {
public:
    static std::string GetInnerBundlePath();    // in the package, unless a setting says otherwise
    static std::string InnerResPath() { return localPath = GetInnerBundlePath(); }
    static std::string LocalResPath();           // on the device
    static std::string GetOutputBundlePath();    // where a build puts them
    static std::string BundleBuildPath();        // the same, unless another was set
    static void set_BundleBuildPath(const std::string& path) { buildPath = path; }

    // What the above have answered last.
    static inline std::string updatePath;
    static inline std::string localPath;
    static inline std::string buildPath;
    static constexpr const char* BundleFolderName = "ResBundles";
};

}
