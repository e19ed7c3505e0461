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

// Owns the one connection to a game server, and brings what it receives to the main thread.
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

    // Closes the connection before. Keeps the caller waiting, see VxConnection::Connect.
    bool Connect(const std::string& ip, int32_t port, OnRecvData callback, bool bLogin);
    void Disconnect();
    bool IsConnected() const;
    void Send(std::span<const uint8_t> buffData);    // nothing while there is no connection

    void RecvData();           // hands on what has come, but at most MAX_PACKET_FRAME + 1 messages
    void CheckNet();           // a link that is lost is told once, until the next connect
    void CheckVirtualNet();    // the same by errors of the connection; nobody does so by himself

    // What is called when something happens.
    void OnNetErrorEvent(const std::string&) { mConnectState = false; }    // on any thread, as the next one
    void OnRecvDataEvent(Bytes buff);
    void OnAppPause(const ValueList&);
    void OnAppResume(const ValueList&);

private:
    void Lose();

    std::unique_ptr<VxConnection> mConnection;
    OnRecvData mOnRecvDataEvent;
    std::mutex mDataQueueLock;
    Fifo<Bytes> mDataQueue;
    std::atomic<bool> mConnectState = true;    // the connection has reported no error
    int32_t mConnectCheckCount = 0;
    bool mConnectChecking = false;    // its errors have been told
    int64_t mPauseTime = 0;           // seconds; 0: it isn't paused
    bool mOverTime = false;           // the link is known to be lost
};

}
