#include <gtest/gtest.h>

#include "base/Clock.h"
#include "base/File.h"
#include "base/Text.h"
#include "context/AppMgr.h"
#include "context/EventDispatcher.h"
#include "context/GlobalContext.h"
#include "core/CommonHelper.h"
#include "core/GlobalConstant.h"
#include "core/ProgressInfo.h"
#include "engine/objects/Frame.h"
#include "engine/objects/SceneObject.h"
#include "engine/widgets/Text.h"
#include "flow/ChainNodeManager.h"
#include "flow/PackagedRecord.h"
#include "flow/VxNode.h"
#include "platform/LogManager.h"
#include "platform/PlatformManager.h"
#include "resources/VersionMgr.h"
#include "server/WebServer.h"
#include "support/Cdn.h"
#include "support/Client.h"
#include "support/LoadingScene.h"
#include "support/LogWatch.h"

using namespace Orvane;

namespace {
// The client of channel "publish" at the central web server.
struct Channel : testing::Test {
    WebServer web;
    LogWatch log;
    Channel() {
        StartClient(Format(R"({"serverKey": "{0}", "channelKey": "publish"})", web.Url()));
        GlobalContext::platformManager->PreLoad();
    }
    ~Channel() { Frame::Quit(); }

    VxNode& Excute(const std::string& name) {
        GlobalContext::chainNodeMgr->OnFlowNodeExcute({name});
        return *GlobalContext::chainNodeMgr->GetNode(name);
    }
    std::string Downloaded(const std::string& name) {
        return ReadFile(JoinPath(CommonHelper::GetExternalDataPath(), "Downloaded/" + name)).value_or("");
    }
    static std::string Md5(std::string_view text) {
        return ToLower(CommonHelper::GetMD5Code(ToBytes(text), text.size()));
    }
};
}

