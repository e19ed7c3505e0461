#pragma once
#include <memory>
#include <string>

#include "resources/ResLoaderInterface.h"

namespace Orvane {

// Loads what the game needs by path, from the bundles or the package.
class ResourceHelper {
public:
    static std::string LoadTxt(const std::string& sPath);        // "" when there is no such text

    static inline std::unique_ptr<ResLoaderInterface> resLoader; // set for good when the client starts
};

}
