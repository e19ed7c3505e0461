#pragma once
#include <cstdint>
#include <deque>
#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

#include "base/OrderedMap.h"
#include "scene/BaseMgr.h"

namespace Orvane {

class BaseEntity;
class EntityData;

// The views of the entities: makes them when their data have been registered, calls them in each frame, and takes them
// away. One comes and one goes in a frame; the hero and the outlooks come and go at once. The hero's view stays when the
// scene changes.
class EntityMgr : public BaseMgr {
public:
    static inline bool USE_POOL = true;    // views that went wait for the next of their kind

    explicit EntityMgr(SceneManager& sceneMgr) : BaseMgr(sceneMgr, "EntityMgr") {}

    void OnInit() override;
    void OnUninit() override;
    void OnBefore() override { Clear(false, false); }
    void OnLoop() override;
    void OnLateLoop() override;

    bool IsExist(int64_t id) const { return mObjects.Has(id); }
    BaseEntity* GetEntity(int64_t id) const;           // null: there is none
    BaseEntity* GetObjNotInScene(int64_t id) const;    // an outlook
    int32_t GetCacheCount() const { return mCacheCount; }
    void PrintIds(const std::string& prefix) const;    // to the log

    std::shared_ptr<BaseEntity> CreatEntity(int32_t etype);    // null: the kind has no view
    void CacheEntity(std::shared_ptr<BaseEntity> entity);
    void ClearEntityCache();
    bool Reg(int64_t id);
    bool Unreg(int64_t id);    // hides it at once

private:
    using Entities = OrderedMap<int64_t, std::shared_ptr<BaseEntity>>;

    void OnRegEntity(int64_t id, bool atOnce);
    void OnUnregEntity(int64_t id);
    void OnRoleDeathFadeCompleted(int64_t id);

    void CancelPairs();
    void AddJustObj(int64_t id);
    void AddKeptHero(int64_t id, EntityData& data);
    void DelUnregObj(int64_t id);
    void AddObjNotInScene(int64_t id);
    bool RemoveObjNotInScene(int64_t id);
    std::shared_ptr<BaseEntity> Begin(EntityData& data);    // null: the kind has no view
    void TriggerAddEvent(int64_t id, bool needTriggerEvent);
    void TriggerRemoveEvent(int64_t id, bool needKeepData);
    void Clear(bool includeObjsNotInScene, bool needClearHero);

    Entities mObjects;           // in the scene
    Entities mObjsNotInScene;    // outlooks: for windows, so they are there in any scene
    std::shared_ptr<BaseEntity> mHeroEntity;
    std::deque<int64_t> mJustRegs, mJustUnregs;    // who waits to come and to go
    int64_t mClears = 0;                           // scenes that have ended
    std::unordered_map<int32_t, std::deque<std::shared_ptr<BaseEntity>>> mEntityCacheDic;    // by kind
    int32_t mCacheCount = 0;
};

}
