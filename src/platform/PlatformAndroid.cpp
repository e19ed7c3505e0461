#include "platform/PlatformAndroid.h"

#include "base/Json.h"
#include "context/GlobalContext.h"
#include "core/LogHelper.h"

namespace Orvane {

namespace {
    Value Flag(bool isSet) { return isSet ? "1" : "0"; }
    Value Text(const OptionalText& text) { return text ? Value(*text) : Value(); }
    ValueList Record(std::initializer_list<std::pair<std::string, Value>> fields) {
        return {Json::Write(Value::Map(fields))};
    }
}

void PlatformAndroid::Init(U8InitData initData) {
    LogHelper::Info("platform android init");
    SDKCall("initSDK");
    SDKCall("setupWithParams", Record({{"isAudit", Flag(initData.isAudit)},
                                       {"reportUrl", Text(initData.reportUrl)},
                                       {"channelKey", Text(initData.channelKey)},
                                       {"deviceId", Text(initData.deviceId)},
                                       {"extras", Text(initData.extras)}}));
}

void PlatformAndroid::Login() {
    LogHelper::Info("call login ...");
    SDKCall("setupWithParams", Record({{"useSDKRealName", Flag(GlobalContext::isUseSDKRealName)},
                                       {"useAntiAddiction", Flag(GlobalContext::isUseAntiAddiction)}}));
    SDKCall("login");
}

bool PlatformAndroid::Logout() {
    if (!IsSupportLogout()) return false;
    LogHelper::Info("call logout ...");
    return Ask("logout");
}

void PlatformAndroid::SubmitGameData(U8ExtraGameData data) {
    SDKCall("submitExtraData", Record({{"dataType", data.dataType},
                                       {"roleID", Text(data.roleID)},
                                       {"roleName", Text(data.roleName)},
                                       {"roleLevel", Text(data.roleLevel)},
                                       {"serverID", data.serverID},
                                       {"serverName", Text(data.serverName)},
                                       {"registTime", data.registTime},
                                       {"changeTime", data.changeTime},
                                       {"custom", Text(data.custom)},
                                       {"roleSex", Text(data.roleSex)},
                                       {"partyName", Text(data.partyName)},
                                       {"roleType", Text(data.roleType)},
                                       {"vipLevel", data.vipLevel},
                                       {"diamond", data.diamond},
                                       {"moneyType", Text(data.moneyType)}}));
}

void PlatformAndroid::Pay(U8PayParams data) {
    SDKCall("pay", Record({{"userId", data.userId},
                           {"playerName", data.playerName},
                           {"playerLevel", data.playerLevel},
                           {"productId", data.productId},
                           {"productName", data.productName},
                           {"productDesc", data.productDesc},
                           {"serverId", data.serverId},
                           {"postAmount", data.postAmount},
                           {"playerId", data.playerId},
                           {"timestamp", data.timestamp},
                           {"custom", data.custom},
                           {"exchange", data.exchange},
                           {"serverName", data.serverName}}));
}

void PlatformAndroid::CopyTextToClipboard(const std::string& text) {
    LogHelper::Info("call copyTextToClipboard");
    SDKCall("copyTextToClipboard", {text});
}

void PlatformAndroid::FaceBookShare(const std::string& content) {
    LogHelper::Info("call facebookshare");
    SDKCall("facebookshare", {content});
}

}
