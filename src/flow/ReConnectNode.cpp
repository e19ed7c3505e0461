#include "flow/ReConnectNode.h"

#include "context/AppMgr.h"
#include "context/EventDispatcher.h"
#include "context/GlobalContext.h"
#include "context/WindowHelper.h"
#include "core/GlobalConstant.h"
#include "engine/objects/Scenes.h"
#include "flow/ChangeController.h"
#include "flow/FlowManager.h"
#include "net/ConnectHelper.h"
#include "net/LoginManager.h"
#include "net/NetworkManager.h"
#include "net/ProtoManager.h"
#include "resources/VersionMgr.h"
#include "scene/SceneManager.h"

namespace Orvane::inline Node {

namespace {
    // The scene has loaded, and the server has confirmed the player's entry: after a reconnect the scene may be there
    // first.
    bool IsEntered() {
        auto& change = GlobalContext::flowManager->changeController;
        return GlobalContext::appMgr->isLoadComplete() && (!change || change->IsCompleted());
    }
}

ReConnectNode::ReConnectNode() : SNode("ReConnect") {
    for (auto* child : {"GetServerMD5", "VersionCheck", "ConnectLoginServer", "CennectLogicServer",
                        "CennectLogicServerSuccess", "LoadSceneConfig", "ReEnterGame"})
        AddNode(child);
}

void ReConnectNode::Excute() {
    if (!std::exchange(mIsInit, true)) {
        mCompelteChildList.clear();    // a step of the last run may have ended since Enter
        auto children = mChilds;
        for (auto& child : children) ResetNode(child);
    }
    SNode::Excute();
}

void ReConnectNode::Reset() {
    mIsInit = false;
    SNode::Reset();
}

void ReConnectNode::Done() {
    mIsInit = false;
    SNode::Done();
    mIsDone = mLocked = false;    // ready for the next loss
}

void VersionCheckNode::Excute() {
    if (!Lock()) return;
    int32_t wanted = GlobalContext::verMgr->GetServerResVersion();
    if (wanted > 0 && wanted > GlobalContext::verMgr->currentResVersion) GlobalContext::appMgr->Relogin(false);
    else Done();
}

void CennectLogicServerSuccessNode::Excute() {
    if (!std::exchange(mIsInit, true)) {
        mLastTime = Clock::Stopwatch();
        if (GlobalConstant::IS_NETWORK && !GlobalContext::networkManager->IsConnected())
            return GlobalContext::appMgr->Relogin(false);
        GlobalContext::loginManager->EnterGame();
    }
    if (ConnectHelper::IsTimeOut(mLastTime, 10)) return GlobalContext::appMgr->Relogin(false);
    if (!GlobalContext::loginManager->isLogicLogined()) return;
    GlobalContext::eventDispatcher->Execute(VxEventType::OnReconnectIsSuccess, int64_t(0), true);
    Done();
}

void CennectLogicServerSuccessNode::Reset() {
    mIsInit = false;
    PNode::Reset();
}

void CennectLogicServerSuccessNode::Done() {
    mIsInit = false;
    PNode::Done();
}

void ReEnterGameNode::Enter() {
    GlobalContext::Init(GlobalContext::ContextType::Reconnect);
    GlobalContext::sceneManager->ReconnectInitData();
    GlobalContext::flowManager->LoginFlow();
    GlobalContext::flowManager->PrepareChangeScene(true);
    GlobalContext::sceneManager->SetIsNeedClearMsg(false);

    int32_t wanted = Whereabouts::player().AskAgain();
    if (auto& change = GlobalContext::flowManager->changeController) change->preSceneId = wanted;
    sceneId = Whereabouts::player().granted;
}

void ReEnterGameNode::Exit() {
    isWaitingForChangeAfter = false;
    if (mChangeAfter) mChangeAfter->Stop();    // another chain may have begun
    mChangeAfter = {};
}

void ReEnterGameNode::Excute() {
    if (isWaitingForChangeAfter) return;
    auto& change = GlobalContext::flowManager->changeController;
    if (change && change->hasFailed()) return GlobalContext::appMgr->Relogin(false);
    if (sceneId == GlobalContext::flowManager->sceneId()) Stay();
    else Move();
}

void ReEnterGameNode::Stay() {
    auto& flow = GlobalContext::flowManager;
    if (!IsEntered()) return flow->HandleReconnect();
    isWaitingForChangeAfter = true;
    Whereabouts::player().isChangingScene = true;    // until ChangeComplete
    GlobalContext::protoManager->set_specialPaused(true);
    flow->OnEnterGame();
    flow->BeforeChangeScene();
    flow->UpdatePlayerInfo();
    GlobalContext::sceneManager->CreateHero();
    mChangeAfter = ChangeAfter().routine();
}

Task<> ReEnterGameNode::ChangeAfter() {
    co_await GlobalContext::flowManager->ChangeAfter();
    WindowHelper::ShowWaitCircle(false);
    Done();
}

void ReEnterGameNode::Move() {
    GlobalContext::flowManager->HandleReconnect();
    if (Lock()) {
        ResetNode("StartChangeSceneFlow");
        GlobalContext::eventDispatcher->Execute(VxEventType::OnChangeSceneStart, int64_t(0));
        WindowHelper::ShowWaitCircle(false);
    }
    if (IsEntered()) Done();
}

void LoginOutGamNodes::Excute() {
    if (!Lock()) return;
    FlowManager::ShowLoadingWindow(false);
    if (GlobalContext::loginManager) GlobalContext::loginManager->set_subid(0);
    Scenes::Load(GlobalConstant::SCENE_LOADING);
    Done();
}

}
