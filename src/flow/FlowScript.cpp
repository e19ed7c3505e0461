#include "flow/FlowScript.h"

#include "flow/AppMgr.h"
#include "flow/FlowManager.h"
#include "flow/LoadingCanvas.h"
#include "script/ScriptState.h"

namespace Orvane {

void RegisterFlowForScripts() {
    Class<LoadingCanvas>("Orvane.LoadingCanvas")
        .Property<&LoadingCanvas::Instance>("Instance")
        .Method<&LoadingCanvas::ShowOrHideLoadingWindow>("ShowOrHideLoadingWindow");

    Class<AppMgr>("Orvane.AppMgr")
        .Method<&AppMgr::Relogin>("Relogin")
        .Method<&AppMgr::Restart>("Restart")
        .Method<&AppMgr::Reconnect>("Reconnect")
        .Method<&AppMgr::Logout>("Logout")
        .Method<&AppMgr::RestartApp>("RestartApp")
        .Method<&AppMgr::GetServerResFilesRootUrl>("GetServerResFilesRootUrl")
        .Method<&AppMgr::UpdateMainCamera>("UpdateMainCamera")
        .Field<&AppMgr::appAbPath>("appAbPath")
        .Field<&AppMgr::sdAbPath>("sdAbPath")
        .Field<&AppMgr::updatePath>("updatePath")
        .Field<&AppMgr::appSteamPath>("appSteamPath")
        .Field<&AppMgr::fileUpdatePath>("fileUpdatePath")
        .Field<&AppMgr::recordPath>("recordPath")
        .Field<&AppMgr::recordSdPath>("recordSdPath")
        .Field<&AppMgr::isMobilePlatform>("isMobilePlatform")
        .Property<&AppMgr::cdnUrl, &AppMgr::set_cdnUrl>("cdnUrl")
        .Property<&AppMgr::customUrl, &AppMgr::set_customUrl>("customUrl")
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
        .Method<&FlowManager::ChangeScene>("ChangeScene")
        .Method<&FlowManager::ChangeFlow>("ChangeFlow")
        .Method<&FlowManager::DailyFlow>("DailyFlow")
        .Method<&FlowManager::ChangeReset>("ChangeReset")
        .Method<&FlowManager::Stop>("Stop")
        .Property<&FlowManager::sceneId, &FlowManager::set_sceneId>("sceneId")
        .Property<&FlowManager::isRunning, &FlowManager::set_isRunning>("isRunning")
        .Property<&FlowManager::isFirstChangeScene, &FlowManager::set_isFirstChangeScene>("isFirstChangeScene")
        .Property<&FlowManager::changeSucc>("changeSucc")
        .Property<&FlowManager::isHeroShow, &FlowManager::set_isHeroShow>("isHeroShow");
}

}
