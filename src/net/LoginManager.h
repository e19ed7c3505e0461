#pragma once
#include "core/VxSingleton.h"
#include "net/PlayerInfo.h"

namespace Orvane::inline Game {

// Logs in to the login server and the logic server.
class LoginManager : public VxSingleton<LoginManager> {
public:
    PlayerInfo* playerInfo() { return &mPlayerInfo; }

    PlayerInfo mPlayerInfo;
};

}
