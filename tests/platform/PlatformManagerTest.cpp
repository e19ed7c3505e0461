#include "platform/PlatformManager.h"

#include <gmock/gmock.h>

#include "base/Clock.h"
#include "base/Json.h"
#include "context/AppMgr.h"
#include "context/ConnectParams.h"
#include "context/EventDispatcher.h"
#include "context/GlobalContext.h"
#include "context/PlayerInfo.h"
#include "engine/objects/Frame.h"
#include "engine/objects/JavaBridge.h"
#include "engine/system/Device.h"
#include "engine/system/Log.h"
#include "engine/system/Settings.h"
#include "platform/LogManager.h"
#include "resources/HttpManager.h"
#include "resources/ResLoaderMgr.h"
#include "server/WebServer.h"
#include "support/Client.h"

using namespace Orvane;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {
constexpr const char* WITH_SDK = R"({"channelKey": "abc_android_store", "platformId": "5"})";

PlatformManager& Start(const std::string& platformFile, Platform platform = Platform::Android) {
    StartClient(platformFile, platform);
    GlobalContext::platformManager->PreLoad();
    GlobalContext::platformManager->DoLoad();
    return *GlobalContext::platformManager;
}
void Reply(const char* method, const std::string& json = {}) {
    JavaBridge::SendMessage("VxSdkProxy", method, json);
    Frame::Run(0.01);
}
// What the Java side was called, with the arguments; questions left out.
std::vector<std::string> Calls(JavaRecorder& java) {
    std::vector<std::string> calls;
    for (auto& call : std::exchange(java.calls, {}))
        if (!call.method.starts_with("is"))
            calls.push_back(call.method + (call.args.empty() ? "" : call.args[0].ToText()));
    return calls;
}
}

TEST(PlatformManager, TakesItsChannelApart) {
    std::string log;
    Log::Subscribe([&](std::string text, std::string, LogKind) { log += text + "\n"; });
    auto& platform = Start("{}");
    EXPECT_EQ(platform.mChannelKey, "publish");
    EXPECT_EQ(platform.GetPlatformId(), -1);
    struct {
        const char *channel, *platformKey, *systemKey, *name;
    } cases[] = {{"abc", "abc", "", ""},
                 {"abc_ios", "abc_ios", "", ""},
                 {"publish_a_b", "publish_a_b", "", ""},
                 {"abc_ios_store", "abc", "ios", "store"}};
    for (auto& c : cases) {
        platform.mChannelKey = c.channel;
        platform.DoLoad();
        auto parts = platform.GetChannelData();
        EXPECT_EQ(parts.platformKey + "|" + parts.systemKey + "|" + parts.platformName,
                  std::string(c.platformKey) + "|" + c.systemKey + "|" + c.name);
    }
    EXPECT_THAT(log, Not(HasSubstr("parse channel key failure.")));
    platform.mChannelKey = "a_b_c_d";
    platform.DoLoad();
    EXPECT_THAT(log, HasSubstr("parse channel key failure."));
    EXPECT_EQ(platform.GetChannelData().platformKey, "abc");
}

TEST(PlatformManager, LogsInThroughTheSdk) {
    JavaRecorder java;
    WebServer server;
    StartClient(WITH_SDK, Platform::Android);
    GlobalContext::appMgr->set_customUrl(server.Url("/custom"));
    auto& platform = *GlobalContext::platformManager;
    EventEar ear({VxEventType::OnSdkLoginCallback});

    platform.PreLoad();
    platform.InitSdk();
    EXPECT_THAT(Calls(java),
                ElementsAre("initSDK", "setupWithParams" + Json::Write(Value::Map({{"isAudit", "0"},
                                                                                   {"reportUrl", server.Url("/custom")},
                                                                                   {"channelKey", "abc_android_store"},
                                                                                   {"deviceId", Device::uniqueId()},
                                                                                   {"extras", ""}}))));
    Reply("OnInitSuc", R"({"channelKey": "p_appstore_x"})");
    EXPECT_TRUE(platform.IsInited());
    platform.DoLoad();
    EXPECT_EQ(
        platform.mChannelKey + " " + platform.GetPlatformInfo("channelKey") + " " + platform.GetChannelData().systemKey,
        "p_appstore_x p_appstore_x appstore");

    platform.Login();
    EXPECT_THAT(Calls(java), ElementsAre(R"(setupWithParams{"useSDKRealName":"0","useAntiAddiction":"0"})", "login"));
    Reply("OnLoginSuc",
          R"({"isSuc": "True", "isSwitchAccount": false, "isShowCenter": true, "userType": 7, "openId": "u1"})");
    EXPECT_EQ(ear.TakeHeard(), "OnSdkLoginCallback(1,0,1) ");
    EXPECT_EQ(ConnectParams::current().user, "7pu1");
    EXPECT_TRUE(platform.IsLogined());

    while (server.Count("/custom/api/convert") < 2) Frame::Run(0.001);
    auto form = server.requests()[1].form();
    EXPECT_EQ(form["login_type"] + form["player_id"] + form["account"], "1060u1");
    EXPECT_EQ(form["ieme"], Device::uniqueId());
}

