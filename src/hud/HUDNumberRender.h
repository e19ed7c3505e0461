#pragma once
#include "base/Life.h"
#include "core/Singleton.h"

namespace Orvane {

// Floating damage numbers.
class HUDNumberRender : public Living, public Singleton<HUDNumberRender> {
public:
    void Clear() {}
};

}
