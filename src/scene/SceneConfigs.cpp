#include "scene/SceneConfigs.h"

#include "resources/ConfigClass.h"
#include "scene/SceneConfig.h"

namespace Orvane {

void AddSceneConfigs() { ConfigClass::Add<MapConfig, WorldConfig, LevelConfig, SceneConfig>(); }

}
