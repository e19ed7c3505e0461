#include "scene/SceneConfigs.h"

#include "resources/ConfigClass.h"
#include "scene/DistributeConfig.h"
#include "scene/SceneConfig.h"
#include "scene/StoryConfig.h"

namespace Orvane {

void AddSceneConfigs() {
    ConfigClass::Add<MapConfig, WorldConfig, LevelConfig, SceneConfig, MonsterDistributeConfig, NpcDistributeConfig,
                     PlantDistributeConfig, DoodadDistributeConfig, StoryConfig>();
}

}
