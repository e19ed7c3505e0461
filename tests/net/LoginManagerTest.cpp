/*
 * Drives the login against servers that the test controls: the exchange with the login server, the
 * handshake with the logic server, the roles and the entry into the game. The steps build on each
 * other in this order, and Reconnect forgets what they have gained. Several cases spoil a message
 * or replace an answer, and then wait for the state in which the client has to settle.
 */
#include "net/LoginManager.h"

#include <filesystem>

#include <arpa/inet.h>
#include <gtest/gtest.h>

#include "base/Clock.h"
#include "base/Text.h"
#include "context/AppMgr.h"
#include "context/ConnectParams.h"
#include "context/PlayerInfo.h"
#include "core/GlobalConstant.h"
#include "engine/objects/Frame.h"
#include "engine/system/Device.h"
#include "net/VxConnection.h"
#include "resources/VersionMgr.h"
#include "support/Client.h"
#include "support/LogWatch.h"
#include "support/Online.h"

using namespace Orvane;

namespace {
LoginManager& Login() { return *GlobalContext::loginManager; }
// For /proc/self/task this is the number of threads, for /proc/self/fd that of open files,
// including the one that reads the folder.
long Count(const char* folder) { return std::distance(std::filesystem::directory_iterator(folder), {}); }
}
// Being weak, its address is null where the symbol is not linked, so it must be tested before the
// call.
extern "C" size_t __sanitizer_get_current_allocated_bytes() __attribute__((weak));    // in builds that have it

// The login from the first connection to the game, also when the servers' messages arrive in pieces.
TEST(LoginManager, EntersTheGame) {
    Online online;
    EventEar ear({VxEventType::OnLoginServerSuccess, VxEventType::OnEnterGameError});
    for (int number : {1, 2}) {    // the second time in pieces
        auto spoil = [=](auto& message) { message.piece = size_t(number - 1); };
        online.loginServer.Spoil(spoil);
        online.logicServer.Spoil(spoil);
        online.EnterGame();
        // TakeHeard would show an OnEnterGameError too, so this also proves that none came.
        EXPECT_EQ(ear.TakeHeard(), Format("OnLoginServerSuccess({0}) ", number));
        EXPECT_EQ(Login().playerList().size(), 1u);
        auto& player = PlayerInfo::player();
        EXPECT_TRUE(player.name == "Ann" && player.playerId == 1001 && player.level == 5 && player.mapId == 1001);
        // The second round has to start from nothing, so the login, its secret and the roles must
        // all be dropped here.
        GlobalContext::Reconnect();
        EXPECT_TRUE(!Login().IsLogined() && Login().secret().empty() && Login().playerList().empty());
    }

    auto versions =
        Format("{0}_{1}", GlobalContext::verMgr->GetUseResVersion(), GlobalContext::verMgr->GetCodeVersion());
    // These parts are joined with #, which also separates parts of the token around them; base64
    // keeps the two apart.
    std::string extra = "-1#publish#" + Device::uniqueId() + "#" + versions + "#Null#1";
    EXPECT_EQ(online.accounts->Find(1)->token,
              Format("{0}@{1}:{2}#{3}&{4}${5};{6}", ToBase64("user1"), ToBase64("server3"), ToBase64("0"),
                     ToBase64("10000"), ToBase64("0"), ToBase64("publish"), ToBase64(extra)));
}

// Some channels have no log-in of their own, and so nothing signed.
TEST(LoginManager, LogsInWithoutTheChannelsSign) {
    Online online(R"({"channelKey": "windows"})");
    online.LogIn();
    std::string token = online.accounts->Find(1)->token;
    // The sign's place stays empty, so # is followed at once by &.
    EXPECT_TRUE(Contains(token, ":" + ToBase64("0") + "#&")) << token;
}

TEST(LoginManager, EntersWithANewRole) {
    Online online;
    ConnectParams::current().rolename = "Bob";
    online.LogIn();
    online.Connect();
    EXPECT_FALSE(Login().HasRole());
    online.Enter();
    EXPECT_EQ(PlayerInfo::player().name, "Bob");

    // The name is taken: the server gives another.
    GlobalContext::Reconnect();
    ConnectParams::current().rolename = "Eve";
    online.logicServer.On("createPlayer", [&](auto&) {
        // 1 << 40 does not fit into 32 bits, so an id cut short on the way would show. The client
        // has to take the name from this reply, Eve2, and not the Eve it asked for.
        Value role = Value::Map({{"id", int64_t(1) << 40},
                                 {"name", "Eve2"},
                                 {"prof", 2},
                                 {"level", 1},
                                 {"sceneId", 2002},
                                 {"createSrvId", 3}});
        online.logicServer.AddRole("user1", role);
        return Value::Map({{"player", role}});
    });
    online.EnterGame();
    auto& player = PlayerInfo::player();
    EXPECT_TRUE(player.name == "Eve2" && player.playerId == int64_t(1) << 40 && player.prof == 2 &&
                player.mapId == 2002);
}

