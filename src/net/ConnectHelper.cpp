/*
 * Opens the connections to the login and logic servers and passes on what they send. Login data is
 * cut into lines for the login manager. Logic data goes to the login manager until it has accepted
 * the handshake, and to the protocol manager from then on.
 */
#include "net/ConnectHelper.h"

#include "base/Clock.h"
#include "context/AppMgr.h"
#include "context/ConnectParams.h"
#include "context/GlobalContext.h"
#include "core/GlobalConstant.h"
#include "core/LogHelper.h"
#include "net/LoginManager.h"
#include "net/NetworkManager.h"
#include "net/ProtoManager.h"

namespace Orvane {

namespace {
    // An exception of one message's handler is logged, and the next message is handled.
    template <class F> void Guard(F handle) {
        try {
            handle();
        } catch (const std::exception& error) { LogHelper::Error(error.what()); }
    }

    // Puts the received pieces together to lines, and handles each when it is complete.
    struct LoginLines {
        static constexpr size_t MAX_LINE = 65536;
        std::string received = {};
        void operator()(const Bytes& data) {
            received.append(data.begin(), data.end());
            // If "x" is waiting and "ab\ncd" arrives, "xab\n" is handled and "cd" waits for the
            // next piece. The line keeps its newline, which OnRecvLogin cuts off.
            for (size_t end; (end = received.find('\n')) != received.npos;) {
                std::string line = received.substr(0, end + 1);
                // Removed before it is handled, so that a line whose handler throws isn't handled
                // again.
                received.erase(0, end + 1);
                Guard([&] { GlobalContext::loginManager->OnRecvLogin(line); });
            }
            // Only an unfinished line is left here, and the limit keeps it from growing without
            // end.
            if (received.size() <= MAX_LINE) return;
            received.clear();
            LogHelper::Error("the login server has sent a line of more than 65536 bytes");
            GlobalContext::networkManager->Disconnect();
        }
    };

    void OnLogicData(const Bytes& data) {
        Guard([&] {
            if (GlobalContext::loginManager->isLogicConnected()) GlobalContext::protoManager->RecvProto(data);
            else GlobalContext::loginManager->OnRecvLogic({data.begin(), data.end()});
        });
    }
}

void ConnectHelper::ConnectLogin() {
    if (!GlobalConstant::IS_NETWORK) return;
    auto& network = GlobalContext::networkManager;
    auto& params = ConnectParams::current();
    if (network->IsConnectingTo(params.loginServer, params.loginServerPort)) return;
    GlobalContext::loginManager->ResetParam(false);    // what an interrupted login has left
    // A new LoginLines starts empty, so half a line from an earlier connection can't mix with the
    // new data.
    network->BeginConnect(params.loginServer, params.loginServerPort, LoginLines(), true, {});
}

void ConnectHelper::ConnectLogic() {
    if (!GlobalConstant::IS_NETWORK) return;
    auto& network = GlobalContext::networkManager;
    auto& params = ConnectParams::current();
    if (network->IsConnectingTo(params.logicServer, params.logicServerPort)) return;
    // Clears isLogicConnected, without which OnLogicData would take the answer to the new
    // handshake for an ordinary message.
    if (GlobalContext::loginManager->isLogicConnected()) GlobalContext::loginManager->Stop();
    GlobalContext::protoManager->mIsFetching = false;    // the old connection won't answer the request for the time
    // User and door are read when this is called, not when it is made.
    auto shakeHands = [&params] { GlobalContext::protoManager->SendHandshake(params.user, params.GetDoor()); };
    network->BeginConnect(params.logicServer, params.logicServerPort, OnLogicData, false, shakeHands);
}

void ConnectHelper::ShowNetworkError() {
    if (GlobalConstant::IS_NETWORK) GlobalContext::appMgr->OnNetworkError();
}

bool ConnectHelper::IsTimeOut(double lastTime, int32_t overTime) {
    // With a start at 100 and a limit of 30, this is true from 130 on.
    return GlobalConstant::IS_NETWORK && Clock::Stopwatch() - lastTime >= overTime;
}

}
