#pragma once
#include <string>
#include <string_view>
#include <unordered_map>

#include "base/OrderedMap.h"
#include "core/VxSingleton.h"
#include "engine/TextAsset.h"
#include "resources/FileType.h"

namespace Orvane::inline Game {

// Finds and loads assets by their paths.
class ResLoaderMgr : public VxSingleton<ResLoaderMgr> {
public:
    static constexpr const char* SCENE_EXTENSION = ".scene";
    int32_t preDownLoadType = FileType::CREATEPLAYER;        // what the background download begins with
    bool mLoadFromStreamingAssetsFirst = false;              // an audit: what came with the package counts

    std::unordered_map<std::string, Asset<TextAsset>> luaCaches, luaConfigCaches;            // the script host's modules

    // The key under which the manifest knows an asset: "Font/WRYH.ttf" is "font/wryh=u".
    const std::string& GetConvertAddressName(std::string_view assetName);

private:
    std::unordered_map<std::string, std::string, TextHash, std::equal_to<>> mAddressNameDic;       // what was asked for before
};

}
