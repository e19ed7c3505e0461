#include "platform/LogManager.h"

#include <gmock/gmock.h>

#include "base/Clock.h"
#include "base/File.h"
#include "base/Text.h"
#include "context/GlobalContext.h"
#include "core/CommonHelper.h"
#include "core/GlobalConstant.h"
#include "core/Setting.h"
#include "engine/objects/Frame.h"
#include "engine/system/Settings.h"
#include "support/Client.h"

using namespace Orvane;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {
const int64_t MORNING = 1'797'584'703'042'000;    // 2026-12-18 09:05:03.042
void SetClock() {
    setenv("TZ", "UTC", 1);
    Clock::Set(0, MORNING);
}
std::string Logged(const std::string& user) {
    return ReadFile(App::dataPath + "/../Logs/log_20261218_" + user + ".txt").value_or("none");
}
}

TEST(LogManager, WritesAFileForEachUser) {
    SetClock();
    Settings::SetInt(Setting::IS_SHOW_LOG, 1);
    StartClient();
    auto& log = *GlobalContext::logManager;
    log.InitLog("early");
    log.InitLog("ann");
    Log::Warning("abc");
    Log::Info("plain");
    Log::Write(LogKind::Error, "bad", "here\nthere\n");
    EXPECT_EQ(Logged("ann"), "");    // not before the next half minute
    Frame::Run(0.25, 140);
    EXPECT_EQ(Logged("ann"),
              "2026-12-18 09:05:03,042 [WARNING]: abc\n"
              "2026-12-18 09:05:03,042 [DEBUG]: plain\n"
              "2026-12-18 09:05:03,042 [ERROR]: bad\nhere\nthere\n");
    Log::Info("last");
    log.InitLog("../bob");    // stays in its folder
    EXPECT_THAT(Logged("ann"), testing::EndsWith("last\n"));
    Log::Info("first");
    log.InitLog("ann");
    EXPECT_THAT(Logged(".._bob"), testing::EndsWith("first\n"));
    EXPECT_THAT(Logged("ann"), HasSubstr("abc"));    // goes on where it was
}

TEST(LogManager, KeepsQuietWhenItIsOff) {
    SetClock();
    Settings::SetInt(Setting::IS_SHOW_LOG, 0);
    CrashRecorder crash;
    StartClient();
    GlobalContext::logManager->InitLog("ann");
    Log::Error("abc");
    for (auto& listener : crash.listeners) listener("def", "", LogKind::Error);
    GlobalContext::logManager->Destroy();
    EXPECT_EQ(Logged("ann"), "none");
}

// On Android another thread writes, and the crash reports' service passes on what the engine logs.
TEST(LogManager, WritesEachLineOnceOnAPhone) {
    SetClock();
    Settings::SetInt(Setting::IS_SHOW_LOG, 1);
    CrashRecorder crash;
    Log::Subscribe([&](std::string text, std::string stack, LogKind kind) {
        auto listeners = crash.listeners;
        for (auto& listener : listeners) listener(text, stack, kind);
    });
    StartClient("{}", Platform::Android);
    auto& log = *GlobalContext::logManager;
    log.InitLog("ann");
    std::string expected;
    for (int i = 0; i < 200; ++i) {
        Log::Warning(std::to_string(i / 2));
        expected += "2026-12-18 09:05:03,042 [WARNING]: " + std::to_string(i / 2) + "\n";
        if (i % 20 == 0) Frame::Run(0.3, 100);
    }
    log.Destroy();
    EXPECT_THAT(ReadFile(App::persistentPath + "/Logs/log_20261218_ann.txt").value_or("none"),
                testing::EndsWith(expected));
}

TEST(LogManager, ReadsThePlatformFile) {
    std::string package = CommonHelper::GetAppABPath(true);
    WriteFile(package + "/publish.txt", R"({"date": "2026", "resVersion" : 812, "appVersion": 3})");
    struct {
        const char *file, *version;
        bool isScrambled;
    } cases[] = {
        {R"({"verInfo": "a_b_c_7_e", "channelKey": "abc"})", "a_b_c_812_e", true},
        {R"({"verInfo": "a_b_c_7", "channelKey": "abc"})", "a_b_c_7", false},
        {"no JSON", "", false},
    };
    for (auto& c : cases) {
        Bytes bytes = ToBytes(c.file);
        if (c.isScrambled) CommonHelper::VxSimpleEncrypt(bytes, bytes.size());
        WriteFile(App::packagePath + "/platform.txt", AsText(bytes));
        LogManager* log = LogManager::Instance();
        EXPECT_EQ(log->GetPlatFormCfg()->GetValue("verInfo"), c.version);
        EXPECT_EQ(log->GetPlatFormCfg()->GetValue("channelKey"), *c.version ? "abc" : "");
        DestroyNow(&log->object());
    }

    WriteFile(package + "/gameserverjson.txt", "default");
    WriteFile(package + "/other.txt", "named");
    EXPECT_EQ(LogManager::Instance()->GetGameServerJson(), "default");
    Bytes config = ToBytes(R"({"gameserverjson": "other.txt"})");
    CommonHelper::VxSimpleEncrypt(config, config.size());
    WriteFile(package + "/game_config", AsText(config));
    EXPECT_EQ(LogManager::Instance()->GetGameServerJson(), "named");
}

TEST(LogManager, SetsUpTheCrashReports) {
    Settings::SetInt(Setting::IS_SHOW_LOG, 0);
    CrashRecorder crash;
    StartClient(R"({"channelKey": "abc", "verInfo": "v1", "crashAppIdIos": "0123456789"})", Platform::Ios);
    GlobalContext::logManager->InitLog("ann");
    EXPECT_THAT(crash.calls, ElementsAre("SetDebugMode(false)", "SetDefaults(abc,v1,,0)", "SetAutoReport(0)",
                                         "SetQuitAfterReport(false)", "Start(0123456789)", "SetUser(ann)"));
    EXPECT_EQ(crash.extras().size(), 7u);
}

TEST(LogManager, NotesTheBundlesOfEachLevel) {
    SetClock();
    Settings::SetInt(Setting::IS_LOG_LOADING_AB, 1);
    StartClient();
    Scenes::fill = [](Ref<Scene>) -> Task<bool> { co_return true; };
    for (const char* path : {"b", "a", "b"}) {
        GlobalContext::onLoadResourceAB(path);
        Scenes::Load("next");
        Frame::Run(0.01, 2);
    }
    EXPECT_EQ(Logged("resources"), "b,0\na,0\n");
}
