#include <gtest/gtest.h>

#include "base/File.h"
#include "engine/system/App.h"
#include "engine/system/VoiceSdk.h"

using namespace Orvane;

TEST(VoiceSdk, FailsToStartWhereThereIsNone) {
    EXPECT_NE(VoiceSdk::current().Init("1", "2"), 0);
    EXPECT_NE(VoiceSdk::current().Authorise(1, "", "2", "key"), 0);
}

TEST(VoiceSdk, AnswersInsideThePollAlone) {
    VoiceRecorder recorder;
    VoiceSdk& sdk = VoiceSdk::current();
    std::string told, file = JoinPath(App::temporaryPath, "a.silk");
    sdk.onRecord = [&](int code, std::string path) {
        told += "record " + std::to_string(code) + "; ";
        if (code == 0) sdk.Upload(path);
    };
    sdk.onUpload = [&](int, std::string, std::string message) { sdk.SpeechToText(message, "en"); };
    sdk.onText = [&](int, std::string message, std::string text) { told += message + ": " + text + "; "; };
    sdk.StartRecording(file);
    sdk.StopRecording();
    EXPECT_EQ(told, "");
    EXPECT_TRUE(FileExists(file));
    for (int i = 0; i < 4; ++i) sdk.Poll();
    recorder.code = 7;
    sdk.StopRecording();
    sdk.Poll();
    EXPECT_EQ(told, "record 0; message1: hello; record 7; ");
}
