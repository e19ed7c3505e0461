#include "base/Make.h"
#include "base/Text.h"
#include "context/GlobalContext.h"
#include "context/SceneHelper.h"
#include "core/LogHelper.h"
#include "core/MathHelper.h"
#include "core/RandomHelper.h"
#include "data/BaseCoreData.h"
#include "data/EntityData.h"
#include "resources/ConfigHelper.h"
#include "resources/StreamManager.h"
#include "scene/DistributeConfig.h"
#include "scene/SceneManager.h"
#include "script/ScriptRun.h"

namespace Orvane {

namespace {
    template <class T> std::shared_ptr<BaseCoreData> MakeRecord() { return Make<T>(); }

    struct Kind {
        int32_t etype;
        const char* table;
        std::shared_ptr<BaseCoreData> (*make)();
    };
    constexpr Kind KINDS[] = {{EntityType::PLAYER, "player", MakeRecord<PlayerCoreData>},
                              {EntityType::MONSTER, "monster", MakeRecord<MonsterCoreData>},
                              {EntityType::DOODAD, "doodad", MakeRecord<DoodadCoreData>},
                              {EntityType::DROP, "goods_type", MakeRecord<DropCoreData>},
                              {EntityType::NPC, "npc", MakeRecord<NpcCoreData>},
                              {EntityType::PLANT, "plant", MakeRecord<PlantCoreData>},
                              {EntityType::PET, "pet_base", MakeRecord<PetCoreData>},
                              {EntityType::OUTLOOK_FIGHT, "monster", MakeRecord<OutlookFightCoreData>},
                              {EntityType::LOOT, "loot_type", MakeRecord<LootCoreData>}};

    int64_t Spawn(const std::shared_ptr<BaseCoreData>& core) {
        EntityData* data =
            GlobalContext::sceneManager ? GlobalContext::sceneManager->CreateEntityAndData(core) : nullptr;
        return data ? data->id() : 0;
    }

    // Reads where a jump block or a teleporter leads. If a teleporter has several destinations, one is chosen at
    // random.
    void ReadWay(DistData& dist, const FlxMap& record) {
        auto type = DoodadType(record["type"].AsInt());
        FlxMap data = record["data"].AsMap();
        if (type == DoodadType::JumpBlock) dist.jumpId = data["jumpId"].AsInt();
        FlxVector ways = data["teleporters"].AsVector();
        if (type != DoodadType::Teleporter || ways.length() == 0) return;
        int32_t picked = RandomHelper::RandomInt(ways.length(), 0);
        TeleporterData way(ways[picked].AsMap());
        dist.distIndex = picked + 1;
        dist.isToSpawnPos = way.isToSpawnPos;
        dist.toPos = MathHelper::ToVector3(way.toPos);
        dist.sceneId = way.sceneId;
        dist.storyId = way.storyId;
    }
}

std::shared_ptr<BaseCoreData> SceneHelper::CreateEntityCoreData(int32_t etype, int32_t configId, bool isRobot,
                                                                const std::string& aiName) {
    for (const Kind& kind : KINDS) {
        if (kind.etype != etype) continue;
        FlxMap row = ConfigHelper::GetFlxConfig(kind.table, configId);
        if (row.length() == 0) {
            LogHelper::Warning(
                Format("{0}there is no row {1} in the table {2}", ScriptRun::Where(), configId, kind.table));
            return nullptr;
        }
        auto core = kind.make();
        core->etype = etype;
        core->configID = configId;
        core->nickName = row["name"].AsString();
        if (auto* player = dynamic_cast<PlayerCoreData*>(core.get())) {
            player->prof = configId;
            player->isRobot = isRobot;
            if (isRobot) player->aiName = aiName;
        }
        return core;
    }
    LogHelper::Warning(Format("{0}no entity of the kind {1} can be created", ScriptRun::Where(), etype));
    return nullptr;
}

int64_t SceneHelper::CreateEntity(int32_t etype, const std::string& key) {
    const char* kind = SceneManager::GetDistFileSubKey(etype);
    if (!kind) return 0;
    FlxMap record = GlobalContext::streamcfgManager()->SceneDistribute()[kind].AsMap()[key].AsMap();
    auto core = CreateEntityCoreData(etype, record["configId"].AsInt(), false, "");
    if (!core) return 0;
    core->config = record;
    core->set_position(record["spawnPos"].AsVector().ToVector3());
    core->rotation = FromEuler(record["spawnRot"].AsVector().ToVector3());
    core->distData.groupId = record["groupId"].AsInt();
    core->distData.bornPos = core->position();
    core->distData.pathId = record["patrolPathId"].AsInt();
    core->distData.distId = record["id"].AsInt();
    if (etype == EntityType::DOODAD) ReadWay(core->distData, record);
    return Spawn(core);
}

int64_t SceneHelper::CreateEntity(int32_t etype, int32_t configId, const Vector3& position, const std::string& name,
                                  bool bRobot, const std::string& aiName) {
    auto core = CreateEntityCoreData(etype, configId, bRobot, aiName);
    if (!core) return 0;
    core->set_position(position);
    if (!name.empty()) core->nickName = name;
    core->distData.bornPos = position;
    return Spawn(core);
}

void SceneHelper::LoadWithMonster(int32_t configId) {
    GlobalContext::sceneManager->DoLoad();
    auto core = Make<MonsterCoreData>();
    core->etype = EntityType::MONSTER;
    core->configID = configId;
    GlobalContext::sceneManager->CreateEntity(core);
}

}
