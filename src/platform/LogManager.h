#pragma once
#include <memory>
#include <string>

#include "core/VxSingleton.h"
#include "engine/objects/Scenes.h"
#include "engine/system/CrashSdk.h"
#include "engine/system/Log.h"
#include "resources/KeyValueConfig.h"

namespace Orvane {

class VxLogWriter;

enum class VxLogLevel { NONE = 0, DEBUG = 1, INFO = 2, WARNING = 4, ERROR = 8, EXCEPT = 16, CRITICAL = 32 };

// Reads the build's version files, writes the engine's log into one file for each day and user, and sets the user of
// the crash reports. Until a user is known the lines are kept in memory.
class LogManager : public VxSingleton<LogManager> {
public:
    void Init() override;
    void Uninit() override;
    void InitLog(const std::string& user);    // goes on in the file of this user
    void Destroy();                           // writes the lines that are left, and closes the file

    const std::shared_ptr<KeyValueConfig>& GetPlatFormCfg() const { return mPlatformCfg; }
    std::string GetGameMd5Json() const { return ReadNamedFile("gamemd5json", "gamemd5json.txt"); }
    std::string GetGameServerJson() const { return ReadNamedFile("gameserverjson", "gameserverjson.txt"); }
    const std::string& getCheckSerJson() const { return checkSerJson; }
    void setCheckSerJson(std::string text) { checkSerJson = std::move(text); }

    void LogCallbackFunc(std::string condition, std::string stackTrace, LogKind kind);

    int32_t mCurrLogLevel = 63;    // the levels that are written
    std::string checkSerJson;      // the packaged server list, for the scripts

private:
    void LoadPlatFormCfg();
    static std::string ReadNamedFile(std::string_view key, const char* otherwise);
    void StartCrashReport();
    CrashSdk::Extras LogCallbackExtrasHandler();
    void OnCrashSdkLog(std::string condition, std::string stackTrace, LogKind kind);
    void WriteFile();

    void OnLoadResourcesAB(std::string abPath);
    void OnSceneLoaded(Ref<Scene> scene, SceneMode mode);
    void WriteResLog();

    std::shared_ptr<KeyValueConfig> mPlatformCfg = std::make_shared<KeyValueConfig>();
    std::string mCurUser;
    std::string mBuilder;    // lines that aren't written yet
    int64_t mSecond = 0;     // time of the last line, and its text
    std::string mSecondText;
    std::shared_ptr<VxLogWriter> mLogWriter;    // none until a user is known
    std::shared_ptr<VxLogWriter> mResLogWriter;
    bool mWriteLog = false, mDelayWrite = false, mOpenCrashReport = false;
    bool mLogLoadAB = false;    // the bundles, too, with the hero's level at which they were first loaded
    int32_t mABLoadLevel = 0;
    OrderedMap<std::string, int32_t> mABsLoadLevel;
    std::string mToldBySdk;    // the last error that the crash reports' service has passed on; it isn't logged twice
};

}
