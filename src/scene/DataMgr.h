#pragma once
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "base/OrderedMap.h"
#include "base/Value.h"
#include "data/EntityDefine.h"
#include "scene/AroundGrid.h"
#include "scene/BaseMgr.h"
#include "scene/SceneData.h"

namespace Orvane {

class BaseCoreData;
class BaseEntity;
class EntityData;
class HeroData;
class PosData;

// The data of all entities: of those who wait for their view, and of those who are in the scene. It says who is in view,
// and how many other players are shown. The hero and his level: DataMgrHero.cpp.
class DataMgr : public BaseMgr {
public:
    explicit DataMgr(SceneManager& sceneMgr);

    void OnInit() override;
    void OnUninit() override;
    void OnBefore() override;
    void OnAfter() override;
    void OnLoop() override;
    void Clear();    // the hero stays

    // Null, and logged, for a kind that doesn't exist. A record without an id becomes an entity of the client's own.
    EntityData* CreateEntityData(const std::shared_ptr<BaseCoreData>& core);
    void RegEntityData(int64_t id);       // its view is there: it is in the scene now
    void CancelEntityData(int64_t id);    // its view never comes
    void UnregEntityData(int64_t id, bool needKeepData);
    EntityData* GetEntityData(int64_t id);    // null when there is none
    void CalcAroundList(PosData* pos, float radius);
    int64_t GenEntityId() { return ++mUniqueId; }
    void ResetUniqueId() { mUniqueId = LAST_SERVER_ID; }
    int32_t GetEntityCount() const { return int32_t(mEntityDatas.size()); }
    int32_t GetInViewCount() const { return mInViewCount; }
    int32_t GetInViewPlayerCount() const { return int32_t(mInViewPlayerList.size()); }

    // What is seen.
    bool IsObjectVisible(int64_t id, bool checkHide);    // `checkHide`: also whether the limit of players lets it
    bool IsObjectVisible(EntityData* data);
    void UpdateEntityVisible(int64_t id);
    void UpdateEntityTypeVisible(int32_t etype, bool visible);
    void UpdateShadowVisible(bool visible);

    // The level.
    const SceneData& sceneData() const { return mSceneData; }
    int32_t CheckSceneData(int32_t levelId) const;    // 0: one can go there; -1: one is there; -2: it lacks a row
    bool UpdateLevelData(int32_t levelId, int64_t dungeonId);    // false: unknown, or the same as before

    // The hero.
    void CreateHero();
    void CreateMultiHero();
    void CreateSingleHero(int32_t profId, const std::string& name);    // without a server; 0 and "": the login's
    void JoystickControl(const Vector3& dir);
    void UpdateFightProps(const ValueMap& values, int64_t entityId);    // 0: the hero's
    void UpdateHeroExtraProp(const ValueMap& values);
    bool IsHero(int64_t id) const { return id == mHeroID; }
    HeroData* heroData() const { return mHeroData.get(); }

    OrderedMap<int64_t, std::shared_ptr<EntityData>> mRegDatas, mEntityDatas;
    std::shared_ptr<HeroData> mHeroData;
    int64_t mHeroID = 0;
    EntityMode mEntityShowMode = EntityMode::NONE;    // whose entities are shown; NONE: all

private:
    BaseEntity* GetEntity(int64_t id) const;    // null: it has no view yet
    template <class Each> void ForEach(Each&& each);
    template <class Call> void ForEvents(Call&& call);

    void UpdateInView(EntityData& data);
    bool IsInView(EntityData& data);
    void CalcPlayerInView();
    void KeepPlayersInView();

    void TakeHero();
    void OnChangeAfterEnd(ValueList args);
    void OnEnterScene();
    void OnShowPetChange(int64_t isShown);
    void OnPlayerEffectChange(int64_t isShown);
    void OnMaxPlayerChange(int64_t count);
    void OnShowEntityByMode(int64_t mode);
    void OnIsShowMonster(int64_t isShown);

    void AddToScene(int64_t id, std::shared_ptr<EntityData> data);
    AroundGrid mGrid;    // of mEntityDatas

    SceneData mSceneData;
    std::optional<EntityMode> mModeBefore;    // of the hero, while a single-player level has changed it
    static constexpr int64_t LAST_SERVER_ID = INT32_MAX;
    int64_t mUniqueId = LAST_SERVER_ID;    // the last that was given out

    int32_t mInViewCount = 0;
    int32_t mMaxPlayer = 0;                                        // other players that are shown at most
    int32_t mCalcCount;                                            // loops since they were counted
    std::vector<int64_t> mInViewPlayerList;                        // those that are shown, as they came
    std::vector<std::shared_ptr<EntityData>> mInHidePlayerList;    // those in view for whom there was no room
};

}
