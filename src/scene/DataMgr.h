#pragma once
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "base/OrderedMap.h"
#include "base/Value.h"
#include "context/BaseMgr.h"
#include "data/AroundGrid.h"
#include "data/EntityDefine.h"
#include "scene/SceneData.h"

namespace Orvane {

class BaseCoreData;
class BaseEntity;
class EntityData;
class HeroData;
class PosData;

// The data of all entities: registered ones, whose view doesn't exist yet, and those in the scene. It decides which
// entities are in view and which other players are shown. DataMgrHero.cpp has the hero and the level.
class DataMgr : public BaseMgr {
public:
    explicit DataMgr(SceneManager& sceneMgr);

    void OnInit() override;
    void OnUninit() override;
    void OnBefore() override;
    void OnAfter() override;
    void OnLoop() override;
    void Clear();    // removes all data but the hero's

    // Null for an unknown kind, which is logged. A record without an id gets an id of the client's own.
    EntityData* CreateEntityData(const std::shared_ptr<BaseCoreData>& core);
    void RegEntityData(int64_t id);       // called when the entity's view exists: it is in the scene now
    void CancelEntityData(int64_t id);    // called when the entity will get no view
    void UnregEntityData(int64_t id, bool needKeepData);
    EntityData* GetEntityData(int64_t id);    // null: no such entity
    void CalcAroundList(PosData* pos, float radius);
    int64_t GenEntityId() { return ++mUniqueId; }
    void ResetUniqueId() { mUniqueId = LAST_SERVER_ID; }
    int32_t GetEntityCount() const { return int32_t(mEntityDatas.size()); }
    int32_t GetInViewCount() const { return mInViewCount; }
    int32_t GetInViewPlayerCount() const { return int32_t(mInViewPlayerList.size()); }

    // What is shown.
    // `checkHide`: false also for players that are hidden because too many are in view.
    bool IsObjectVisible(int64_t id, bool checkHide);
    bool IsObjectVisible(EntityData* data);
    void UpdateEntityVisible(int64_t id);
    void UpdateEntityTypeVisible(int32_t etype, bool visible);
    void UpdateShadowVisible(bool visible);

    // The level.
    const SceneData& sceneData() const { return mSceneData; }
    // 0: the hero can go there; -1: it is there already; -2: the level has no row.
    int32_t CheckSceneData(int32_t levelId) const;
    bool UpdateLevelData(int32_t levelId, int64_t dungeonId);    // false: unknown, or the same as before

    // The hero.
    void CreateHero();
    void CreateMultiHero();
    // For a game without a server; 0 and "": profession and name of the login.
    void CreateSingleHero(int32_t profId, const std::string& name);
    void JoystickControl(const Vector3& dir);
    void UpdateFightProps(const ValueMap& values, int64_t entityId);    // entityId 0: for the hero
    void UpdateHeroExtraProp(const ValueMap& values);
    bool IsHero(int64_t id) const { return id != 0 && id == mHeroID; }
    HeroData* heroData() const { return mHeroData.get(); }

    OrderedMap<int64_t, std::shared_ptr<EntityData>> mRegDatas, mEntityDatas;
    std::shared_ptr<HeroData> mHeroData;
    int64_t mHeroID = 0;
    EntityMode mEntityShowMode = EntityMode::NONE;    // only entities of this mode are shown; NONE: all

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
    AroundGrid mGrid;    // the positions of mEntityDatas

    SceneData mSceneData;
    std::optional<EntityMode> mModeBefore;    // the hero's own mode, while a single-player level has changed it
    static constexpr int64_t LAST_SERVER_ID = INT32_MAX;
    int64_t mUniqueId = LAST_SERVER_ID;    // the last id that was given

    int32_t mInViewCount = 0;
    int32_t mMaxPlayer = 0;                    // most other players that are shown
    int32_t mCalcCount;                        // frames since CalcPlayerInView has counted the players
    std::vector<int64_t> mInViewPlayerList;    // players that are shown, in the order in which they came into view
    // Players in view that are hidden because too many are shown.
    std::vector<std::shared_ptr<EntityData>> mInHidePlayerList;
};

}
