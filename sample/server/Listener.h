#pragma once
#define ASIO_HAS_CO_AWAIT 1    // Asio doesn't detect coroutines with clang
#include <asio.hpp>
#include <cstdint>
#include <thread>

namespace Orvane {

using asio::use_awaitable;
using asio::ip::tcp;

// Accepts connections on 127.0.0.1, on a thread of its own from Start to Stop.
class Listener {
public:
    explicit Listener(uint16_t port) : mAcceptor(context, {asio::ip::address_v4::loopback(), port}) {}
    virtual ~Listener() = default;

    void Start() {
        asio::co_spawn(context, Accept(), asio::detached);
        mThread = std::thread([this] { context.run(); });
    }
    void Stop() {
        context.stop();
        if (mThread.joinable()) mThread.join();
    }
    uint16_t port() const { return mAcceptor.local_endpoint().port(); }

    asio::io_context context;

protected:
    virtual asio::awaitable<void> Talk(tcp::socket socket) = 0;    // must not throw

    asio::awaitable<void> Rest(double seconds) {
        if (seconds <= 0) co_return;
        asio::steady_timer timer(context, std::chrono::microseconds(int64_t(seconds * 1e6)));
        co_await timer.async_wait(use_awaitable);
    }

private:
    asio::awaitable<void> Accept() {
        for (;;) {
            asio::error_code error;
            tcp::socket socket = co_await mAcceptor.async_accept(asio::redirect_error(use_awaitable, error));
            if (error) co_await Rest(0.1);    // for instance if too many files are open
            else asio::co_spawn(context, Talk(std::move(socket)), asio::detached);
        }
    }

    tcp::acceptor mAcceptor;
    std::thread mThread;
};

}
