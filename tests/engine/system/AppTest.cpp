#include "engine/system/App.h"

#include <fcntl.h>
#include <gtest/gtest.h>
#include <sys/resource.h>
#include <sys/stat.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <thread>

#include "base/File.h"
#include "base/Text.h"
#include "engine/objects/Frame.h"
#include "engine/objects/JavaBridge.h"
#include "engine/objects/SceneObject.h"
#include "engine/system/Device.h"
#include "engine/system/Settings.h"

using namespace Orvane;

namespace {
// The exit code of a child process that does it.
template <class F> int InChild(F&& act) {
    pid_t child = fork();
    if (child == 0) {
        act();
        _exit(7);
    }
    int status = 0;
    waitpid(child, &status, 0);
    return WIFEXITED(status) ? WEXITSTATUS(status) : -WTERMSIG(status);
}
}

TEST(Settings, OutlastTheProgram) {
    Settings::SetInt("int", -5);
    Settings::SetInt("long", 5'000'000'000);
    Settings::SetFloat("float", 0.1f);
    Settings::SetText("text",
                      "Ng\xE1\xBB\x8D"
                      "c\n\"1\"");
    Settings::SetInt("gone", 1);
    Settings::Delete("gone");
    std::string id = Device::uniqueId();
    EXPECT_TRUE(Settings::Save());
    Settings::SetInt("int", 6);    // not saved
    Settings::Load();

    EXPECT_EQ(Settings::GetInt("int"), -5);
    EXPECT_EQ(Settings::GetInt("long"), 5'000'000'000);
    EXPECT_EQ(Settings::GetFloat("float"), 0.1f);
    EXPECT_EQ(Settings::GetText("float"), "0.1");
    EXPECT_EQ(Settings::GetText("text"),
              "Ng\xE1\xBB\x8D"
              "c\n\"1\"");
    EXPECT_EQ(Settings::GetInt("gone", 3), 3);
    EXPECT_FALSE(Settings::Has("gone"));
    EXPECT_EQ(Device::uniqueId(), id);
    EXPECT_EQ(id.size(), 32u);
}

TEST(Settings, AFailedWriteLeavesTheOldFile) {
    Settings::SetText("key", "old");
    ASSERT_TRUE(Settings::Save());
    int code = InChild([] {    // as on a full disk
        rlimit none{16, 16};
        setrlimit(RLIMIT_FSIZE, &none);
        signal(SIGXFSZ, SIG_IGN);
        Settings::SetText("key", std::string(10000, 'x'));
        _exit(Settings::Save() ? 1 : 0);
    });
    EXPECT_EQ(code, 0);
    Settings::Load();
    EXPECT_EQ(Settings::GetText("key"), "old");
    EXPECT_EQ(ListFiles(App::persistentPath, true).size(), 1u);

    WriteFile(App::persistentPath + "/settings.json", "{\"key\": \"ol");
    Settings::Load();
    EXPECT_EQ(Settings::GetText("key", "none"), "none");
    EXPECT_EQ(ReadFile(App::persistentPath + "/settings.json.damaged"), "{\"key\": \"ol");
}

TEST(App, QuitsUnlessAListenerObjects) {
    bool isWilling = false;
    App::onQuit.push_back([&] { return isWilling; });
    App::Quit(3);
    EXPECT_FALSE(App::isQuitting());
    isWilling = true;
    App::Quit(3);
    EXPECT_TRUE(App::isQuitting());
    EXPECT_EQ(App::exitCode(), 3);
}

TEST(App, BeginsAnewWithItsSettingsSaved) {
    std::string mark = App::temporaryPath + "/restarted";
    int code = InChild([&] {
        Settings::SetInt("count", 1);
        // The program that starts again is this one: asked for its tests, it lists them and ends well.
        App::commandLine = {"tests", "--gtest_list_tests", "--gtest_filter=App.Quits*"};
        close(1);
        open(mark.c_str(), O_WRONLY | O_CREAT, 0644);
        App::RestartProcess();
        App::End();
    });
    EXPECT_EQ(code, 0);
    EXPECT_NE(ReadFile(mark).value_or("").find("QuitsUnless"), std::string::npos);
    Settings::Load();
    EXPECT_EQ(Settings::GetInt("count"), 1);
}

TEST(App, IsReplacedWhileItIsStuck) {
    if (getenv("ORVANE_FAILURE")) {    // this is the new start
        App::Start({"tests"});
        auto files = Split(App::lastFailure.value_or(""), " ");
        ASSERT_EQ(files.size(), 2u);
        EXPECT_GE(fcntl(std::stoi(files[0]), F_GETFD), 0);
        EXPECT_LT(fcntl(std::stoi(files[1]), F_GETFD), 0) << "an own file is still open";
        EXPECT_FALSE(getenv("ORVANE_FAILURE"));
        return;
    }
    int code = InChild([&] {
        int inherited = open("/dev/null", O_RDONLY);
        App::Start({"tests", "--gtest_filter=App.IsReplacedWhileItIsStuck"});
        int own = open("/dev/null", O_RDONLY);
        Settings::SetInt("coins", 7);
        App::Replace((std::to_string(inherited) + " " + std::to_string(own)).c_str());
    });
    EXPECT_EQ(code, 0);
    Settings::Load();
    EXPECT_EQ(Settings::GetInt("coins"), 7);
    code = InChild([] {    // one that quits only ends
        App::Start({"tests", "--gtest_filter=none"});
        App::Quit(3);
        App::Replace("");
    });
    EXPECT_EQ(code, 3);
}

TEST(App, OpensOnlyUrls) {
    std::string opened;
    App::openUrl = [&](const std::string& url) { opened += url + " "; };
    for (auto* url : {"https://a.example/x?y=1", "--help", "market://details?id=a", "a.sh", ""}) App::OpenUrl(url);
    EXPECT_EQ(opened, "https://a.example/x?y=1 market://details?id=a ");
}

TEST(App, HandsOnlyWebAddressesToTheSystem) {
    App::openUrl = nullptr;
    const std::string folder = App::temporaryPath + "/opener", opened = folder + "/opened";
    WriteFile(folder + "/xdg-open", "#!/bin/sh\necho $1 > " + opened + "\n");
    chmod((folder + "/xdg-open").c_str(), 0700);
    setenv("PATH", (folder + ":" + getenv("PATH")).c_str(), 1);
    for (auto* url : {"file:///bin/sh", "smb://a.example/b", "steam://run/1", "HTTPS://a.example/"}) App::OpenUrl(url);
    wait(nullptr);
    EXPECT_EQ(ReadFile(opened), "HTTPS://a.example/\n");
}

TEST(JavaBridge, AnswersWhatItWasTold) {
    EXPECT_FALSE(JavaObject::CurrentActivity());
    EXPECT_THROW(JavaObject::CurrentActivity().Call("login"), std::runtime_error);

    JavaRecorder java;
    java.Answer("isHairScreen", true);
    auto activity = JavaObject::CurrentActivity();
    EXPECT_TRUE(activity.Call<bool>("isHairScreen"));
    activity.Call<JavaObject>("getPackageManager").Call("getLaunchIntentForPackage", {"app"});
    EXPECT_EQ(java.calls[2].object, "activity.getPackageManager");
    EXPECT_EQ(java.calls[2].args, ValueList{"app"});
}

TEST(JavaBridge, AnswersComeByName) {
    static std::string heard;
    struct Proxy : Behaviour, JavaListener {
        void OnJavaMessage(const std::string& method, const std::string& text) override {
            heard += method + "(" + text + ")";
        }
    };
    SceneObject::Create("Proxy")->AddComponent<Proxy>();
    std::thread([] { JavaBridge::SendMessage("Proxy", "OnInitSuc", "{}"); }).join();
    JavaBridge::SendMessage("Nobody", "OnLogout");
    EXPECT_EQ(heard, "");
    Frame::Run(0.01);
    EXPECT_EQ(heard, "OnInitSuc({})");
}
