#include "resources/ResourceConfigs.h"

#include "resources/ConfigClass.h"
#include "resources/ResourceConfig.h"

namespace Orvane {

void AddResourceConfigs() {
    ConfigClass::Add<LoadingMsgConfig, LoadingPictureConfig, MaterialConfig, SoundConfig, PackInitConfig,
                     FuncAssetsConfig, CustomAbListConfig, PreloadStruct, ResourceConfig, RobotConfig>();
}

}
