/*
 * Gives scripts the VxLua classes, a second and flatter surface over managers that C++ keeps in
 * GlobalContext. On ties a method to one of those global objects, so the script calls it with the
 * method's own arguments and needs no manager in hand. Voice adds a condition in front of On, and
 * other entries are bound to static functions or to fixed answers. A script name may differ from
 * the C++ method it reaches, so follow the template argument, not the string.
 */
#include "context/GlobalContext.h"
#include "core/GlobalConstant.h"
#include "engine/objects/SceneObject.h"
#include "platform/PlatformManager.h"
#include "resources/HttpDownloadMgr.h"
#include "resources/VersionMgr.h"
#include "scene/SceneManager.h"
#include "script/ScriptState.h"
#include "scriptapi/Forward.h"
#include "scriptapi/ScriptApi.h"
#include "scriptapi/ScriptRoutine.h"
#include "scriptapi/VxLuaPlatform.h"
#include "scriptapi/VxLuaSetting.h"
#include "scriptapi/VxLuaView.h"

namespace Orvane {

namespace {
    // A reference, not a copy: On<sdk, ...> names the platformManager variable itself, whatever it
    // holds when a script makes the call.
    constexpr auto& sdk = GlobalContext::platformManager;

    void GetAbListDownloadedInfo(int64_t&, int64_t&, double&) {}    // has no effect: there are no such lists

    // Builds a new map at each read of the settings property. Names in the list map to true and
    // others are absent, so the map never holds false.
    ValueMap Switches() {
        ValueMap all;
        for (auto* name : VxLuaSetting::settings) all.Set(name, true);
        return all;
    }

    template <auto Method> struct Voice;
    // Takes the method's type apart so that Call has the same parameters and the registration can
    // read them from it. Only non-const SceneManager methods match; others reach the undefined
    // primary template and fail to compile. Call returns void, so R is dropped.
    template <class R, class... Args, R (SceneManager::*Method)(Args...)> struct Voice<Method> {
        static void Call(Args... args) {
            // With IS_NETWORK off the call ends here without touching sceneManager, and the script
            // gets no sign of it.
            if (GlobalConstant::IS_NETWORK) On<GlobalContext::sceneManager, Method>(std::forward<Args>(args)...);
        }
    };
}

void RegisterPlatformApiForScripts() {
    // Entries with On<sdk, ...> go straight to PlatformManager; the rest are VxLuaPlatform's own
    // functions. ShowCenter reaches ShowAccountCenter, and IsShowGameExitWindow reaches Exit.
    Class<VxLuaPlatform>("Orvane.VxLuaPlatform")
        .Method<On<sdk, &PlatformManager::GetChannelKey>>("GetChannelKey")
        .Method<&VxLuaPlatform::GetServerKey>("GetServerKey")
        .Method<On<sdk, &PlatformManager::GetPlatformId>>("GetPlatformId")
        .Method<On<sdk, &PlatformManager::GetAppParam>>("GetAppParam")
        .Method<&VxLuaPlatform::GetDeviceId>("GetDeviceId")
        .Method<&VxLuaPlatform::GetOpenId>("GetOpenId")
        .Method<&VxLuaPlatform::GetAppId>("GetAppId")
        .Method<On<sdk, &PlatformManager::Login>>("Login")
        .Method<On<sdk, &PlatformManager::Logout>>("Logout")
        .Method<&VxLuaPlatform::GetSDKLoginData>("GetSDKLoginData")
        .Method<On<sdk, &PlatformManager::Pay>>("Pay(nKey, amount, chargeType, productId, productName, custom)")
        .Method<On<sdk, &PlatformManager::ShowAccountCenter>>("ShowCenter")
        .Method<On<sdk, &PlatformManager::SwitchAccount>>("SwitchAccount")
        .Method<On<sdk, As<void(const std::string&, int32_t)>(&PlatformManager::SubmitGameData)>>(
            "SubmitGameData(json, dataType)")
        .Method<&VxLuaPlatform::SubmitLuaData>("SubmitLuaData(type, table)")
        .Method<On<sdk, &PlatformManager::IsHairScreen>>("IsHairScreen")
        .Method<On<sdk, &PlatformManager::Exit>>("IsShowGameExitWindow")
        .Method<On<sdk, &PlatformManager::GetDeviceInfo>>("GetDeviceInfo")
        .Method<On<sdk, &PlatformManager::CopyTextToClipboard>>("CopyTextToClipboard")
        .Method<On<sdk, &PlatformManager::GetUserInfo>>("GetUserInfo")
        .Method<On<sdk, &PlatformManager::GetVipInfo>>("GetVipInfo")
        .Method<On<sdk, &PlatformManager::RealNameQuery>>("RealNameQuery")
        .Method<On<sdk, &PlatformManager::RealNameRegister>>("RealNameRegister(idnumber, name)")
        .Method<On<sdk, &PlatformManager::ShowOpenVip>>("ShowOpenVip(vipType, time)")
        .Method<On<sdk, &PlatformManager::FilterString>>("FilterString(text, sceneCode)")
        .Method<On<sdk, &PlatformManager::ExitGame>>("ExitGame")
        .Method<On<sdk, &PlatformManager::LoadUrlView>>("LoadUrlView")
        .Method<On<sdk, &PlatformManager::FaceBookShare>>("FaceBookShare");

    // Entries bound to Always or Nothing name no manager, so calling them does not reach verMgr or
    // downloadMgr. GetMissingFilesCount is the bundle count from GetMissingABsCount.
    Class<VxLuaResource>("Orvane.VxLuaResource")
        .Method<On<GlobalContext::verMgr, &VersionMgr::GetMissingABsCount>>("GetMissingFilesCount")
        .Method<&Always<0>>("GetMissingABsDownloadSize")
        .Method<&Nothing>("DownloadMissingFiles")
        .Method<&Always<false>>("IsDownloading")
        .Method<On<GlobalContext::downloadMgr, &HttpDownloadMgr::StopAllDownload>>("StopDownload")
        .Method<&VxLuaResource::GetDownloadedInfo>("GetDownloadedInfo")
        .Method<On<GlobalContext::verMgr, &VersionMgr::DeleteEssByLusTest>>("DeleteABsExceptEssential")
        .Method<&GetAbListDownloadedInfo>("GetAbListDownloadedInfo")
        .Method<&Always<0>>("DownLoadAbList");

    Class<VxLuaVoice>("Orvane.VxLuaVoice")
        .Method<&Voice<&SceneManager::StartRecord>::Call>("StartRecord")
        .Method<&Voice<&SceneManager::StopRecord>::Call>("StopRecord")
        .Method<&Voice<&SceneManager::PlayVoice>::Call>("PlayVoice(shareId, playNow)")
        .Method<&Voice<&SceneManager::StopVoice>::Call>("StopVoice")
        .Method<&Voice<&SceneManager::ChangeVoiceMode>::Call>("ChangeMode")
        .Method<&Voice<&SceneManager::SpeechToText>::Call>("SpeechToText");

    Class<VxLuaSetting>("Orvane.VxLuaSetting").Method<&VxLuaSetting::IsOn>("IsOn").Property<&Switches>("settings");
    Class<VxLuaView, Component>("Orvane.VxLuaView");
    // The table comes in as a shared_ptr, which lets the holder keep it alive after the script has
    // dropped its own reference.
    Class<IEnumeratorHolder>("Orvane.IEnumeratorHolder").Constructor<std::shared_ptr<ScriptTable>>();
    Class<ScriptEndOfFrame>("Orvane.EndOfFrame").Constructor<>();
}

}
