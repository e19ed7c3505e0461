#include "platform/PlatformManager.h"

#include "base/Json.h"
#include "base/Text.h"
#include "context/AppMgr.h"
#include "context/ConnectParams.h"
#include "context/EventDispatcher.h"
#include "context/GlobalContext.h"
#include "core/BuildSettings.h"
#include "core/CommonHelper.h"
#include "core/GlobalConstant.h"
#include "core/LogHelper.h"
#include "core/MessageCode.h"
#include "core/ProgressInfo.h"
#include "engine/system/App.h"
#include "engine/system/Device.h"
#include "engine/system/Settings.h"
#include "platform/HttpHelper.h"
#include "platform/LogManager.h"
#include "platform/PlatformAndroid.h"
#include "platform/ReportMgr.h"
#include "platform/SdkProxy.h"
#include "resources/LangManager.h"
#include "resources/ParamConfigHelper.h"
#include "resources/ResLoaderMgr.h"

namespace Orvane {

namespace {
    constexpr const char* SDK_OBJECT = "VxSdkProxy";

    // Calls the SDK. A failure is logged with the name of the call, and gives `otherwise`.
    template <class T, class F> T Guarded(const char* name, T otherwise, F&& ask) {
        try {
            return ask();
        } catch (const std::exception&) {
            if (*name) Log::Warning(std::string(name) + " interface error!!");
        }
        return otherwise;
    }
}

void PlatformManager::Init() {
    mAuditServerKey = BuildSettings::auditServerUrl;
    mPlatformHandler = std::make_unique<PlatformAndroid>();
    if (SceneObject::Find(SDK_OBJECT)) return;
    mSDKInited = mSDKInitFail = false;
    SceneObject* proxy = SceneObject::Create(SDK_OBJECT);
    proxy->AddComponent<SdkProxy>();
    KeepAcrossScenes(proxy);
}

void PlatformManager::Loop() { ReportMgr::OnLoop(); }

void PlatformManager::DoClean() {
    mFirstLogin = false;
    mIsCleaning = RequestLogout();
    ResetSDKLoginData();
}

PlatformInterface& PlatformManager::Handler() const {
    if (mPlatformHandler) return *mPlatformHandler;
    throw std::runtime_error("the channel's SDK isn't there");
}

void PlatformManager::PreLoad() {
    mPlatformCfg = GlobalContext::logManager->GetPlatFormCfg();
    mServerKey = GetPlatformInfo("serverKey");
    mAuditServerKey = GetPlatformInfo("auditServerKey");
    mChannelKey = GetPlatformInfo("channelKey");
    mAuditChannelKey = GetPlatformInfo("auditChannelKey");
    mPlatformId = mPlatformCfg->GetInt("platformId", -1);
    if (mChannelKey.empty()) mChannelKey = DEFAULT_CHANNEL_KEY;
}

void PlatformManager::InitSdk() {
    U8InitData data;
    if (App::isMobile())
        data = {GlobalContext::isSubmitMode, GlobalContext::appMgr->customUrl(), mChannelKey, Device::uniqueId(), ""};
    Handler().Init(data);
}

void PlatformManager::DoLoad() {
    if (Split(mSdkChannekKey, "_").size() == 3) {
        if (mPlatformCfg) mPlatformCfg->SetValue("channelKey", mSdkChannekKey);
        mChannelKey = mSdkChannekKey;
    }
    SettleChannel();
    mDeviceId = Device::uniqueId();
    GlobalConstant::isMobilePlatform = (IsWindowsChannel() && !IsDefaultChannel()) || App::isMobile();
    GlobalConstant::IS_DEBUG_MODE =
        ParamConfigHelper::GetInt("isDebugMode", GlobalConstant::isMobilePlatform ? 0 : 1) == 1;
    if (!mSdkLoginData.isSuc) ResetSDKLoginData();
}

void PlatformManager::SettleChannel() {
    auto parts = Split(mChannelKey, "_");
    if (IsDefaultChannel() || parts.size() <= 2) mChannelData.platformKey = mChannelKey;
    else if (parts.size() == 3) mChannelData = {parts[0], parts[1], parts[2]};
    else LogHelper::Error("parse channel key failure.");
}

std::string PlatformManager::serverKey() {
    if (IsDefaultChannel() && Settings::GetInt("qrpn_sf") == 1) mServerKey = BuildSettings::alternateServerUrl;
    return mServerKey;
}

bool PlatformManager::IsAuditServer() const { return GlobalContext::resMgr->mLoadFromStreamingAssetsFirst; }

std::string PlatformManager::GetAppStoreUrl(uint64_t appId) const {
    if (appId == 0) appId = ParseNumber<uint64_t>(GetPlatformInfo("appId")).value_or(0);
    return Format("{0}/{1}/app/id{2}", BuildSettings::appStoreUrl, GetPlatformInfo("appRegion"), std::to_string(appId));
}

std::string PlatformManager::GetApkDownloadUrl(uint64_t appVersion) const {
    return Format("{0}App/Android/{1}/{2}.apk", GlobalContext::appMgr->cdnUrl(), std::to_string(appVersion),
                  mChannelKey);
}

U8LoginResult PlatformManager::GetLoginResult() {
    if (IsDefaultChannel()) {
        mSdkLoginData.timestamp = "0";
        mSdkLoginData.serverSign = BuildSettings::publishSign;
    }
    return mSdkLoginData;
}

std::string PlatformManager::GenUserId() const {
    const Value* forced = mForceUserIdDict.Find(mChannelKey);
    if (forced && *forced != Value("")) {
        LogHelper::Info(Format("force channelKey: {0} userid: {1}", mChannelKey, forced->text()));
        return forced->text();
    }
    std::string id = std::to_string(mSdkLoginData.channelId) + mChannelData.platformKey + mSdkLoginData.openId;
    LogHelper::Info("user id:" + id);
    return id;
}

void PlatformManager::CheckUserId() {
    std::string& user = ConnectParams::current().user;
    if (IsDefaultChannel() || IsWindowsChannel() || user != mChannelData.platformKey) return;
    user = GenUserId();
    if (user == mChannelData.platformKey)
        LogHelper::Error(
            Format("login key error:{0}, {1}, {2}", mChannelData.platformKey, user, mSdkLoginData.ToText()));
}

void PlatformManager::SetAuditSpecialData(const Value& data) {
    if (data.Has("forceUserId")) mForceUserIdDict = data["forceUserId"].map();
}

void PlatformManager::Login() {
    if (IsDefaultChannel()) return;
    LogHelper::Info("call login info...");
    Handler().Login();
    HttpHelper::PostSendPoint(GamePoint::ShowSdk, "0", "0");
}

void PlatformManager::Logout() { RequestLogout(); }

bool PlatformManager::RequestLogout() {
    if (IsDefaultChannel()) return false;
    LogHelper::Info("call logout info...");
    return Handler().Logout();
}

void PlatformManager::SwitchAccount() {
    if (IsDefaultChannel()) return;
    LogHelper::Info("call switch account ...");
    if (!mSdkLoginData.isSwitchAccount) return;
    Handler().Logout();
    Handler().Login();
}

void PlatformManager::ShowAccountCenter() {
    if (IsDefaultChannel()) return;
    LogHelper::Info("call show account center ...");
    if (mSdkLoginData.isShowCenter) Handler().ShowAccountCenter();
}

bool PlatformManager::Exit() {
    if (IsDefaultChannel()) return false;
    LogHelper::Info("call exit info...");
    return Handler().SDKExit();
}

void PlatformManager::TakeSdkChannel(const std::string& json) {
    Value payload;
    if (Json::TryParse(json, payload) && payload.Has("channelKey")) mSdkChannekKey = payload["channelKey"].ToText();
}

void PlatformManager::OnInitSuc(const std::string& json) {
    TakeSdkChannel(json);
    ReportMgr::OnInitSDK();
    mSDKInited = true;
}

void PlatformManager::OnInitFail(const std::string& json) {
    TakeSdkChannel(json);
    mSDKInitFail = true;
}

void PlatformManager::OnLoginSuc(const std::string& json) {
    mIsCleaning = false;
    if (!ParseLoginResult(json)) return LogHelper::Error("parse login result error.");
    auto result = mSdkLoginData;
    ConnectParams::current().user = GenUserId();
    LogHelper::Info(result.ToText());
    GlobalContext::eventDispatcher->Execute(VxEventType::OnSdkLoginCallback, int32_t(result.isSuc),
                                            int64_t(result.isSwitchAccount), int32_t(result.isShowCenter));
    HttpHelper::PostSendPoint(GamePoint::LoginSdk, "0", result.openId);
    ReportMgr::OnAccLogin();
}

bool PlatformManager::ParseLoginResult(const std::string& str) {
    Value payload;
    if (!Json::TryParse(str, payload) || payload.IsNone()) return false;
    ResetSDKLoginData();
    auto& login = mSdkLoginData;
    bool isGood = payload.IsMap();
    auto take = [&](const char* key, auto& field) {
        const Value* value = isGood ? payload.map().Find(key) : nullptr;
        if (!value) return;
        std::string text = value->ToText();
        using T = std::decay_t<decltype(field)>;
        if constexpr (std::is_same_v<T, std::string>) field = text;
        else if constexpr (std::is_same_v<T, bool>) {
            field = EqualsIgnoreCase(Trim(text), "true");
            isGood = field || EqualsIgnoreCase(Trim(text), "false");
        } else {
            auto number = ParseNumber<T>(text);
            field = number.value_or(0);
            isGood = number.has_value();
        }
    };
    take("isSuc", login.isSuc);
    take("isSwitchAccount", login.isSwitchAccount);
    take("isShowCenter", login.isShowCenter);
    take("userType", login.channelId);
    take("openId", login.openId);
    take("serverSign", login.serverSign);
    take("timestamp", login.timestamp);
    take("openKey", login.openKey);
    take("pipeName", login.pipeName);
    take("pfkey", login.pfkey);
    take("appId", login.appId);
    if (!isGood) {
        login.isSuc = false;    // an incomplete record counts as no login
        return false;
    }
    Log::Info("mSdkLoginData.appId=============== " + login.appId);
    login.subChannelKey = mSdkChannekKey;
    take("extraData", login.extraData);
    return true;
}

void PlatformManager::OnSwitchLogin() {
    GlobalContext::eventDispatcher->Execute(VxEventType::OnSdkSwitchCallback, ValueList{});
}

void PlatformManager::OnLogout() {
    if (std::exchange(mIsCleaning, false)) return;    // DoClean has asked for this logout itself
    GlobalContext::eventDispatcher->Execute(VxEventType::OnSdkLogoutCallback, ValueList{});
    GlobalContext::appMgr->Relogin(true);
}

void PlatformManager::OnForceRelogin() { GlobalContext::appMgr->Relogin(true); }
void PlatformManager::OnPayFinish() {
    GlobalContext::eventDispatcher->Execute(VxEventType::OnSdkPayCallback, ValueList{});
}

void PlatformManager::InitFailTips() {
    std::string text = GlobalContext::langManager->GetText(MessageCode::ERROR_INIT_FAILED);
    GlobalContext::progressInfo().SetError(text);
    CommonHelper::ShowMsgPanel(text, Bind<&PlatformManager::ExitGame>(this));
    Handler().InitFailTips();
}

bool PlatformManager::IsHairScreen() {
    return Guarded("HairScreen", false, [&] { return Handler().IsHairScreen(); });
}
std::string PlatformManager::GetDeviceInfo() {
    return Guarded<std::string>("GetDeviceInfo", "null", [&] { return Handler().GetDeviceInfo(); });
}
std::string PlatformManager::GetUserInfo() {
    return Guarded<std::string>("GetUserInfo", "null", [&] { return Handler().GetUserInfo(); });
}
std::string PlatformManager::GetVipInfo() {
    return Guarded<std::string>("GetVipInfo", "null", [&] { return Handler().GetVipInfo(); });
}
std::string PlatformManager::RealNameQuery() {
    return Guarded<std::string>("RealNameQuery", "null", [&] { return Handler().RealNameQuery(); });
}
std::string PlatformManager::RealNameRegister(const std::string& idnumber, const std::string& name) {
    return Guarded<std::string>("RealNameRegister", "null", [&] { return Handler().RealNameRegister(idnumber, name); });
}
std::string PlatformManager::FilterString(const std::string& text, int32_t sceneCode) {
    return Guarded<std::string>("", "{}", [&] { return Handler().FilterString(text, sceneCode); });
}
void PlatformManager::LoadUrlView(const std::string& text) {
    Guarded("LoadUrlView", 0, [&] { return Handler().LoadUrlView(text), 0; });
}
void PlatformManager::ShowOpenVip(int32_t, int32_t) {
    Guarded("ShowOpenVip", 0, [&] { return Handler().ShowOpenVip(), 0; });
}

void PlatformManager::CopyTextToClipboard(const std::string& text) {
    LogHelper::Info("call copyTextToClipboard info...");
    Handler().CopyTextToClipboard(text);
}

void PlatformManager::FaceBookShare(const std::string& content) {
    LogHelper::Info("call FaceBookShare info...");
    Handler().FaceBookShare(content);
}

}
