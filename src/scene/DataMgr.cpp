#include "scene/DataMgr.h"

#include "base/Text.h"
#include "context/GlobalContext.h"
#include "core/GlobalConstant.h"
#include "core/LogHelper.h"
#include "data/BaseCoreData.h"
#include "data/EntityKinds.h"
#include "data/FightKinds.h"
#include "data/HeroData.h"
#include "data/PropData.h"
#include "data/StateData.h"
#include "resources/ConfigHelper.h"
#include "scene/SceneHelper.h"
#include "script/LuaManager.h"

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
}

EntityData* DataMgr::CreateEntityData(const std::shared_ptr<BaseCoreData>& core) {
    if (core->id() == 0) {
        core->set_id(GenEntityId());
        core->mode = EntityMode::SINGLE;
    }
    int64_t id = core->id();
    if (auto* known = mRegDatas.Find(id)) {
        auto data = *known;
        data->ReplaceCoreData(core);
        return data.get();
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

void DataMgr::RegEntityData(int64_t id) {
    auto* waiting = mRegDatas.Find(id);
    if (!waiting) return;
    mEntityDatas.Set(id, *waiting);
    mRegDatas.Remove(id);
}

void DataMgr::UnregEntityData(int64_t id, bool needKeepData) {
    mRegDatas.Remove(id);
    if (IsHero(id) && !needKeepData) {
        mHeroData = nullptr;
        mHeroID = 0;
    }
    auto* known = mEntityDatas.Find(id);
    if (!known) return;
    auto data = *known;
    mEntityDatas.Remove(id);
    if (!needKeepData) data->Destroy();
}

EntityData* DataMgr::GetEntityData(int64_t id) {
    if (auto* known = mEntityDatas.Find(id)) return known->get();
    if (auto* known = mRegDatas.Find(id)) return known->get();
    return IsHero(id) ? mHeroData.get() : nullptr;
}

void DataMgr::CalcAroundList(PosData* pos, float radius) {
    if (radius == 0) radius = GlobalConstant::ENTITY_OUTTER_DIS;
    for (auto& [id, data] : mEntityDatas) {
        PosData* other = data->GetPosData();
        float distance = Distance(pos->GetPos(), other->GetPos());
        if (distance > radius) continue;
        other->toHeroDis = distance;
        pos->AddAround(id);
    }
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

void DataMgr::Clear() {
    mRegDatas.clear();
    mEntityDatas.clear();
}

namespace {
    // The table that has the row of a level; null outside both.
    const char* TableOf(int32_t levelId) {
        return levelId >= 1000 && levelId <= 4999 ? "world" : levelId >= 5000 && levelId <= 99998 ? "level" : nullptr;
    }
}

int32_t DataMgr::CheckSceneData(int32_t levelId) const {
    if (levelId == mSceneData.levelId) return -1;
    const char* table = TableOf(levelId);
    if (!table) return 0;
    FlxMap map = ConfigHelper::GetFlxConfig(table, levelId);
    return map.length() > 0 && ConfigHelper::GetFlxConfig("scene", map["sceneId"].AsInt()).length() > 0 ? 0 : -2;
}

bool DataMgr::UpdateLevelData(int32_t levelId, int64_t dungeonId) {
    if (levelId != mSceneData.levelId) {
        SceneData next;
        next.soundId = -1;
        int32_t sceneId = -1;
        if (const char* table = TableOf(levelId)) {
            next.mapConfig = ConfigHelper::GetFlxConfig(table, levelId);
            if (next.mapConfig.length() == 0) return false;
            sceneId = next.mapConfig["sceneId"].AsInt();
            next.soundId = next.mapConfig["soundId"].AsInt();
            next.singleScene = next.mapConfig["singleScene"].AsBool();
            FlxVector buffs = next.mapConfig["addBuff"].AsVector();
            for (int32_t i = 0; i < buffs.length(); ++i) next.addBuff.push_back(buffs[i].AsInt());
        }
        next.sceneConfig = ConfigHelper::GetFlxConfig("scene", sceneId);
        if (next.sceneConfig.length() == 0) return false;
        next.levelId = levelId;
        next.sceneName = next.sceneConfig["sceneName"].AsString();
        next.levelName = next.mapConfig["mapName"].AsString();
        mSceneData = std::move(next);
    } else if (dungeonId == mSceneData.dungeonId) {
        return false;
    }
    mSceneData.dungeonId = dungeonId;
    if (GlobalContext::luaManager)
        GlobalContext::luaManager->DoData(int32_t(VxDataType::Scene), {Make<VxKeyValue>("levelId", mSceneData.levelId),
                                                                       Make<VxKeyValue>("dungeonId", dungeonId)});
    return true;
}

}
