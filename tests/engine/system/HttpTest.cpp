#include "engine/system/Http.h"

#include <dlfcn.h>
#include <gtest/gtest.h>
#include <netdb.h>

#include <semaphore>

#include "base/Clock.h"
#include "base/File.h"
#include "engine/objects/Frame.h"
#include "engine/objects/SceneObject.h"
#include "engine/sound/VideoPlayer.h"
#include "engine/system/App.h"
#include "engine/system/Waits.h"
#include "server/WebServer.h"

using namespace Orvane;

namespace {
std::counting_semaphore nameServer(0);    // answers once for each release
std::atomic<bool> isNameServerAwaited = false;
}

// In place of the system's.
extern "C" int getaddrinfo(const char* host, const char* port, const addrinfo* hints, addrinfo** result) {
    static auto* find = reinterpret_cast<decltype(&getaddrinfo)>(dlsym(RTLD_NEXT, "getaddrinfo"));
    if (!host || std::string_view(host) != "silent.test") return find(host, port, hints, result);
    if (!nameServer.try_acquire_for(std::chrono::seconds(20))) isNameServerAwaited = true;
    return EAI_AGAIN;
}

namespace {
std::shared_ptr<Http> Fetch(Http::Options options) {
    auto request = Http::Send(std::move(options));
    request->Wait();
    return request;
}
std::shared_ptr<Http> Fetch(std::string url, double timeout = 0) {
    return Fetch(Http::Options{.url = url, .timeout = timeout});
}
std::string Temporary(std::string_view name) { return JoinPath(App::temporaryPath, name); }
}

TEST(Http, TellsStatusFromConnectionErrors) {
    WebServer server;
    server.On("/a b", {.body = "hello"});
    server.On("/silent", {.status = 0});
    server.On("/broken", {.body = "0123456789", .breakAfter = 4});
    server.On("/slow", {.delay = 30});
    server.On("/moved", {.status = 302, .headers = {{"Location", "/a%20b"}}});
    server.On("/trap", {.status = 302, .headers = {{"Location", "file:///etc/hostname"}}});
    WriteFile(Temporary("a #1.txt"), "local");

    struct {
        std::string url;
        int status;
        const char* body;
        bool isError;
    } cases[] = {
        {server.Url("/a b"), 200, "hello", false},
        {server.Url("/moved"), 200, "hello", false},
        {server.Url("/none"), 404, "not found", false},
        {server.Url("/broken"), 200, "0123", true},
        {server.Url("/silent"), 0, "", true},
        {server.Url("/slow"), 0, "", true},
        {server.Url("/trap"), 302, "", true},
        {"http://127.0.0.1:1/", 0, "", true},
        {"http://[", 0, "", true},
        {Temporary("a #1.txt"), 200, "local", false},
        {Http::FileUrl(Temporary("a #1.txt")), 200, "local", false},
        {Temporary("none"), 0, "", true},
        {App::temporaryPath, 0, "", true},
    };
    for (auto& c : cases) {
        auto request = Fetch(c.url, c.url.ends_with("slow") ? 0.2 : 20);
        EXPECT_EQ(!request->error().empty(), c.isError) << c.url << ": " << request->error();
        EXPECT_EQ(request->body(), c.body) << c.url;
        if (!c.isError) EXPECT_EQ(request->status(), c.status) << c.url;
        EXPECT_EQ(request->isGood(), !c.isError && c.status == 200) << c.url;
    }
}

TEST(Http, SendsFormsBodiesAndHeaders) {
    WebServer server;
    server.On("/post", WebServer::Answer{});
    Fetch({.url = server.Url("/post"),
           .form = {{"name",
                     "Ng\xE1\xBB\x8D"
                     "c & co"},
                    {"empty", ""}}});
    Fetch({.url = server.Url("/post?x=1"), .body = std::string("a\0b", 3), .headers = {{"X-Key", "7"}}});
    Fetch({.url = server.Url("/post"), .method = "POST"});
    EXPECT_FALSE(Fetch({.url = server.Url("/post"), .headers = {{"X-Key", "7\r\nX-Admin: 1"}}})->error().empty());

    auto sent = server.requests();
    ASSERT_EQ(sent.size(), 3u);
    EXPECT_EQ(*sent[0].form().Find("name"),
              "Ng\xE1\xBB\x8D"
              "c & co");
    EXPECT_TRUE(sent[0].form().Has("empty"));
    EXPECT_EQ(sent[1].body, std::string("a\0b", 3));
    EXPECT_EQ(sent[1].query, "x=1");
    EXPECT_EQ(sent[1].headers["x-key"], "7");
    EXPECT_EQ(sent[2].method + sent[2].body, "POST");
}

