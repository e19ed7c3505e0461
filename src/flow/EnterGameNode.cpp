#include "flow/EnterGameNode.h"

#include "context/AppMgr.h"
#include "context/EventDispatcher.h"
#include "context/GlobalContext.h"
#include "core/GlobalConstant.h"
#include "flow/FlowManager.h"
#include "net/LoginManager.h"
#include "net/NetworkManager.h"

namespace Orvane::inline Node {

EnterGameNode::EnterGameNode() : SNode("EnterGame") {
    AddNode("CheckCreateRole");
    AddNode("DoLoginFlow");
}

void EnterGameNode::Enter() {
    for (auto* name : {"ShowLoadingWindow", "LoadingScene", "LoadLoadingTexture"}) ResetNode(name);
    SNode::Enter();
}

void CheckCreateRoleNode::Enter() {
    GlobalContext::eventDispatcher->Register(VxEventType::OnEnterGameError,
                                             Bind<&CheckCreateRoleNode::OnEnterGameError>(this));
    if (!GlobalConstant::IS_NETWORK || GlobalContext::networkManager->IsConnected())
        GlobalContext::loginManager->EnterGame();
    else GlobalContext::appMgr->Relogin(true);
}

void CheckCreateRoleNode::Excute() {
    if (!GlobalContext::loginManager->isLogicLogined()) return;
    FlowManager::ShowLoadingWindow(true);
    Done();
}

void CheckCreateRoleNode::Exit() {
    GlobalContext::eventDispatcher->UnRegister(VxEventType::OnEnterGameError,
                                               Bind<&CheckCreateRoleNode::OnEnterGameError>(this));
}

void CheckCreateRoleNode::OnEnterGameError(int64_t) {
    GlobalContext::eventDispatcher->Execute(VxEventType::OnFlowNodeBreak, int64_t(0));
    ResetNode("EnterGame");
}

void DoLoginFlowNode::Excute() {
    auto& login = GlobalContext::loginManager;
    if (login->isRunning() || !Lock()) return;
    if (!login->isLogicLogined()) return GlobalContext::appMgr->Relogin(true);
    auto enterScene = [] { GlobalContext::flowManager->ChangeScene(0, {}, 0, 0); };
    GlobalContext::flowManager->LoginFlow();
    if (GlobalConstant::IS_NETWORK) enterScene();
    GlobalContext::Init(GlobalContext::ContextType::Game);
    if (!GlobalConstant::IS_NETWORK)
        enterScene();    // without a server it begins at once, and needs the scene's managers
    Done();
}

}