TEST(PlatformManager, TakesNoDamagedLogin) {
    auto& platform = Start(WITH_SDK);
    EventEar ear({VxEventType::OnSdkLoginCallback});
    for (const char* payload : {"", "null", "[1]", R"({"isSuc": "yes"})", R"({"isSuc": true, "userType": "x"})"}) {
        platform.OnLoginSuc(R"({"isSuc": true, "openId": "u1"})");
        EXPECT_EQ(ear.TakeHeard(), "OnSdkLoginCallback(1,0,0) ");
        platform.OnLoginSuc(payload);
        EXPECT_EQ(ear.TakeHeard(), "") << payload;
        bool isJson = *payload && payload != std::string("null");
        EXPECT_EQ(platform.IsLogined(), !isJson) << payload;
    }
}

// The SDK answers every logout, also the one that belongs to the relogin.
TEST(PlatformManager, OneLogoutIsOneRelogin) {
    JavaRecorder java;
    java.Answer("isSupportLogout", true);
    java.answers.Set("logout", [](auto&) { return JavaBridge::SendMessage("VxSdkProxy", "OnLogout"), Value(); });
    auto& platform = Start(WITH_SDK);
    EventEar ear({VxEventType::OnSdkLogoutCallback});
    platform.OnLoginSuc(R"({"isSuc": true})");

    for (int i = 0; i < 2; ++i) {
        platform.Logout();
        Frame::Run(0.01, 10);
        EXPECT_EQ(ear.TakeHeard(), "OnSdkLogoutCallback() ");
        EXPECT_THAT(Calls(java), ElementsAre("logout", "logout"));
        EXPECT_FALSE(platform.IsLogined());
    }

    java.Answer("logout", {});    // from now on it answers late
    platform.OnLoginSuc(R"({"isSuc": true})");
    Reply("OnLogout");
    EXPECT_EQ(ear.TakeHeard(), "OnSdkLogoutCallback() ");
    platform.Login();    // the scripts ask for the next login before the relogin's logout is answered
    Reply("OnLogout");
    EXPECT_EQ(ear.TakeHeard(), "");
}

