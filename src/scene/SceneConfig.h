#pragma once
#include <string>
#include <vector>

#include "resources/VxConfig.h"

namespace Orvane::inline Config {

struct MapConfig : VxConfig {    // the columns that the tables "world" and "level" share
    int32_t sceneId = 0;         // row of the table "scene"
    std::string mapName;
    int32_t soundId = 0;
    int32_t sceneType = 0;
    std::vector<std::vector<float>> spawnPos, revivePos;
    std::vector<int32_t> notAllowOper;    // what is forbidden here, see VxBanType
    bool singleScene = false;
    std::vector<float> cameraParameter;    // yaw, pitch, height above the focus, field of view
    std::vector<int32_t> intoEffert;       // effects that are loaded with the map
    std::vector<int32_t> storyList;
    FIELDS(MapConfig, sceneId, mapName, soundId, sceneType, spawnPos, revivePos, notAllowOper, singleScene,
           cameraParameter, intoEffert, storyList)
};

struct WorldConfig : MapConfig {    // table "world"
    int32_t id = 0;
    std::vector<int32_t> addBuff;
    FIELDS_AFTER(MapConfig, WorldConfig, id, addBuff)
};

struct LevelConfig : MapConfig {    // table "level"
    int32_t id = 0;
    std::vector<int32_t> addBuff;
    FIELDS_AFTER(MapConfig, LevelConfig, id, addBuff)
};

struct SceneConfig : VxConfig {    // table "scene"
    std::string sceneName, scenePath;
    bool enableChunkLoad = false;
    int32_t isLoading = 0;    // 1: stays loaded once it has been loaded
    FIELDS(SceneConfig, sceneName, scenePath, enableChunkLoad, isLoading)
};

}
