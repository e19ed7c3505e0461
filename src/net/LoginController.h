#pragma once
#include "net/FlowController.h"

namespace Orvane::inline Game {

// Once the logic server has let us in: fetches the account's roles, rests until the player has chosen or named one, then
// creates it if need be and logs it in.
class LoginController : public FlowController {
public:
    enum Step { GET_ROLES, CREATE_PLAYER, PLAYER_CREATED, LOGIN_PLAYER, LOGGED_IN, REFUSED = 10, NO_ROLE = 20 };

    void DoInit() override;
    void DoLoop() override;
    void DoProto() override;
    void DoReset() override { DoInit(); }

private:
    void OnGetRoles(VxProto& proto);
    void OnCreatePlayer(VxProto& proto);
    void OnLoginPlayer(VxProto& proto);
    bool Hold(VxProto& proto, const char* name);
    void FindRole();

    int64_t mPlayerId = 0;    // the role to log in
};

}
