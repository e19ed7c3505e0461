#include "engine/system/VoiceSdk.h"

#include "base/File.h"
#include "base/Text.h"

namespace Orvane {

VoiceSdk VoiceSdk::sNone;
VoiceSdk* VoiceSdk::sCurrent = &sNone;

int VoiceRecorder::Init(const std::string& appId, const std::string& openId) {
    calls.push_back(Format("Init({0},{1})", appId, openId));
    return code;
}
int VoiceRecorder::Authorise(int64_t appId, const std::string& room, const std::string& openId, const std::string&) {
    calls.push_back(Format("Authorise({0},{1},{2})", appId, room, openId));
    return code;
}
void VoiceRecorder::SetMaxMessageLength(int length) { calls.push_back(Format("SetMaxMessageLength({0})", length)); }

void VoiceRecorder::Poll() {
    auto answers = std::exchange(mAnswers, {});    // what they ask for is answered in the next one
    for (auto& answer : answers) answer();
}

void VoiceRecorder::StartRecording(const std::string& file) {
    calls.push_back(Format("StartRecording({0})", file));
    mFile = file;
}
void VoiceRecorder::StopRecording() {
    calls.push_back("StopRecording()");
    if (code == 0) WriteFile(mFile, "voice");
    mAnswers.push_back([this, code = code, file = mFile] { onRecord(code, file); });
}
void VoiceRecorder::CancelRecording() { calls.push_back("CancelRecording()"); }

void VoiceRecorder::Upload(const std::string& file) {
    calls.push_back(Format("Upload({0})", file));
    auto message = code == 0 ? Format("message{0}", ++mUploads) : "";
    mAnswers.push_back([this, code = code, file, message] { onUpload(code, file, message); });
}
void VoiceRecorder::Download(const std::string& message, const std::string& file) {
    calls.push_back(Format("Download({0},{1})", message, file));
    if (code == 0) WriteFile(file, "voice");
    mAnswers.push_back([this, code = code, file, message] { onDownload(code, file, message); });
}

void VoiceRecorder::Play(const std::string& file) {
    calls.push_back(Format("Play({0})", file));
    mAnswers.push_back([this, code = code, file] { onPlay(code, file); });
}
void VoiceRecorder::StopPlaying() { calls.push_back("StopPlaying()"); }

void VoiceRecorder::SpeechToText(const std::string& message, const std::string& language) {
    calls.push_back(Format("SpeechToText({0},{1})", message, language));
    mAnswers.push_back([this, code = code, message] { onText(code, message, code == 0 ? text : ""); });
}

}