TEST(PlatformManager, AChannelWithoutAnSdkLeavesItAlone) {
    JavaRecorder java;
    auto& platform = Start(R"({"channelKey": "publish_fl", "serverKey": "https://main.example.com/"})");
    platform.Login();
    platform.Logout();
    platform.ShowAccountCenter();
    platform.SwitchAccount();
    platform.Pay(1, 1, 1, "p", "p", "x");
    platform.SubmitGameData(3);
    EXPECT_FALSE(platform.Exit());
    EXPECT_THAT(Calls(java), ElementsAre());
    EXPECT_EQ(platform.GetLoginResult().timestamp, "0");
    EXPECT_EQ(platform.GetLoginResult().serverSign.size(), 5u);

    EXPECT_EQ(platform.serverKey(), "https://main.example.com/");
    Settings::SetInt("qrpn_sf", 1);
    std::string alternate = platform.serverKey();
    EXPECT_NE(alternate, "https://main.example.com/");
    Settings::SetInt("qrpn_sf", 0);
    EXPECT_EQ(platform.serverKey(), alternate);
}

TEST(PlatformManager, FindsTheUser) {
    auto& platform = Start(WITH_SDK);
    PlatformManager::mSdkLoginData.channelId = 3;
    PlatformManager::mSdkLoginData.openId = "u77";
    EXPECT_EQ(platform.GenUserId(), "3abcu77");
    ConnectParams::current().user = "abc";
    platform.CheckUserId();
    EXPECT_EQ(ConnectParams::current().user, "3abcu77");

    struct {
        const char *data, *user;
    } cases[] = {
        {R"({"forceUserId": {"abc_android_store": "tester"}})", "tester"},
        {R"({})", "tester"},    // changes nothing
        {R"({"forceUserId": {"abc_android_store": 5}})", ""},
        {R"({"forceUserId": {"abc_android_store": ""}})", "3abcu77"},
        {R"({"forceUserId": null})", "3abcu77"},
    };
    for (auto& c : cases) {
        platform.SetAuditSpecialData(Json::Parse(c.data));
        EXPECT_EQ(platform.GenUserId(), c.user) << c.data;
    }
}

TEST(PlatformManager, TellsTheSdkOfPaymentsAndMilestones) {
    JavaRecorder java;
    Clock::Set(0, 1'700'000'000'000'000);
    auto& platform = Start(WITH_SDK);
    GlobalContext::Init(GlobalContext::ContextType::Update);
    ConnectParams::current().serverId = "12";
    ConnectParams::current().serverName = "Dawn";
    ConnectParams::current().sceneId = 1001;
    PlayerInfo& player = PlayerInfo::player();
    player.playerId = 99;
    player.name = "Ann";
    player.level = 8;
    player.registTime = 5;

    platform.Pay(3, 600, 2, "p1", "pack", "x");
    EXPECT_THAT(
        Calls(java),
        ElementsAre(
            R"(pay{"userId":"","playerName":"","playerLevel":"1","productId":"p1","productName":"pack",)"
            R"("productDesc":"pack","serverId":"12","postAmount":"600","playerId":"99","timestamp":"1700000000",)"
            R"("custom":"3#2#x","exchange":"10","serverName":"Dawn"})"));
    platform.SubmitGameData(U8ExtraGameData::TYPE_LEVEL_UP, {{"a", "1"}});
    EXPECT_THAT(
        Calls(java),
        ElementsAre(
            R"(submitExtraData{"dataType":4,"roleID":"99","roleName":"Ann","roleLevel":"8","serverID":12,)"
            R"("serverName":"Dawn","registTime":5,"changeTime":1700000000,"custom":"{\"a\":\"1\",\"sceneId\":1001}",)"
            R"("roleSex":"1","partyName":"无","roleType":"0","vipLevel":0,"diamond":0,"moneyType":"diamond"})"));
    platform.SubmitGameData("{}", 5);
    EXPECT_THAT(Calls(java), ElementsAre(AllOf(HasSubstr(R"("dataType":91)"),
                                               HasSubstr(R"("custom":"{}","roleSex":"1","partyName":"")"))));
    platform.mChannelKey = "publish_fl";
    platform.SubmitGameData("{}", 5);
    EXPECT_EQ(Calls(java).size(), 1u);
    platform.mChannelKey = "publish";
    platform.SubmitGameData("{}", 5);
    EXPECT_EQ(Calls(java).size(), 0u);

    platform.mChannelKey = "abc";    // once a login
    GlobalContext::resMgr->mLoadFromStreamingAssetsFirst = true;
    Settings::SetInt("audit_prof_create", 1);
    platform.PostLogin();
    EXPECT_EQ(Calls(java).size(), 0u);
    GlobalContext::resMgr->mLoadFromStreamingAssetsFirst = false;
    for (int i = 0; i < 2; ++i) {
        platform.PostLogin();
        platform.PostLogin();
        EXPECT_THAT(Calls(java), ElementsAre(HasSubstr(R"("dataType":3)")));
        platform.DoClean();
    }
}

TEST(PlatformManager, AnswersWithoutAnSdk) {
    std::string log;
    Log::Subscribe([&](std::string text, std::string, LogKind) { log += text + "\n"; });
    auto& platform = Start(WITH_SDK, Platform::WindowsPlayer);
    EXPECT_FALSE(platform.IsHairScreen() || platform.Exit());    // there is no Java side here
    EXPECT_EQ(platform.GetDeviceInfo(), "");
    platform.Uninit();
    EXPECT_EQ(platform.GetDeviceInfo() + platform.FilterString("text", 1), "null{}");
    EXPECT_THAT(log, HasSubstr("GetDeviceInfo interface error!!"));
    EXPECT_EQ(platform.GetApkDownloadUrl(12), "App/Android/12/abc_android_store.apk");
    EXPECT_THAT(platform.GetAppStoreUrl(0), testing::EndsWith("//app/id0"));
}
