#pragma once
#include "core/VxSingleton.h"

namespace Orvane {

// Draws crowds with GPU skinning.
class SkinManager : public VxSingleton<SkinManager> {
public:
    void DoClean() override {}    // no crowd stays
};

}
