#pragma once
#include "core/VxSingleton.h"

namespace Orvane {

// What the device tells: battery, network, identity.
class ToolManager : public VxSingleton<ToolManager> {
public:
};

}
