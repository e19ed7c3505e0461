#pragma once
#include "net/FlowController.h"

namespace Orvane {

// Sends the request "logout" to the game server. Its answer isn't awaited.
class LogoutController : public FlowController {
public:
    void DoLoop() override;
};

}
