#pragma once
#include "context/GlobalContext.h"
#include "context/PlayerInfo.h"
#include "data/BaseCoreData.h"
#include "data/EntityKinds.h"
#include "data/FightKinds.h"
#include "data/HeroData.h"
#include "data/PropData.h"
#include "engine/objects/Frame.h"
#include "net/ProtoManager.h"
#include "scene/DataMgr.h"
#include "scene/SceneManager.h"
#include "support/LogWatch.h"
#include "support/Tables.h"

namespace Orvane {

// A scene with the data of entities but no entity objects, a login and the protocol of entities. The clock is at 1 s.
struct World {
    World();

    // Adds an entity to the scene. One of the type HERO becomes the scene's hero.
    EntityData* Add(const std::shared_ptr<BaseCoreData>& core);
    template <class Data, class Core = BaseCoreData> Data* Add(int32_t etype, int64_t id, const Vector3& pos = {}) {
        auto core = Make<Core>();
        core->etype = etype;
        core->set_id(id);
        core->set_position(pos);
        return dynamic_cast<Data*>(Add(core));
    }
    PlayerData* AddPlayer(int64_t id, const Vector3& pos = {}) {
        return Add<PlayerData, PlayerCoreData>(EntityType::PLAYER, id, pos);
    }
    HeroData* AddHero(int64_t id, const Vector3& pos = {}) {
        return Add<HeroData, PlayerCoreData>(EntityType::HERO, id, pos);
    }
    MonsterData* AddMonster(int64_t id, const Vector3& pos = {}) {
        return Add<MonsterData, MonsterCoreData>(EntityType::MONSTER, id, pos);
    }

    template <class Data, class Core> Data* AddOwned(int32_t etype, int64_t id, int64_t owner) {
        auto core = Make<Core>();
        core->etype = etype;
        core->set_id(id);
        core->belongID = owner;
        return dynamic_cast<Data*>(Add(core));
    }

    // Make a record of the protocol from JSON: as an object, or in the encoding that some messages have in a text
    // field.
    static SpObject Record(std::string_view json);
    static std::string Encoded(std::string_view type, std::string_view json);

    DataMgr& datas() { return *GlobalContext::sceneManager->mDataMgr; }
    PlayerInfo& login() { return PlayerInfo::player(); }
};

// Counts how often a node calls its listeners.
struct Ear : Living {
    explicit Ear(VxData* node) { node->Bind(Bind<&Ear::On>(this)); }
    void On(VxData*) { ++count; }
    int Take() { return std::exchange(count, 0); }
    int count = 0;
};

}
