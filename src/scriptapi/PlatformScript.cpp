/*
 * Exposes the platform folder to scripts: the SDK front end, its login and channel records,
 * performance settings, logging, device state, HTTP helpers and event reporting. Most entries bind
 * a C++ member directly under a script name. The functions above the registration cover the cases
 * where a script table has to become a C++ argument: ToExtra turns it into text pairs for
 * SubmitGameData, while TrackEvent passes it on as it is. Several PlatformManager methods can also
 * be reached through Orvane.VxLuaPlatform, so a changed signature shows in both places.
 */
#include "scriptapi/PlatformScript.h"

#include "platform/HttpHelper.h"
#include "platform/LogManager.h"
#include "platform/PerformManager.h"
#include "platform/PlatformManager.h"
#include "platform/ReportMgr.h"
#include "platform/ToolManager.h"
#include "script/ScriptState.h"

namespace Orvane {

namespace {
    // Flattens a script table into text pairs. Each value goes through ToText, so numbers, flags
    // and nested tables lose their type here and the receiver sees only their text form. An empty
    // table gives an empty Extra.
    PlatformManager::Extra ToExtra(const ValueMap& table) {
        PlatformManager::Extra extra;
        for (auto& [key, value] : table) extra.Set(key, value.ToText());
        return extra;
    }
    // Registered as if it were a method of PlatformManager: the first parameter is the object, and
    // the script supplies the rest. It exists because a script has a ValueMap to give, while this
    // overload of the C++ method wants an Extra.
    void SubmitGameData(PlatformManager* platform, int32_t dataType, ValueMap extra) {
        // This calls the member overload with the number first, not this function again. The other
        // overload takes JSON text first and the number second.
        platform->SubmitGameData(dataType, ToExtra(extra));
    }
    // Unlike SubmitGameData above, this leaves the values typed, with no ToText step. There is no
    // object parameter either, since OnTrackEvent is called on the class itself.
    void TrackEvent(std::string name, ValueMap properties) { ReportMgr::OnTrackEvent(name, properties); }
}

void RegisterPlatformForScripts() {
    // SubmitGameData is registered twice. With a number first it goes to the adapter above, and
    // the ValueMap() given here is the default for extra: SubmitGameData(3) becomes
    // SubmitGameData(3, {}) and sends an empty Extra. With text first it goes to the JSON
    // overload. The order of entries in this list says nothing about the order of calls.
    // passOpenId has a setter, while serverKey passes only a getter.
    Class<PlatformManager>("Orvane.PlatformManager")
        .Method<&PlatformManager::PreLoad>("PreLoad")
        .Method<&PlatformManager::InitSdk>("InitSdk")
        .Method<&PlatformManager::DoLoad>("DoLoad")
        .Property<&PlatformManager::serverKey>("serverKey")
        .Property<&PlatformManager::passOpenId, &PlatformManager::set_passOpenId>("passOpenId")
        .Field<&PlatformManager::mChannelKey>("mChannelKey")
        .Field<&PlatformManager::mSdkChannekKey>("mSdkChannekKey")
        .Field<&PlatformManager::mPlatformId>("mPlatformId")
        .Field<&PlatformManager::mSDKInited>("mSDKInited")
        .Field<&PlatformManager::mSDKInitFail>("mSDKInitFail")
        .Method<&PlatformManager::GetPlatformInfo>("GetPlatformInfo")
        .Method<&PlatformManager::GetAppParam>("GetAppParam")
        .Method<&PlatformManager::GetChannelKey>("GetChannelKey")
        .Method<&PlatformManager::GetAuditChannelKey>("GetAuditChannelKey")
        .Method<&PlatformManager::GetAuditServerKey>("GetAuditServerKey")
        .Method<&PlatformManager::GetChannelSubKey>("GetChannelSubKey")
        .Method<&PlatformManager::GetPlatformId>("GetPlatformId")
        .Method<&PlatformManager::GetChannelData>("GetChannelData")
        .Method<&PlatformManager::IsDefaultChannel>("IsDefaultChannel")
        .Method<&PlatformManager::IsDefaultFLChannel>("IsDefaultFLChannel")
        .Method<&PlatformManager::IsWindowsChannel>("IsWindowsChannel")
        .Method<&PlatformManager::IsWindowsDefaultChannel>("IsWindowsDefaultChannel")
        .Method<&PlatformManager::IsAuditServer>("IsAuditServer")
        .Method<&PlatformManager::GetAppStoreUrl>("GetAppStoreUrl")
        .Method<&PlatformManager::GetApkDownloadUrl>("GetApkDownloadUrl")
        .Method<&PlatformManager::IsInited>("IsInited")
        .Method<&PlatformManager::IsInitFail>("IsInitFail")
        .Method<&PlatformManager::IsLogined>("IsLogined")
        .Method<&PlatformManager::IsSwitchAccount>("IsSwitchAccount")
        .Method<&PlatformManager::IsShowCenter>("IsShowCenter")
        .Method<&PlatformManager::GetLoginResult>("GetLoginResult")
        .Method<&PlatformManager::GenUserId>("GenUserId")
        .Method<&PlatformManager::CheckUserId>("CheckUserId")
        .Method<&PlatformManager::SetAuditSpecialData>("SetAuditSpecialData")
        .Method<&PlatformManager::SetPlatformData>("SetPlatformData")
        .Method<&PlatformManager::Login>("Login")
        .Method<&PlatformManager::Logout>("Logout")
        .Method<&PlatformManager::SwitchAccount>("SwitchAccount")
        .Method<&PlatformManager::ShowAccountCenter>("ShowAccountCenter")
        .Method<&PlatformManager::Exit>("Exit")
        .Method<&PlatformManager::Pay>("Pay(nKey, amount, chargeType, productId, productName, custom)")
        .Method<&SubmitGameData>("SubmitGameData(dataType, extra)", ValueMap())
        .Method<As<void(const std::string&, int32_t)>(&PlatformManager::SubmitGameData)>(
            "SubmitGameData(json, dataType)")
        .Method<&PlatformManager::PostLogin>("PostLogin")
        .Method<&PlatformManager::IsHairScreen>("IsHairScreen")
        .Method<&PlatformManager::GetDeviceInfo>("GetDeviceInfo")
        .Method<&PlatformManager::CopyTextToClipboard>("CopyTextToClipboard")
        .Method<&PlatformManager::LoadUrlView>("LoadUrlView")
        .Method<&PlatformManager::ExitGame>("ExitGame")
        .Method<&PlatformManager::InitFailTips>("InitFailTips")
        .Method<&PlatformManager::GetUserInfo>("GetUserInfo")
        .Method<&PlatformManager::GetVipInfo>("GetVipInfo")
        .Method<&PlatformManager::RealNameQuery>("RealNameQuery")
        .Method<&PlatformManager::RealNameRegister>("RealNameRegister(idnumber, name)")
        .Method<&PlatformManager::ShowOpenVip>("ShowOpenVip(vipType, time)")
        .Method<&PlatformManager::FilterString>("FilterString(text, sceneCode)")
        .Method<&PlatformManager::FaceBookShare>("FaceBookShare");

    // No constructor is registered, so this entry gives scripts a way to read a ChannelData they
    // receive but none to create one.
    Class<ChannelData>("Orvane.ChannelData")
        .Field<&ChannelData::platformKey>("platformKey")
        .Field<&ChannelData::systemKey>("systemKey")
        .Field<&ChannelData::platformName>("platformName");

    // Fields are exposed by name, one line each, and there is no constructor. A member added to
    // the struct stays invisible to scripts until it gets a line here.
    Class<U8LoginResult>("Orvane.U8LoginResult")
        .Field<&U8LoginResult::isSuc>("isSuc")
        .Field<&U8LoginResult::isSwitchAccount>("isSwitchAccount")
        .Field<&U8LoginResult::isShowCenter>("isShowCenter")
        .Field<&U8LoginResult::channelId>("channelId")
        .Field<&U8LoginResult::openId>("openId")
        .Field<&U8LoginResult::channelKey>("channelKey")
        .Field<&U8LoginResult::timestamp>("timestamp")
        .Field<&U8LoginResult::serverSign>("serverSign")
        .Field<&U8LoginResult::platformId>("platformId")
        .Field<&U8LoginResult::deviceId>("deviceId")
        .Field<&U8LoginResult::subChannelKey>("subChannelKey")
        .Field<&U8LoginResult::appId>("appId")
        .Field<&U8LoginResult::appKey>("appKey")
        .Field<&U8LoginResult::openKey>("openKey")
        .Field<&U8LoginResult::pipeName>("pipeName")
        .Field<&U8LoginResult::pfkey>("pfkey")
        .Field<&U8LoginResult::extraData>("extraData")
        .Field<&U8LoginResult::QMTuid>("QMTuid")
        .Field<&U8LoginResult::QMTtoken>("QMTtoken")
        .Field<&U8LoginResult::QMTpf>("QMTpf")
        .Field<&U8LoginResult::QMTextend>("QMTextend");

    // GetSetting and SetSetting each have a number and a text overload under one script name, so
    // the type of the second argument tells them apart: GetSetting(key, 30) fits the int32_t
    // version and GetSetting(key, "high") the string one. The const in the two GetSetting
    // signatures is part of the type As must match. Fields such as mQuality reach the member
    // directly, whereas GetQuality and SetQuality run code, so the two routes need not behave
    // alike.
    Class<PerformManager>("Orvane.PerformManager")
        .Field<&PerformManager::MAX_EFFECT>("MAX_EFFECT")
        .Field<&PerformManager::LOW_FPS>("LOW_FPS")
        .Method<&PerformManager::DoLoad>("DoLoad")
        .Method<&PerformManager::GetQuality>("GetQuality")
        .Method<&PerformManager::GetQualityInSetting>("GetQualityInSetting")
        .Method<&PerformManager::SetQuality>("SetQuality")
        .Method<&PerformManager::GetFPS>("GetFPS")
        .Method<&PerformManager::IsLowFps>("IsLowFps")
        .Method<&PerformManager::GetShowMonster>("GetShowMonster")
        .Method<&PerformManager::CanShowPlayerEffect>("CanShowPlayerEffect")
        .Method<&PerformManager::CanShowPet>("CanShowPet")
        .Method<&PerformManager::CanShowEffect>("CanShowEffect")
        .Method<&PerformManager::EffectChange>("EffectChange")
        .Method<&PerformManager::UpdateSetting>("UpdateSetting(type, value)")
        .Method<&PerformManager::SetShowFpsInfo>("SetShowFpsInfo")
        .Method<&PerformManager::SetSyncCount>("SetSyncCount")
        .Method<&PerformManager::SetMsaa>("SetMsaa")
        .Method<&PerformManager::UpdateShaderLOD>("UpdateShaderLOD")
        .Method<As<int32_t(const std::string&, int32_t) const>(&PerformManager::GetSetting)>(
            "GetSetting(key, defaultValue)")
        .Method<As<std::string(const std::string&, const std::string&) const>(&PerformManager::GetSetting)>(
            "GetSetting")
        .Method<As<void(const std::string&, int32_t)>(&PerformManager::SetSetting)>("SetSetting(key, value)")
        .Method<As<void(const std::string&, const std::string&)>(&PerformManager::SetSetting)>("SetSetting(key, value)")
        .Field<&PerformManager::curFps>("curFps")
        .Field<&PerformManager::mQuality>("mQuality")
        .Field<&PerformManager::mLowState>("mLowState")
        .Field<&PerformManager::mMaxPlayer>("mMaxPlayer")
        .Field<&PerformManager::mIsShowEffect>("mIsShowEffect")
        .Field<&PerformManager::mIsShowPet>("mIsShowPet")
        .Field<&PerformManager::mIsShowTittle>("mIsShowTittle")
        .Field<&PerformManager::mIsCameraShake>("mIsCameraShake")
        .Field<&PerformManager::mIsShowMonster>("mIsShowMonster");

    // checkSerJson can be reached as a field and through its get and set methods. Those two names
    // start in lower case, unlike their neighbours, and scripts depend on the exact spelling.
    Class<LogManager>("Orvane.LogManager")
        .Method<&LogManager::InitLog>("InitLog")
        .Method<&LogManager::GetGameMd5Json>("GetGameMd5Json")
        .Method<&LogManager::GetGameServerJson>("GetGameServerJson")
        .Method<&LogManager::getCheckSerJson>("getCheckSerJson")
        .Method<&LogManager::setCheckSerJson>("setCheckSerJson")
        .Field<&LogManager::checkSerJson>("checkSerJson")
        .Field<&LogManager::mCurrLogLevel>("mCurrLogLevel");

    // Only a getter is passed, so this entry offers scripts no way to set the level.
    Class<ToolManager>("Orvane.ToolManager").Property<&ToolManager::batteryLevel>("batteryLevel");

    // The two calls order their arguments differently: PostSendPoint takes loginType first and
    // account last, GetDownPageOpenId takes account first and loginType last.
    Class<HttpHelper>("Orvane.HttpHelper")
        .Method<&HttpHelper::PostSendPoint>("PostSendPoint(loginType, playerId, account)")
        .Method<&HttpHelper::GetDownPageOpenId>("GetDownPageOpenId(account, loginType)");

    // OnTrackEvent goes through the TrackEvent adapter above; the other methods are bound
    // directly. isOldDevice can be both read and set.
    Class<ReportMgr>("Orvane.ReportMgr")
        .Method<&ReportMgr::OnLogin>("OnLogin")
        .Method<&ReportMgr::OnLogout>("OnLogout")
        .Method<&TrackEvent>("OnTrackEvent(name, properties)")
        .Method<&ReportMgr::OnSetTrackEnable>("OnSetTrackEnable")
        .Method<&ReportMgr::GetChannelKey>("GetChannelKey")
        .Method<&ReportMgr::IsForbidReport>("IsForbidReport")
        .Property<&ReportMgr::isOldDevice, &ReportMgr::set_isOldDevice>("isOldDevice");
}

}
