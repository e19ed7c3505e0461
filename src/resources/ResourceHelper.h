#pragma once
#include <string>

namespace Orvane {

// Loads what the game needs by path, from the bundles or the package.
class ResourceHelper {
public:
    static std::string LoadTxt(const std::string& sPath);        // "" when there is no such text
};

}
