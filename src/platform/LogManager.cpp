#include "platform/LogManager.h"

#include "base/Clock.h"
#include "base/Enum.h"
#include "base/File.h"
#include "base/Json.h"
#include "base/Text.h"
#include "context/ConnectParams.h"
#include "context/GlobalContext.h"
#include "context/SceneHelper.h"
#include "core/BuildSettings.h"
#include "core/CommonHelper.h"
#include "core/GlobalConstant.h"
#include "core/JsonHelper.h"
#include "core/LogHelper.h"
#include "core/Setting.h"
#include "engine/system/App.h"
#include "engine/system/Settings.h"
#include "platform/VxLogWriter.h"
#include "resources/VersionMgr.h"

namespace Orvane {

namespace {
    constexpr size_t MAX_WAITING = 1 << 20;    // while there is no file

    std::string LogFolder() {
        if (App::isDesktop()) return App::dataPath + "/../Logs";
        return GlobalConstant::isMobilePlatform ? App::persistentPath + "/Logs" : "";
    }
    std::shared_ptr<VxLogWriter> OpenLog(const std::string& user, bool canClear) {
        std::string folder = LogFolder();
        return folder.empty() ? nullptr : std::make_shared<VxLogWriter>(folder, user, canClear);
    }

    VxLogLevel LevelOf(LogKind kind) {
        switch (kind) {
            case LogKind::Error: return VxLogLevel::ERROR;
            case LogKind::Warning: return VxLogLevel::WARNING;
            case LogKind::Exception: return VxLogLevel::EXCEPT;
            default: return VxLogLevel::DEBUG;
        }
    }

