/*
 * Passes messages on to the engine's log, times stretches of code by tag, and turns the raw stack
 * text into the names of callers. Info, warnings and failed assertions depend on IS_SHOW_LOG,
 * while errors and exceptions go through regardless. GetStackTrace and GetStackTraceInfo both
 * build on Callers() and differ in order and layout.
 */
#include "core/LogHelper.h"

#include "base/Clock.h"
#include "base/Numbers.h"
#include "base/Text.h"
#include "core/CommonHelper.h"
#include "core/GlobalConstant.h"
#include "engine/system/Log.h"

namespace Orvane {

namespace {
    struct Caller {
        std::string type, name;
    };

    // The callers of the calling function, innermost first. Release builds have names, but no files and lines.
    [[gnu::noinline]] std::vector<Caller> Callers() {
        std::vector<Caller> callers;
        for (std::string_view line : Split(Replace(Log::Stack(), "[abi:cxx11]", ""), "\n", true)) {
            // In the example, the space at 11 sets begin and name to 12, the colons move name to
            // 18, and the bracket at 22 ends the scan: type "Type", name "name".
            size_t depth = 0, begin = 0, name = 0, end = 0;    // "Result<int> Type::name(int)"
            for (; end < line.size(); ++end) {
                char c = line[end];
                // "(anonymous namespace)" is part of a qualified name, so its bracket must not end
                // the scan; it is counted in depth instead, which hides its space.
                if (depth == 0 && c == '(' && !line.substr(end).starts_with("(anonymous")) break;
                // Subtracting from a size_t wraps around, and adding the result brings depth down
                // by one as intended.
                depth += size_t(c == '<' || c == '(') - size_t(c == '>' || c == ')');
                if (depth == 0 && c == ' ') begin = name = end + 1;
                if (depth == 0 && c == ':') name = end + 1;
            }
            // Without a "::", name equals begin; the max() then makes the length 0 instead of
            // letting it wrap to a huge one.
            std::string_view type = line.substr(begin, std::max(name, begin + 2) - 2 - begin);
            callers.push_back({std::string(type), std::string(line.substr(name, end - name))});
        }
        // erase() on an empty vector would be undefined, hence the check.
        if (!callers.empty()) callers.erase(callers.begin());
        return callers;
    }
}

void LogHelper::Info(std::string_view message) {
    if (GlobalConstant::IS_SHOW_LOG) Log::Info(message);
}
void LogHelper::Warning(std::string_view message) {
    if (GlobalConstant::IS_SHOW_LOG) Log::Warning(message);
}
void LogHelper::Error(std::string_view message) { Log::Error(message); }
void LogHelper::Exception(std::exception_ptr exception) { Log::Exception(exception); }
void LogHelper::Exception(const std::exception& exception) { Log::Write(LogKind::Exception, exception.what()); }

// A failed condition is only logged, and the caller carries on.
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
    if (GlobalConstant::isMobilePlatform) return;
    // Calls with one tag alternate: the first starts, the second logs and removes the entry, the
    // third starts again. Readings of 2.0 and 2.25 log 250.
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
    // Callers come innermost first, so inserting at the front puts the outermost first: C, B, A
    // become "A()->B()->C()->".
    for (auto& caller : Callers())
        if (!Contains("ResponseWrite,ResponseWriteError,", caller.name)) text.insert(0, caller.name + "()->");
    // Cuts the last arrow. For an empty text npos + 1 is 0, which gives an empty result.
    return text.substr(0, text.find_last_not_of("->") + 1);
}

std::string CommonHelper::GetStackTraceInfo() {
    std::string text;
    for (auto& caller : Callers())
        text += Format(" FileName = {0}, FullName = {1}, MethodName = {2}, FileLineNumber = {3}\r\n", "", caller.type,
                       caller.name, 0);
    return text;
}

std::string LogHelper::LogV3(const Vector3& vector) {
    return Format("({0:F6},{1:F6},{2:F6})", vector.x, vector.y, vector.z);
}
std::string LogHelper::LogV2(const Vector3& vector) { return Format("({0:F6},{1:F6})", vector.x, vector.z); }

}
