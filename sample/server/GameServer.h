#pragma once
#include <cstdint>
#include <functional>
#include <memory>
#include <string>

namespace Orvane {

// Base of the login server and the logic server: clients on 127.0.0.1, a thread of its own, and faults that tests can
// switch on.
class GameServer {
public:
    // A message that is about to be sent, and how it is sent.
    struct Message {
        std::string name;    // see LoginServer and LogicServer for the names
        std::string bytes;
        bool isLost = false;        // it isn't sent
        double delay = 0;           // seconds until it is sent; later messages may be sent earlier
        size_t piece = 0;           // it is sent in pieces of this many bytes; 0: as a whole
        bool joinsNext = false;     // it waits and is sent together with the next one
        int64_t breakAfter = -1;    // the connection breaks after so many bytes
    };

    virtual ~GameServer();
    uint16_t port() const;
    int CountClients() const;    // connected clients
    void Drop();                 // breaks all connections
    // `change` is called for every message before it is sent.
    void Spoil(std::function<void(Message& message)> change);

protected:
    // One connection. Its functions are called on the server's thread; an exception ends it.
    class Client {
    public:
        virtual ~Client() = default;
        virtual void OnStart() {}
        virtual void OnData(std::string& received) = 0;    // removes the complete messages from `received`
        virtual void OnEnd() {}                            // the connection is closed; not when the server stops
        void Say(std::string name, std::string bytes);

    private:
        friend class GameServer;
        std::shared_ptr<struct Line> mLine;
    };

    explicit GameServer(uint16_t port);
    virtual std::unique_ptr<Client> Meet() = 0;
    void Start();                                               // last in a constructor
    void Stop();                                                // first in a destructor
    void ForEach(std::function<void(Client& client)> work);     // on the server's thread
    void Repeat(double seconds, std::function<void()> work);    // on the server's thread, until the server stops

private:
    struct State;
    friend struct Line;
    std::unique_ptr<State> mState;
};

}
