#include "flow/LoginGameNode.h"

#include "context/AppMgr.h"
#include "context/ConnectParams.h"
#include "context/EventDispatcher.h"
#include "context/GlobalContext.h"
#include "context/SceneHelper.h"
#include "core/CommonHelper.h"
#include "core/GlobalConstant.h"
#include "core/LogHelper.h"
#include "core/MessageCode.h"
#include "flow/FlowManager.h"
#include "flow/Reachable.h"
#include "net/ConnectHelper.h"
#include "net/LoginManager.h"
#include "net/NetworkManager.h"
#include "platform/ReportMgr.h"
#include "resources/LangManager.h"
#include "resources/Notices.h"
#include "resources/ResourceHelper.h"

namespace Orvane::inline Node {

LoginGameNode::LoginGameNode() : SNode("LoginGame") {
    AddNode("ConnectLoginServer");
    AddNode("CennectLogicServer");
    AddNode("LoadPersistentScenes");
    AddNode("EnterRole");
}

void ConnectNode::Excute() {
    mLastTime = Clock::Stopwatch();
    nTryCount = 0;    // the last run may have been broken off between two tries
    Connect();
}

CheckNodeState ConnectNode::TryAgain(std::string_view notice) {
    mNotice.Await(notice);
    if (!ConnectHelper::IsTimeOut(mLastTime, 5)) return CheckNodeState::WAITING;
    if (!GlobalContext::networkManager->IsConnected()) {
        Connect();
        ++nTryCount;
    }
    if (nTryCount > 1) {
        nTryCount = 0;
        mNotice.End();
        return CheckNodeState::FAILED;
    }
    mLastTime = Clock::Stopwatch();
    return CheckNodeState::WAITING;
}

ConnectLoginServerNode::ConnectLoginServerNode() : ConnectNode("ConnectLoginServer") {
    AddNode("ConnectLoginServerSuccess");
    AddNode("ConnectLoginServerFailed");
}

void ConnectLoginServerNode::Enter() {
    GlobalContext::eventDispatcher->Register(VxEventType::OnLoginServerSuccess,
                                             Bind<&ConnectLoginServerNode::ConnectSuccess>(this));
}

void ConnectLoginServerNode::Exit() {
    ConnectNode::Exit();
    GlobalContext::eventDispatcher->UnRegister(VxEventType::OnLoginServerSuccess,
                                               Bind<&ConnectLoginServerNode::ConnectSuccess>(this));
}

void ConnectLoginServerNode::Connect() { ConnectHelper::ConnectLogin(); }

CheckNodeState ConnectLoginServerNode::Check() {
    return GlobalContext::loginManager->subid() < 0 ? CheckNodeState::FAILED : TryAgain("awaitLogin");
}

void ConnectLoginServerNode::ConnectSuccess(int64_t subid) {
    if (subid < 1) return;
    mResult = CheckNodeState::SUCCESS;
    ExecuteChild(mChilds[0]);
    Done();
}

void ConnectLoginServerSuccessNode::Enter() { ReportMgr::OnEnterLogin(); }

void ConnectLoginServerFailedNode::Excute() {
    if (!mRestart) mRestart = ReStartLogin().routine();
}

Task<> ConnectLoginServerFailedNode::ReStartLogin() {
    auto& events = GlobalContext::eventDispatcher;
    auto isOffline = [] { return IsCutOff(ConnectParams::current().loginServer); };
    const bool isCutOff = isOffline();
    while (isOffline())
        co_await CommonHelper::WaitForConfirm(
            GlobalContext::langManager->GetText(MessageCode::ERROR_COMMON_NETWORK_NOT_REACHABLE));
    if (isCutOff) Done();
    else events->Execute(VxEventType::OnFlowNodeBreak, int64_t(0));
    ResetNode("LoginGame");
    if (isCutOff) ExecuteChild("LoginGame");
    events->Execute(VxEventType::OnReconnectIsSuccess, int64_t(0), false);
    events->Execute(VxEventType::OnConnectInfo, int64_t(GlobalContext::loginManager->subid()));
    GlobalContext::loginManager->set_subid(0);
}

CennectLogicServerNode::CennectLogicServerNode() : ConnectNode("CennectLogicServer") {
    AddNode("CennectLogicServerSuccessEmpty");
    AddNode("CennectLogicServerFailed");
}

void CennectLogicServerNode::Connect() { ConnectHelper::ConnectLogic(); }

CheckNodeState CennectLogicServerNode::Check() {
    return GlobalContext::loginManager->isRolesFetched() ? CheckNodeState::SUCCESS : TryAgain("awaitLogic");
}

void CennectLogicServerFailedNode::Excute() {
    if (!Lock()) return;
    Delegate<void()> goBack([] { GlobalContext::appMgr->Relogin(false); }, life());
    CommonHelper::CountdownConfirm(Notices::Get("logicClosed"), 10, goBack);
}

void LoadPersistentScenesNode::Enter() { Scenes::OnLoaded(Bind<&LoadPersistentScenesNode::OnSceneLoaded>(this)); }
void LoadPersistentScenesNode::Exit() { Scenes::RemoveOnLoaded(Bind<&LoadPersistentScenesNode::OnSceneLoaded>(this)); }

void LoadPersistentScenesNode::Excute() {
    if (!Lock()) return;
    auto paths = SceneHelper::GetPersistentScenes();
    mLoadSceneDic.clear();
    for (auto& path : paths) mLoadSceneDic.insert(CommonHelper::GetFileName(path, false));
    for (auto& path : paths) LoadOne(path);
    if (paths.empty()) Done();
}

Task<> LoadPersistentScenesNode::LoadOne(std::string path) {
    if (co_await ResourceHelper::resLoader->LoadSceneAsync(path, SceneMode::Additive)) co_return;
    LogHelper::Error("a persistent scene can't be loaded: " + path);    // the game goes on without it
    if (mLoadSceneDic.erase(CommonHelper::GetFileName(path, false)) > 0 && mLoadSceneDic.empty()) Done();
}

void LoadPersistentScenesNode::OnSceneLoaded(Ref<Scene> scene, SceneMode) {
    if (scene) mLoadSceneDic.erase(scene->name);
    if (mLoadSceneDic.empty()) Done();
}

void EnterRoleNode::Excute() {
    if (!Lock()) return;
    GlobalContext::flowManager->LoadScene(ResourceHelper::ScenePath(GlobalConstant::SCENE_LEVEL_CREATE));
    Done();
}

void EnterRoleNode::OnEvent(int64_t id) {
    if (id != 0) return;
    Scenes::Load(GlobalConstant::SCENE_LEVEL_CREATE);
    Done();
}

}