TEST(Http, ContinuesAFileWhereItStopped) {
    const std::string whole = "0123456789abcdefghij";
    for (bool knowsRanges : {true, false}) {
        WebServer server;
        int times = 0;
        server.On("/file", [&](const WebServer::Request&) {
            return WebServer::Answer{.body = whole, .breakAfter = ++times == 1 ? 12 : -1, .knowsRanges = knowsRanges};
        });
        std::string file = Temporary("file");
        EXPECT_FALSE(Fetch({.url = server.Url("/file"), .file = file})->isGood());
        EXPECT_EQ(ReadFile(file), whole.substr(0, 12));

        auto rest = Fetch({.url = server.Url("/file"), .file = file, .offset = 12});
        EXPECT_TRUE(rest->isGood()) << rest->error();
        EXPECT_EQ(ReadFile(file), whole);
        EXPECT_EQ(rest->receivedBytes(), 8);
        EXPECT_EQ(rest->totalBytes(), 8);
        EXPECT_EQ(rest->body(), "");

        // Past the end there is nothing; the file stays, and so does a file whose source has gone.
        auto past = Fetch({.url = server.Url("/file"), .file = file, .offset = 20});
        EXPECT_EQ(past->status(), knowsRanges ? 416 : 200);
        EXPECT_EQ(Fetch({.url = server.Url("/gone"), .file = file})->body(), "not found");
        EXPECT_EQ(ReadFile(file), whole);
    }
    WriteFile(Temporary("source"), whole);
    EXPECT_EQ(Fetch({.url = Temporary("source"), .offset = 15})->body(), "fghij");
}

TEST(Http, AFullDiskIsAnError) {
    WebServer server;
    server.On("/file", {.body = "content"});
    EXPECT_NE(Fetch({.url = server.Url("/file"), .file = "/dev/full"})->error(), "");
    EXPECT_NE(Fetch({.url = server.Url("/file"), .file = Temporary("no/folder")})->error(), "");
}

TEST(Http, AbortEndsARequestAtOnce) {
    WebServer server;
    server.On("/slow", {.body = std::string(100000, 'x'), .bytesPerSecond = 5000});
    auto request = Http::Send({.url = server.Url("/slow"), .file = Temporary("slow")});
    while (request->receivedBytes() == 0) std::this_thread::yield();
    EXPECT_EQ(request->totalBytes(), 100000);
    EXPECT_FALSE(request->isDone());
    request->Abort();
    EXPECT_TRUE(request->isDone());
    EXPECT_EQ(request->error(), "aborted");
    EXPECT_TRUE(RemoveFile(Temporary("slow")));    // nobody writes to it any more
    Http::Send({.url = server.Url("/slow")});      // left behind: the process ends all the same
}

TEST(Http, NobodyWaitsForASilentNameServer) {
    WebServer server;
    server.On("/", {.body = "hello"});
    Clock::Set(0, 0);    // the player opens no sound device
    auto* player = SceneObject::Create("player")->AddComponent<VideoPlayer>();
    player->set_url("http://silent.test/a.mp4");
    EXPECT_NE(Fetch("http://silent.test/", 0.3)->error(), "");
    EXPECT_EQ(Fetch(server.Url("/"))->body(), "hello");
    player->Stop();
    EXPECT_FALSE(isNameServerAwaited);
    nameServer.release(2);
}

TEST(Http, LimitsTheConnectionsOfAHost) {
    WebServer server;
    server.On("/", {.delay = 0.05});
    Http::LimitConnections(2);
    double begin = Clock::Stopwatch();
    std::vector<std::shared_ptr<Http>> requests;
    for (int i = 0; i < 6; ++i) requests.push_back(Http::Get(server.Url()));
    for (auto& request : requests) request->Wait();
    EXPECT_GE(Clock::Stopwatch() - begin, 0.15);    // three rounds
}

TEST(Http, TasksGoOnInTheNextFrame) {
    Clock::Set(0, 0);
    WriteFile(Temporary("a"), "text");
    std::string heard;
    auto read = [](std::string path, std::string& heard) -> Task<> {
        auto request = Http::Get(path);
        co_await NextFrame();
        co_await request->Done();
        heard = request->body();
    };
    auto task = read(Temporary("a"), heard);
    EXPECT_EQ(heard, "");
    Frame::Run(0.01);
    EXPECT_EQ(heard, "text");
}
