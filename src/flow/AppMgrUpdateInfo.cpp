#include "base/Json.h"
#include "base/Text.h"
#include "context/AppMgr.h"
#include "context/GlobalContext.h"
#include "core/CommonHelper.h"
#include "core/LogHelper.h"
#include "core/MessageCode.h"
#include "platform/PlatformManager.h"
#include "resources/LangManager.h"
#include "resources/VersionMgr.h"

namespace Orvane {

namespace {
    template <class Number> Number ReadNumber(const Value& value) {
        return ParseNumber<Number>(value.ToText()).value_or(0);
    }
    bool IsOn(const Value& value) { return ReadNumber<int16_t>(value) == 1; }    // 1 or "1", but not true

    AppMgr::AppUpdatedInfo ReadUpdateUrl(const Value& data) {
        AppMgr::AppUpdatedInfo info;
        info.appId = ReadNumber<uint64_t>(data["appId"]);
        int32_t version = ReadNumber<int32_t>(data["appVersion"]);
        if (version <= 0) return info;
        info.appVersion = version;
        for (auto& [channel, url] : data["url"].map()) info.urls[channel] = url.ToText();
        return info;
    }
}

bool AppMgr::ParseAppUpateInfo(const std::string& listContent) {
    mAppUpdatedInfo.reset();
    Value record;
    if (!Json::TryParse(listContent, record) || !record.IsMap()) return false;
    const Value& other = record["other"];
    if (other.IsNone()) return true;
    if (!other.IsMap()) return false;

    if (!other["updateUrl"].IsNone()) mAppUpdatedInfo = ReadUpdateUrl(other["updateUrl"]);
    GlobalContext::isAuditMode = false;
    if (const Value& audit = other["auditSpecial"]; !audit.IsNone()) {
        LogHelper::Info("auditSpecial");
        GlobalContext::platformManager->SetAuditSpecialData(audit);
        for (auto& channel : audit["channel"].list())
            if (channel == Value(GlobalContext::platformManager->mChannelKey)) GlobalContext::isAuditMode = true;
    }
    if (other["submitFlag"].ToText() == "1") GlobalContext::isSubmitMode = true;
    auto take = [&](const char* name, bool& flag) {
        if (!other[name].IsNone()) flag = IsOn(other[name]);
    };
    take("downloadAllUpdateRes", mDownloadAllUpdateRes);
    take("isUseSDKRealName", GlobalContext::isUseSDKRealName);
    take("isUseAntiAddiction", GlobalContext::isUseAntiAddiction);
    return true;
}

std::string AppMgr::GetAppUpdatedUrl(const std::string& key) const {
    if (!mAppUpdatedInfo || mAppUpdatedInfo->appVersion <= 0) return {};
    if (mAppUpdatedInfo->appVersion != GlobalContext::verMgr->GetServerAppVersion()) return {};
    auto* url = mAppUpdatedInfo->urls.Find(key);
    return url ? *url : "";
}

void AppMgr::OpenAppUpdatedUrl() {
    auto& platform = GlobalContext::platformManager;
    const std::string& sdkKey = platform->GetChannelSubKey();
    std::string url = platform->GetChannelData().systemKey == "appstore"
                          ? platform->GetAppStoreUrl(GetAppUpdatedId())
                          : GetAppUpdatedUrl(sdkKey.empty() ? platform->mChannelKey : sdkKey);
    auto text = [](int32_t code) { return GlobalContext::langManager->GetText(code); };
    if (url.empty()) {
        CommonHelper::ShowMsgPanel(text(MessageCode::UPDATE_NEWVERSION), {}, {}, true);
        return;
    }
    auto open = [url] { GlobalContext::platformManager->LoadUrlView(CommonHelper::GetUrlWithTimestamp(url)); };
    CommonHelper::ShowMsgPanel(text(MessageCode::UPDATE_NEWVERSION_CONFIRM), open, {}, true);
}

}
