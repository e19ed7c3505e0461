#include "scene/EntityMgr.h"

#include <algorithm>

#include "base/Text.h"
#include "context/EventDispatcher.h"
#include "context/GlobalContext.h"
#include "context/SceneHelper.h"
#include "core/LogHelper.h"
#include "data/BaseCoreData.h"
#include "data/EntityData.h"
#include "data/EntityTables.h"
#include "engine/objects/Fetch.h"
#include "entities/BaseEntity.h"
#include "entities/EntityUtil.h"
#include "scene/DataMgr.h"
#include "scene/EntityFactory.h"
#include "scene/SceneManager.h"

namespace Orvane {

namespace {
    // Calls `step` and logs what it throws, so that the next entity is called. False if it has thrown.
    template <class Step> bool Try(Step&& step) {
        try {
            step();
            return true;
        } catch (...) { LogHelper::Exception(std::current_exception()); }
        return false;
    }

    void CallEach(OrderedMap<int64_t, std::shared_ptr<BaseEntity>>& entities, void (BaseEntity::*step)()) {
        for (size_t i = 0; i < entities.size(); ++i) {    // entities may be added and removed meanwhile
            BaseEntity& entity = *entities.At(i).second;
            if (i + 2 * FETCH_AHEAD < entities.size()) Fetch(entities.At(i + 2 * FETCH_AHEAD).second.get());
            if (i + FETCH_AHEAD < entities.size()) entities.At(i + FETCH_AHEAD).second->FetchParts();
            Try([&] { (entity.*step)(); });
        }
    }
    bool End(BaseEntity& entity) {    // false: the view has failed and mustn't be used again
        return Try([&] { entity.Uninit(); });
    }
}

void EntityMgr::OnInit() {
    sceneMgr.AddEvent(MgrEvent::OnRegEntity, Bind<&EntityMgr::OnRegEntity>(this));
    sceneMgr.AddEvent(MgrEvent::OnUnregEntity, Bind<&EntityMgr::OnUnregEntity>(this));
    sceneMgr.AddEvent(MgrEvent::OnRoleDeathFadeCompleted, Bind<&EntityMgr::OnRoleDeathFadeCompleted>(this));
}

void EntityMgr::OnUninit() {
    sceneMgr.RemoveEvent(MgrEvent::OnRegEntity, Bind<&EntityMgr::OnRegEntity>(this));
    sceneMgr.RemoveEvent(MgrEvent::OnUnregEntity, Bind<&EntityMgr::OnUnregEntity>(this));
    sceneMgr.RemoveEvent(MgrEvent::OnRoleDeathFadeCompleted, Bind<&EntityMgr::OnRoleDeathFadeCompleted>(this));
    Clear(true, true);
    EntityTables::ClearAll();
    EntityUtil::ClearAll();
}

// Look-ups.

BaseEntity* EntityMgr::GetEntity(int64_t id) const {
    auto* known = mObjects.Find(id);
    return known ? known->get() : GetObjNotInScene(id);
}

BaseEntity* EntityMgr::GetObjNotInScene(int64_t id) const {
    auto* known = mObjsNotInScene.Find(id);
    return known ? known->get() : nullptr;
}

void EntityMgr::PrintIds(const std::string& prefix) const {
    if (mObjects.empty()) return;
    std::string text = prefix;
    for (auto& [id, entity] : mObjects) text += std::to_string(id) + " ";
    LogHelper::Info(text);
}

// Views that are used again.

std::shared_ptr<BaseEntity> EntityMgr::CreatEntity(int32_t etype) {
    auto pooled = mEntityCacheDic.find(etype);
    if (!USE_POOL || pooled == mEntityCacheDic.end() || pooled->second.empty()) return EntityFactory::Create(etype);
    auto entity = std::move(pooled->second.front());
    pooled->second.pop_front();
    --mCacheCount;
    return entity;
}

void EntityMgr::CacheEntity(std::shared_ptr<BaseEntity> entity) {
    if (!entity || !USE_POOL) return;
    mEntityCacheDic[entity->entityType()].push_back(std::move(entity));
    ++mCacheCount;
}

void EntityMgr::ClearEntityCache() {
    mEntityCacheDic.clear();
    mCacheCount = 0;
}

// Requests to create and remove.

void EntityMgr::OnRegEntity(int64_t id, bool atOnce) {
    if (atOnce) AddObjNotInScene(id);
    else if (SceneHelper::IsHero(id)) AddJustObj(id);
    else Reg(id);
}

void EntityMgr::OnUnregEntity(int64_t id) {
    if (!RemoveObjNotInScene(id)) Unreg(id);
    GlobalContext::eventDispatcher->Execute(VxEventType::OnEntityObjRemove, id, "");
}

// The last request for an id counts, however often it was registered and removed before.

bool EntityMgr::Reg(int64_t id) {
    if (!mObjects.Has(id)) std::erase(mJustUnregs, id);
    if (!std::ranges::count(mJustRegs, id)) mJustRegs.push_back(id);
    return true;
}

bool EntityMgr::Unreg(int64_t id) {
    if (!std::ranges::count(mJustUnregs, id)) mJustUnregs.push_back(id);
    if (auto* known = mObjects.Find(id)) {
        std::erase(mJustRegs, id);
        auto entity = *known;
        entity->UpdateVisible(false, false);
    }
    return true;
}

void EntityMgr::OnRoleDeathFadeCompleted(int64_t id) {
    EntityData* data = SceneHelper::GetEntityData(id);
    if (data && data->GetMode() == EntityMode::SINGLE) sceneMgr.RemoveEntity(id);
}

// Every frame.

void EntityMgr::OnLoop() {
    try {
        CancelPairs();
        bool isRemoving = !mJustUnregs.empty();
        auto take = [](std::deque<int64_t>& ids) {
            int64_t id = ids.front();
            ids.pop_front();
            return id;
        };
        if (!mJustRegs.empty()) AddJustObj(take(mJustRegs));
        if (isRemoving && !mJustUnregs.empty()) DelUnregObj(take(mJustUnregs));
    } catch (const std::exception& error) {
        LogHelper::Error(Format("EntityMgr OnLoop() error = {0} mJustRegs = {1} mJustUnregs = {2}", error.what(),
                                mJustRegs.size(), mJustUnregs.size()));
    }
    CallEach(mObjects, &BaseEntity::Loop);
    CallEach(mObjsNotInScene, &BaseEntity::Loop);
}

void EntityMgr::OnLateLoop() { CallEach(mObjects, &BaseEntity::LateLoop); }

// An entity that is removed before its view was created gets none. Its data are removed, too, unless it was added
// again.
void EntityMgr::CancelPairs() {
    for (size_t i = 0; i < mJustRegs.size() && !mJustUnregs.empty();) {
        int64_t id = mJustRegs[i];
        auto removal = std::ranges::find(mJustUnregs, id);
        if (removal == mJustUnregs.end()) {
            ++i;
            continue;
        }
        mJustUnregs.erase(removal);
        mJustRegs.erase(mJustRegs.begin() + int64_t(i));
        if (std::ranges::find(mJustRegs, id) == mJustRegs.end()) sceneMgr.mDataMgr->CancelEntityData(id);
        if (auto* known = mObjects.Find(id)) {    // it stays: shows what Unreg has hidden
            auto entity = *known;
            entity->UpdateVisible(true, false);
        }
    }
}

// A view that throws isn't used again, and its data are removed. Listeners may end the scene meanwhile: then the new
// view ends, too.
std::shared_ptr<BaseEntity> EntityMgr::Begin(EntityData& data) {
    auto entity = CreatEntity(data.coreData->etype);
    if (!entity) return nullptr;
    int64_t id = data.id(), scene = mClears;
    try {
        entity->set_id(id);
        entity->InitData(std::static_pointer_cast<EntityData>(data.shared_from_this()));
        entity->Init();
    } catch (...) {
        auto error = std::current_exception();
        End(*entity);
        if (scene == mClears) sceneMgr.UnregEntityData(id, false);
        std::rethrow_exception(error);
    }
    if (scene == mClears) return entity;
    End(*entity);
    return nullptr;
}

void EntityMgr::AddJustObj(int64_t id) {
    if (mObjects.Has(id)) return LogHelper::Warning(Format("repeat add id: {0}", id));
    EntityData* data = SceneHelper::GetEntityData(id);
    if (!data) return;
    bool isHero = SceneHelper::IsHero(id);
    if (isHero && mHeroEntity) return AddKeptHero(id, *data);
    auto entity = Begin(*data);
    if (!entity) return;
    if (isHero) mHeroEntity = entity;
    mObjects.Set(id, entity);
    TriggerAddEvent(id, !isHero);
}

void EntityMgr::AddKeptHero(int64_t id, EntityData& data) {
    auto hero = mHeroEntity;
    int64_t scene = mClears;
    hero->set_id(id);
    hero->set_position(data.GetPosData()->GetPos());
    hero->FaceToDirection(SceneHelper::GetSceneInitFaceDirection());
    data.UpdatePropData();
    hero->UpdateComponentId();
    hero->ResetLocalData();
    if (scene != mClears) return;
    mObjects.Set(id, hero);
    TriggerAddEvent(id, false);
    hero->UpdateVisible(true, false);    // it is hidden if it was removed from the last scene
    if (data.IsSoulState()) data.effect->Trigger({int32_t(SpecialEffect::Fade), id, id, true});    // translucent
    hero->UpdateFollowList();    // the hero's followers were removed with that scene
}

void EntityMgr::DelUnregObj(int64_t id) {
    auto* known = mObjects.Find(id);
    if (!known) {    // an outlook whose removal was requested during its creation
        RemoveObjNotInScene(id);
        return;
    }
    auto entity = *known;
    bool isHero = SceneHelper::IsHero(id);
    mObjects.Remove(id);
    bool isReusable = !isHero && End(*entity);
    TriggerRemoveEvent(id, isHero);
    if (isReusable) CacheEntity(entity);
}

void EntityMgr::AddObjNotInScene(int64_t id) {
    if (mObjsNotInScene.Has(id)) return LogHelper::Warning(Format("repeat add id not in scene: {0}", id));
    EntityData* data = SceneHelper::GetEntityData(id);
    auto entity = data ? Begin(*data) : nullptr;
    if (!entity) return;
    mObjsNotInScene.Set(id, entity);
    TriggerAddEvent(id, entity->entityType() == EntityType::OUTLOOK_FIGHT);
}

bool EntityMgr::RemoveObjNotInScene(int64_t id) {
    auto* known = mObjsNotInScene.Find(id);
    if (!known) return false;
    auto entity = *known;
    mObjsNotInScene.Remove(id);
    sceneMgr.UnregEntityData(id, false);
    if (End(*entity)) CacheEntity(entity);
    return true;
}

void EntityMgr::TriggerAddEvent(int64_t id, bool needTriggerEvent) {
    sceneMgr.RegEntityData(id);
    if (needTriggerEvent) sceneMgr.SendEvent(MgrEvent::OnDataBind, id);
}

void EntityMgr::TriggerRemoveEvent(int64_t id, bool needKeepData) {
    sceneMgr.SendEvent(MgrEvent::OnDataUnBind, id);
    sceneMgr.UnregEntityData(id, needKeepData);
    sceneMgr.SendEvent(MgrEvent::OnRoleRemove, id);
    sceneMgr.SendEvent(MgrEvent::OnRoleClear, id);
}

void EntityMgr::Clear(bool includeObjsNotInScene, bool needClearHero) {
    ++mClears;
    mJustRegs.clear();
    Entities gone = std::exchange(mObjects, {});
    // Between two scenes the hero is in no list.
    if (needClearHero && mHeroEntity) gone.Set(mHeroEntity->id(), mHeroEntity);
    for (auto& [id, entity] : gone) {
        bool isKept = entity == mHeroEntity && !needClearHero;
        if (isKept) {
            Try([&] { entity->ResetLocalData(); });
            // Its followers are entities of their own and end in this loop.
            if (entity->data()) entity->data()->createHandler->ClearFollowList();
        } else {
            if (entity == mHeroEntity) mHeroEntity = nullptr;
            End(*entity);
        }
        Try([&] { TriggerRemoveEvent(id, isKept); });
    }
    if (includeObjsNotInScene) {
        for (auto& [id, entity] : std::exchange(mObjsNotInScene, {})) {
            sceneMgr.UnregEntityData(id, false);
            End(*entity);
        }
    }
    mJustUnregs.clear();    // removals that the entities removed here have asked for
    // Their look may have been built anew while they ended, which has made followers.
    for (int64_t id : std::exchange(mJustRegs, {})) sceneMgr.mDataMgr->CancelEntityData(id);
    ClearEntityCache();
}

}
