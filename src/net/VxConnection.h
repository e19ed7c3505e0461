#pragma once
#include <cstdint>
#include <functional>
#include <memory>
#include <span>
#include <string>

#include "base/Value.h"

namespace Orvane::inline Game {

// One TCP connection to a game server; the next log-in makes a new one. A login server gets plain bytes. For a
// logic server each message is preceded by its length: two bytes, big-endian.
class VxConnection {
public:
    static constexpr size_t SKYNET_HEAD_SIZE = 2;       // the length before a message
    static constexpr size_t MAX_BUFFER_SIZE = 65535;    // for the length and its message
    static inline int32_t MAX_CONNECT_TIME = 10000;     // milliseconds

    explicit VxConnection(bool bLogin) : mLoginSvr(bLogin) {}
    ~VxConnection() { Disconnect(); }

    // Set both before Connect. They are called on the connection's thread; an error of Send on the caller's.
    std::function<void(const std::string& error)> onNetErrorEvent;
    std::function<void(Bytes buff)> onRecvDataEvent;

    // Blocks the caller for at most MAX_CONNECT_TIME. False: not connected yet; the attempt goes on and may still
    // succeed.
    bool Connect(const std::string& str, int32_t port);
    void Begin(const std::string& str, int32_t port);    // the same without a wait
    bool IsConnecting() const;                           // for MAX_CONNECT_TIME at most, until the server answers
    bool IsConnected() const;
    bool IsSocketConnected() const;    // asks the socket itself
    void Send(std::span<const uint8_t> buff);
    void Disconnect();    // waits for a running handler; none is called afterwards

private:
    struct Link;
    const bool mLoginSvr;
    std::shared_ptr<Link> mLink;    // shared with the thread
};

}
