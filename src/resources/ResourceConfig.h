#pragma once
#include <string>
#include <vector>

#include "resources/VxConfig.h"

namespace Orvane::inline Config {

struct LoadingMsgConfig : VxConfig {    // "loadingmsg"
    int32_t id = 0;
    std::string msg;               // a tip for the loading screen
    std::vector<int32_t> level;    // first and last role level that see it
    FIELDS(LoadingMsgConfig, id, msg, level)
};

struct LoadingPictureConfig : VxConfig {    // "loadingpicture"
    int32_t id = 0;
    int32_t type = 0;              // 1: the first entry after the login, 2: other loading screens
    int32_t weight = 0;            // how often it is chosen among others
    std::vector<int32_t> level;    // as above
    std::string texture;
    FIELDS(LoadingPictureConfig, id, type, weight, level, texture)
};

struct MaterialConfig : VxConfig {    // "material"
    int32_t id = 0;
    std::string name, path;
    FIELDS(MaterialConfig, id, name, path)
};

struct SoundConfig : VxConfig {    // "sound"
    int32_t soundId = 0;
    bool isLoop = false;
    std::string soundPath;
    float delayTime = 0;
    bool isRemoveOnMotionEnd = false, isRemoveOnMotionInterrupt = false;
    FIELDS(SoundConfig, soundId, isLoop, soundPath, delayTime, isRemoveOnMotionEnd, isRemoveOnMotionInterrupt)
};

struct PackInitConfig : VxConfig {    // "packInitList"
    std::vector<std::string> needList, beleftList;
    FIELDS(PackInitConfig, needList, beleftList)
};

struct FuncAssetsConfig : VxConfig {
    std::vector<std::string> vcList, widgetList;
    bool inpack = false, loginpack = false;
    FIELDS(FuncAssetsConfig, vcList, widgetList, inpack, loginpack)
};

struct CustomAbListConfig : VxConfig {
    std::vector<std::string> assets;
    FIELDS(CustomAbListConfig, assets)
};

struct PreloadStruct : VxConfig {
    std::string assetName;
    int32_t fileType = 0;
    FIELDS(PreloadStruct, assetName, fileType)
};

struct ResourceConfig : VxConfig {
    int32_t grade = 0;
    bool scene = false, essential = false, core = false, newess = false;
    FIELDS(ResourceConfig, grade, scene, essential, core, newess)
};

struct RobotConfig : VxConfig {
    int32_t id = 0;
    std::string name;
    int32_t total = 0, period = 0, type = 0, configId = 0, time = 0;
    std::string ai;
    FIELDS(RobotConfig, id, name, total, period, type, configId, time, ai)
};

}
