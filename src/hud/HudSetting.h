#pragma once
#include "base/Life.h"
#include "core/Singleton.h"

namespace Orvane {

// Sizes, curves and fonts of the HUD.
class HudSetting : public Living, public Singleton<HudSetting> {
public:
};

}
