#pragma once
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "base/Value.h"
#include "engine/objects/Asset.h"

namespace Orvane {

// An asset on its way from a file to memory.
struct AssetSource {
    std::string path;    // "Assets/Res/UI/icons.png"; its extension says what it is
    std::string part;    // a sprite of that picture, by name; else empty
    Value options;
    std::string content;
    std::vector<std::string> needs;    // filled by the reader: assets it will look for when it is made
};

// Reads it, on any thread, and gives back what is left to be done on the main thread. Both steps may throw what is
// wrong.
using AssetMaker = std::function<std::shared_ptr<Resource>()>;
AssetMaker ReadAsset(AssetSource& source);

}
