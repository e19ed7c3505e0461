#include "engine/system/CrashSdk.h"

#include "base/Text.h"

namespace Orvane {

CrashSdk CrashSdk::sNone;
CrashSdk* CrashSdk::sCurrent = &sNone;

void CrashRecorder::SetDebugMode(bool isOn) { calls.push_back(Format("SetDebugMode({0})", isOn)); }
void CrashRecorder::SetDefaults(const std::string& channel, const std::string& version, const std::string& user,
                                int64_t delay) {
    calls.push_back(Format("SetDefaults({0},{1},{2},{3})", channel, version, user, delay));
}
void CrashRecorder::SetAutoReport(LogKind from) { calls.push_back(Format("SetAutoReport({0})", int(from))); }
void CrashRecorder::SetQuitAfterReport(bool quits) { calls.push_back(Format("SetQuitAfterReport({0})", quits)); }
void CrashRecorder::SetUser(const std::string& user) { calls.push_back(Format("SetUser({0})", user)); }
void CrashRecorder::Start(const std::string& appId) { calls.push_back(Format("Start({0})", appId)); }
void CrashRecorder::Write(const std::string& line) { calls.push_back(Format("Write({0})", line)); }

}
