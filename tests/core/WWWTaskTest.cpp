#include "core/WWWTask.h"

#include <gtest/gtest.h>

#include "base/Text.h"
#include "core/CommonHelper.h"
#include "engine/objects/Frame.h"
#include "server/WebServer.h"

using namespace Orvane;

namespace {
template <class T> void Finish(const Task<T>& task) {
    while (!task.IsDone()) Frame::Run(0.001);
}
std::string Check(const std::string& url, int32_t seconds) {
    std::string heard;
    Finish(CommonHelper::CheckInternetConnectionWithTimestamp(url, seconds,
                                                              [&](bool isGood) { heard += isGood ? "yes" : "no"; }));
    return heard;
}
}

TEST(WWWTask, TriesUntilItSucceeds) {
    WebServer server;
    int times = 0;
    server.On("/list", [&](const WebServer::Request&) {
        return WebServer::Answer{.status = ++times % 3 ? 500 : 200, .body = "text"};
    });

    struct {
        std::string url;
        int tries, sent;
        const char* failure;
    } cases[] = {
        {server.Url("/list"), 3, 3, ""},
        {server.Url("/list?a=b"), 0, 1, "status 500"},
        {server.Url("/none"), 2, 2, "status 404"},
        {"no url", 2, 0, nullptr},
        {"", 2, 0, nullptr},
    };
    for (auto& c : cases) {
        size_t before = server.requests().size();
        WWWTask task(c.url, c.tries, false, 20);
        Finish(task.Execute());
        EXPECT_EQ(server.requests().size() - before, size_t(c.sent)) << c.url;
        ASSERT_EQ(bool(task.www()), c.failure != nullptr) << c.url;
        if (c.failure) EXPECT_EQ(task.www()->failure(), c.failure) << c.url;
    }
    EXPECT_TRUE(ParseNumber<int64_t>(server.requests()[0].query));
    EXPECT_TRUE(server.requests()[3].query.starts_with("a=b&"));
}

TEST(WWWTask, CancelEndsItAtOnce) {
    WebServer server;
    server.On("/slow", {.delay = 30});
    WWWTask task(server.Url("/slow"), 3, true, 60);
    auto run = task.Execute();
    Frame::Run(0.01);
    EXPECT_FALSE(run.IsDone());
    task.Cancell();
    Frame::Run(0.01);
    EXPECT_TRUE(run.IsDone());
    EXPECT_TRUE(task.isCancelled());
    EXPECT_FALSE(task.www());
}

TEST(WWWTask, ADisposedAttemptCountsAsFailed) {
    WebServer server;
    server.On("/list", {.body = "text"});
    WWWTask task(server.Url("/list"), 2, false, 60);
    auto run = task.Execute();
    task.Dispose();
    Finish(run);
    EXPECT_TRUE(task.www() && task.www()->body() == "text");
}

TEST(WWWTask, ChecksTheConnectionQuickly) {
    WebServer server;
    server.On("/slow", {.body = std::string(1000, 'x'), .bytesPerSecond = 50});
    server.On("/silent", {.delay = 30});
    EXPECT_EQ(Check(server.Url("/slow"), 20), "yes");    // as soon as something comes
    EXPECT_EQ(Check(server.Url("/silent"), 1), "no");
    EXPECT_EQ(Check(server.Url("/silent"), 0), "no");
    EXPECT_EQ(Check(server.Url("/none"), 20), "no");
    EXPECT_EQ(Check("no url", 20), "no");
}

TEST(CommonHelper, UrlsCarryTheTimeInWholeSeconds) {
    Clock::Set(0, 1500000);
    EXPECT_EQ(CommonHelper::GetUrlWithTimestamp("http://a/b"), "http://a/b?2");
    Clock::Set(0, 2500000);
    EXPECT_EQ(CommonHelper::GetUrlWithTimestamp("http://a/b?c"), "http://a/b?c&2");
}
