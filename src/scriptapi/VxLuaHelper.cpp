#include "scriptapi/VxLuaHelper.h"

#include "context/AppMgr.h"
#include "context/ConnectParams.h"
#include "context/EventDispatcher.h"
#include "context/GlobalContext.h"
#include "core/CommonHelper.h"
#include "core/GlobalConstant.h"
#include "core/LogHelper.h"
#include "core/ProfileHelper.h"
#include "core/VxCoroutine.h"
#include "core/VxKeyValue.h"
#include "engine/objects/SceneObject.h"
#include "engine/system/Waits.h"
#include "flow/CaseManager.h"
#include "flow/FlowManager.h"
#include "flow/LoadingCanvas.h"
#include "net/LoginManager.h"
#include "net/NetworkManager.h"
#include "net/ProtoManager.h"
#include "platform/LogManager.h"
#include "platform/PlatformManager.h"
#include "resources/HttpDownloadMgr.h"
#include "resources/ResLoaderMgr.h"
#include "scriptapi/VxLuaWrapper.h"

namespace Orvane {

namespace {
    void ExecuteChain(const char* name) {
        GlobalContext::eventDispatcher->Execute(VxEventType::OnFlowNodeExcute, ValueList{name});
    }
}

int64_t VxLuaHelper::GetTimeTick() { return Clock::Wall() / 1000; }
int32_t VxLuaHelper::GetDelayTime() {
    return GlobalConstant::IS_NETWORK && GlobalContext::protoManager ? GlobalContext::protoManager->mDelay : 0;
}

void VxLuaHelper::DoSchemeLoginGame() {
    auto& platform = GlobalContext::platformManager;
    if (GlobalConstant::IS_NETWORK && !platform->IsDefaultChannel() && !platform->IsLogined() &&
        !platform->IsWindowsChannel()) {
        LogHelper::Warning("sdk login failure...");
        return GlobalContext::appMgr->Relogin(false);
    }
    GlobalContext::resMgr->preDownLoadType = FileType::ESSGAME;
    GlobalContext::resMgr->subPackageType = FileType::CREATEPLAYER;
    ExecuteChain("LoginGame");
}

void VxLuaHelper::DoSchemeEnterGame() {
    if (GlobalConstant::IS_NETWORK && !GlobalContext::networkManager->IsConnected()) {
        LogHelper::Warning("connect server failure...");
        return GlobalContext::appMgr->Relogin(true);
    }
    GlobalContext::downloadMgr->UpdateDownLoadDatas();
    GlobalContext::resMgr->subPackageType = FileType::ESSGAME;
    ExecuteChain("EnterGame");
}

void VxLuaHelper::DoSchemeChangeScene(int32_t sceneId, float x, float y, float z, int32_t type) {
    // 0 or less stands for the place in which the hero is.
    if (sceneId > 0) VxLuaWrapper::CheckRow(sceneId < 5000 ? "world" : "level", sceneId);
    GlobalContext::flowManager->ChangeScene(sceneId, {x, y, z}, type, 0);
}

void VxLuaHelper::DownloadMissingFiles() {
    GlobalContext::downloadMgr->DownloadAfterABs();    // downloads the set of files that was chosen before
    GlobalContext::resMgr->preDownLoadType = FileType::CREATEPLAYER;
}

int32_t VxLuaHelper::GetCreatePlayerProf() { return GlobalContext::loginManager->GetCreatePlayerProf(); }

void VxLuaHelper::SetConnectParam(const ConnectParams& params) {
    ConnectParams::current() = params;
    auto& platform = GlobalContext::platformManager;
    if (!platform->IsDefaultChannel()) ConnectParams::current().user = platform->GenUserId();
    GlobalContext::logManager->InitLog(ConnectParams::current().user);
}

ConnectParams VxLuaHelper::GetConnectParam() { return ConnectParams::current(); }
void VxLuaHelper::ShowMsgPanel(const std::string& text, const Delegate<void()>& action,
                               const Delegate<void()>& cancelAction, const std::string& okStr,
                               const std::string& cancelStr) {
    CommonHelper::ShowMsgPanel(text, action, cancelAction, false, okStr, cancelStr);
}

void VxLuaHelper::Relogin() { GlobalContext::appMgr->Relogin(true); }
void VxLuaHelper::Reconnect() { GlobalContext::appMgr->Reconnect(); }
void VxLuaHelper::Disconnect() {
    if (GlobalContext::networkManager) GlobalContext::networkManager->Disconnect();
}

void VxLuaHelper::ReStart() {
    VxCoroutine::Execute([]() -> Task<> {
        co_await NextFrame();
        GlobalContext::appMgr->Restart();
    });
}

void VxLuaHelper::DeleteLoadingUICamera() {
    CommonHelper::DestroyScriptObj();
    SceneObject* camera = CommonHelper::GetLoadingUICameraGO();
    LoadingCanvas* between = GlobalContext::loadingCanvas.get();    // shown between scenes, and needed again
    if (!between || !camera || camera->transform.parent() != &between->transform()) Destroy(camera);
}

std::shared_ptr<VxKeyValue> VxLuaHelper::CreateKVData(std::string key, Value value) {
    return Make<VxKeyValue>(std::move(key), std::move(value));
}
bool VxLuaHelper::IsDebugMode() { return GlobalConstant::IS_DEBUG_MODE; }
bool VxLuaHelper::IsLuaProfileEnabled() { return ProfileHelper::enabled && ProfileHelper::profileLua; }
bool VxLuaHelper::isMD5CheckSerMode() { return GlobalContext::isMD5AuditMode; }

void VxLuaHelper::RunCase(const std::string& className, const std::string& param) {
    if (IsDebugMode() && GlobalContext::caseManager) GlobalContext::caseManager->Run(className, param);
}
void VxLuaHelper::StopCase() {
    if (IsDebugMode() && GlobalContext::caseManager) GlobalContext::caseManager->Stop(true);
}

}
