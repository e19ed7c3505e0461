#include "core/LogHelper.h"

#include "base/Clock.h"
#include "base/Numbers.h"
#include "base/Text.h"
#include "core/GlobalConstant.h"
#include "core/GlobalContext.h"
#include "engine/Log.h"

namespace Orvane {

namespace {
    struct Caller { std::string type, name; };

    // Who called the function that asks, innermost first. Builds keep names, but neither files nor lines.
    [[gnu::noinline]] std::vector<Caller> Callers() {
        std::vector<Caller> callers;
        for (std::string_view line : Split(Log::Stack(), "\n", true)) {
            size_t depth = 0, end = line.rfind(')'), colons = 0;
            for (end = end == line.npos ? 0 : end + 1; end-- > 0;) {         // the brackets of the parameters
                depth += size_t(line[end] == ')') - size_t(line[end] == '(');
                if (depth == 0) break;
            }
            std::string_view full = line.substr(0, end);
            for (size_t i = 0; i < full.size(); ++i) {                       // colons within <...> and (...) don't count
                depth += size_t(full[i] == '<' || full[i] == '(') - size_t(full[i] == '>' || full[i] == ')');
                if (depth == 0 && full.substr(i, 2) == "::") colons = i;
            }
            callers.push_back({std::string(full.substr(0, colons)), std::string(full.substr(colons ? colons + 2 : 0))});
        }
        if (!callers.empty()) callers.erase(callers.begin());
        return callers;
    }
}

void LogHelper::Info(std::string_view message) { if (GlobalConstant::IS_SHOW_LOG) Log::Info(message); }
void LogHelper::Warning(std::string_view message) { if (GlobalConstant::IS_SHOW_LOG) Log::Warning(message); }
void LogHelper::Error(std::string_view message) { Log::Error(message); }
void LogHelper::Exception(std::exception_ptr exception) { Log::Exception(exception); }
void LogHelper::Exception(const std::exception& exception) { Log::Write(LogKind::Exception, exception.what()); }

void LogHelper::Assert(bool condition, std::string_view message) {
    if (GlobalConstant::IS_SHOW_LOG && !condition) Error(message);
}

void LogHelper::InfoObjs(const ValueList& args) {
    std::string text;
    for (auto& arg : args) text += arg.ToText() + ", ";
    Info(text);
}

void LogHelper::Check(const std::string& tag) {
    static auto& started = *new OrderedMap<std::string, double>;
    if (GlobalContext::isMobilePlatform) return;
    if (const double* start = started.Find(tag)) {
        Warning(Format("{0} use {1}", tag, Truncate((Clock::Stopwatch() - *start) * 1000)));
        started.Remove(tag);
    } else {
        started.Set(tag, Clock::Stopwatch());
    }
}

std::string LogHelper::GetStackTrace() {
    if (!GlobalConstant::IS_SHOW_LOG) return {};
    std::string text;
    for (auto& caller : Callers()) if (!Contains("ResponseWrite,ResponseWriteError,", caller.name)) text.insert(0, caller.name + "()->");
    return text.substr(0, text.find_last_not_of("->") + 1);
}

std::string LogHelper::GetStackTraceInfo() {
    std::string text;
    for (auto& caller : Callers())
        text += Format(" FileName = {0}, FullName = {1}, MethodName = {2}, FileLineNumber = {3}\r\n", "", caller.type, caller.name, 0);
    return text;
}

std::string LogHelper::LogV3(const Vector3& vector) { return Format("({0:F6},{1:F6},{2:F6})", vector.x, vector.y, vector.z); }
std::string LogHelper::LogV2(const Vector3& vector) { return Format("({0:F6},{1:F6})", vector.x, vector.z); }

}
