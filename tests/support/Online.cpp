#include "support/Online.h"

#include <stdexcept>
#include <thread>

#include "base/File.h"
#include "context/ConnectParams.h"
#include "engine/objects/Frame.h"
#include "platform/PlatformManager.h"
#include "support/Client.h"
#include "support/TextLoader.h"

namespace Orvane {

namespace {
    std::string Schema() { return ReadFile("sample/Assets/Proto/common.txt").value(); }
    void Must(bool isDone, const char* what) {
        if (!isDone) throw std::runtime_error(std::string(what) + " doesn't come");
    }
}

Online::Online(const std::string& platformFile) : logicServer(accounts, Schema()) {
    StartClient(platformFile);
    TextLoader::Use().labels["cs_proto"]["common"] = Schema();
    GlobalContext::Init(GlobalContext::ContextType::Update);
    GlobalContext::platformManager->PreLoad();
    GlobalContext::platformManager->DoLoad();
    Frame::Run(0.01, 3);    // loads the schema

    auto& params = ConnectParams::current();
    params.loginServerPort = loginServer.port();
    params.logicServerPort = logicServer.port();
    params.user = "user1";
    params.serverId = "3";
    params.rolename = "Ann";
    logicServer.AddRole(params.user, Value::Map({{"name", "Ann"}, {"level", 5}}));
}

Online::~Online() { Frame::Quit(); }

bool Online::Wait(const std::function<bool()>& isTrue, int32_t frames) {
    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(30);
    for (int32_t count = 0; !isTrue(); Frame::Run(0.01), ++count) {
        if (frames > 0 ? count == frames : std::chrono::steady_clock::now() > end) return false;
        std::this_thread::sleep_for(std::chrono::microseconds(100));    // lets the servers' threads run
    }
    return true;
}

void Online::LogIn() {
    ConnectHelper::ConnectLogin();
    Must(Wait([] { return GlobalContext::loginManager->subid() > 0; }), "the number");
}

void Online::Connect() {
    GlobalContext::loginManager->set_isRolesFetched(false);
    ConnectHelper::ConnectLogic();
    Must(Wait([] { return GlobalContext::loginManager->isRolesFetched(); }), "the list of roles");
}

void Online::Enter() {
    GlobalContext::loginManager->EnterGame();
    Must(Wait([] { return GlobalContext::loginManager->isLogicLogined(); }), "the role's login");
}

}
