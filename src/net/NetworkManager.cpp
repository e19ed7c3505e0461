#include "net/NetworkManager.h"

#include "base/Clock.h"
#include "context/AppMgr.h"
#include "context/EventDispatcher.h"
#include "context/GlobalContext.h"
#include "context/Whereabouts.h"
#include "context/WindowHelper.h"
#include "core/GlobalConstant.h"
#include "net/ConnectHelper.h"
#include "net/ProtoManager.h"
#include "net/VxConnection.h"

namespace Orvane::inline Game {

NetworkManager::NetworkManager() = default;
// Disconnects before the queue is destroyed, since the connection's thread fills it.
NetworkManager::~NetworkManager() { Disconnect(); }

void NetworkManager::Init() {
    if (!GlobalConstant::IS_NETWORK) return;
    Repeat(Bind<&NetworkManager::RecvData>(this), 0, 0.005);
    Repeat(Bind<&NetworkManager::CheckNet>(this), 0, MAX_CHECK_INTERVAL);
    if (!GlobalContext::eventDispatcher) return;
    GlobalContext::eventDispatcher->Register(VxEventType::OnPause, Bind<&NetworkManager::OnAppPause>(this));
    GlobalContext::eventDispatcher->Register(VxEventType::OnResume, Bind<&NetworkManager::OnAppResume>(this));
}

void NetworkManager::DoClean() {
    Disconnect();
    std::lock_guard guard(mDataQueueLock);
    mDataQueue.clear();
    mConnectState = true;
    mConnectCheckCount = 0;
    mPauseTime = 0;
    mConnectChecking = mOverTime = false;
}

bool NetworkManager::Connect(const std::string& ip, int32_t port, OnRecvData callback, bool bLogin) {
    Open(ip, port, std::move(callback), bLogin);
    if (!mConnection->Connect(ip, port)) return false;
    mOverTime = false;
    return true;
}

void NetworkManager::BeginConnect(const std::string& ip, int32_t port, OnRecvData callback, bool bLogin,
                                  Delegate<void()> onConnected) {
    Open(ip, port, std::move(callback), bLogin);
    mOnConnected = std::move(onConnected);
    mIsBegun = true;
    mConnection->Begin(ip, port);
}

void NetworkManager::CheckConnecting() {
    if (!mIsBegun || IsConnecting()) return;
    if (IsConnected()) {
        mIsBegun = mOverTime = false;
        std::exchange(mOnConnected, {})();
    } else if (!mIsLogin) {
        Disconnect();    // a connection that stands only now is of no use: the server no longer waits for its handshake
    }
}

void NetworkManager::Open(const std::string& ip, int32_t port, OnRecvData callback, bool bLogin) {
    Disconnect();
    mHost = ip;
    mPort = port;
    mIsLogin = bLogin;
    {
        std::lock_guard guard(mDataQueueLock);
        mDataQueue.clear();    // messages of the former connection
    }
    mOnRecvDataEvent = std::move(callback);
    mConnection = std::make_unique<VxConnection>(bLogin);
    mConnection->onNetErrorEvent = [this](const std::string& error) { OnNetErrorEvent(error); };
    mConnection->onRecvDataEvent = [this](Bytes buff) { OnRecvDataEvent(std::move(buff)); };
}

void NetworkManager::Disconnect() {
    mConnection = nullptr;
    mIsBegun = false;
    mOnConnected = {};
}
bool NetworkManager::IsConnecting() const { return mConnection && mConnection->IsConnecting(); }
bool NetworkManager::IsConnected() const { return mConnection && mConnection->IsConnected(); }
void NetworkManager::Send(std::span<const uint8_t> buffData) {
    if (IsConnected()) mConnection->Send(buffData);
}

void NetworkManager::OnRecvDataEvent(Bytes buff) {
    std::lock_guard guard(mDataQueueLock);
    mDataQueue.Add(std::move(buff));
}

void NetworkManager::RecvData() {
    CheckConnecting();
    for (int32_t i = 0; i <= MAX_PACKET_FRAME; ++i) {
        std::unique_lock guard(mDataQueueLock);
        if (mDataQueue.empty()) return;
        Bytes buff = mDataQueue.Take();
        guard.unlock();
        mOnRecvDataEvent(buff);
    }
}

void NetworkManager::CheckNet() {
    if (!GlobalConstant::IS_NETWORK || GlobalContext::currContextType != GlobalContext::ContextType::Game || mOverTime)
        return;
    if (Whereabouts::player().link() != Whereabouts::Link::Fine || IsConnecting() ||
        !GlobalContext::protoManager->IsDisConnected())
        return;
    WindowHelper::ShowWaitCircle(true);
    Lose();
}

void NetworkManager::CheckVirtualNet() {
    if (mConnectState || mConnectChecking || ++mConnectCheckCount <= MAX_CHECK_COUNT) return;
    mConnectChecking = true;
    Disconnect();
    ConnectHelper::ShowNetworkError();
}

void NetworkManager::Lose() {
    mOverTime = true;
    Disconnect();
    ConnectHelper::ShowNetworkError();
}

void NetworkManager::OnAppPause(const ValueList&) { mPauseTime = int64_t(Clock::Stopwatch()); }

void NetworkManager::OnAppResume(const ValueList&) {
    if (mPauseTime != 0 && int64_t(Clock::Stopwatch()) - mPauseTime >= MAX_PAUSE_TIME) Lose();
}

}
