#pragma once
#include "core/VxSingleton.h"

namespace Orvane {

// Loads bundles with what they depend on, and unloads the unused.
class AssetBundleManager : public VxSingleton<AssetBundleManager> {
public:
    static inline int32_t MAX_REQUEST = 50;
    static inline int32_t MAX_UNLOAD = 10;
    static inline int32_t SYNC_LOAD_BUNDLE = 0;
    void InitMaxRequestCount();
};

}
