#pragma once
#include <string>

#include "base/Life.h"

namespace Orvane {

// A static object of the scene, while the chunk system streams it.
class SceneObjectEx : public Living {
public:
    std::string prefab;    // the asset that it is made of
};

}
