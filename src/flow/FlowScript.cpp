#include "flow/FlowScript.h"

#include "context/AppMgr.h"
#include "core/ProgressInfo.h"
#include "engine/system/Http.h"
#include "flow/CaseManager.h"
#include "flow/ChainNodeManager.h"
#include "flow/FlowManager.h"
#include "flow/LoadingCanvas.h"
#include "flow/VxNode.h"
#include "script/ScriptState.h"

namespace Orvane {

namespace {
    // Scripts read them only: the client writes there.
    template <auto Path> std::string PathOf(AppMgr* app) { return app->*Path; }

    // Downloads and requests begin with these addresses. One that names a file would have the client read it.
    const std::string& CheckServer(const std::string& url) {
        return Http::IsWeb(url) ? url : throw std::runtime_error("no web address: " + url);
    }
    void SetCdnUrl(AppMgr* app, const std::string& url) { app->set_cdnUrl(CheckServer(url)); }
    void SetCustomUrl(AppMgr* app, const std::string& url) { app->set_customUrl(CheckServer(url)); }
}

void RegisterFlowForScripts() {
    Enum<ChainScheme>("Orvane.Game.ChainScheme");
    Class<ChainNodeManager>("Orvane.Game.ChainNodeManager")
        .Property<&ChainNodeManager::currentNodeName>("currentNodeName")
        .Field<&ChainNodeManager::curChainScheme>("curChainScheme")
        .Field<&ChainNodeManager::isFinishURL>("isFinishURL")
        .Method<&ChainNodeManager::Run>("Run")
        .Method<&ChainNodeManager::Relogin>("Relogin")
        .Method<&ChainNodeManager::Clear>("Clear")
        .Method<&ChainNodeManager::GetNode>("GetNode(name, sonList)", Value())
        .Method<&ChainNodeManager::SetCurrentChainScheme>("SetCurrentChainScheme")
        .Method<&ChainNodeManager::SetProgressInfo>("SetProgressInfo")
        .Method<&ChainNodeManager::UpdateProgressInfo>("UpdateProgressInfo");
    Class<VxNode>("Orvane.Node.VxNode").Property<&VxNode::name>("name").Property<&VxNode::isDone>("isDone");

    Class<LoadingCanvas>("Orvane.LoadingCanvas")
        .Property<&LoadingCanvas::Instance>("Instance")
        .Method<&LoadingCanvas::ShowOrHideLoadingWindow>("ShowOrHideLoadingWindow");

    Class<AppMgr>("Orvane.AppMgr")
        .Method<&AppMgr::Relogin>("Relogin")
        .Method<&AppMgr::Restart>("Restart")
        .Method<&AppMgr::Reconnect>("Reconnect")
        .Method<&AppMgr::Logout>("Logout")
        .Method<&AppMgr::RestartApp>("RestartApp")
        .Method<&AppMgr::GetAppUpdatedId>("GetAppUpdatedId")
        .Method<&AppMgr::GetAppUpdatedUrl>("GetAppUpdatedUrl")
        .Method<&AppMgr::OpenAppUpdatedUrl>("OpenAppUpdatedUrl")
        .Property<&AppMgr::downloadAllUpdateRes>("downloadAllUpdateRes")
        .Method<&AppMgr::GetServerResFilesRootUrl>("GetServerResFilesRootUrl")
        .Method<&AppMgr::UpdateMainCamera>("UpdateMainCamera")
        .Property<&PathOf<&AppMgr::appAbPath>>("appAbPath")
        .Property<&PathOf<&AppMgr::sdAbPath>>("sdAbPath")
        .Property<&PathOf<&AppMgr::updatePath>>("updatePath")
        .Property<&PathOf<&AppMgr::appSteamPath>>("appSteamPath")
        .Property<&PathOf<&AppMgr::fileUpdatePath>>("fileUpdatePath")
        .Property<&PathOf<&AppMgr::recordPath>>("recordPath")
        .Property<&PathOf<&AppMgr::recordSdPath>>("recordSdPath")
        .Field<&AppMgr::isMobilePlatform>("isMobilePlatform")
        .Property<&AppMgr::cdnUrl, &SetCdnUrl>("cdnUrl")
        .Property<&AppMgr::customUrl, &SetCustomUrl>("customUrl")
        .Property<&AppMgr::serverListServer, &AppMgr::set_serverListServer>("serverListServer")
        .Property<&AppMgr::serverNotice, &AppMgr::set_serverNotice>("serverNotice")
        .Property<&AppMgr::isGetServerListSuccess, &AppMgr::set_isGetServerListSuccess>("isGetServerListSuccess")
        .Property<&AppMgr::isLoadFullVersionSuccess, &AppMgr::set_isLoadFullVersionSuccess>("isLoadFullVersionSuccess")
        .Property<&AppMgr::isLoadComplete, &AppMgr::set_isLoadComplete>("isLoadComplete")
        .Property<&AppMgr::isPauseLoop>("isPauseLoop")
        .Property<&AppMgr::mainCamera>("mainCamera")
        .Property<&AppMgr::curResFilesRootUrl>("curResFilesRootUrl")
        .Property<&AppMgr::serverResFilesRootUrl>("serverResFilesRootUrl")
        .Property<&AppMgr::serverPatchFilesRootUrl>("serverPatchFilesRootUrl")
        .Property<&AppMgr::serverVersionFilesRootUrl>("serverVersionFilesRootUrl");

    Class<FlowManager>("Orvane.FlowManager")
        .Method<&FlowManager::ChangeScene>("ChangeScene(sceneId, scenePos, type, dungeonId)")
        .Method<&FlowManager::ChangeFlow>("ChangeFlow(sceneId, scenePos, type, dungeonId)")
        .Method<&FlowManager::DailyFlow>("DailyFlow")
        .Method<&FlowManager::ChangeReset>("ChangeReset")
        .Method<&FlowManager::Stop>("Stop")
        .Property<&FlowManager::sceneId, &FlowManager::set_sceneId>("sceneId")
        .Property<&FlowManager::isChangingScene, &FlowManager::set_isChangingScene>("isRunning")
        .Property<&FlowManager::isFirstChangeScene, &FlowManager::set_isFirstChangeScene>("isFirstChangeScene")
        .Property<&FlowManager::changeSucc>("changeSucc")
        .Property<&FlowManager::isHeroShow, &FlowManager::set_isHeroShow>("isHeroShow");

    Class<CaseManager>("Orvane.Test.CaseManager")
        .Method<&CaseManager::Run>("Run(className, parm)")
        .Method<&CaseManager::Stop>("Stop");
}

}