TEST(LoginManager, HearsWhyItIsRefused) {
    Online online;
    GlobalContext::appMgr->set_isLoadComplete(true);
    EventEar ear(
        {VxEventType::OnErrorCode, VxEventType::OnConnectInfo, VxEventType::OnNetError, VxEventType::OnEnterGameError});
    auto answer = [&](const char* message, const char* line) {
        online.loginServer.Spoil([=](auto& said) {
            if (said.name == message) said.bytes = line;
        });
        ConnectHelper::ConnectLogin();
    };
    answer("result", "200 LTQ1Ng==\n");
    EXPECT_TRUE(Online::Wait([] { return Login().subid() == LoginCode::VERSION_RES_INVALID; }));
    // The refusal comes in the last message, after the keys were exchanged, so the secret is there
    // though the login failed.
    EXPECT_TRUE(!Login().IsLogined() && Login().secret().size() == 8 && !GlobalContext::networkManager->IsConnected());
    {
        LogWatch log;
        answer("key", "AAAAAAAAAAA=\n");    // a key of 0 would tell everybody the secret
        EXPECT_TRUE(Online::Wait([&] { return Contains(log.text, "the login server's key is damaged"); }));
    }
    answer("challenge", "403 nobody gets in\n");
    EXPECT_TRUE(Online::Wait([] { return GlobalContext::appMgr->isPauseLoop(); }));
    // One event for three answers: the refused result and the damaged key raise none of the four
    // listened for.
    EXPECT_EQ(ear.TakeHeard(), "OnNetError(-100) ");
    {
        LogWatch log;
        // Static because the callback keeps only the pointer and stays in place after this block.
        // Without a newline the 70000 bytes pass the limit of 65536.
        static const std::string endless(70000, 'a');
        answer("challenge", endless.c_str());
        EXPECT_TRUE(Online::Wait([&] { return Contains(log.text, "has sent a line of more than 65536 bytes"); }));
        EXPECT_FALSE(GlobalContext::networkManager->IsConnected());
    }
    online.loginServer.Spoil({});

    // The logic server refuses a request, and later says nothing at all.
    online.LogIn();
    online.Connect();
    online.logicServer.On("loginPlayer", [](auto&) { return Value::Map({{"retcode", 5}}); });
    Login().EnterGame();
    EXPECT_TRUE(Online::Wait([] { return !Login().isRunning(); }));
    EXPECT_EQ(ear.TakeHeard(), "OnErrorCode(5) OnConnectInfo(5) OnEnterGameError(5) ");
    online.logicServer.On("loginPlayer", [](auto&) { return Value(); });
    Login().EnterGame();
    Clock::Set(Clock::Stopwatch(), Clock::Wall());
    // 29.9 seconds of silence are borne; the 0.2 further down go over the limit.
    Clock::Advance(29.9);
    Frame::Run(0.1);
    EXPECT_TRUE(Login().IsLogined());
    Clock::Advance(0.2);
    EXPECT_TRUE(Online::Wait([] { return !Login().IsLogined(); }));    // it begins again
}

