// Sleep, loss and end of the application, and the ways back into the game.
#include "base/Text.h"
#include "components/SkinManager.h"
#include "context/AppMgr.h"
#include "context/EventDispatcher.h"
#include "context/GlobalContext.h"
#include "context/WindowHelper.h"
#include "core/CommonHelper.h"
#include "core/GlobalConstant.h"
#include "core/LogHelper.h"
#include "core/VxCoroutine.h"
#include "engine/objects/JavaBridge.h"
#include "engine/system/App.h"
#include "flow/ChainNodeManager.h"
#include "flow/FlowManager.h"
#include "flow/LogoutController.h"
#include "hud/CAtlasMng.h"
#include "hud/HUDNumberRender.h"
#include "hud/HUDTitleRender.h"
#include "net/LoginManager.h"
#include "net/NetworkManager.h"
#include "net/SpCache.h"
#include "platform/PlatformManager.h"
#include "resources/Notices.h"
#include "resources/ResLoaderMgr.h"
#include "resources/WaitNotice.h"
#include "scene/ChunkSystem.h"
#include "scene/SceneManager.h"
#include "script/LuaManager.h"

namespace Orvane {

void AppMgr::OnPause(bool isPause) {
    if (GlobalContext::currContextType == GlobalContext::ContextType::Game)
        GlobalContext::eventDispatcher->Execute(isPause ? VxEventType::OnPause : VxEventType::OnResume, ValueList{});
}

void AppMgr::OnQuit() {
    if (GlobalContext::luaManager) GlobalContext::luaManager->DoQuit();
    Logout(true);
    GlobalContext::Clean();
}

void AppMgr::OnLowMemory() {
    if (GlobalContext::luaManager) GlobalContext::luaManager->DoLowMemory();
}

void AppMgr::Logout(bool bSend) {
    Whereabouts::player().Decide();
    if (!GlobalConstant::IS_NETWORK || !GlobalContext::networkManager || !GlobalContext::networkManager->IsConnected())
        return;
    if (bSend)
        for (logoutController->DoReset(); !logoutController->IsCompleted();) logoutController->DoLoop();
    GlobalContext::networkManager->Disconnect();
}

void AppMgr::Stop() {
    Whereabouts::player().Decide();
    mErrorType = -100;
    if (GlobalContext::loginManager) GlobalContext::loginManager->Stop();
    if (GlobalContext::flowManager) GlobalContext::flowManager->Stop();
    if (Whereabouts::player().link() != Whereabouts::Link::Returning) {
        GlobalContext::skinManager->DoClean();
        GlobalContext::hudTitleRender->Clear();
    }
    if (GlobalContext::chunkSystem) GlobalContext::chunkSystem->set_Enabled(false);
    GlobalContext::atlasMng->Clear();
    GlobalContext::hudNumberRender->Clear();
    SpCache::Instance()->DoClean();
}

void AppMgr::GiveUpEntry(bool bReset) {
    if (mEntryNotice) return;    // the answer is awaited
    if (++Whereabouts::player().failedEntries < 2) return Relogin(bReset);
    Stop();
    GlobalContext::eventDispatcher->Execute(VxEventType::OnFlowNodeBreak, int64_t(0));    // no further try meanwhile
    struct Notice : Living {};
    mEntryNotice = Make<Notice>();
    Delegate<void()> goBack([this, bReset] { Relogin(bReset); }, mEntryNotice->life());
    CommonHelper::CountdownConfirm(Notices::Get("logicClosed"), 10, goBack);
}

void AppMgr::Relogin(bool bReset) {
    mEntryNotice = nullptr;
    mIsLoadFullVersionSuccess = false;
    if (bReset) Logout(true);
    Stop();
    Whereabouts::player().Leave();
    if (GlobalContext::chunkSystem) GlobalContext::chunkSystem->ClearScene();
    GlobalContext::resMgr->preDownLoadType = FileType::CREATEPLAYER;
    GlobalContext::Relogin(true);
    GlobalContext::chainNodeMgr->Relogin();
}

void AppMgr::Reconnect() {
    auto& platform = GlobalContext::platformManager;
    std::string url = Format("{0}static/server/{1}.json", platform->serverKey(), platform->GetChannelKey());
    // The answer is dropped if a relogin has ended this scene manager meanwhile.
    Delegate<void(bool)> onProbed([this, world = Ref(GlobalContext::sceneManager.get())](bool isReachable) {
        if (world && world == GlobalContext::sceneManager.get()) OnProbed(isReachable);
    });
    mProbe = VxCoroutine::Execute(
        [url, onProbed] { return CommonHelper::CheckInternetConnectionWithTimestamp(url, 5, onProbed); });
}

void AppMgr::OnProbed(bool isReachable) {
    if (!isReachable) return GlobalContext::eventDispatcher->Execute(VxEventType::OnNetError, int64_t(mErrorType));
    if (Whereabouts::player().shown == 0) return Relogin(false);    // there is no scene to come back to
    Stop();
    // Stops what is left of an earlier attempt.
    GlobalContext::eventDispatcher->Execute(VxEventType::OnFlowNodeBreak, int64_t(0));
    GlobalContext::eventDispatcher->Execute(VxEventType::OnFlowNodeReset, int64_t(0), "ReConnect");
    GlobalContext::Reconnect();
    GlobalContext::loginManager->set_isRolesFetched(false);
    WindowHelper::ShowWaitCircle(true);
    if (!GlobalContext::sceneManager) return;    // a script that heard of this has gone back to the login
    Whereabouts::player().Return();
    GlobalContext::eventDispatcher->Execute(VxEventType::OnFlowNodeExcute, ValueList{"ReConnect"});
}

void AppMgr::OnReconnectIsSuccess(int64_t, bool isSuccess) {
    if (Whereabouts::player().link() != Whereabouts::Link::Returning) return;
    if (!isSuccess) return Relogin(false);
    Whereabouts::player().EndReturn();
    GlobalContext::hudTitleRender->Clear();
    GlobalContext::hudNumberRender->Clear();
    if (!GlobalContext::sceneManager) return;
    if (GlobalContext::chunkSystem) GlobalContext::chunkSystem->set_Enabled(true);
    GlobalContext::sceneManager->ReconnectClearData();
    // The loss may have ended a change, of which only the level's data were there.
    int32_t shown = Whereabouts::player().shown;
    if (shown != 0 && GlobalContext::sceneManager->GetSceneData().levelId != shown)
        GlobalContext::sceneManager->UpdateLevelData(shown, 0);
}

void AppMgr::OnKickOut(int32_t type) {
    mErrorType = type;
    Logout(false);
    OnNetworkError();
}

void AppMgr::OnNetworkError() {
    const bool wasInScene = isLoadComplete();
    if (!Whereabouts::player().Lose()) return;
    mLossReason = std::exchange(mErrorType, -100);
    if (!wasInScene) return GiveUpEntry(true);
    std::exchange(Whereabouts::player().onHeroShown, {})();    // hides the loading window, which waits for the hero
    CommonHelper::SetEventSystemInputEnabled(true);            // a change of the scene has switched it off
    TellLoss();
    WindowHelper::ShowWaitCircle(false);
}

// Scripts offer to reconnect.
void AppMgr::TellLoss() { GlobalContext::eventDispatcher->Execute(VxEventType::OnNetError, int64_t(mLossReason)); }

void AppMgr::TellLossAgain() {
    if (!mProbe && !WaitNotice::IsAsked()) TellLoss();
}

void AppMgr::RestartApp() {
    if (App::platform != Platform::Android) return App::RestartProcess();
    JavaObject activity = JavaObject::CurrentActivity();
    auto intent = activity.Call<JavaObject>("getPackageManager")
                      .Call<JavaObject>("getLaunchIntentForPackage", {activity.Call<std::string>("getPackageName")});
    intent.Call("setFlags", {0x10008000});    // a new task in place of the old ones
    activity.Call("startActivity", {intent.handle()});
    activity.Call("finish");
    JavaObject process = JavaObject::Class("android.os.Process");
    process.Call("killProcess", {process.Call<int32_t>("myPid")});
}

}
