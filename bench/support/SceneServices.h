#pragma once
#include "context/AppMgr.h"
#include "context/EventDispatcher.h"
#include "context/GlobalContext.h"
#include "core/TweenManager.h"
#include "engine/objects/Frame.h"
#include "engine/objects/SceneObject.h"
#include "net/ProtoManager.h"
#include "platform/PerformManager.h"
#include "resources/AssetBundleResLoader.h"
#include "resources/FlxValue.h"
#include "resources/ResourceHelper.h"
#include "resources/StreamManager.h"
#include "scene/SceneManager.h"

namespace Orvane {

inline void AddTable(std::string_view name, const Value& rows) {
    StreamManager::Instance()->AddTable(name, FlxValue::Write(rows));
}

// Adds the table "prop_type" with the properties that every entity has, and others that are whole numbers.
inline void AddPropTypes(const std::vector<std::string>& others = {}) {
    constexpr int REAL = 1, INT = 2, LONG = 4, BOOL = 5;
    const std::pair<int, std::vector<const char*>> types[] = {
        {REAL, {"speed"}},
        {INT,
         {"level", "isSoul", "isPhase", "isStory", "campId", "fightState", "profession", "jumpId", "subProf",
          "throneStates", "monsterType", "reversion", "pkMode", "isSafeArea", "evil"}},
        {LONG,
         {"hp", "hpMax", "darkHp", "darkHpMax", "godHp", "godHpMax", "shield", "shieldMax", "starsShield",
          "starsShieldMax", "exp", "teamId", "gangId"}},
        {BOOL, {"hadeState", "visibleFlag", "isInHade", "isShowEffect"}}};
    Value table = Value::Map();
    for (auto& [type, names] : types)
        for (auto* name : names) table.Set(name, Value::Map({{"type", type}}));
    for (auto& name : others) table.Set(name, Value::Map({{"type", INT}}));
    AddTable("prop_type", table);
}

// Starts an empty scene and the services that it needs. Tables must be added before.
inline void StartScene() {
    GlobalContext::eventDispatcher = EventDispatcher::Instance();
    GlobalContext::appMgr = AppMgr::Instance();
    GlobalContext::protoManager = ProtoManager::Instance();
    GlobalContext::sceneManager = SceneManager::Instance();
    GlobalContext::sceneManager->DoLoad();
    Frame::Run(0.3);
}

// Every model is an empty object, and there are no other files.
struct EmptyModels : AssetBundleResLoader {
    using AssetBundleResLoader::LoadGameObjectAsync;
    Task<Ref<SceneObject>> LoadGameObjectAsync(std::string path, Delegate<void(SceneObject*)> callback,
                                               int32_t) override {
        SceneObject* object = SceneObject::Create(path);
        callback(object);
        co_return object;
    }
    Task<Asset<Resource>> LoadResourceAsync(std::string, int32_t, Bundle::Kind) override {
        co_return Asset<Resource>();
    }
};

// Starts an empty scene for entities that are seen: monsters and NPCs with configID 1, and what has modelId 1.
inline void StartSceneWithModels() {
    AddPropTypes();
    AddTable("model", Value::Map({{"1", Value::Map({{"modelId", 1}, {"path", "a"}, {"modelPrefabName", "b"}})}}));
    for (auto* table : {"monster", "npc"})
        AddTable(table, Value::Map({{"1", Value::Map({{"configId", 1}, {"modelId", 1}})}}));
    ResourceHelper::resLoader = std::make_unique<EmptyModels>();
    GlobalContext::tweenManager = TweenManager::Instance();
    GlobalContext::performManager = PerformManager::Instance();
    StartScene();
}

}
