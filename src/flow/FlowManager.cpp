#include "flow/FlowManager.h"

#include <algorithm>

#include "base/Text.h"
#include "context/AppMgr.h"
#include "context/EventDispatcher.h"
#include "context/GlobalContext.h"
#include "context/PlayerInfo.h"
#include "context/WindowHelper.h"
#include "core/CommonHelper.h"
#include "core/GlobalConstant.h"
#include "core/LogHelper.h"
#include "core/ProgressInfo.h"
#include "core/TimerManager.h"
#include "engine/objects/Scenes.h"
#include "flow/ChangeController.h"
#include "flow/LoadingCanvas.h"
#include "hud/HUDNumberRender.h"
#include "hud/HUDTitleRender.h"
#include "net/ProtoManager.h"
#include "resources/AssetBundleManager.h"
#include "resources/HttpDownloadMgr.h"
#include "resources/LangManager.h"
#include "resources/Notices.h"
#include "scene/ChunkSystem.h"
#include "scene/SceneManager.h"
#include "script/LuaManager.h"

namespace Orvane {

void FlowManager::Init() {
    Scenes::OnLoaded(Bind<&FlowManager::OnLoaded>(this));
    Scenes::OnUnloaded(Bind<&FlowManager::OnSceneUnloaded>(this));
    sceneLightmapManager.Init();
}

void FlowManager::Loop() {
    auto& downloads = GlobalContext::downloadMgr;
    // Once the scripts run, a missing picture is no reason to disturb the player.
    const bool isStarting = !GlobalContext::luaManager;
    const bool isAsset = (isStarting || isChangingScene() || isLoadingScene()) &&
                         GlobalContext::assetBundleManager->HasAnyFileInServerLoad();
    const bool isHero = !isStarting && isAwaitingHero();
    if (!downloads->isAwaited() && !isAsset && !isHero) return mNotice.End();
    if (downloads->TakeProgress()) mNotice.End();
    mNotice.Await("awaitFiles");
}

void FlowManager::Uninit() {
    Scenes::RemoveOnLoaded(Bind<&FlowManager::OnLoaded>(this));
    Scenes::RemoveOnUnloaded(Bind<&FlowManager::OnSceneUnloaded>(this));
    sceneLightmapManager.Uninit();
    DoClean();
}

void FlowManager::DoClean() {
    ++mSession;
    Whereabouts::player().shown = 0;
    Whereabouts::player().onHeroShown = {};
    if (Whereabouts::player().isStill) Resume();    // flow objects that outlive the session must not stay paused
    ChangeReset();
    mFlowObjs.clear();
}

void FlowManager::AddFlowMgr(IVxFlow* flowObj) {
    if (std::ranges::find(mFlowObjs, flowObj) == mFlowObjs.end()) mFlowObjs.push_back(flowObj);
}

void FlowManager::TellOne(size_t index, const Moment& moment) {
    try {
        moment(*mFlowObjs[index]);
    } catch (...) { LogHelper::Exception(std::current_exception()); }
}
void FlowManager::Tell(const Moment& moment) {
    for (size_t i = 0; i < mFlowObjs.size(); ++i) TellOne(i, moment);
}
void FlowManager::TellLastFirst(const Moment& moment) {
    for (size_t i = mFlowObjs.size(); i-- > 0;)
        if (i < mFlowObjs.size()) TellOne(i, moment);
}

void FlowManager::LoginFlow() {
    Whereabouts::player().isFirstChange = true;
    Tell([](IVxFlow& flow) { flow.DoLogin(); });
}

void FlowManager::LogoutFlow() {
    Tell([](IVxFlow& flow) { flow.DoLogout(); });
}
void FlowManager::DailyFlow() {
    Tell([](IVxFlow& flow) { flow.DoDaily(); });
}
void FlowManager::BeforeChangeScene() {
    TellLastFirst([](IVxFlow& flow) { flow.DoChangeBefore(); });
    // The scene's loop rests until the change is done: names and numbers that are gone would hang there, over nobody.
    if (GlobalContext::hudTitleRender) GlobalContext::hudTitleRender->UpdateLogic();
    if (GlobalContext::hudNumberRender) GlobalContext::hudNumberRender->UpdateLogic();
}

void FlowManager::OnEnterGame() {
    Tell([](IVxFlow& flow) { flow.DoEnterGame(); });
    GlobalContext::chunkSystem->ChangeScene();
}

// Whether another change is running, or the way back after a lost connection, which also enters a scene.
bool FlowManager::IsUnderWay() const {
    const bool isComingBack = GlobalConstant::IS_NETWORK && Whereabouts::player().isAway();
    if (!isChangingScene() && !isComingBack) return false;
    LogHelper::Warning("pre change is running.");
    return true;
}

void FlowManager::ChangeScene(int32_t sceneId, const Vector3& scenePos, int32_t type, int64_t dungeonId) {
    if (IsUnderWay()) return;
    int32_t answer = sceneId == 0 ? 0 : GlobalContext::sceneManager->CheckSceneData(sceneId);
    if (answer == -2) return LogHelper::Warning("target scene data error.");
    if (answer == -1) return LogHelper::Warning("same scene data.");
    if (answer != 0) return LogHelper::Warning("change scene error.");
    ChangeFlow(sceneId, scenePos, type, dungeonId);
}

void FlowManager::ChangeFlow(int32_t sceneId, const Vector3& scenePos, int32_t type, int64_t dungeonId) {
    if (IsUnderWay()) return;
    LogHelper::Check("EnterGame");
    Destroy(mRefusal);
    if (changeController) ChangeReset();
    else changeController = Make<ChangeController>();
    Whereabouts::player().Ask();
    bool isOnline = GlobalConstant::IS_NETWORK;
    if (sceneId <= 0) sceneId = isOnline ? PlayerInfo::player().mapId : GlobalConstant::SINGLE_SCENE_ID();
    changeController->preSceneId = sceneId;
    changeController->scenePos = scenePos;
    changeController->set_type(type);
    changeController->dungeonId = dungeonId;
    if (isOnline) mTimerId = GlobalContext::timerManager->AddTimer(0, 10, Bind<&FlowManager::TryChangeScene>(this));
    else set_sceneId(sceneId);    // without a server nobody has to grant the scene

    const int32_t session = mSession;    // scripts hear the events, and may go back to the login
    GlobalContext::eventDispatcher->Execute(VxEventType::OnFlowNodeReset, int64_t(0), "StartChangeSceneFlow");
    if (!isOnline && session == mSession)
        GlobalContext::eventDispatcher->Execute(VxEventType::OnChangeSceneStart, int64_t(0));
}

void FlowManager::TryChangeScene() {
    if (!changeController || changeSucc() || !GlobalConstant::IS_NETWORK) return;
    if (!changeController->IsCompleted()) {
        if (changeController->isSceneEntered() && Whereabouts::player().Load())
            GlobalContext::eventDispatcher->Execute(VxEventType::OnChangeSceneStart, int64_t(0));
        return changeController->DoLoop();
    }
    int32_t error = changeController->errorCode;    // read before ChangeReset clears it
    bool isNowhere = changeController->hasFailed() && Whereabouts::player().shown == 0;
    if (error == 0) ChangeEnd();
    else ChangeReset();    // the first change after a login stays due when it was refused
    if (isNowhere)
        TellNoWay(GlobalContext::langManager->Has(error) ? GlobalContext::langManager->GetText(error)
                                                         : Notices::Get("sceneRefused"));
    if (error == 0) return;
    LogHelper::Error(Format("change scene failure: {0}", error));
    WindowHelper::ShowError(error);
}

// Shows the reason and leads back to the login: the player is in no scene, or in one that can't be loaded.
void FlowManager::TellNoWay(const std::string& reason) {
    Destroy(mRefusal);
    mRefusal = CommonHelper::ShowMsgPanel(reason, Bind<&AppMgr::Restart>(GlobalContext::appMgr.get()), {}, false,
                                          Notices::Get("toLogin"));
}

bool FlowManager::PrepareChangeScene(bool isReconnect) {
    int64_t dungeonId = changeController ? changeController->dungeonId : 0;
    if (!isReconnect && !GlobalContext::sceneManager->UpdateLevelData(sceneId(), dungeonId)) {
        LogHelper::Warning("current scene error. ");
        if (GlobalContext::sceneManager->GetSceneData().levelId != sceneId()) TellNoWay(Notices::Get("sceneUnknown"));
        return false;
    }
    GlobalContext::progressInfo().Clear();
    GlobalContext::hudNumberRender->Clear();
    // Else the player can't answer whether to reconnect, or a message that stays while the scene is entered again.
    if (Whereabouts::player().link() != Whereabouts::Link::Lost && !WaitNotice::IsAsked())
        CommonHelper::SetEventSystemInputEnabled(false);
    GlobalContext::protoManager->set_specialPaused(true);
    Whereabouts::player().isStill = true;
    Tell([](IVxFlow& flow) { flow.DoPauseLoop(true); });
    GlobalContext::chunkSystem->set_Enabled(false);
    return true;
}

void FlowManager::Resume() {
    Whereabouts::player().isStill = false;
    TellLastFirst([](IVxFlow& flow) { flow.DoPauseLoop(false); });
}

void FlowManager::HandleReconnect() {
    if (changeController) changeController->DoLoop();
}

void FlowManager::Stop() {
    ++mSession;
    ChangeReset();
}

// Called when the scene is complete. While the connection is lost it does nothing: the reconnect enters the scene
// again.
void FlowManager::ChangeComplete() {
    if (GlobalConstant::IS_NETWORK && Whereabouts::player().Enter())
        GlobalContext::protoManager->set_specialPaused(false);
}

void FlowManager::ChangeReset() {
    Whereabouts::player().EndChange();
    if (mTimerId != 0) GlobalContext::timerManager->RemoveTimer(std::exchange(mTimerId, 0));
    if (changeController) changeController->DoReset();
}

void FlowManager::ChangeEnd() {
    Whereabouts::player().isFirstChange = false;
    ChangeReset();
}

bool FlowManager::isAwaitingHero() const {
    auto& window = GlobalContext::loadingCanvas;
    return Whereabouts::player().onHeroShown && window && window->object().activeInHierarchy();
}

void FlowManager::ShowLoadingWindow(bool isShow) {
    if (GlobalContext::loadingCanvas) GlobalContext::loadingCanvas->ShowOrHideLoadingWindow(isShow);
    else LogHelper::Warning("there is no loading window");
}

}
