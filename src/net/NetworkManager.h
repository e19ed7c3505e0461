#pragma once
#include <atomic>
#include <memory>
#include <mutex>
#include <span>
#include <string>

#include "base/Fifo.h"
#include "core/VxSingleton.h"

namespace Orvane::inline Game {

class VxConnection;

// Owns the connection to the game server, and hands received messages to the main thread.
class NetworkManager : public VxSingleton<NetworkManager> {
public:
    using OnRecvData = Delegate<void(const Bytes&)>;
    static constexpr int32_t MAX_PACKET_FRAME = 500;
    static constexpr int32_t MAX_CHECK_COUNT = 1;
    static constexpr double MAX_CHECK_INTERVAL = 1;    // seconds
    static constexpr int32_t MAX_PAUSE_TIME = 160;     // seconds

    NetworkManager();
    ~NetworkManager();
    void Init() override;
    void DoClean() override;

    // Closes the former connection first. Blocks the caller, see VxConnection::Connect.
    bool Connect(const std::string& ip, int32_t port, OnRecvData callback, bool bLogin);
    // The same without blocking: `onConnected` is called in a later frame, once the connection stands. An attempt that
    // fails isn't reported.
    void BeginConnect(const std::string& ip, int32_t port, OnRecvData callback, bool bLogin,
                      Delegate<void()> onConnected);
    bool IsConnecting() const;
    bool IsConnectingTo(const std::string& ip, int32_t port) const {
        return IsConnecting() && ip == mHost && port == mPort;
    }
    void Disconnect();
    bool IsConnected() const;
    void Send(std::span<const uint8_t> buffData);    // nothing while there is no connection

    void RecvData();    // called in each frame: passes on at most MAX_PACKET_FRAME + 1 messages
    void CheckNet();    // reports a lost connection, once for each connect
    // The same, from the errors that the connection itself has reported. Nothing calls it today.
    void CheckVirtualNet();

    // Called by the connection, and by the application.
    void OnNetErrorEvent(const std::string&) { mConnectState = false; }    // on any thread, as the next one
    void OnRecvDataEvent(Bytes buff);
    void OnAppPause(const ValueList&);
    void OnAppResume(const ValueList&);

private:
    void Open(const std::string& ip, int32_t port, OnRecvData callback, bool bLogin);
    void CheckConnecting();
    void Lose();

    std::unique_ptr<VxConnection> mConnection;
    std::string mHost;    // of the connection
    int32_t mPort = 0;
    bool mIsBegun = false;    // by BeginConnect; until CheckConnecting sees how it has ended
    bool mIsLogin = false;
    Delegate<void()> mOnConnected;
    OnRecvData mOnRecvDataEvent;
    std::mutex mDataQueueLock;
    Fifo<Bytes> mDataQueue;
    std::atomic<bool> mConnectState = true;    // the connection has reported no error
    int32_t mConnectCheckCount = 0;
    bool mConnectChecking = false;    // CheckVirtualNet has reported the error
    int64_t mPauseTime = 0;           // seconds; 0: it isn't paused
    bool mOverTime = false;           // a lost connection has been reported
};

}
