/*
 * Sends events to the analytics SDK under one app id, after checking whether this build and
 * channel may report. OnInit has to come first, since IsForbidReport answers true until it has
 * run. The steps of a new device are also held back by IsFunnelClosed, and OnEnterLogin ends them
 * by storing the old-device setting. Errors take a slower path: the log callback shortens, counts
 * and queues them, and OnLoop sends a few per call. The flags, counts and queue last for one run,
 * while the marks for device and player are kept in Settings.
 */
#include "platform/ReportMgr.h"

#include <deque>
#include <unordered_map>

#include "base/Text.h"
#include "context/GlobalContext.h"
#include "context/PlayerInfo.h"
#include "core/BuildSettings.h"
#include "core/GlobalConstant.h"
#include "engine/system/AnalyticsSdk.h"
#include "engine/system/App.h"
#include "engine/system/Device.h"
#include "engine/system/Settings.h"
#include "platform/PlatformManager.h"
#include "resources/VersionMgr.h"

namespace Orvane {

namespace {
    constexpr const char* IS_OLD_DEVICE = "is_olddevice_report";
    constexpr const char* IS_USER_OLD = "user_sdk_{0}";
    constexpr size_t MAX_ERROR_CHARS = 1024;
    constexpr int MAX_REPEATS = 6, MAX_UPLOADS = 2;

    bool isInited = false, isForbidReport = false, isActived = false, isSDKInit = false;
    std::string appId;
    // How often it was queued.
    std::unordered_map<std::string, int>& errorMsgDic = *new std::unordered_map<std::string, int>;
    // Refers to a heap object that is never deleted, so no destructor at exit can take the queue
    // away from a late log callback.
    std::deque<std::string>& uploadList = *new std::deque<std::string>;

    void Track(const std::string& event, const ValueMap& properties) {
        AnalyticsSdk::current().Track(appId, event, properties);
    }
    bool IsFunnelClosed() { return ReportMgr::IsForbidReport() || ReportMgr::isOldDevice(); }

