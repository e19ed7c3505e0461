#pragma once
#include "net/FlowController.h"

namespace Orvane {

// Says good-bye to the game server; nobody waits for an answer.
class LogoutController : public FlowController {
public:
    void DoLoop() override;
};

}
