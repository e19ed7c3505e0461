#pragma once
#include "base/Life.h"
#include "core/Singleton.h"

namespace Orvane {

// Name titles.
class HUDTitleRender : public Living, public Singleton<HUDTitleRender> {
public:
    void Clear() {}
};

}
