/*
 * Sends requests to a local web server and checks where each answer goes: an id's answer comes
 * back through the OnHttpResponse event, a callback's goes to that callback and not to the event.
 * Answers arrive while frames run, so the tests queue first and then let frames pass. The second
 * test asks for files in many disguises and expects none of them to be answered.
 */
#include "resources/HttpManager.h"

#include <gtest/gtest.h>

#include "base/Clock.h"
#include "base/File.h"
#include "context/EventDispatcher.h"
#include "context/GlobalContext.h"
#include "engine/system/App.h"
#include "server/WebServer.h"
#include "support/Cdn.h"

using namespace Orvane;

namespace {
struct Listener : Living {
    std::string heard;
    void OnAnswer(int64_t id, std::string text) { heard += std::to_string(id) + text + " "; }
};
}

TEST(HttpManager, AnswersByIdOrToACallback) {
    GlobalContext::eventDispatcher = EventDispatcher::Instance();
    Listener listener;
    GlobalContext::eventDispatcher->Register(VxEventType::OnHttpResponse, Bind<&Listener::OnAnswer>(&listener));
    WebServer server;
    server.On("/get", {.body = "got"});
    server.On("/post",
              [](const WebServer::Request& request) { return WebServer::Answer{.body = request.form()["name"]}; });
    server.On("/missing", {.status = 404, .body = "sorry"});

    auto* http = HttpManager::Instance();
    std::string called;
    auto callback = [&](std::string text) { called += text + " "; };
    // Neither a malformed address nor a port that can't be reached is reported: ids 1 and 2 must
    // be absent from what is heard below.
    http->Get(1, "no url");
    http->Get(2, "http://127.0.0.1:1/");
    http->Get(0, server.Url("/get"));    // nobody hears
    http->Get(3, server.Url("/get"));
    http->Post(server.Url("/post"), {{"name", "a b&c"}}, callback);
    http->Get(4, server.Url("/missing"));
    Frame::Run(0.01, 3);
    EXPECT_LE(server.requests().size(), 1u);    // one a frame
    // 18 is the length of all three answers together: "3got " has 5 characters, "4sorry " 7 and "a
    // b&c " 6.
    RunUntil([&] { return listener.heard.size() + called.size() >= 18; });
    EXPECT_EQ(called, "a b&c ");
    // Answers may overtake one another, so both orders pass. A 404 still delivers its body.
    EXPECT_TRUE(listener.heard == "3got 4sorry " || listener.heard == "4sorry 3got ") << listener.heard;

    http->Get(5, server.Url("/get"));
    // Request 5 is dropped while it waits, so the server's count stays at the four from before:
    // ids 0, 3 and 4 and the post.
    http->DoClean();
    Frame::Run(0.01, 3);
    EXPECT_EQ(server.requests().size(), 4u);
}

TEST(HttpManager, ReadsNoFilesForScripts) {
    Clock::Set(0, 0);    // a file would be read at once
    GlobalContext::eventDispatcher = EventDispatcher::Instance();
    Listener listener;
    GlobalContext::eventDispatcher->Register(VxEventType::OnHttpResponse, Bind<&Listener::OnAnswer>(&listener));
    const std::string file = JoinPath(App::temporaryPath, "secret.txt");
    ASSERT_TRUE(WriteFile(file, "secret"));
    std::string toRoot = "x";
    // Thirty steps up are meant to reach the root from wherever a relative path starts, so that
    // the file's full path can follow.
    for (int i = 0; i < 30; ++i) toRoot += "/..";
    WebServer server;
    server.On("/moved", {.status = 302, .headers = {{"Location", "file://" + file}}});
    server.On("/last", {.body = "last"});

    auto* http = HttpManager::Instance();
    for (const char* scheme : {"", "file://", "FILE://", "file://localhost", " file://", "file:"})
        http->Get(1, scheme + file);
    for (const char* scheme : {"http:/", "HTTP:/", "https:", " http:/", "://", "x://"})
        http->Get(1, scheme + toRoot + file);
    http->Get(1, server.Url("/moved"));
    http->Get(2, server.Url("/last"));
    RunUntil([&] { return !listener.heard.empty(); });
    // Id 2 was asked last and has been heard. A few more frames give a late answer for id 1 the
    // chance to show up.
    Frame::Run(0.01, 3);
    EXPECT_EQ(listener.heard, "2last ");
}
