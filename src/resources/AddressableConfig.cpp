#include "resources/AddressableConfig.h"

#include "core/CommonHelper.h"
#include "core/GlobalConstant.h"
#include "engine/system/App.h"

namespace Orvane::inline Config {

std::string AddressableConfig::GetInnerBundlePath() {
    if (!GlobalConstant::LOCAL_RES_PATH.empty()) return GlobalConstant::LOCAL_RES_PATH;
    return CommonHelper::CombinePath(App::packagePath, CommonHelper::GetPlatformFolderName(App::platform));
}

std::string AddressableConfig::LocalResPath() {
    return updatePath =
               CommonHelper::CombinePath(App::persistentPath, CommonHelper::GetPlatformFolderName(App::platform));
}

std::string AddressableConfig::GetOutputBundlePath() {
    return CommonHelper::CombinePath("Bundles", CommonHelper::GetPlatformFolderName(App::platform), BundleFolderName);
}

std::string AddressableConfig::BundleBuildPath() {
    if (buildPath.empty()) buildPath = GetOutputBundlePath();
    return buildPath;
}

}
