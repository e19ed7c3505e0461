#include "net/VxConnection.h"

#include <asio.hpp>
#include <atomic>
#include <chrono>
#include <condition_variable>
#include <cstring>
#include <mutex>
#include <thread>

#include "base/Text.h"
#include "core/LogHelper.h"

namespace Orvane::inline Game {

using asio::ip::tcp;

namespace {
    asio::io_context& Context() {
        // Never destroyed, since threads may still use it when the program ends.
        static auto& context = *new asio::io_context;
        return context;
    }
}

// The socket, and what its thread does with it.
struct VxConnection::Link {
    const bool isLogin;
    const std::function<void(const std::string&)> onError;
    const std::function<void(Bytes)> onData;

    std::atomic<bool> isConnected = false;
    std::mutex lock;    // handlers run under it
    std::condition_variable answered;
    std::atomic<bool> isAnswered = false;    // connected, or failed
    const std::chrono::steady_clock::time_point begin = std::chrono::steady_clock::now();
    bool isClosed = false;    // by the owner
    tcp::socket socket{Context()};
    size_t size = 0;    // received and not handed on yet
    uint8_t buffer[MAX_BUFFER_SIZE];

    void Run(const std::string& host, int32_t port) {
        try {
            Open(host, port);
            if (Answer(true))
                while (Receive()) {}
        } catch (const std::exception& error) { Tell(onError, error.what()); }
        Answer(false);
    }

    void Open(const std::string& host, int32_t port) {
        asio::error_code error;
        const auto places = tcp::resolver(Context()).resolve(host, std::to_string(port));
        for (auto family : {tcp::v4(), tcp::v6()})    // where IPv6 packets get lost, such an address takes minutes
            for (const tcp::endpoint place : places) {
                if (place.protocol() != family) continue;
                {
                    std::lock_guard guard(lock);
                    if (isClosed) return;
                    socket = tcp::socket(Context(), family);
                }
                socket.set_option(tcp::socket::receive_buffer_size(MAX_BUFFER_SIZE));
                socket.set_option(tcp::no_delay(true));
                socket.connect(place, error);
                if (!error) return;
            }
        throw std::system_error(error);
    }

    bool Answer(bool isSuccess) {
        std::lock_guard guard(lock);
        isConnected = isSuccess && !isClosed;
        isAnswered = true;
        answered.notify_all();
        return isConnected;
    }

    template <class Handler, class What> void Tell(const Handler& handler, What&& what) {
        std::lock_guard guard(lock);
        if (!isClosed && handler) handler(std::forward<What>(what));
    }

    bool Receive() {    // false when the stream has ended
        asio::error_code error;
        size += socket.read_some(asio::buffer(buffer + size, MAX_BUFFER_SIZE - size), error);
        if (error == asio::error::eof) return false;
        if (error) throw std::system_error(error);
        if (isLogin) HandOn(0, std::exchange(size, 0));
        else DecodeByHeader();
        return true;
    }

    void DecodeByHeader() {
        if (size <= SKYNET_HEAD_SIZE) return LogHelper::Error(Format("decode data too short:{0}", size));
        size_t at = 0;
        while (size - at > SKYNET_HEAD_SIZE) {
            size_t length = size_t(buffer[at] << 8 | buffer[at + 1]), end = at + SKYNET_HEAD_SIZE + length;
            if (end - at > MAX_BUFFER_SIZE)
                throw std::runtime_error(Format("a message of {0} bytes is too long", length));
            if (end > size) break;
            HandOn(at + SKYNET_HEAD_SIZE, length);
            at = end;
        }
        std::memmove(buffer, buffer + at, size -= at);
    }

    void HandOn(size_t at, size_t length) { Tell(onData, Bytes(buffer + at, buffer + at + length)); }
};

bool VxConnection::Connect(const std::string& str, int32_t port) {
    if (IsConnected()) return false;
    Begin(str, port);
    std::unique_lock guard(mLink->lock);
    mLink->answered.wait_for(guard, std::chrono::milliseconds(MAX_CONNECT_TIME),
                             [&] { return mLink->isAnswered.load(); });
    return mLink->isConnected;
}

void VxConnection::Begin(const std::string& str, int32_t port) {
    Disconnect();
    mLink = std::make_shared<Link>(mLoginSvr, onNetErrorEvent, onRecvDataEvent);
    std::thread([link = mLink, str, port] { link->Run(str, port); }).detach();
}

bool VxConnection::IsConnecting() const {
    auto limit = std::chrono::milliseconds(MAX_CONNECT_TIME);
    return mLink && !mLink->isAnswered && std::chrono::steady_clock::now() - mLink->begin < limit;
}

bool VxConnection::IsConnected() const { return mLink && mLink->isConnected; }

bool VxConnection::IsSocketConnected() const {
    if (!mLink) return false;
    std::lock_guard guard(mLink->lock);    // the thread may still be connecting
    asio::error_code error;
    mLink->socket.remote_endpoint(error);
    if (error) return false;
    char next;
    ssize_t count = recv(mLink->socket.native_handle(), &next, 1, MSG_PEEK | MSG_DONTWAIT);
    return count > 0 || (count < 0 && errno == EAGAIN);
}

void VxConnection::Send(std::span<const uint8_t> buff) {
    size_t headSize = mLoginSvr ? 0 : SKYNET_HEAD_SIZE;
    if (headSize + buff.size() >= MAX_BUFFER_SIZE)
        return LogHelper::Error(Format("encode data too long:{0}", buff.size()));
    asio::error_code error = asio::error::not_connected;
    uint8_t head[] = {uint8_t(buff.size() >> 8), uint8_t(buff.size())};
    std::array message{asio::const_buffer(head, headSize), asio::const_buffer(buff.data(), buff.size())};
    if (IsConnected()) asio::write(mLink->socket, message, error);
    if (!error) return;
    if (mLink && !IsSocketConnected()) mLink->isConnected = false;
    if (onNetErrorEvent) onNetErrorEvent(error.message());
}

void VxConnection::Disconnect() {
    if (!mLink) return;
    {
        std::lock_guard guard(mLink->lock);
        mLink->isClosed = true;
        mLink->isConnected = false;
        asio::error_code error;
        mLink->socket.shutdown(tcp::socket::shutdown_both, error);    // ends the thread's read, and so the thread
    }
    mLink = nullptr;
}

}
