#pragma once
#include <string>
#include <vector>

#include "base/Delegate.h"
#include "engine/SceneObject.h"
#include "scene/BaseMgr.h"

namespace Orvane {

// Tells entities what has been loaded for them and what can't be had, and loads models that were asked for, a few a frame.
class ResourceMgr : public BaseMgr {
public:
    using OnLoaded = Delegate<void(SceneObject* object, bool isSuccess)>;

    explicit ResourceMgr(SceneManager& sceneMgr) : BaseMgr(sceneMgr, "ResourceMgr") {}
    void OnInit() override;
    void OnUninit() override;
    void OnLoop() override;

    // `notifyData` is the entity's id: when it goes, its requests go. `isNeedCache`: a parked object will do.
    void PutEntityGameObjectLoadDataTask(std::string path, bool isSync, OnLoaded callback, int64_t notifyData,
                                         bool isNeedCache);

private:
    struct EntityGameObjectLoadData {
        std::string path;
        bool isSync;
        OnLoaded finishedCallback;
        int64_t notifyData;
        bool isNeedCache;
        bool isMainPlayer;    // of the hero, who comes first while the device is overburdened
    };
    void OnResourceLoaded(int64_t id, std::string path);
    void OnResourceLoadedError(int64_t id, std::string path);
    void RemoveEntityGameObjectTask(int64_t id, std::string path);
    void Load(const EntityGameObjectLoadData& request);

    std::vector<EntityGameObjectLoadData> mEntityGameObjectPathList;    // oldest first
    int32_t mCountFrame = 0;                                            // frames of the low-performance state
};

}