TEST(LoginManager, ComesBackFromEveryDropAndLeavesNothing) {
    Online online;
    Whereabouts::player().Lose();    // nobody has to hear of it
    auto isGone = [] {
        return !GlobalContext::networkManager->IsConnecting() && !GlobalContext::networkManager->IsConnected();
    };
    // The messages in the order of a session, then a name that fits none, so that one round in
    // seven gets into the game before it is dropped.
    const char* const drops[] = {"challenge", "key", "result", "handshake", "getRoles", "loginPlayer", "none of them"};
    long threads = 0, files = 0;
    size_t memory = 0;
    for (int i = 0; i <= 600; ++i) {    // more than a thousand connections
        // The name is copied, since the servers keep the callback while i moves on.
        auto spoil = [drop = drops[i % 7]](auto& message) {
            if (message.name == drop) message.breakAfter = 3;
        };
        online.loginServer.Spoil(spoil);
        online.logicServer.Spoil(spoil);
        ConnectHelper::ConnectLogin();
        ASSERT_TRUE(Online::Wait(isGone)) << i;
        // A true left from the round before would end the wait below at once.
        Login().set_isRolesFetched(false);
        if (Login().IsLogined()) ConnectHelper::ConnectLogic();
        Online::Wait([&] { return isGone() || Login().isRolesFetched(); });
        if (!isGone()) Login().EnterGame();
        Online::Wait([&] { return isGone() || Login().isLogicLogined(); });
        online.logicServer.Drop();
        ASSERT_TRUE(Online::Wait(isGone)) << i;
        if (i % 2) GlobalContext::Reconnect();
        // Round 100 takes the measures once things have warmed up; round 600 compares with them.
        if (i != 100 && i != 600) continue;

        // The servers run in this process, so their ends must be gone before threads and files are
        // counted.
        EXPECT_TRUE(
            Online::Wait([&] { return online.loginServer.CountClients() + online.logicServer.CountClients() == 0; }));
        EXPECT_TRUE(Online::Wait([&] { return threads == 0 || Count("/proc/self/task") <= threads; }));
        EXPECT_TRUE(files == 0 || Count("/proc/self/fd") <= files);
        threads = Count("/proc/self/task");
        files = Count("/proc/self/fd");
        size_t now = __sanitizer_get_current_allocated_bytes ? __sanitizer_get_current_allocated_bytes() : 0;
        // A million bytes over 500 rounds leave room for 2000 a round. Where the sanitizer's
        // function is not linked, memory stays 0 and the check passes.
        EXPECT_TRUE(memory == 0 || now < memory + 1000000) << now - memory;    // the servers remember who came
        memory = now;
    }
    online.loginServer.Spoil({});
    online.logicServer.Spoil({});
    online.EnterGame();
}

// The link may come up between two steps of a frame.
TEST(LoginManager, NothingIsSentBeforeTheHandshake) {
    Online online;
    online.LogIn();
    ConnectHelper::ConnectLogic();
    while (!GlobalContext::networkManager->IsConnected()) std::this_thread::yield();
    // The link is up, but no frame has run since, so the handshake is still to come. Sent now,
    // this request would reach the server in its place.
    GlobalContext::protoManager->SendProto("adjustClock");
    EXPECT_TRUE(Online::Wait([] { return Login().isRolesFetched(); }));
}

// It would wait for a handshake that was due long ago.
TEST(LoginManager, LetsGoOfALogicServerThatIsTooSlow) {
    Online online;
    online.LogIn();
    int full = socket(AF_INET, SOCK_STREAM, 0);    // takes one connection and no more
    // Without a bind, listen picks a free port, which getsockname then reads. With a backlog of 0
    // and no accept, Linux queues the first connection and leaves a second one without an answer.
    listen(full, 0);
    sockaddr_in address{};
    socklen_t size = sizeof(address);
    getsockname(full, reinterpret_cast<sockaddr*>(&address), &size);
    VxConnection first(false);
    ASSERT_TRUE(first.Connect("127.0.0.1", ntohs(address.sin_port)));
    long threads = Count("/proc/self/task");
    // Set after the first connection is made, so that it applies to the attempt below.
    VxConnection::MAX_CONNECT_TIME = 50;
    ConnectParams::current().logicServer = "127.0.0.1";
    ConnectParams::current().logicServerPort = ntohs(address.sin_port);
    ConnectHelper::ConnectLogic();
    EXPECT_TRUE(Online::Wait([&] { return Count("/proc/self/task") <= threads; }));    // nobody tries any longer
    close(full);
}

TEST(LoginManager, IsThereWithoutANetwork) {
    GlobalConstant::IS_NETWORK = false;
    Online online;
    ConnectHelper::ConnectLogin();
    ConnectHelper::ConnectLogic();
    ConnectHelper::ShowNetworkError();
    Login().EnterGame();
    Frame::Run(0.1, 2);
    // Each step counts as done without a server, and the player starts at level 1.
    EXPECT_TRUE(Login().IsLogined() && Login().isLogicConnected() && Login().isRolesFetched() &&
                Login().isLogicLogined());
    EXPECT_EQ(PlayerInfo::player().level, 1);
    EXPECT_FALSE(GlobalContext::networkManager->IsConnected() || Login().isRunning() ||
                 GlobalContext::appMgr->isPauseLoop());
}
