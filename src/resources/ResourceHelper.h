#pragma once
#include <memory>
#include <string>

#include "resources/ResLoaderInterface.h"

namespace Orvane {

// Loads what the game needs by path, from the bundles or the package.
class ResourceHelper {
public:
    static std::string LoadTxt(const std::string& sPath);        // "" when there is no such text
    static bool Release(const std::string&) { return false; }    // one reference of its bundle: none are counted yet
    template <class T> static Task<Asset<T>> LoadResourceAsync(std::string path, Delegate<void(Asset<T>)> callback, int32_t prority) {
        Asset<T> asset = (co_await resLoader->LoadResourceAsync(path, prority)).template As<T>();
        callback(asset);
        co_return asset;
    }

    static inline std::unique_ptr<ResLoaderInterface> resLoader; // set for good when the client starts
};

}