TEST_F(Channel, TakesTheServersRecord) {
    const int64_t MIB = 1 << 20;
    struct {
        const char* record;
        bool isTaken;
        int64_t patchSize;
        int32_t seconds;
    } cases[] = {
        {R"({"cdn":"http://cdn","resource_version":7,"other":{"versionDownLoadTime":"30","updatereload":"all=50,publish=4096,all=7"}})",
         true, 4096 * MIB, 30},
        {R"({"cdn":"http://cdn","resource_version":7,"other":{"updatereload":"elsewhere=9,all=50"}})", true, 50 * MIB,
         20},
        {R"({"cdn":"http://cdn","resource_version":7,"other":{"versionDownLoadTime":"soon","updatereload":"all=50"}})",
         true, 0, 20},
        {R"({"cdn":"http://cdn","resource_version":7})", true, 0, 20},
        {R"({"resource_version":7})", false, 0, 20},
        {R"({"cdn":"http://cdn","other":[]})", false, 0, 20},
        {"<html>", false, 0, 20},
    };
    for (auto& c : cases) {
        GlobalContext::versionDownLoadTime = 20;
        GlobalConstant::PATHCH_SIZE = 0;
        GlobalContext::progressInfo().Clear();
        GlobalContext::chainNodeMgr->Clear();
        web.On("/static/md5/publish.json", {.body = c.record});
        auto& node = Excute("GetServerMD5");
        RunUntil([&] { return node.isDone() || GlobalContext::progressInfo().error; });
        EXPECT_EQ(node.isDone(), c.isTaken) << c.record;
        EXPECT_EQ(GlobalConstant::PATHCH_SIZE, c.patchSize) << c.record;
        EXPECT_EQ(GlobalContext::versionDownLoadTime, c.seconds) << c.record;
        if (!c.isTaken) continue;
        EXPECT_EQ(GlobalContext::appMgr->cdnUrl(), "http://cdn/");
        EXPECT_EQ(GlobalContext::verMgr->GetServerResVersion(), 7);
    }
}

TEST_F(Channel, WaitsForAServerThatIsDown) {
    OpenLoadingScene();
    auto& node = Excute("GetServerMD5");
    RunUntil([] { return SceneObject::Find("msgPanel") != nullptr; });
    EXPECT_EQ(web.requests().size(), 2u);
    web.On("/static/md5/publish.json", {.body = R"({"cdn":"http://cdn"})"});
    Tap(SceneObject::Find("msgPanel")->transform.Find("btnPanel/sureBtn")->object());
    RunUntil([&] { return node.isDone(); });
}

TEST_F(Channel, SaysAfterTenSecondsThatTheServerIsSilent) {
    OpenLoadingScene();
    auto isTold = [] { return SceneObject::Find("msgPanel") != nullptr; };
    web.On("/static/md5/publish.json", {.body = R"({"cdn":"http://cdn"})", .delay = 3600});
    Clock::Set(0, Clock::Wall());
    Excute("GetServerMD5");
    Frame::Run(0.01, 3);
    EXPECT_FALSE(isTold());
    Clock::Advance(11);
    Frame::Run(0.01, 2);
    EXPECT_TRUE(isTold());
    Clock::Release();
}

TEST_F(Channel, FetchesAgainWhatCanNotBeUsed) {
    GlobalConstant::IS_SHOW_LOG = true;    // logs warnings, too
    OpenLoadingScene();
    auto isAsked = [] { return SceneObject::Find("msgPanel") != nullptr; };
    web.On("/static/md5/publish.json", {.body = "<html>Please log in to the hotel's network"});
    auto& node = Excute("GetServerMD5");
    RunUntil(isAsked);
    auto* text = SceneObject::Find("msgPanel")->transform.Find("msgText")->object().GetComponent<Text>();
    EXPECT_EQ(text->text(), "The server's information can't be read. Try again?");
    for (auto* cdn : {"file:///home/u/secret?", "http://cdn"}) {
        RunUntil(isAsked);
        web.On("/static/md5/publish.json",
               {.body = Format(R"({"cdn":"{0}","custom":"file:///home/u/secret?","server":"1","notice":"2"})", cdn)});
        ConfirmPanel();
    }
    RunUntil([&] { return node.isDone(); });
    EXPECT_EQ(GlobalContext::appMgr->customUrl(), "file:///home/u/secret?");
    Frame::Run(0.01);
    EXPECT_TRUE(Contains(log.text, "url is invalid :file:///home/u/secret?")) << "no file is read";

    web.On("/static/server/publish.json", {.body = "servers"});
    Excute("DownloadServerList");
    RunUntil(isAsked);
    EXPECT_FALSE(GlobalContext::appMgr->isGetServerListSuccess());
    web.On("/static/notice/login/publish.json", {.body = "notice"});
    ConfirmPanel();
    RunUntil([] { return GlobalContext::appMgr->isGetServerListSuccess(); });
}

TEST_F(Channel, HasTheServerListBeforeTheScriptsNeedIt) {
    auto& app = *GlobalContext::appMgr;
    app.set_serverListServer(Md5("servers"));
    app.set_serverNotice(Md5("notice"));
    web.On("/static/notice/login/publish.json", {.body = "notice"});
    app.set_isGetServerListSuccess(true);    // of the last login
    auto refresh = [&] {
        GlobalContext::chainNodeMgr->Clear();
        EXPECT_TRUE((Excute("DownloadServerList"), Frame::Run(0.01), Excute("DownloadServerList").isDone()));
    };
    auto hasAsked = [&](int times) { return [&, times] { return web.Count("/static/server/publish.json") == times; }; };

    refresh();    // there is none: two fetches of two attempts
    RunUntil(hasAsked(4));
    Frame::Run(0.01, 100);
    EXPECT_EQ(Downloaded("notice.json"), "notice");
    EXPECT_FALSE(app.isGetServerListSuccess());

    web.On("/static/server/publish.json", {.body = "old servers"});    // the record is ahead of it
    refresh();
    RunUntil([&] { return app.isGetServerListSuccess(); });
    EXPECT_EQ(web.Count("/static/server/publish.json"), 6);
    EXPECT_EQ(Downloaded("server.json"), "old servers");

    web.On("/static/server/publish.json", {.body = "servers"});
    refresh();
    RunUntil([&] { return app.isGetServerListSuccess(); });
    GlobalContext::chainNodeMgr->Clear();
    Excute("DownloadServerList");    // all is up to date
    Frame::Run(0.01);
    EXPECT_TRUE(app.isGetServerListSuccess());
    EXPECT_EQ(web.Count("/static/server/publish.json"), 7);
    EXPECT_EQ(web.Count("/static/notice/login/publish.json"), 1);
}

TEST_F(Channel, StartsWithoutANoticeThatNeverComes) {
    auto& app = *GlobalContext::appMgr;
    app.set_serverListServer(Md5("servers"));
    app.set_serverNotice(Md5("notice"));
    web.On("/static/server/publish.json", {.body = "servers"});
    web.On("/static/notice/login/publish.json", {.body = "notice", .delay = 3600});
    Excute("DownloadServerList");
    RunUntil([&] { return app.isGetServerListSuccess(); });
    EXPECT_EQ(Downloaded("server.json"), "servers");
}

TEST_F(Channel, AsksNobodyInTheDigestAudit) {
    const std::string package = CommonHelper::GetAppABPath(true);
    const std::string stale = JoinPath(CommonHelper::GetExternalDataPath(), "Downloaded/server.json");
    WriteFile(package + "/gamemd5json.txt", "ZfUAHX4coiwZeehZsuvWjs/FOsmBz6lNYtuorr2cEq9M83dnXynk4POHQZ0VY/+a");
    WriteFile(package + "/gameserverjson.txt", "zJgztqtwB/A=");
    WriteFile(stale, "old servers");
    GlobalContext::isMD5AuditMode = true;
    for (auto* name : {"GetServerMD5", "DownloadServerList"}) {
        Excute(name);
        Frame::Run(0.01, 3);
        EXPECT_TRUE(Excute(name).isDone()) << name;
    }
    EXPECT_EQ(GlobalContext::appMgr->cdnUrl(), "http://a/");
    EXPECT_EQ(GlobalContext::appMgr->customUrl(), "");
    EXPECT_EQ(GlobalContext::logManager->checkSerJson, R"({"s":1})");
    EXPECT_TRUE(GlobalContext::appMgr->isGetServerListSuccess());
    EXPECT_FALSE(FileExists(stale));
    EXPECT_EQ(web.Count("/static/server/publish.json") + web.Count("/static/md5/publish.json"), 0);
}

TEST_F(Channel, TellsOfADamagedPackageInTheDigestAudit) {
    OpenLoadingScene();
    const std::string package = CommonHelper::GetAppABPath(true);
    GlobalContext::isMD5AuditMode = true;
    struct {
        const char *node, *file, *text;
    } cases[] = {
        {"GetServerMD5", "gamemd5json.txt", "ZfUAHX4coiwZeehZsuvWjs/FOsmBz6lNYtuorr2cEq9M83dnXynk4POHQZ0VY/+a"},
        {"DownloadServerList", "gameserverjson.txt", "zJgztqtwB/A="}};
    for (auto& c : cases) {
        WriteFile(JoinPath(package, c.file), "damaged");
        Excute(c.node);
        Frame::Run(0.01, 3);
        ASSERT_TRUE(SceneObject::Find("msgPanel")) << c.node;
        WriteFile(JoinPath(package, c.file), c.text);
        ConfirmPanel();
        Frame::Run(0.01, 3);
        EXPECT_FALSE(SceneObject::Find("msgPanel")) << c.node;
    }
    EXPECT_EQ(GlobalContext::appMgr->cdnUrl(), "http://a/");
    EXPECT_TRUE(GlobalContext::appMgr->isGetServerListSuccess());
}

TEST(PackagedRecord, OpensWithTheChannelsKey) {
    EXPECT_EQ(DecryptPackagedRecord("LFQ023UOskyQUCrCTTTXYQuBFHa9HIKu", "channel_play"), R"({"cdn":"http://a/"})");
    EXPECT_EQ(DecryptPackagedRecord("v4csqqUDURYoeLxN0YE01v/49eOg01gT", "abc"), R"({"cdn":"http://a/"})");
    EXPECT_THROW(DecryptPackagedRecord("v4csqqUDURYoeLxN0YE01v/49eOg01gT", "another"), std::runtime_error);
}

TEST_F(Channel, TellsWhereANewerApplicationIs) {
    auto& app = *GlobalContext::appMgr;
    GlobalContext::verMgr->SetServerVersion(12, 1);
    struct {
        const char* record;
        bool isGood;
        const char* url;
        bool isAudit, isSubmit, isRealName;
    } cases[] = {
        {R"({"other":{"updateUrl":{"appId":"5","appVersion":"12","url":{"publish":"http://new"}},"auditSpecial":{"channel":["a","publish"]},
                      "submitFlag":1,"isUseSDKRealName":"1"}})",
         true, "http://new", true, true, true},
        {R"({"other":{"updateUrl":{"appVersion":13,"url":{"publish":"http://new"}},"isUseSDKRealName":true}})", true,
         "", false, true, false},
        {R"({})", true, "", false, true, false},
        {R"({"other":7})", false, "", false, true, false},
        {R"([])", false, "", false, true, false},
    };
    for (auto& c : cases) {
        EXPECT_EQ(app.ParseAppUpateInfo(c.record), c.isGood) << c.record;
        EXPECT_EQ(app.GetAppUpdatedUrl("publish"), c.url) << c.record;
        EXPECT_EQ(GlobalContext::isAuditMode, c.isAudit) << c.record;
        EXPECT_EQ(GlobalContext::isSubmitMode, c.isSubmit) << c.record;
        EXPECT_EQ(GlobalContext::isUseSDKRealName, c.isRealName) << c.record;
    }
}
