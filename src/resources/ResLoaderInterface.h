#pragma once
#include <string>
#include <vector>

#include "base/Task.h"
#include "engine/TextAsset.h"

namespace Orvane {

// What loads the game's content, wherever it lies.
class ResLoaderInterface {
public:
    virtual ~ResLoaderInterface() = default;
    virtual Task<std::vector<Asset<TextAsset>>> LoadTextAssetsAsync(std::string labelValue) = 0;     // all with a label
    virtual Task<Asset<Resource>> LoadResourceAsync(std::string path, int32_t prority) = 0;          // null when there is none
};

}
