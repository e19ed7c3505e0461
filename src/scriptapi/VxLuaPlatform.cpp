/*
 * Static calls through which scripts read the account, the state of the SDK and the progress of a
 * download, and send game data. No state is kept here: the calls go straight to the objects in
 * GlobalContext, so these must be set up before a script calls. Several results at once come back
 * through reference parameters.
 */
#include "scriptapi/VxLuaPlatform.h"

#include "context/GlobalContext.h"
#include "core/ProgressInfo.h"
#include "platform/PlatformManager.h"
#include "resources/HttpDownloadMgr.h"
#include "resources/VersionMgr.h"

namespace Orvane {

std::string VxLuaPlatform::GetServerKey() { return GlobalContext::platformManager->GetPlatformInfo("serverKey"); }
std::string VxLuaPlatform::GetDeviceId() { return GlobalContext::platformManager->GetLoginResult().deviceId; }
std::string VxLuaPlatform::GetAppId() { return GlobalContext::platformManager->GetLoginResult().appId; }

std::string VxLuaPlatform::GetOpenId() {
    std::string id = GlobalContext::platformManager->GetLoginResult().openId;
    // The text "0" counts as no id, just like an empty one: both give passOpenId().
    return id.empty() || id == "0" ? GlobalContext::platformManager->passOpenId() : id;
}

void VxLuaPlatform::GetSDKLoginData(bool& isSuc, bool& isSwitchAccount, bool& isShowCenter) {
    auto& platform = GlobalContext::platformManager;
    isSuc = platform->IsLogined();
    isSwitchAccount = platform->IsSwitchAccount();
    isShowCenter = platform->IsShowCenter();
}

void VxLuaPlatform::SubmitLuaData(int32_t type, const ValueMap& table) {
    PlatformManager::Extra extra;
    // Each value goes in as text, whatever type the script gave it.
    for (auto& [key, value] : table) extra.Set(key, value.ToText());
    GlobalContext::platformManager->SubmitGameData(type, extra);
}

void VxLuaResource::GetDownloadedInfo(int64_t& downloadedSize, int64_t& totalSize, double& speed) {
    downloadedSize = GlobalContext::progressInfo().downloadedSize;
    totalSize = GlobalContext::verMgr->GetAfterUpdateSize();
    speed = GlobalContext::downloadMgr->GetDownloadSpeed();
}

}
