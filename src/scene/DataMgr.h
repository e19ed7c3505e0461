#pragma once
#include <cstdint>
#include <memory>

#include "base/OrderedMap.h"
#include "data/EntityDefine.h"
#include "scene/BaseMgr.h"
#include "scene/SceneData.h"

namespace Orvane {

class BaseCoreData;
class EntityData;
class HeroData;
class PosData;

// The data of all entities: of those who wait for their view, and of those who are in the scene.
class DataMgr : public BaseMgr {
public:
    explicit DataMgr(SceneManager& sceneMgr) : BaseMgr(sceneMgr, "DataMgr") {}

    // Null, and logged, for a kind that doesn't exist. A record without an id becomes an entity of the client's own.
    EntityData* CreateEntityData(const std::shared_ptr<BaseCoreData>& core);
    void RegEntityData(int64_t id);    // its view is there: it is in the scene now
    void UnregEntityData(int64_t id, bool needKeepData);
    EntityData* GetEntityData(int64_t id);    // null when there is none
    void CalcAroundList(PosData* pos, float radius);
    bool IsObjectVisible(int64_t id, bool checkHide);    // `checkHide`: also whether the limit of players lets it
    bool IsObjectVisible(EntityData* data);
    void Clear();    // the hero stays

    // The level.
    const SceneData& sceneData() const { return mSceneData; }
    int32_t CheckSceneData(int32_t levelId) const;    // 0: one can go there; -1: one is there; -2: it lacks a row
    bool UpdateLevelData(int32_t levelId, int64_t dungeonId);    // false: unknown, or the same as before

    int64_t GenEntityId() { return ++mUniqueId; }
    void ResetUniqueId() { mUniqueId = LAST_SERVER_ID; }
    bool IsHero(int64_t id) const { return id == mHeroID; }
    HeroData* heroData() const { return mHeroData.get(); }

    OrderedMap<int64_t, std::shared_ptr<EntityData>> mRegDatas, mEntityDatas;
    std::shared_ptr<HeroData> mHeroData;
    int64_t mHeroID = 0;
    EntityMode mEntityShowMode = EntityMode::NONE;    // whose entities are shown; NONE: all

private:
    SceneData mSceneData;
    static constexpr int64_t LAST_SERVER_ID = INT32_MAX;
    int64_t mUniqueId = LAST_SERVER_ID;    // the last that was given out
};

}
