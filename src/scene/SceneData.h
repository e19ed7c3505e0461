#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "resources/FlxValue.h"

namespace Orvane {

// The current level: a map of the world (ids 1000 to 4999) or a level (5000 to 99998).
struct SceneData {
    int32_t levelId = 0;
    int64_t dungeonId = 0;           // which of its copies
    std::vector<int32_t> addBuff;    // what the hero of a single-player level begins with
    int32_t soundId = 0;             // its music; -1: none
    std::string sceneName;           // what has to be loaded for it
    std::string levelName;
    bool singleScene = false;
    FlxMap sceneConfig;    // the row of "scene"
    FlxMap mapConfig;      // the row of "world" or "level"
};

}
