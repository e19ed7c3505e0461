#include "scene/DataMgr.h"

#include <algorithm>

#include "base/Text.h"
#include "context/EventDispatcher.h"
#include "context/GlobalContext.h"
#include "context/SceneHelper.h"
#include "context/WindowHelper.h"
#include "core/GlobalConstant.h"
#include "core/LogHelper.h"
#include "data/BaseCoreData.h"
#include "data/EntityKinds.h"
#include "data/FightKinds.h"
#include "data/HeroData.h"
#include "data/PropData.h"
#include "data/StateData.h"
#include "engine/system/Settings.h"
#include "entities/BaseEntity.h"
#include "resources/ParamConfigHelper.h"
#include "scene/SceneManager.h"

namespace Orvane {

namespace {
    std::shared_ptr<EntityData> MakeData(const std::shared_ptr<BaseCoreData>& core) {
        switch (core->etype) {
            case EntityType::PLAYER: return Make<PlayerData>(core);
            case EntityType::MONSTER: return Make<MonsterData>(core);
            case EntityType::BULLET:
            case EntityType::HERO_BULLET: return Make<BulletData>(core);
            case EntityType::DOODAD: return Make<DoodadData>(core);
            case EntityType::DROP: return Make<DropData>(core);
            case EntityType::HERO: return Make<HeroData>(core);
            case EntityType::NPC: return Make<NpcData>(core);
            case EntityType::PLANT: return Make<PlantData>(core);
            case EntityType::LOOK: return Make<LookData>(core);
            case EntityType::PET: return Make<PetData>(core);
            case EntityType::DEPUTY: return Make<DeputyData>(core);
            case EntityType::FOLLOW: return Make<FollowData>(core);
            case EntityType::OUTLOOK_FIGHT: return Make<OutlookFightData>(core);
            case EntityType::LOOT: return Make<LootData>(core);
            default: return nullptr;
        }
    }

