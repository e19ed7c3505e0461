#pragma once
#include <string>
#include <vector>

#include "base/OrderedMap.h"
#include "engine/SceneObject.h"
#include "scene/BaseMgr.h"

namespace Orvane {

// Parks instances of models by the path of their template, so that the next who asks needs no new one. Reached through
// SceneManager::GetGO and CacheGO.
class CacheMgr : public BaseMgr {
public:
    static inline bool USE_POOL = true;                        // off: objects are released at once
    static inline int32_t OBJ_CACHE_SCEONDS = 60;              // as long may one be parked
    static inline int32_t CHECK_FRAME = 300;                   // loops between two looks for those that are due
    static inline Vector3 VISIBLE_POS{99999, 99999, 99999};    // where parked ones stand, below the pool's root
    static inline Vector3 VISIBLE_SCALE{1, 1, 1};

    explicit CacheMgr(SceneManager& sceneMgr) : BaseMgr(sceneMgr, "CacheMgr") {}

    SceneObject* GetGO(const std::string& path, int64_t id);    // the one parked first; null: none. The id isn't used.
    SceneObject* GetOrLoadGO(const std::string& path, int64_t id) { return GetGO(path, id); }
    void CacheGO(const std::string& path, SceneObject* go);
    void ClearEntityCacheByTime();
    void ClearEntityCache();
    int32_t GetCacheCount() const { return mCacheCount; }

    void OnUninit() override { ClearEntityCache(); }
    void OnBefore() override;
    void OnLoop() override;

private:
    struct Parked {
        Ref<SceneObject> object;
        double time;    // Time::now() when it was parked
    };
    OrderedMap<std::string, std::vector<Parked>> mEntityCacheDic;    // oldest first
    int32_t mCacheCount = 0;
    int32_t mCountFrame = 0;    // loops since the last look
};

}
