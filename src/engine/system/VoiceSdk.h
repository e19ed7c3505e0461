#pragma once
#include <functional>
#include <string>
#include <vector>

#include "base/Delegate.h"

namespace Orvane {

// The voice chat service: records messages, sends and fetches them, plays them, and turns them into text. Result codes
// are the service's own; 0 means success. The delegates are called inside Poll(), and nowhere else. This class itself
// does nothing and fails to start; it is used where there is no such service.
class VoiceSdk {
public:
    static constexpr int MISSING = -1;    // the code of this class
    virtual ~VoiceSdk() = default;

    virtual int Init(const std::string& /*appId*/, const std::string& /*openId*/) { return MISSING; }
    virtual int Authorise(int64_t /*appId*/, const std::string& /*room*/, const std::string& /*openId*/,
                          const std::string& /*key*/) {
        return MISSING;
    }
    virtual void Poll() {}                      // each frame
    virtual void SetMaxMessageLength(int) {}    // in milliseconds

    virtual void StartRecording(const std::string& /*file*/) {}
    virtual void StopRecording() {}      // onRecord tells of the file
    virtual void CancelRecording() {}    // onRecord isn't called
    virtual int MicLevel() { return 0; }
    virtual int Duration(const std::string& /*file*/) { return 0; }

    virtual void Upload(const std::string& /*file*/) {}                                      // answered by onUpload
    virtual void Download(const std::string& /*message*/, const std::string& /*file*/) {}    // onDownload
    virtual void Play(const std::string& /*file*/) {}                                        // onPlay, when it is over
    virtual void StopPlaying() {}
    virtual void SpeechToText(const std::string& /*message*/, const std::string& /*language*/) {}    // onText

    Delegate<void(int code, std::string file)> onRecord, onPlay;
    Delegate<void(int code, std::string file, std::string message)> onUpload, onDownload;
    Delegate<void(int code, std::string message, std::string text)> onText;

    static VoiceSdk& current() { return *sCurrent; }
    static void Use(VoiceSdk* sdk) { sCurrent = sdk ? sdk : &sNone; }    // null: none

private:
    static VoiceSdk sNone;
    static VoiceSdk* sCurrent;
};

// Keeps a list of the calls, as "Play(/tmp/a.silk)", and answers all of them in the next Poll. For tests.
class VoiceRecorder : public VoiceSdk {
public:
    VoiceRecorder() { Use(this); }
    ~VoiceRecorder() override { Use(nullptr); }

    std::vector<std::string> calls;
    int code = 0;    // the result code of all calls from now on
    int level = 0, duration = 3000;
    std::string text = "hello";

    int Init(const std::string& appId, const std::string& openId) override;
    int Authorise(int64_t appId, const std::string& room, const std::string& openId, const std::string& key) override;
    void Poll() override;
    void SetMaxMessageLength(int length) override;
    void StartRecording(const std::string& file) override;
    void StopRecording() override;    // leaves a file there, as Download does
    void CancelRecording() override;
    int MicLevel() override { return level; }
    int Duration(const std::string&) override { return duration; }
    void Upload(const std::string& file) override;    // as the messages "message1", "message2", ...
    void Download(const std::string& message, const std::string& file) override;
    void Play(const std::string& file) override;
    void StopPlaying() override;
    void SpeechToText(const std::string& message, const std::string& language) override;

private:
    std::vector<std::function<void()>> mAnswers;
    std::string mFile;    // being recorded
    int mUploads = 0;
};

}
