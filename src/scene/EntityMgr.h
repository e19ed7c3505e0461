#pragma once
#include <algorithm>
#include <cstdint>
#include <deque>
#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

#include "base/OrderedMap.h"
#include "context/BaseMgr.h"

namespace Orvane {

class BaseEntity;
class EntityData;

// Keeps the views of the entities (BaseEntity): creates them once their data are registered, calls them in each frame,
// and removes them. In a frame one is created and one is removed; the hero and outlooks come and go at once. The hero's
// view is kept when the scene changes.
class EntityMgr : public BaseMgr {
public:
    static inline bool USE_POOL = true;    // removed views are kept and used again for entities of the same kind

    explicit EntityMgr(SceneManager& sceneMgr) : BaseMgr(sceneMgr, "EntityMgr") {}

    void OnInit() override;
    void OnUninit() override;
    void OnBefore() override { Clear(false, false); }
    void OnLoop() override;
    void OnLateLoop() override;

    bool IsExist(int64_t id) const { return mObjects.Has(id); }
    bool IsLeaving(int64_t id) const { return std::ranges::count(mJustUnregs, id) > 0; }    // it waits to be removed
    BaseEntity* GetEntity(int64_t id) const;                                                // null: it has no view
    BaseEntity* GetObjNotInScene(int64_t id) const;    // the view of an outlook; null: none
    int32_t GetCacheCount() const { return mCacheCount; }
    void PrintIds(const std::string& prefix) const;    // logs the ids of all views

    std::shared_ptr<BaseEntity> CreatEntity(int32_t etype);    // null: the kind has no view
    void CacheEntity(std::shared_ptr<BaseEntity> entity);
    void ClearEntityCache();
    bool Reg(int64_t id);
    bool Unreg(int64_t id);    // also hides it at once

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
    // Null: the kind has no view, or the scene has ended meanwhile.
    std::shared_ptr<BaseEntity> Begin(EntityData& data);
    void TriggerAddEvent(int64_t id, bool needTriggerEvent);
    void TriggerRemoveEvent(int64_t id, bool needKeepData);
    void Clear(bool includeObjsNotInScene, bool needClearHero);

    Entities mObjects;           // views in the scene
    Entities mObjsNotInScene;    // outlooks: shown in windows and therefore kept in every scene
    std::shared_ptr<BaseEntity> mHeroEntity;
    std::deque<int64_t> mJustRegs, mJustUnregs;    // ids of entities that wait to be created, and to be removed
    int64_t mClears = 0;    // counts the calls of Clear: Begin sees by it that the scene has ended meanwhile
    // Removed views, by EntityType.
    std::unordered_map<int32_t, std::deque<std::shared_ptr<BaseEntity>>> mEntityCacheDic;
    int32_t mCacheCount = 0;
};

}
