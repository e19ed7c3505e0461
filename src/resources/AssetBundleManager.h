#pragma once
#include <memory>
#include <set>
#include <string>
#include <string_view>

#include "core/VxSingleton.h"

namespace Orvane {

class AssetBundleDataReader;

// Loads bundles with what they depend on, and unloads the unused.
class AssetBundleManager : public VxSingleton<AssetBundleManager> {
public:
    static inline int32_t MAX_REQUEST = 50;
    static inline int32_t MAX_UNLOAD = 10;
    static inline int32_t SYNC_LOAD_BUNDLE = 0;
    void InitMaxRequestCount();

    void InitVersionInfo(std::string bytes);         // another manifest; the old one stays when this one is damaged
    const std::shared_ptr<AssetBundleDataReader>& depInfoReader() const { return mDepInfoReader; }       // null before the first

    // Files that a loader waits for, until the download manager takes them out.
    void InsertServerLoadSet(const std::string& path) { mCurLoadByServerFile.insert(path); }
    bool IsInServerLoadSet(std::string_view path) const { return mCurLoadByServerFile.contains(path); }
    void RemovePathInServerLoadSet(const std::string& path) { mCurLoadByServerFile.erase(path); }
    bool HasAnyFileInServerLoad() const { return !mCurLoadByServerFile.empty(); }

private:
    std::shared_ptr<AssetBundleDataReader> mDepInfoReader;
    std::set<std::string, std::less<>> mCurLoadByServerFile;
};

}
