#pragma once
#include <cstdint>
#include <functional>
#include <memory>
#include <span>
#include <string>

#include "base/Value.h"

namespace Orvane::inline Game {

// One TCP connection to a game server; the next log-in makes a new one. To a login server bytes travel as they are. To a
// logic server each message follows its length: two bytes, big-endian.
class VxConnection {
public:
    static constexpr size_t SKYNET_HEAD_SIZE = 2;       // the length before a message
    static constexpr size_t MAX_BUFFER_SIZE = 65535;    // it and its message have to fit
    static inline int32_t MAX_CONNECT_TIME = 10000;     // milliseconds

    explicit VxConnection(bool bLogin) : mLoginSvr(bLogin) {}
    ~VxConnection() { Disconnect(); }

    // Both are set before Connect, and called from a thread of the connection's own; when Send fails, from there.
    std::function<void(const std::string& error)> onNetErrorEvent;
    std::function<void(Bytes buff)> onRecvDataEvent;

    // Keeps the caller waiting, at most for MAX_CONNECT_TIME. Too late is not too late for ever: it may still come alive.
    bool Connect(const std::string& str, int32_t port);
    bool IsConnected() const;
    bool IsSocketConnected() const;    // asks the socket itself
    void Send(std::span<const uint8_t> buff);
    void Disconnect();    // no handler runs any more

private:
    struct Link;
    const bool mLoginSvr;
    std::shared_ptr<Link> mLink;    // the thread shares it
};

}
