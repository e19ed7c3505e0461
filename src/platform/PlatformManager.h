#pragma once
#include "core/VxSingleton.h"

namespace Orvane {

// The channel, its SDK and its login.
class PlatformManager : public VxSingleton<PlatformManager> {
public:
    bool IsWindowsDefaultChannel() const { return false; }
};

}
