#pragma once
#include <string>
#include <unordered_map>
#include <vector>

#include "base/OrderedMap.h"
#include "context/BaseMgr.h"
#include "engine/objects/SceneObject.h"

namespace Orvane {

// Keeps unused instances of models, by the path of their template, so that they can be used again. They get back the
// layers, the scale and the colliders of their template. Reached through SceneManager::GetGO and CacheGO.
class CacheMgr : public BaseMgr {
public:
    static inline bool USE_POOL = true;              // false: objects are released at once
    static inline int32_t OBJ_CACHE_SCEONDS = 60;    // seconds for which an instance is kept
    static inline int32_t CHECK_FRAME = 300;         // frames between two searches for instances that are too old
    // Where unused instances are moved to, below the pool's root.
    static inline Vector3 VISIBLE_POS{99999, 99999, 99999};
    static inline Vector3 VISIBLE_SCALE{1, 1, 1};    // for objects that have no template

    explicit CacheMgr(SceneManager& sceneMgr) : BaseMgr(sceneMgr, "CacheMgr") {}

    // Takes the oldest instance; null: none is there. `id` has no effect.
    SceneObject* GetGO(const std::string& path, int64_t id);
    SceneObject* GetOrLoadGO(const std::string& path, int64_t id) { return GetGO(path, id); }
    void CacheGO(const std::string& path, SceneObject* go);
    void OnNewGO(const std::string& path, const SceneObject& go);    // called before its first owner changes it
    void ClearEntityCacheByTime();
    void ClearEntityCache();
    int32_t GetCacheCount() const { return mCacheCount; }

    void OnUninit() override { ClearEntityCache(); }
    void OnBefore() override;
    void OnLoop() override;

private:
    struct Parked {
        Ref<SceneObject> object;
        double time;    // time at which it was returned
    };
    // What owners change in an instance, as its template has it.
    struct Layers {
        std::string name;    // of the object
        int32_t layer;
        std::vector<Layers> children;
    };
    struct Original {
        Layers layers;
        Vector3 scale;
        std::vector<bool> colliders;    // whether they are enabled
    };
    static Layers LayersOf(const SceneObject& object);
    static void SetLayers(SceneObject& object, const Layers& layers);

    OrderedMap<std::string, std::vector<Parked>> mEntityCacheDic;    // oldest first
    std::unordered_map<std::string, Original> mOriginals;            // by path
    int32_t mCacheCount = 0;
    int32_t mCountFrame = 0;    // frames since the last search
};

}
