#pragma once
#include "core/VxSingleton.h"

namespace Orvane::inline Game {

// Runs the chains of flow nodes.
class ChainNodeManager : public VxSingleton<ChainNodeManager> {
public:
};

}
