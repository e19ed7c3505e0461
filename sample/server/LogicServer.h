#pragma once
#include <functional>
#include <memory>
#include <string>

#include "base/Value.h"
#include "server/GameServer.h"

namespace Orvane {

class Accounts;

// The game itself, as far as a client has to see it: roles, scenes, requests that are granted, events that are pushed. It
// says "handshake", "event", and the names of the requests that it answers.
class LogicServer : public GameServer {
public:
    // The answer to a request, as a map; without a "retcode" all is well. None: there is no answer. The request's "role" is
    // that of the client who asks, once it has one.
    using Handler = std::function<Value(const Value& request)>;

    LogicServer(std::shared_ptr<Accounts> accounts, const std::string& schema, uint16_t port = 0);    // 0: any free one
    ~LogicServer() override;

    void On(const std::string& request, Handler handler);                   // in place of what it does by itself
    void AddRole(const std::string& user, const Value& role);               // a map; what it lacks is made up
    void Push(const std::string& event, Value record, int64_t role = 0);    // 0: to all who are there
    ValueList requests(std::string_view name) const;                        // all of that name that have come

    // For a world behind it, before the first client comes: on the server's thread.
    void Every(double seconds, std::function<void()> step);
    void OnLeave(std::function<void(int64_t role)> leave);
    std::string Encode(const std::string& type, const Value& record);    // as base64 text, as events hold messages

private:
    struct Visitor;
    struct World;
    std::unique_ptr<Client> Meet() override;
    std::unique_ptr<World> mWorld;
};

}