    // Pets and followers have the same settings.
    template <class Each> void ForOwned(EntityData& data, Each&& each) {
        if (auto* pet = dynamic_cast<PetData*>(&data)) each(*pet);
        else if (auto* follower = dynamic_cast<FollowData*>(&data)) each(*follower);
    }
}

DataMgr::DataMgr(SceneManager& sceneMgr) : BaseMgr(sceneMgr, "DataMgr"), mCalcCount(GlobalConstant::MAX_CALC_FRAME) {}

template <class Call> void DataMgr::ForEvents(Call&& call) {
    call(MgrEvent::OnShowPetChange, Bind<&DataMgr::OnShowPetChange>(this));
    call(MgrEvent::OnEffectChange, Bind<&DataMgr::OnPlayerEffectChange>(this));
    call(MgrEvent::OnMaxPlayerChange, Bind<&DataMgr::OnMaxPlayerChange>(this));
    call(MgrEvent::OnShowEntityByMode, Bind<&DataMgr::OnShowEntityByMode>(this));
    for (MgrEvent id : {MgrEvent::OnEntityModeChange, MgrEvent::OnEntityPhaseChange, MgrEvent::OnEntityStoryChange})
        call(id, Bind<&DataMgr::UpdateEntityVisible>(this));
    call(MgrEvent::OnIsShowMonster, Bind<&DataMgr::OnIsShowMonster>(this));
}

void DataMgr::OnInit() {
    GlobalContext::eventDispatcher->Register(VxEventType::OnChangeAfterEnd, Bind<&DataMgr::OnChangeAfterEnd>(this));
    ForEvents([&](MgrEvent id, auto listener) { sceneMgr.AddEvent(id, listener); });
}

void DataMgr::OnUninit() {
    if (!GlobalConstant::IS_NETWORK && mHeroData) {    // stores the place where the next offline game begins
        const Vector3& pos = mHeroData->GetPosData()->GetPos();
        Settings::SetText(Setting::LAST_SCENE_POS,
                          Join({NumberText(pos.x), NumberText(pos.y), NumberText(pos.z)}, "|"));
    }
    GlobalContext::eventDispatcher->UnRegister(VxEventType::OnChangeAfterEnd, Bind<&DataMgr::OnChangeAfterEnd>(this));
    ForEvents([&](MgrEvent id, auto listener) { sceneMgr.RemoveEvent(id, listener); });
    ResetUniqueId();
    Clear();
}

// Called before a scene change: drops the data of all entities but outlooks, which belong to no scene.
void DataMgr::OnBefore() {
    auto all = mEntityDatas;
    Clear();
    for (auto& [id, data] : all)
        if (SceneManager::IsAtOnce(data->coreData->etype)) AddToScene(id, data);
}

void DataMgr::OnAfter() {
    GlobalConstant::MAX_PLAYER = ParamConfigHelper::GetInt("maxPlayer", 0);
    OnMaxPlayerChange(Settings::GetInt(Setting::PLAYER_COUNTS, GlobalConstant::INIT_PLAYER));
}

void DataMgr::Clear() {
    mCalcCount = GlobalConstant::MAX_CALC_FRAME;
    mInViewCount = 0;
    mInViewPlayerList.clear();
    mInHidePlayerList.clear();
    mRegDatas.clear();
    mEntityDatas.clear();
    mGrid.Clear();
}

EntityData* DataMgr::CreateEntityData(const std::shared_ptr<BaseCoreData>& core) {
    if (core->id() == 0) {
        core->set_id(GenEntityId());
        core->mode = EntityMode::SINGLE;
    }
    int64_t id = core->id();
    if (auto* known = mRegDatas.Find(id)) {
        auto data = *known;
        if (data->coreData->etype == core->etype) {
            data->ReplaceCoreData(core);
            return data.get();
        }
        CancelEntityData(id);    // another entity has its id now
    }
    auto data = MakeData(core);
    if (!data) {
        LogHelper::Error(Format("DataMgr:CreateEntityData can't parse entity type = {0}", core->etype));
        LogHelper::Error(Format("create data error, type = {0}", core->etype));
        return nullptr;
    }
    mRegDatas.Set(id, data);
    data->Create();
    return data.get();
}

void DataMgr::AddToScene(int64_t id, std::shared_ptr<EntityData> data) {
    auto& place = mEntityDatas[id];
    if (place) mGrid.Remove(*place->GetPosData());
    mGrid.Add(id, *data->GetPosData());
    place = std::move(data);
}

void DataMgr::RegEntityData(int64_t id) {
    auto* waiting = mRegDatas.Find(id);
    if (!waiting) return;
    auto data = *waiting;
    AddToScene(id, data);
    mRegDatas.Remove(id);
    data->isInView = data->isInView || IsInView(*data);    // what it is told now is to be seen, too
}

void DataMgr::CancelEntityData(int64_t id) {
    auto* waiting = mRegDatas.Find(id);
    if (!waiting) return;
    auto data = *waiting;
    mRegDatas.Remove(id);
    data->Destroy();
}

void DataMgr::UnregEntityData(int64_t id, bool needKeepData) {
    mRegDatas.Remove(id);
    if (IsHero(id) && !needKeepData) {
        mHeroData = nullptr;
        mHeroID = 0;
        mModeBefore = std::nullopt;
    }
    auto* known = mEntityDatas.Find(id);
    if (!known) return;
    auto data = *known;
    mEntityDatas.Remove(id);
    mGrid.Remove(*data->GetPosData());
    if (!needKeepData) data->Destroy();
}

EntityData* DataMgr::GetEntityData(int64_t id) {
    if (auto* known = mEntityDatas.Find(id)) return known->get();
    if (auto* known = mRegDatas.Find(id)) return known->get();
    return IsHero(id) ? mHeroData.get() : nullptr;
}

void DataMgr::CalcAroundList(PosData* pos, float radius) {
    if (radius == 0) radius = GlobalConstant::ENTITY_OUTTER_DIS;
    mGrid.ForAround(pos->GetPos(), radius, [&](int64_t id, PosData& other, float distance) {
        other.toHeroDis = distance;
        pos->AddAround(id);
    });
}

bool DataMgr::IsObjectVisible(int64_t id, bool checkHide) {
    EntityData* data = GetEntityData(id);
    return data && !(checkHide && data->isInHide()) && IsObjectVisible(data);
}

bool DataMgr::IsObjectVisible(EntityData* data) {
    if (!data) return false;
    if (IsHero(data->id())) return data->IsVisibleFlag();
    if (data->stateData->state() == EntityState::DisAppear) return false;
    EntityMode mode = data->GetMode();
    if (mode != mEntityShowMode && mode != EntityMode::NONE && mEntityShowMode != EntityMode::NONE) return false;
    if (data->IsHideState() && !SceneHelper::IsHeroTeamMember(data->id()) && !SceneHelper::IsHeroPet(data->id(), data))
        return false;
    if (!data->AsFight()) return true;
    if (data->IsSoulState()) return false;
    PlayerData* player = mode == EntityMode::MULT ? data->AsPlayer() : nullptr;
    return !player || (player->phaseData->GetIntValue() != 1 && player->storyData->GetIntValue() != 1);
}

// What is in view. Calculated in each frame.

BaseEntity* DataMgr::GetEntity(int64_t id) const { return sceneMgr.GetObjectById<BaseEntity>(id); }

template <class Each> void DataMgr::ForEach(Each&& each) {    // `each` may add and remove entities
    for (size_t i = 0; i < mEntityDatas.size(); ++i) {
        auto data = mEntityDatas.At(i).second;
        each(*data);
    }
}

void DataMgr::OnLoop() {
    WindowHelper::ResetScreen();
    if (!mHeroData) return;
    mInHidePlayerList.clear();
    mInViewCount = 0;
    ForEach([&](EntityData& data) {
        try {
            UpdateInView(data);
        } catch (const std::exception& error) {
            LogHelper::Error(Format("DataMgr OnLoop() error = {0} (entity {1}) StackTrace = {2}", error.what(),
                                    data.id(), LogHelper::GetStackTrace()));
        }
    });
    CalcPlayerInView();
}

bool DataMgr::IsInView(EntityData& data) {
    return WindowHelper::IsInScreen(data.GetPosData()->GetPos()) && IsObjectVisible(&data);
}

void DataMgr::UpdateInView(EntityData& data) {
    data.isInView = IsInView(data);
    bool isMate = false;
    switch (data.coreData->etype) {
        case EntityType::PLAYER:
            isMate = mHeroData && mHeroData->IsTeamMember(&data);
            if (data.isInView && data.isInHide())
                mInHidePlayerList.push_back(std::static_pointer_cast<EntityData>(data.shared_from_this()));
            break;
        case EntityType::PET:
        case EntityType::FOLLOW:
            ForOwned(data, [&](auto& owned) { owned.set_isAirWarShow(sceneMgr.isShowFollow()); });
            break;
        case EntityType::BULLET: break;
        default:
            if (data.isInHide() && IsObjectVisible(&data)) data.set_isInHide(false);
    }
    BaseEntity* entity = GetEntity(data.id());
    if (!entity) return;
    entity->ShutDownShadow(!sceneMgr.isShowShadow());
    if (data.isInView) ++mInViewCount;
    // Listeners of entities out of view hear of changes only once the entity comes into view. Those of the hero hear of
    // them at once, also while the camera looks elsewhere.
    bool isAwake = data.isInView || isMate || IsHero(data.id()) || data.IsHideState() || data.IsSoulState() ||
                   data.IsSingleMode();
    data.GetPosData()->set_aysnState(isAwake);
    if (isAwake) data.Loop();
}

// Players that are shown stay so while they are in view. Free places go to the nearest of the hidden ones.
void DataMgr::CalcPlayerInView() {
    if (++mCalcCount < GlobalConstant::MAX_CALC_FRAME) return;
    mCalcCount = 0;
    KeepPlayersInView();
    auto places = size_t(std::max(mMaxPlayer - int32_t(mInViewPlayerList.size()), 0));
    auto waiting = std::exchange(mInHidePlayerList, {});
    if (places < waiting.size() && mHeroData) {
        for (auto& data : waiting)
            data->GetPosData()->toHeroDis = Distance(data->GetPosData()->GetPos(), mHeroData->GetPosData()->GetPos());
        std::ranges::sort(waiting, {}, [](auto& data) { return data->GetPosData()->toHeroDis; });
    }
    waiting.resize(std::min(places, waiting.size()));
    for (auto& data : waiting) mInViewPlayerList.push_back(data->id());
    for (auto& data : waiting) data->set_isInHide(false);
    waiting.clear();
    mInHidePlayerList.swap(waiting);    // gives the list its memory back
}

void DataMgr::KeepPlayersInView() {
    std::vector<std::shared_ptr<EntityData>> hidden;
    int32_t kept = 0;
    std::erase_if(mInViewPlayerList, [&](int64_t id) {
        EntityData* data = GetEntityData(id);
        if (data && data->isInView && !data->isInHide() && kept < mMaxPlayer) return ++kept, false;
        if (data) hidden.push_back(std::static_pointer_cast<EntityData>(data->shared_from_this()));
        return true;
    });
    for (auto& data : hidden) data->set_isInHide(true);
}

// Settings of what is shown.

void DataMgr::UpdateEntityVisible(int64_t id) {
    if (BaseEntity* entity = GetEntity(id)) entity->UpdateVisible(true, false);
}

void DataMgr::UpdateEntityTypeVisible(int32_t etype, bool visible) {
    ForEach([&](EntityData& data) {
        BaseEntity* entity = data.coreData->etype == etype ? GetEntity(data.id()) : nullptr;
        if (entity) entity->UpdateVisible(visible, false);
    });
}

void DataMgr::UpdateShadowVisible(bool visible) {
    ForEach([&](EntityData& data) {
        if (BaseEntity* entity = GetEntity(data.id())) entity->ShutDownShadow(!visible);
    });
}

void DataMgr::OnShowPetChange(int64_t isShown) {
    ForEach([&](EntityData& data) { ForOwned(data, [&](auto& owned) { owned.set_isCanShow(isShown == 1); }); });
}

void DataMgr::OnPlayerEffectChange(int64_t isShown) {
    ForEach([&](EntityData& data) {
        int32_t etype = data.coreData->etype;
        if (etype == EntityType::PET || etype == EntityType::PLAYER) data.set_isShowEffect(isShown == 1);
    });
}

void DataMgr::OnMaxPlayerChange(int64_t count) {
    mMaxPlayer = int32_t(std::min<int64_t>(count, GlobalConstant::MAX_PLAYER));
}

void DataMgr::OnShowEntityByMode(int64_t mode) {
    mEntityShowMode = EntityMode(mode);
    ForEach([&](EntityData& data) { UpdateEntityVisible(data.id()); });
}

void DataMgr::OnIsShowMonster(int64_t isShown) {
    if (!sceneMgr.GetPhaseMode()) UpdateEntityTypeVisible(EntityType::MONSTER, isShown == 1);
}

}
