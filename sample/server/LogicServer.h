#pragma once
#include <functional>
#include <memory>
#include <string>

#include "base/Value.h"
#include "server/GameServer.h"

namespace Orvane {

class Accounts;

// The server of the game itself: roles, scenes, requests and their replies, events. Its messages are named "handshake",
// "event", and like the requests that they answer.
class LogicServer : public GameServer {
public:
    // Returns the reply to a request, as a map; without a "retcode" the request has succeeded. No value: there is no
    // reply. The request has the client's role as "role", once there is one.
    using Handler = std::function<Value(const Value& request)>;

    // 0: any free port.
    LogicServer(std::shared_ptr<Accounts> accounts, const std::string& schema, uint16_t port = 0);
    ~LogicServer() override;

    void On(const std::string& request, Handler handler);        // replaces the server's own handler of this request
    void AddRole(const std::string& user, const Value& role);    // a map; missing fields get default values
    void Push(const std::string& event, Value record, int64_t role = 0);    // role 0: to all clients
    ValueList requests(std::string_view name) const;                        // the latest with this name: 1000 at least

    // For Valley; called before the first client connects. The functions run on the server's thread.
    void Every(double seconds, std::function<void()> step);
    void OnLeave(std::function<void(int64_t role)> leave);
    // Returns the message as base64 text, as events contain it.
    std::string Encode(const std::string& type, const Value& record);

private:
    struct Visitor;
    struct World;
    std::unique_ptr<Client> Meet() override;
    std::unique_ptr<World> mWorld;
};

}
