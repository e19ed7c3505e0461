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
    std::vector<std::string> needs;    // set by ReadAsset: the assets that it looks for when it is made
};

// ReadAsset reads a source, on any thread. The AssetMaker that it returns then makes the asset on the main thread. Both
// may throw what is wrong.
using AssetMaker = std::function<std::shared_ptr<Resource>()>;
AssetMaker ReadAsset(AssetSource& source);

}
