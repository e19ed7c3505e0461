// DataMgr: the current level and the hero.
#include "context/GlobalContext.h"
#include "context/PlayerInfo.h"
#include "core/GlobalConstant.h"
#include "core/LogHelper.h"
#include "data/BaseCoreData.h"
#include "data/BuffData.h"
#include "data/EntityTables.h"
#include "data/HeroData.h"
#include "data/PropData.h"
#include "platform/PlatformManager.h"
#include "resources/ConfigHelper.h"
#include "scene/DataMgr.h"
#include "scene/SceneManager.h"
#include "script/LuaManager.h"

namespace Orvane {

namespace {
    constexpr const char* DEFAULT_NAME = "Wanderer";    // name of the hero in a game without a server
    constexpr int32_t SINGLE_PET_ID = 401, SINGLE_PET_LEVEL = 30;

    PlayerInfo& Player() { return PlayerInfo::player(); }
    Vector3 PlaceOf(const PlayerInfo& player) { return {player.mapX, player.mapY, player.mapZ}; }

    // The table in which a level has its row; null: the id belongs to neither.
    const char* TableFor(int32_t levelId) {
        return levelId >= 1000 && levelId <= 4999 ? "world" : levelId >= 5000 && levelId <= 99998 ? "level" : nullptr;
    }
}

int32_t DataMgr::CheckSceneData(int32_t levelId) const {
    if (levelId == mSceneData.levelId) return -1;
    const char* table = TableFor(levelId);
    if (!table) return 0;
    FlxMap map = ConfigHelper::GetFlxConfig(table, levelId);
    return map.length() > 0 && ConfigHelper::GetFlxConfig("scene", map["sceneId"].AsInt()).length() > 0 ? 0 : -2;
}

bool DataMgr::UpdateLevelData(int32_t levelId, int64_t dungeonId) {
    if (levelId != mSceneData.levelId) {
        SceneData next;
        next.soundId = -1;
        int32_t sceneId = -1;
        if (const char* table = TableFor(levelId)) {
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
        GlobalContext::luaManager->TellData(
            int32_t(VxDataType::Scene),
            {Make<VxKeyValue>("levelId", mSceneData.levelId), Make<VxKeyValue>("dungeonId", dungeonId)});
    return true;
}

void DataMgr::CreateHero() {
    Player().petEntityId = 0;
    if (GlobalConstant::IS_NETWORK) CreateMultiHero();
    else CreateSingleHero(0, "");
}

// The hero keeps the data from the last scene, if there was one.
void DataMgr::CreateMultiHero() {
    const PlayerInfo& player = Player();
    std::shared_ptr<BaseCoreData> core;
    if (mHeroData) {
        mHeroData->set_id(player.entityId);
        core = mHeroData->coreData;
        mRegDatas.Set(player.entityId, mHeroData);
    } else {
        auto record = Make<PlayerCoreData>();
        record->etype = EntityType::HERO;
        record->set_id(player.entityId);
        record->nickName = player.name;
        record->prof = player.prof;
        record->configID = player.playerId;
        record->mapId = player.mapId;
        record->magicalList = player.magicalList;
        core = record;
    }
    core->set_position(PlaceOf(player));
    mHeroID = core->id();
    sceneMgr.CreateEntity(core);
    TakeHero();
}

void DataMgr::CreateSingleHero(int32_t profId, const std::string& name) {
    PlayerInfo& player = Player();
    const Quaternion rotation = FromEuler({0, 0, 1});
    std::shared_ptr<BaseCoreData> core;
    if (mHeroData) {
        core = mHeroData->coreData;
        mRegDatas.Set(mHeroData->id(), mHeroData);
    } else {
        auto record = Make<PlayerCoreData>();
        record->etype = EntityType::HERO;
        record->set_id(GenEntityId());
        record->mode = EntityMode::SINGLE;
        record->nickName = name.empty() ? DEFAULT_NAME : name;
        record->prof = profId != 0 ? profId : player.prof;
        record->configID = player.playerId = record->prof;
        record->mapId = player.mapId;
        record->rotation = rotation;
        record->magicalList = EntityTables::GetPlayerRandomMagicList(record->prof);
        core = record;
    }
    core->set_position(PlaceOf(player));
    mHeroID = core->id();
    sceneMgr.CreateEntity(core);
    TakeHero();

    auto pet = Make<PetCoreData>();
    pet->etype = EntityType::PET;
    pet->set_position(PlaceOf(player) + Vector3(0, 0, 2));
    pet->rotation = rotation;
    pet->configID = SINGLE_PET_ID;
    pet->belongID = mHeroID;
    pet->level = SINGLE_PET_LEVEL;
    pet->magicalList = EntityTables::GetPetRandomMagicList();
    sceneMgr.CreateEntity(pet);
}

void DataMgr::TakeHero() {
    auto* hero = dynamic_cast<HeroData*>(GetEntityData(mHeroID));
    mHeroData = hero ? std::static_pointer_cast<HeroData>(hero->shared_from_this()) : nullptr;
}

void DataMgr::OnChangeAfterEnd(ValueList) {
    if (!mHeroData) return LogHelper::Warning("heroData is Null, check Event!");
    OnEnterScene();
    if (mHeroData) sceneMgr.SendEvent(MgrEvent::OnDataBind, mHeroData->id());
}

// In a single-player level the hero's mode is SINGLE. When the hero leaves it, it gets its former mode back, unless a
// script has set another one meanwhile.
void DataMgr::OnEnterScene() {
    auto hero = mHeroData;
    if (mSceneData.singleScene) {
        if (!mModeBefore) mModeBefore = hero->GetMode();
        hero->SetMode(EntityMode::SINGLE);
        auto buffs = mSceneData.addBuff;
        for (int32_t buff : buffs) hero->buffData->AddBuff(buff);
    } else if (auto before = std::exchange(mModeBefore, std::nullopt)) {
        if (hero->GetMode() == EntityMode::SINGLE) hero->SetMode(*before);
    }
}

void DataMgr::JoystickControl(const Vector3& dir) {
    auto hero = mHeroData;
    if (!hero) return;
    hero->set_stickDirection(dir);
    hero->coreData->set_forward(dir);
}

void DataMgr::UpdateFightProps(const ValueMap& values, int64_t entityId) {
    auto hero = mHeroData;
    if (!hero) return;
    bool isHeros = entityId == 0 || entityId == hero->id();
    if (isHeros) {
        Player().UpdateProps(values);
        // In SINGLE mode the client calculates the hero's properties itself.
        if (hero->IsSingleMode() && !sceneMgr.GetPhaseMode()) return;
        hero->propertyData()->UpdateFightProps(values);
    } else if (EntityData* data = GetEntityData(entityId); data && data->AsFight()) {
        data->propertyData()->UpdateFightProps(values);
    }
}

void DataMgr::UpdateHeroExtraProp(const ValueMap& values) {
    bool isLevel = values.Has("level"), isVip = values.Has("vip");
    Player().UpdateProps(values);
    if (auto hero = mHeroData) hero->ParseProp(values);
    if (!GlobalContext::platformManager || !(isLevel || isVip)) return;
    GlobalContext::platformManager->SubmitGameData(isLevel ? U8ExtraGameData::TYPE_LEVEL_UP
                                                           : U8ExtraGameData::TYPE_VIP_UP);
}

}
