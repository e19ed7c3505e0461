#pragma once
#include <functional>

#include "context/ConnectParams.h"
#include "context/EventDispatcher.h"
#include "context/GlobalContext.h"
#include "net/ConnectHelper.h"
#include "net/LoginManager.h"
#include "net/NetworkManager.h"
#include "net/ProtoManager.h"
#include "server/LogicServer.h"
#include "server/LoginServer.h"

namespace Orvane {

// The client's services up to the login, and the servers that it logs in to. "user1" has the role "Ann".
struct Online {
    std::shared_ptr<Accounts> accounts = std::make_shared<Accounts>();
    LoginServer loginServer{accounts};
    LogicServer logicServer;

    explicit Online(const std::string& platformFile = "{}");
    ~Online();

    // The steps of the login. Each runs frames until it has succeeded.
    void LogIn();      // to the login server
    void Connect();    // to the logic server, until the list of roles is there
    void Enter();      // with the role ConnectParams::current().rolename
    void EnterGame() { LogIn(), Connect(), Enter(); }

    // False: it isn't true after so many frames; without a number, after 30 seconds, so that busy servers have time.
    static bool Wait(const std::function<bool()>& isTrue, int32_t frames = 0);
};

}
