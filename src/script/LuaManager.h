#pragma once
#include "base/Value.h"
#include "core/FrameSingleton.h"

namespace Orvane {

// Hosts the game scripts.
class LuaManager : public FrameSingleton<LuaManager> {
public:
    void DoEvent(int32_t eventId, const ValueList& args);      // the script hook onEvent
    void DoGame();                                             // the script hook onGame
};

}
