#pragma once
#include "context/AppMgr.h"
#include "context/EventDispatcher.h"
#include "context/GlobalContext.h"
#include "engine/objects/Frame.h"
#include "net/ProtoManager.h"
#include "resources/FlxValue.h"
#include "resources/StreamManager.h"
#include "scene/SceneManager.h"

namespace Orvane {

inline void AddTable(std::string_view name, const Value& rows) {
    StreamManager::Instance()->AddTable(name, FlxValue::Write(rows));
}

// Adds the table "prop_type" with the properties that every entity has.
inline void AddPropTypes() {
    constexpr int REAL = 1, INT = 2, LONG = 4, BOOL = 5;
    const std::pair<int, std::vector<const char*>> types[] = {
        {REAL, {"speed"}},
        {INT,
         {"level", "isSoul", "isPhase", "isStory", "campId", "fightState", "profession", "jumpId", "subProf",
          "throneStates"}},
        {LONG,
         {"hp", "hpMax", "darkHp", "darkHpMax", "godHp", "godHpMax", "shield", "shieldMax", "starsShield",
          "starsShieldMax", "exp"}},
        {BOOL, {"hadeState", "visibleFlag", "isInHade", "isShowEffect"}}};
    Value table = Value::Map();
    for (auto& [type, names] : types)
        for (auto* name : names) table.Set(name, Value::Map({{"type", type}}));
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

}
