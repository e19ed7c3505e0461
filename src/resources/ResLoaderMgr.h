#pragma once
#include "core/VxSingleton.h"
#include "resources/FileType.h"

namespace Orvane::inline Game {

// Finds and loads assets by their paths.
class ResLoaderMgr : public VxSingleton<ResLoaderMgr> {
public:
    int32_t preDownLoadType = FileType::CREATEPLAYER;        // what the background download begins with
    std::string GetConvertAddressName(const std::string& name) const { return name; }
};

}
