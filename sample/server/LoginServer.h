#pragma once
#include <map>
#include <mutex>
#include <optional>

#include "server/GameServer.h"

namespace Orvane {

// Who has logged in, by the number that the login server gave. The logic server asks here.
class Accounts {
public:
    struct Account {
        std::string user, door, secret;
        std::string token;    // by which it has logged in
    };

    int32_t Add(Account account);
    std::optional<Account> Find(int32_t subid) const;

private:
    mutable std::mutex mLock;
    std::map<int32_t, Account> mAccounts;
};

// Agrees on a secret with each client and lets everybody in who knows a server. It says "challenge", "key" and "result".
class LoginServer : public GameServer {
public:
    explicit LoginServer(std::shared_ptr<Accounts> accounts, uint16_t port = 0);    // 0: any free one
    ~LoginServer() override { Stop(); }

    static std::string Result(int32_t subid);    // the line that tells a number, or below 0 why there is none

private:
    struct Visitor;
    std::unique_ptr<Client> Meet() override;
    std::shared_ptr<Accounts> mAccounts;
};

}
