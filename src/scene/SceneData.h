#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "resources/FlxValue.h"

namespace Orvane {

// The current level: a map of the open world (ids 1000 to 4999, table "world") or a level (5000 to 99998, table
// "level").
struct SceneData {
    int32_t levelId = 0;
    int64_t dungeonId = 0;           // which copy of the level the hero is in
    std::vector<int32_t> addBuff;    // buffs that the hero gets in a single-player level
    int32_t soundId = 0;             // row of "sound" for its music; -1: none
    std::string sceneName;           // name of the scene that is loaded for it
    std::string levelName;
    bool singleScene = false;
    FlxMap sceneConfig;    // row of "scene"
    FlxMap mapConfig;      // row of "world" or "level"
};

}