    std::string User() { return GlobalContext::platformManager->GenUserId(); }
    std::string AppVersion() { return std::to_string(GlobalContext::verMgr->GetCodeVersion()); }
    std::string ResVersion() { return std::to_string(GlobalContext::verMgr->GetUseResVersion()); }
    PlayerInfo* Player() {    // null: nobody has logged in
        PlayerInfo& player = PlayerInfo::player();
        return player.playerId != 0 ? &player : nullptr;
    }
}

void ReportMgr::OnInit(bool enableLog) {
    if (std::exchange(isInited, true)) return;
    appId = BuildSettings::analyticsAppId;    // also where nothing is reported, since OnSetTrackEnable needs it
    isForbidReport = App::isDesktop();
    if (isForbidReport) return;
    // A stored value replaces the built-in one; an empty text counts as not stored.
    auto setting = [](const char* key, const std::string& otherwise) {
        std::string stored = Settings::GetText(key);
        return stored.empty() ? otherwise : stored;
    };
    appId = setting(GlobalConstant::Vx_REQ_APPID, appId);
    AnalyticsSdk::current().Init(appId, setting(GlobalConstant::Vx_REQ_PATH, BuildSettings::analyticsServerUrl));
    AnalyticsSdk::current().SetLogging(enableLog);
    // An OnInitSDK call made before this point was dropped, because reports are forbidden until
    // isInited is set. If the SDK is already running, the step is made up for here.
    if (GlobalContext::platformManager && PlatformManager::mSDKInited) OnInitSDK();
}

std::string ReportMgr::GetChannelKey() {
    auto* platform = GlobalContext::platformManager.get();
    if (!platform) return "null";
    return platform->mSdkChannekKey.empty() ? platform->mChannelKey : platform->mSdkChannekKey;
}

bool ReportMgr::IsForbidReport() {
    // The key is searched for "publish", so "publish_windows" is stopped as well. Without a
    // platform manager the key is "null", which does not match.
    return !isInited || isForbidReport || GlobalContext::isAuditMode || GlobalContext::isMD5AuditMode ||
           Contains(GetChannelKey(), PlatformManager::DEFAULT_CHANNEL_KEY);
}

bool ReportMgr::isOldDevice() { return Settings::GetInt(IS_OLD_DEVICE) == 1; }
void ReportMgr::set_isOldDevice(bool isOld) { Settings::SetInt(IS_OLD_DEVICE, isOld); }

void ReportMgr::OnInitSDK() {
    // The funnel is tested first. While it is closed, || stops there and isSDKInit stays false, so
    // a later call can still send the event.
    if (IsFunnelClosed() || std::exchange(isSDKInit, true)) return;
    Track("sdkInitialize", {{"deviceId", Device::uniqueId()}});
}

void ReportMgr::OnActiviteGame() {
    if (std::exchange(isActived, true) || IsFunnelClosed()) return;
    Track("activateGame", {{"deviceId", Device::uniqueId()}});
}

void ReportMgr::OnAccLogin() {
    if (IsFunnelClosed()) return;
    Track("accLogin", {{"deviceId", Device::uniqueId()}, {"useracc", User()}, {"channelKey", GetChannelKey()}});
}

void ReportMgr::OnEnterLogin() {
    if (IsFunnelClosed()) return;
    Track("enterLogin", {{"appVersion", AppVersion()},
                         {"resVersion", ResVersion()},
                         {"deviceId", Device::uniqueId()},
                         {"useracc", User()},
                         {"channelKey", GetChannelKey()}});
    // Closes the funnel for this device, so it belongs after the last step. The early return skips
    // it: a device that may not report is not marked as old.
    set_isOldDevice(true);
}

void ReportMgr::OnLogin() {
    if (IsForbidReport()) return;
    PlayerInfo* player = Player();
    // Comes before the role event, so that the event is sent under this id. Player 1001 logs in as
    // "1001"; without a player the id is "0".
    AnalyticsSdk::current().Login(appId, std::to_string(player ? player->playerId : 0));
    OnClientRoleLogin();
}

void ReportMgr::OnClientRoleLogin() {
    OnToEventPresetProperties();
    Track("clientRoleLogin", {{"deviceId", Device::uniqueId()},
                              {"appversion", AppVersion()},
                              {"resversion", ResVersion()},
                              {"userAcc", User()},
                              {"channelKey", GetChannelKey()}});
}

// Once for each player and device.
void ReportMgr::OnToEventPresetProperties() {
    PlayerInfo* player = Player();
    // Player 1001 gets the key "user_sdk_1001", so another player on the same device still has the
    // properties sent.
    std::string setting = Format(IS_USER_OLD, player ? player->playerId : 0);
    if (Settings::GetInt(setting) == 1) return;
    ValueMap properties;
    for (auto& [name, value] : AnalyticsSdk::current().PresetProperties(appId))
        properties.Set(name.substr(1) + "_x", value);    // "#os": "os_x"
    AnalyticsSdk::current().SetUserProperties(appId, properties);
    Settings::SetInt(setting, 1);
}

void ReportMgr::OnLogout() {
    if (!IsForbidReport()) AnalyticsSdk::current().Logout(appId);
}

void ReportMgr::OnTrackEvent(const std::string& eventName, const ValueMap& proper) {
    if (!IsForbidReport()) Track(eventName, proper);
}
void ReportMgr::OnSetTrackEnable(bool isOn) { AnalyticsSdk::current().SetTracking(appId, isOn); }

void ReportMgr::InitBugReport() {
    // Needs OnInit before it; otherwise reports count as forbidden and the callback is not
    // subscribed.
    if (!IsForbidReport()) Log::Subscribe(&ReportMgr::OnLogCallbackHandler);
}

void ReportMgr::OnLogCallbackHandler(std::string condition, std::string stackTrace, LogKind kind) {
    if (kind != LogKind::Error && kind != LogKind::Exception) return;
    // Shortened before it is counted, so errors that differ only after the first 1024 characters
    // share one count.
    std::string text(FirstChars(condition + "\n" + stackTrace, MAX_ERROR_CHARS));
    int& count = errorMsgDic[text];
    // Of eight equal errors six are queued and two dropped. OnLoop then needs three calls to send
    // the six.
    if (count >= MAX_REPEATS) return;
    ++count;
    uploadList.push_back(std::move(text));
}

void ReportMgr::OnLoop() {
    for (int i = 0; i < MAX_UPLOADS && !uploadList.empty(); ++i) {
        std::string text = std::move(uploadList.front());
        // Removed before it is reported, so an error logged while reporting can only join the end
        // of the queue. The loop's limit keeps such errors from holding up the frame.
        uploadList.pop_front();
        OnReportErrorStack(text);
    }
}

void ReportMgr::OnReportErrorStack(const std::string& text) {
    ValueMap properties{{"deviceId", Device::uniqueId()},
                        {"channelKey", GetChannelKey()},
                        {"useracc", User()},
                        {"appVersion", AppVersion()},
                        {"resVersion", ResVersion()}};
    // Errors before the login go out without the role's fields.
    if (PlayerInfo* player = Player()) {
        if (!player->name.empty()) properties.Set("roleName", player->name);
        properties.Set("level", player->level);
        properties.Set("userid", player->playerId);
    }
    properties.Set("gpu_model", Device::graphicsName);
    properties.Set("errorstack", text);
    Track("reportErrorStack", properties);
}

}
