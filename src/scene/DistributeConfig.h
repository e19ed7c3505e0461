#pragma once
#include <memory>
#include <string>
#include <vector>

#include "data/EntityConfig.h"

namespace Orvane::inline Config {

// Where entities stand in a level: the table "distributestream/LEVEL", with the lists "monster", "doodad", "npc" and
// "plant".
struct BaseDistributeConfig : VxConfig {
    int32_t id = 0;
    int32_t configId = 0;    // row of the table of its kind
    int32_t groupId = 0;
    std::vector<float> spawnPos, spawnRot;    // x, y, z; degrees
    bool spawnOnStart = false;
    int32_t patrolPathId = 0;
    bool clientOnly = false;
    FIELDS(BaseDistributeConfig, id, configId, groupId, spawnPos, spawnRot, spawnOnStart, patrolPathId, clientOnly)
};

struct MonsterDistributeConfig : BaseDistributeConfig {
    FIELDS_AFTER(BaseDistributeConfig, MonsterDistributeConfig)
};
struct NpcDistributeConfig : BaseDistributeConfig {
    FIELDS_AFTER(BaseDistributeConfig, NpcDistributeConfig)
};
struct PlantDistributeConfig : BaseDistributeConfig {
    FIELDS_AFTER(BaseDistributeConfig, PlantDistributeConfig)
};

enum class PatrolType : int32_t { Local = 1, Wander = 2, Points = 3 };

struct TeleporterData {
    int32_t sceneId = 0;          // the map that it leads to
    bool isToSpawnPos = false;    // to the spawn point there, not to `toPos`
    std::vector<float> toPos;
    int32_t storyId = 0;
    bool isToForward = false;
    std::vector<float> forward;    // direction in which the player then looks
    TeleporterData() = default;
    explicit TeleporterData(const FlxMap& map);
    FIELDS(TeleporterData, sceneId, isToSpawnPos, toPos, storyId, isToForward, forward)
};

struct BlockData {    // base of data that only one type of doodad has
    virtual ~BlockData() = default;
};
struct JumpBlockData : BlockData {
    int32_t jumpId = 0;
    FIELDS(JumpBlockData, jumpId)
};
struct TeleporterBlockData : BlockData {
    std::vector<TeleporterData> teleporters;
    FIELDS(TeleporterBlockData, teleporters)
};

struct DoodadDistributeConfig : BaseDistributeConfig {
    PatrolType patrolType{};
    float patrolSpeed = 0;
    bool isReBron = false;    // it appears again ...
    float reBronTime = 0;     // ... after this time
    DoodadType type{};
    std::shared_ptr<BlockData> data;    // an object of the type's own class, or null
    FIELDS_AFTER(BaseDistributeConfig, DoodadDistributeConfig, patrolType, patrolSpeed, isReBron, reBronTime, type)
    void ProcessOnLoad(const Value& node) override;
};

}
