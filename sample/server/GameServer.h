#pragma once
#include <cstdint>
#include <functional>
#include <memory>
#include <string>

namespace Orvane {

// What the login server and the logic server have in common: clients on 127.0.0.1, a thread of its own, and bad days.
class GameServer {
public:
    // Something that is about to be said, and how.
    struct Message {
        std::string name;    // LoginServer and LogicServer tell which there are
        std::string bytes;
        bool isLost = false;        // never said
        double delay = 0;           // seconds before it is said; others may overtake it
        size_t piece = 0;           // travels in pieces of so many bytes; 0: whole
        bool joinsNext = false;     // waits, and travels together with the next one
        int64_t breakAfter = -1;    // the connection breaks after so many bytes
    };

    virtual ~GameServer();
    uint16_t port() const;
    int CountClients() const;                                    // who are connected
    void Drop();                                                 // breaks all connections
    void Spoil(std::function<void(Message& message)> change);    // has the last word on everything that is said

protected:
    // One connection. It lives on the server's thread; an exception ends it.
    class Client {
    public:
        virtual ~Client() = default;
        virtual void OnStart() {}
        virtual void OnData(std::string& received) = 0;    // takes out what is complete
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
    void Repeat(double seconds, std::function<void()> work);    // there, too, until the server stops

private:
    struct State;
    friend struct Line;
    std::unique_ptr<State> mState;
};

}
