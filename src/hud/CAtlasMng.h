#pragma once
#include "base/Life.h"
#include "core/Singleton.h"

namespace Orvane {

// The sprite atlases of the HUD.
class CAtlasMng : public Living, public Singleton<CAtlasMng> {
public:
    void ReleaseMaterial() {}
    void Clear() {}    // those that were loaded for one scene
};

}
