#pragma once
#include <string>
#include <vector>

#include "base/Delegate.h"
#include "context/BaseMgr.h"
#include "engine/objects/SceneObject.h"

namespace Orvane {

// Passes finished and failed loads to the entities that asked for them, and loads models for callers, a few in each
// frame.
class ResourceMgr : public BaseMgr {
public:
    using OnLoaded = Delegate<void(SceneObject* object, bool isSuccess)>;

    explicit ResourceMgr(SceneManager& sceneMgr) : BaseMgr(sceneMgr, "ResourceMgr") {}
    void OnInit() override;
    void OnUninit() override;
    void OnLoop() override;

    // `notifyData` is the id of an entity: its requests are dropped when it is removed. `isNeedCache`: an instance from
    // the cache may be used.
    void PutEntityGameObjectLoadDataTask(std::string path, bool isSync, OnLoaded callback, int64_t notifyData,
                                         bool isNeedCache);

private:
    struct EntityGameObjectLoadData {
        std::string path;
        bool isSync;
        OnLoaded finishedCallback;
        int64_t notifyData;
        bool isNeedCache;
        bool isMainPlayer;    // for the hero: loaded first while the frame rate is low
    };
    void OnResourceLoaded(int64_t id, std::string path);
    void OnResourceLoadedError(int64_t id, std::string path);
    void RemoveEntityGameObjectTask(int64_t id, std::string path);
    void Load(const EntityGameObjectLoadData& request);

    std::vector<EntityGameObjectLoadData> mEntityGameObjectPathList;    // oldest first
    // Frames in a row with a low frame rate. In the first 10 only models of the hero are loaded.
    int32_t mCountFrame = 0;
};

}
