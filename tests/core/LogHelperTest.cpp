/*
 * Exercises the log helpers by listening to what reaches the log. A global switch, which must be
 * off when a test begins, silences everything but errors. The same switch governs the stack trace,
 * and the time measurement also depends on the platform flag.
 */
#include "core/LogHelper.h"

#include <gtest/gtest.h>

#include "base/Clock.h"
#include "core/CommonHelper.h"
#include "core/GlobalConstant.h"
#include "engine/system/Log.h"

using namespace Orvane;

namespace {
struct Listener : Living {
    std::vector<std::string> lines;
    Listener() { Log::Subscribe(Bind<&Listener::On>(this)); }
    void On(std::string text, std::string, LogKind) { lines.push_back(text); }
};
}

// Not static, so that the trace knows their names.
std::string ReadPosition() { return LogHelper::GetStackTrace() + "|" + CommonHelper::GetStackTraceInfo(); }
// Adding a space leaves work to do after the call, which keeps it from becoming a tail call that
// would drop this frame from the trace.
std::string Write() { return ReadPosition() + " "; }
std::string MoveEntity() { return Write() + " "; }

TEST(LogHelper, WritesLittleUnlessAskedTo) {
    Listener log;
    auto writeAll = [] {
        LogHelper::Info("info");
        LogHelper::Warning("warning");
        LogHelper::Assert(false, "assert");
        LogHelper::Assert(true, "fine");
        LogHelper::InfoObjs({1, "x"});
        LogHelper::Error("error");
    };
    writeAll();
    EXPECT_EQ(log.lines, std::vector<std::string>{"error"});
    log.lines.clear();
    GlobalConstant::IS_SHOW_LOG = true;
    writeAll();
    EXPECT_EQ(log.lines, (std::vector<std::string>{"info", "warning", "assert", "1, x, ", "error"}));
}

TEST(LogHelper, MeasuresBetweenTwoChecks) {
    Listener log;
    Clock::Set(10, 0);
    GlobalConstant::IS_SHOW_LOG = true;
    for (bool isMobile : {true, false}) {
        GlobalConstant::isMobilePlatform = isMobile;
        // On mobile nothing is written. Otherwise the first check starts the measurement, the
        // second reports 50.5 ms as 50, and the third starts anew, hence a single line.
        for (int i = 0; i < 3; ++i) {
            LogHelper::Check("Start");
            Clock::Advance(0.0505);
        }
    }
    EXPECT_EQ(log.lines, std::vector<std::string>{"Start use 50"});
}

TEST(LogHelper, TellsWhoCalled) {
    EXPECT_EQ(LogHelper::GetStackTrace(), "");
    GlobalConstant::IS_SHOW_LOG = true;
    std::string text = MoveEntity();
    // Write stands between these two but is left out here; the other trace names it.
    EXPECT_TRUE(text.find("MoveEntity()->ReadPosition()|") != text.npos) << text;
    EXPECT_TRUE(text.find("MethodName = Write,") != text.npos) << text;
}

TEST(LogHelper, WritesPositions) {
    EXPECT_EQ(LogHelper::LogV3({1, 2.5f, -3}), "(1.000000,2.500000,-3.000000)");
    EXPECT_EQ(LogHelper::LogV2({1, 2.5f, -3}), "(1.000000,-3.000000)");
}
