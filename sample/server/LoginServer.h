#pragma once
#include <map>
#include <mutex>
#include <optional>

#include "server/GameServer.h"

namespace Orvane {

// The players that have logged in, by the number that the login server gave them. The logic server reads them.
class Accounts {
public:
    struct Account {
        std::string user, door, secret;
        std::string token;    // token with which it has logged in
    };

    int32_t Add(Account account);
    std::optional<Account> Find(int32_t subid) const;

private:
    mutable std::mutex mLock;
    std::map<int32_t, Account> mAccounts;
};

// Agrees on a secret with each client and accepts every player that names a server. Its messages are named "challenge",
// "key" and "result".
class LoginServer : public GameServer {
public:
    explicit LoginServer(std::shared_ptr<Accounts> accounts, uint16_t port = 0);    // 0: any free port
    ~LoginServer() override { Stop(); }

    // The result line with the player's number; a number below 0 is an error.
    static std::string Result(int32_t subid);

private:
    struct Visitor;
    std::unique_ptr<Client> Meet() override;
    std::shared_ptr<Accounts> mAccounts;
};

}
