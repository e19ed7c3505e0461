#pragma once
#include "core/VxSingleton.h"

namespace Orvane::inline Game {

// Which chain of nodes runs; the loading windows go by it.
enum class ChainScheme { StartGame, LoginGame, EnterGame, ChangeScene, Relogin, Reconnect, Startchangescene, Dologin };

// Runs the chains of flow nodes.
class ChainNodeManager : public VxSingleton<ChainNodeManager> {
public:
    void Run() {}                            // starts the client's first chain
    ChainScheme curChainScheme = ChainScheme::StartGame;
};

}
