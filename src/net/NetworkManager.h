#pragma once
#include "core/VxSingleton.h"

namespace Orvane::inline Game {

// Owns the one connection to a game server.
class NetworkManager : public VxSingleton<NetworkManager> {
public:
};

}
