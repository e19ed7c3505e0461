#include "platform/HttpHelper.h"

#include "base/Text.h"
#include "context/AppMgr.h"
#include "context/GlobalContext.h"
#include "engine/system/App.h"
#include "engine/system/Device.h"
#include "platform/PlatformManager.h"
#include "resources/HttpManager.h"

namespace Orvane {

void HttpHelper::PostSendPoint(GamePoint loginType, const std::string& playerId, const std::string& account) {
    // As it was at the first call.
    static const std::string& root = *new std::string(GlobalContext::appMgr->customUrl());
    GlobalContext::httpManager->Post(++reqId, root + "/api/convert",
                                     {{"login_type", std::to_string(int(loginType))},
                                      {"player_id", playerId},
                                      {"account", account},
                                      {"ieme", Device::uniqueId()}});
}

void HttpHelper::DecodeDownPageOpenId(const std::string& strInfo) {
    for (auto& part : Split(strInfo, ",")) {
        auto pieces = Split(part, "=");
        if (pieces.size() != 2 || pieces[0] != "ID") continue;
        outSendOpenId = pieces[1];
        return;
    }
}

std::string HttpHelper::GetDownPageOpenId(const std::string& account, GamePoint) {
    if (account != "0" && !account.empty()) return account;
    if (outSendOpenId == "0" && App::commandLine.size() > 1) DecodeDownPageOpenId(App::commandLine[1]);
    if (PlatformManager::mPassOpenId.empty()) PlatformManager::mPassOpenId = outSendOpenId;
    return outSendOpenId;
}

}
