#pragma once
#include "core/FrameSingleton.h"

namespace Orvane::inline Test {

// Runs test cases inside the game.
class CaseManager : public FrameSingleton<CaseManager> {
public:
};

}
