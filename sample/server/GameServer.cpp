/*
 * Runs the connections of a test server on one thread and sends their messages with the faults
 * that a test asks for. Talk owns a client for as long as its connection lasts and feeds it what
 * arrives. What a client says passes the spoil function and then goes to its Line, which delays,
 * queues, joins, cuts or breaks it off. Other threads reach the clients only through work posted
 * to the server's context.
 */
#include "server/GameServer.h"

#include <atomic>
#include <deque>
#include <mutex>
#include <vector>

#include "server/Listener.h"

namespace Orvane {

struct GameServer::State : Listener {
    GameServer& server;
    // Used only on the server's thread, so it needs no lock. The pointers belong to the running
    // Talk coroutines, which remove them before they end.
    std::vector<Client*> clients;
    // Atomic because CountClients may be called on any thread.
    std::atomic<int> count = 0;
    std::mutex lock;    // protects the members below
    std::function<void(Message&)> spoil;

    State(GameServer& server, uint16_t port) : Listener(port), server(server) {}
    asio::awaitable<void> Talk(tcp::socket socket) override;
    asio::awaitable<void> Repeat(double seconds, std::function<void()> work);
    using Listener::Rest;
};

// The connection to a client. Delayed messages may find it closed.
struct Line : std::enable_shared_from_this<Line> {
    GameServer::State& server;
    tcp::socket socket;
    std::deque<GameServer::Message> waiting;
    std::string held;    // bytes that are sent with the next message
    bool isWriting = false;

    Line(GameServer::State& server, tcp::socket socket) : server(server), socket(std::move(socket)) {}

    // `self` keeps the line alive while this coroutine waits, even if the client is gone by then.
    asio::awaitable<void> Say(std::shared_ptr<Line> self, GameServer::Message message) {
        co_await server.Rest(message.delay);
        waiting.push_back(std::move(message));
        // Only one coroutine writes at a time, or the pieces of two messages could mix. The one
        // that is writing finds this message in the queue when it is done with its own.
        if (isWriting) co_return;
        isWriting = true;
        while (!waiting.empty() && socket.is_open()) {
            GameServer::Message next = std::move(waiting.front());
            waiting.pop_front();
            // If "ab" joins the next message and "c" follows, "abc" is written at once, with the
            // pieces and the break of "c". Without a following message "ab" stays here.
            held += next.bytes;
            if (!next.joinsNext) co_await Write(std::exchange(held, {}), next);
        }
        isWriting = false;
    }

    asio::awaitable<void> Write(std::string bytes, const GameServer::Message& how) {
        asio::error_code error;
        // The limit counts held bytes, too. With 0 nothing is sent; a shorter message is sent
        // whole, and the connection breaks all the same.
        if (how.breakAfter >= 0) bytes.resize(std::min(bytes.size(), size_t(how.breakAfter)));
        // Ten bytes in pieces of 4 are sent as 4, 4 and 2. If there are no bytes, the step is 0,
        // but the loop doesn't start.
        size_t piece = how.piece > 0 ? how.piece : bytes.size();
        for (size_t at = 0; at < bytes.size() && !error; at += piece) {
            co_await asio::async_write(socket, asio::buffer(bytes.data() + at, std::min(piece, bytes.size() - at)),
                                       asio::redirect_error(use_awaitable, error));
            if (how.piece > 0) co_await server.Rest(0.0005);    // otherwise the pieces could be sent together
        }
        if (how.breakAfter >= 0 || error) socket.close(error);
    }
};

asio::awaitable<void> GameServer::State::Talk(tcp::socket socket) {
    auto client = server.Meet();
    // The line must be there before OnStart, which may already say something.
    auto line = client->mLine = std::make_shared<Line>(*this, std::move(socket));
    clients.push_back(client.get());
    ++count;
    try {
        line->socket.set_option(tcp::no_delay(true));
        client->OnStart();
        std::string received, buffer(64 << 10, 0);
        for (;;) {
            size_t size = co_await line->socket.async_read_some(asio::buffer(buffer), use_awaitable);
            received.append(buffer, 0, size);
            client->OnData(received);
        }
    } catch (const std::exception&) {}    // the client has gone, or has sent something invalid
    asio::error_code error;
    // The socket may be closed already, by Write or Drop. Closing it there makes the pending read
    // fail, which is how Talk gets here.
    line->socket.close(error);
    std::erase(clients, client.get());
    client->OnEnd();
    // Counted down after OnEnd, so that whoever sees the lower number knows that OnEnd is over.
    --count;
}

void GameServer::Client::Say(std::string name, std::string bytes) {
    Message message{std::move(name), std::move(bytes)};
    {
        // The lock is held while the function runs, so it must not call Say or Spoil of the same
        // server: that would wait for itself.
        std::lock_guard guard(mLine->server.lock);
        if (mLine->server.spoil) mLine->server.spoil(message);
    }
    if (!message.isLost) asio::co_spawn(mLine->server.context, mLine->Say(mLine, std::move(message)), asio::detached);
}

GameServer::GameServer(uint16_t port) : mState(std::make_unique<State>(*this, port)) {}
GameServer::~GameServer() = default;
void GameServer::Start() { mState->Start(); }
void GameServer::Stop() { mState->Stop(); }
// The port is bound in the constructor, so this works before Start. If 0 was passed, it tells
// which port the system chose.
uint16_t GameServer::port() const { return mState->port(); }
int GameServer::CountClients() const { return mState->count; }

// Returns before the connections are closed; CountClients falls only once each Talk has ended.
void GameServer::Drop() {
    ForEach([](Client& client) {
        asio::error_code error;
        client.mLine->socket.close(error);
    });
}

void GameServer::ForEach(std::function<void(Client&)> work) {
    asio::post(mState->context, [state = mState.get(), work = std::move(work)] {
        for (Client* client : state->clients) work(*client);
    });
}

asio::awaitable<void> GameServer::State::Repeat(double seconds, std::function<void()> work) {
    for (asio::steady_timer timer(context, std::chrono::steady_clock::now());;) {
        // Counts from the last due time, not from now, so that the time `work` takes doesn't add
        // up: with 0.5 it is due at 0.5, 1.0 and 1.5 seconds. After a long delay the missed runs
        // follow at once.
        timer.expires_at(timer.expiry() + std::chrono::microseconds(int64_t(seconds * 1e6)));
        co_await timer.async_wait(use_awaitable);
        work();
    }
}

void GameServer::Repeat(double seconds, std::function<void()> work) {
    asio::co_spawn(mState->context, mState->Repeat(seconds, std::move(work)), asio::detached);
}

// Affects messages said from now on, not those that already wait. An empty function ends the
// faults.
void GameServer::Spoil(std::function<void(Message&)> change) {
    std::lock_guard guard(mState->lock);
    mState->spoil = std::move(change);
}

}
