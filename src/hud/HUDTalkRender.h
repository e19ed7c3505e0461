#pragma once
#include "base/Life.h"
#include "core/Singleton.h"

namespace Orvane {

// Talk bubbles.
class HUDTalkRender : public Living, public Singleton<HUDTalkRender> {
public:
};

}
