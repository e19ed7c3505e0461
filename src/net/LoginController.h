#pragma once
#include "net/FlowController.h"

namespace Orvane::inline Game {

// Runs after the handshake with the logic server: gets the roles of the account, waits until the player has chosen or
// named one, creates it if it is new, and logs it in.
class LoginController : public FlowController {
public:
    enum Step { GET_ROLES, CREATE_PLAYER, PLAYER_CREATED, LOGIN_PLAYER, LOGGED_IN, NO_ROLE = 20 };

    void DoInit() override;
    void DoLoop() override;
    void DoProto() override;
    void DoReset() override { DoInit(); }

private:
    void OnGetRoles(VxProto& proto);
    void OnCreatePlayer(VxProto& proto);
    void OnLoginPlayer(VxProto& proto);
    void FindRole();

    int64_t mPlayerId = 0;    // the role to log in
};

}