    // The number behind "resVersion", wherever it stands in the text.
    std::string FindResVersion(std::string_view text) {
        constexpr std::string_view KEY = "\"resVersion\"";
        for (size_t at = 0; (at = text.find(KEY, at)) != text.npos;) {
            std::string_view rest = Trim(text.substr(at += KEY.size()));
            if (!rest.starts_with(':')) continue;
            rest = Trim(rest.substr(1));
            if (auto version = ParseNumber<uint64_t>(rest.substr(0, rest.find_first_not_of("0123456789"))))
                return std::to_string(*version);
        }
        return {};
    }
}

void LogManager::Init() {
    GlobalConstant::IS_SHOW_LOG = Settings::GetInt(Setting::IS_SHOW_LOG, App::isDesktop()) == 1;
    LoadPlatFormCfg();
    mWriteLog = GlobalConstant::IS_SHOW_LOG;
    mLogLoadAB = Settings::GetInt(Setting::IS_LOG_LOADING_AB) == 1;
    if (GlobalConstant::isMobilePlatform) {
        mDelayWrite = mOpenCrashReport = true;
        Repeat(Bind<&LogManager::WriteFile>(this), 5, 30);
    }
    if (mOpenCrashReport) StartCrashReport();
    if (mWriteLog) Log::Subscribe(Bind<&LogManager::LogCallbackFunc>(this));
    if (mLogLoadAB) {
        mResLogWriter = OpenLog("resources", true);
        GlobalContext::onLoadResourceAB.Add(Bind<&LogManager::OnLoadResourcesAB>(this));
        Scenes::OnLoaded(Bind<&LogManager::OnSceneLoaded>(this));
    }
}

void LogManager::Uninit() {
    CrashSdk::current().RemoveOnLog(Bind<&LogManager::OnCrashSdkLog>(this));
    Log::Unsubscribe(Bind<&LogManager::LogCallbackFunc>(this));
    GlobalContext::onLoadResourceAB.Remove(Bind<&LogManager::OnLoadResourcesAB>(this));
    Scenes::RemoveOnLoaded(Bind<&LogManager::OnSceneLoaded>(this));
}

void LogManager::LoadPlatFormCfg() {
    Value config =
        JsonHelper::ReadScrambledFile(CommonHelper::PathCombine({CommonHelper::GetAppABPath(false), "platform.txt"}));
    if (!config.IsMap()) return LogHelper::Error("Can not load platform file.");
    try {
        std::string version = FindResVersion(CommonHelper::ReadTxtFile(
            CommonHelper::PathCombine({CommonHelper::GetAppABPath(true), VersionMgr::PUBLISH_FILE_NAME})));
        auto parts = Split(config["verInfo"].text(), "_");
        if (!version.empty() && parts.size() == 5) {
            parts[3] = version;
            config.Set("verInfo", Join(parts, "_"));
        }
        mPlatformCfg->Merge(config);
    } catch (const std::exception& error) { LogHelper::Error(error.what()); }
}

std::string LogManager::ReadNamedFile(std::string_view key, const char* otherwise) {
    std::string folder = CommonHelper::GetAppABPath(true);
    Value config = JsonHelper::ReadScrambledFile(CommonHelper::PathCombine({folder, GlobalContext::mpigfile}));
    auto path = SafeJoin(folder, config.Has(key) ? config[key].ToText() : otherwise);
    return path ? CommonHelper::ReadTxtFile(*path) : "";
}

void LogManager::LogCallbackFunc(std::string condition, std::string stackTrace, LogKind kind) {
    VxLogLevel level = LevelOf(kind);
    if (!mWriteLog || !(int32_t(level) & mCurrLogLevel)) return;
    if (!mToldBySdk.empty() && condition == std::exchange(mToldBySdk, {})) return;
    if (!mLogWriter && mBuilder.size() > MAX_WAITING) return;
    int64_t wall = Clock::Wall(), second = wall / 1000000;
    if (std::exchange(mSecond, second) != second) mSecondText = DateTime::Local(wall).ToText("yyyy-MM-dd HH:mm:ss,");
    std::string milliseconds = std::to_string(1000 + wall % 1000000 / 1000).substr(1);
    mBuilder.append(mSecondText)
        .append(milliseconds)
        .append(" [")
        .append(NameOf(level))
        .append("]: ")
        .append(condition) += '\n';
    if (level == VxLogLevel::ERROR && !stackTrace.empty()) mBuilder.append(Trim(stackTrace, "\n")) += '\n';
    if (!mDelayWrite) WriteFile();
}

void LogManager::OnCrashSdkLog(std::string condition, std::string stackTrace, LogKind kind) {
    LogCallbackFunc(condition, stackTrace, kind);
    mToldBySdk = condition;
}

void LogManager::WriteFile() {
    if (!mLogWriter || mBuilder.empty()) return;
    std::string lines = std::exchange(mBuilder, {});    // errors of the writer are logged into the new text
    lines.pop_back();
    mLogWriter->WriteLog(lines);
}

void LogManager::InitLog(const std::string& user) {
    if (user == mCurUser) return;
    mCurUser = user;
    CrashSdk::current().SetUser(user);
    if (mLogWriter) Destroy();
    if (mWriteLog) mLogWriter = OpenLog(user, false);
    if (mLogLoadAB && !mResLogWriter) mResLogWriter = OpenLog("resources", true);
}

void LogManager::Destroy() {
    WriteFile();
    mLogWriter = nullptr;
    WriteResLog();
    mResLogWriter = nullptr;
}

void LogManager::OnLoadResourcesAB(std::string abPath) {
    if (mABsLoadLevel.Has(abPath)) return;
    int32_t level = SceneHelper::GetHeroLvl(0);
    if (level > 0) mABLoadLevel = level;
    bool isBetween = level <= 0 && GlobalContext::currContextType != GlobalContext::ContextType::Game;
    mABsLoadLevel[abPath] = isBetween ? level : mABLoadLevel;
}

void LogManager::OnSceneLoaded(Ref<Scene>, SceneMode) { WriteResLog(); }

void LogManager::WriteResLog() {
    if (!mResLogWriter) return;
    std::string lines;
    for (auto& [path, level] : mABsLoadLevel) lines += Format("{0},{1}\n", path, level);
    mResLogWriter->ClearLog();
    if (lines.empty()) return;
    lines.pop_back();
    mResLogWriter->WriteLog(lines);
}

void LogManager::StartCrashReport() {
    auto& sdk = CrashSdk::current();
    sdk.SetDebugMode(false);
    sdk.SetDefaults(mPlatformCfg->GetValue("channelKey"), mPlatformCfg->GetValue("verInfo"), "", 0);
    sdk.SetAutoReport(LogKind::Error);
    sdk.SetQuitAfterReport(false);
    sdk.OnLog(Bind<&LogManager::OnCrashSdkLog>(this));
    if (App::isMobile()) {
        bool isAndroid = App::platform == Platform::Android;
        std::string appId = mPlatformCfg->GetValue(isAndroid ? "crashAppIdAndroid" : "crashAppIdIos");
        if (appId.empty()) {
            LogHelper::Warning("The platform file has no app id for crash reports: the built-in one is used.");
            appId = isAndroid ? BuildSettings::crashAppIdAndroid : BuildSettings::crashAppIdIos;
        }
        sdk.Start(appId);
    }
    sdk.OnExtras(Bind<&LogManager::LogCallbackExtrasHandler>(this));
}

CrashSdk::Extras LogManager::LogCallbackExtrasHandler() {
    CrashSdk::current().Write("extra handler");
    auto& login = ConnectParams::current();
    auto version = [](auto get) {
        return GlobalContext::verMgr ? std::to_string((GlobalContext::verMgr.get()->*get)()) : "0";
    };
    return {{"appVersion", version(&VersionMgr::GetAppVersionInPack)},
            {"resVersion", version(&VersionMgr::GetUseResVersion)},
            {"serverId", login.serverId},
            {"rolename", login.rolename},
            {"prof", std::to_string(login.prof)},
            {"user", login.user},
            {"sceneId", std::to_string(login.sceneId)}};
}

}
