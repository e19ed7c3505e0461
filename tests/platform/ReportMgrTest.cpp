#include "platform/ReportMgr.h"

#include <gmock/gmock.h>

#include "base/Text.h"
#include "context/GlobalContext.h"
#include "context/PlayerInfo.h"
#include "core/BuildSettings.h"
#include "engine/objects/Frame.h"
#include "engine/system/AnalyticsSdk.h"
#include "engine/system/Device.h"
#include "engine/system/Settings.h"
#include "platform/PlatformManager.h"
#include "support/Client.h"

using namespace Orvane;
using testing::ElementsAre;

namespace {
// As "Track:accLogin", without the app id.
std::vector<std::string> Calls(AnalyticsRecorder& sdk) {
    std::vector<std::string> calls;
    for (auto& call : std::exchange(sdk.calls, {})) calls.push_back(call.call + ":" + call.text);
    return calls;
}
std::string Keys(const ValueMap& properties) {
    std::string keys;
    for (auto& [key, value] : properties) keys += key + " ";
    return keys;
}
// What the start does, on a phone with an SDK.
void Start(const char* channel = "abc_android_store", Platform platform = Platform::Android) {
    App::platform = platform;
    ReportMgr::OnInit(true);
    ReportMgr::OnActiviteGame();
    StartClient(Format(R"({{"channelKey": "{0}"}})", channel), platform);
    GlobalContext::platformManager->PreLoad();
    GlobalContext::Init(GlobalContext::ContextType::Update);
}
}

TEST(ReportMgr, TellsTheWayOfANewDeviceOnce) {
    AnalyticsRecorder sdk;
    Settings::SetText("vx_req_appid", "stored");
    Start();
    EXPECT_EQ(sdk.calls[0].appId, "stored");
    EXPECT_EQ(Calls(sdk).size(), 3u);    // initialised, with its log, and activated
    auto& platform = *GlobalContext::platformManager;
    for (int i = 0; i < 2; ++i) {
        platform.OnInitSuc("");
        platform.OnLoginSuc("{}");
    }
    ReportMgr::OnEnterLogin();
    EXPECT_EQ(Keys(sdk.calls.back().properties), "appVersion resVersion deviceId useracc channelKey ");
    EXPECT_THAT(Calls(sdk), ElementsAre("Track:sdkInitialize", "Track:accLogin", "Track:accLogin", "Track:enterLogin"));
    platform.OnLoginSuc("{}");    // an old device now
    ReportMgr::OnEnterLogin();
    EXPECT_THAT(Calls(sdk), ElementsAre());

    PlayerInfo::player().playerId = 99;
    ReportMgr::OnLogin();
    EXPECT_EQ(Keys(sdk.calls[1].properties), "os_x ");
    EXPECT_THAT(Calls(sdk), ElementsAre("Login:99", "SetUserProperties:", "Track:clientRoleLogin"));
    ReportMgr::OnLogin();
    ReportMgr::OnLogout();
    EXPECT_THAT(Calls(sdk), ElementsAre("Login:99", "Track:clientRoleLogin", "Logout:"));
}

TEST(ReportMgr, SendsEachErrorAFewTimes) {
    Log::isOnConsole = false;
    AnalyticsRecorder sdk;
    Start();
    Frame::Run(0.01, 20);
    sdk.calls.clear();
    for (int i = 0; i < 10; ++i) Log::Write(LogKind::Error, "again", "stack");
    Log::Warning("no error");
    size_t sent[4];
    for (auto& count : sent) Frame::Run(0.01), count = sdk.calls.size();
    EXPECT_THAT(sent, ElementsAre(2, 4, 6, 6));
    EXPECT_EQ(sdk.calls[0].properties["errorstack"].text(), "again\nstack");
    EXPECT_EQ(Keys(sdk.calls[0].properties), "deviceId channelKey useracc appVersion resVersion gpu_model errorstack ");

    sdk.calls.clear();
    std::string longText;    // characters, not bytes
    for (int i = 0; i < 5000; ++i) longText += "é";
    PlayerInfo::player().playerId = 99;
    Log::Write(LogKind::Exception, longText, "stack");
    Frame::Run(0.01);
    EXPECT_EQ(CountChars(sdk.calls.at(0).properties["errorstack"].text()), 1024u);
    EXPECT_EQ(sdk.calls[0].properties["userid"].ToLong(), 99);
}

TEST(ReportMgr, IsSilentWhereReportsAreForbidden) {
    AnalyticsRecorder sdk;
    Start("abc", Platform::WindowsPlayer);
    GlobalContext::platformManager->OnInitSuc("");
    ReportMgr::OnTrackEvent("event", {});
    Log::Error("error");
    Frame::Run(0.01);
    EXPECT_THAT(Calls(sdk), ElementsAre());
    ReportMgr::OnSetTrackEnable(false);
    EXPECT_EQ(sdk.calls.at(0).appId, BuildSettings::analyticsAppId);
    EXPECT_THAT(Calls(sdk), ElementsAre("SetTracking:off"));
}

// What is known of the channel by then decides.
TEST(ReportMgr, AsksForTheChannelEachTime) {
    AnalyticsRecorder sdk;
    Start("publish_windows");
    EXPECT_THAT(Calls(sdk), ElementsAre(testing::_, testing::_, "Track:activateGame"));
    ReportMgr::OnTrackEvent("event", {});
    EXPECT_THAT(Calls(sdk), ElementsAre());
    GlobalContext::platformManager->mSdkChannekKey = "abc";
    ReportMgr::OnTrackEvent("event", {});
    GlobalContext::isAuditMode = true;
    ReportMgr::OnTrackEvent("event", {});
    EXPECT_THAT(Calls(sdk), ElementsAre("Track:event"));
}
