#pragma once
#include "core/VxSingleton.h"

namespace Orvane {

// Atlases that are packed while the game runs.
class DynamicAtlasMgr : public VxSingleton<DynamicAtlasMgr> {
public:
};

}
