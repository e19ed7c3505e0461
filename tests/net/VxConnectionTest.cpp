#include "net/VxConnection.h"

#include <filesystem>
#include <mutex>
#include <thread>

#include <arpa/inet.h>
#include <dlfcn.h>
#include <gtest/gtest.h>
#include <netdb.h>
#include <sys/socket.h>
#include <unistd.h>

#include "server/GameServer.h"
#include "support/LogWatch.h"

using namespace Orvane;

// In place of the system's: "two.addresses" is ::1, then 127.0.0.1.
extern "C" int getaddrinfo(const char* host, const char* port, const addrinfo* hints, addrinfo** result) {
    static auto* find = reinterpret_cast<decltype(&getaddrinfo)>(dlsym(RTLD_NEXT, "getaddrinfo"));
    if (!host || std::string_view(host) != "two.addresses") return find(host, port, hints, result);
    addrinfo numeric = *hints;
    numeric.ai_flags = AI_NUMERICHOST;
    int first = find("::1", port, &numeric, result);
    return first ? first : find("127.0.0.1", port, &numeric, &(*result)->ai_next);
}

namespace {
template <class F> bool Wait(F isTrue) {
    for (int i = 0; i < 50000 && !isTrue(); ++i) std::this_thread::sleep_for(std::chrono::microseconds(100));
    return isTrue();
}

// A server that sends back all that it receives.
struct Echo : GameServer {
    struct Caller : Client {
        void OnData(std::string& received) override { Say("echo", std::exchange(received, {})); }
    };
    Echo() : GameServer(0) { Start(); }
    ~Echo() override { Stop(); }
    std::unique_ptr<Client> Meet() override { return std::make_unique<Caller>(); }
};

struct Connection : VxConnection {
    std::mutex lock;
    std::vector<std::string> heard, errors;

    explicit Connection(bool isLogin) : VxConnection(isLogin) {
        onRecvDataEvent = [this](Bytes buff) {
            std::lock_guard guard(lock);
            heard.emplace_back(buff.begin(), buff.end());
        };
        onNetErrorEvent = [this](const std::string& error) {
            std::lock_guard guard(lock);
            errors.push_back(error);
        };
    }
    ~Connection() { Disconnect(); }
    void Say(std::string_view text) { Send({reinterpret_cast<const uint8_t*>(text.data()), text.size()}); }
    std::vector<std::string> Hear(size_t count) {
        Wait([&] {
            std::lock_guard guard(lock);
            return heard.size() >= count;
        });
        std::lock_guard guard(lock);
        return std::exchange(heard, {});
    }
};

long CountThreads() { return std::distance(std::filesystem::directory_iterator("/proc/self/task"), {}); }
using Texts = std::vector<std::string>;
}

TEST(VxConnection, FramesMessagesHoweverTheyTravel) {
    Echo server;
    Connection connection(false);
    ASSERT_TRUE(connection.Connect("localhost", server.port()));
    EXPECT_FALSE(connection.Connect("localhost", server.port()));    // it has one already
    std::string longest(65532, 'x');
    for (size_t piece : {0, 1, 3}) {
        server.Spoil([&](auto& message) {
            message.piece = piece;
            message.joinsNext = piece == 0 && !message.bytes.ends_with("three");
        });
        for (auto text : {"one", "", "three"}) connection.Say(text);
        EXPECT_EQ(connection.Hear(3), (Texts{"one", "", "three"})) << piece;
    }
    server.Spoil({});
    connection.Say(longest);
    EXPECT_EQ(connection.Hear(1), Texts{longest});

    LogWatch log;
    connection.Say(longest + "x");
    EXPECT_TRUE(log.text.ends_with("encode data too long:65533\n")) << log.text;
    EXPECT_TRUE(connection.IsConnected() && connection.IsSocketConnected());
}

TEST(VxConnection, EndsWithItsStream) {
    long threads = CountThreads() + 1;    // the server's
    Echo server;
    for (bool isLogin : {true, false}) {
        Connection connection(isLogin);
        EXPECT_FALSE(connection.IsSocketConnected());
        ASSERT_TRUE(connection.Connect("127.0.0.1", server.port()));
        connection.Say(isLogin ? "a\nb" : "a");
        EXPECT_EQ(connection.Hear(1), Texts{isLogin ? "a\nb" : "a"});
        // The server closes the connection, or sends a length that no message can have.
        if (isLogin) server.Drop();
        else server.Spoil([](auto& message) { message.bytes = "\xFF\xFF..."; }), connection.Say("b");
        EXPECT_TRUE(Wait([&] { return !connection.IsConnected(); }));
        EXPECT_TRUE(Wait([&] { return CountThreads() == threads; }));
        EXPECT_EQ(connection.errors.size(), isLogin ? 0u : 1u);
        connection.Say("c");    // too late, and no signal ends the process
        EXPECT_EQ(connection.errors.size(), isLogin ? 1u : 2u);
    }
}

TEST(VxConnection, ReachesTheIPv4AddressWhenTheOtherIsSilent) {
    Echo server;
    int silent = socket(AF_INET6, SOCK_STREAM, 0);
    sockaddr_in6 address{};
    address.sin6_family = AF_INET6;
    address.sin6_port = htons(server.port());
    address.sin6_addr = in6addr_loopback;
    ASSERT_EQ(bind(silent, reinterpret_cast<sockaddr*>(&address), sizeof address), 0);
    listen(silent, 0);
    Connection first(false), second(false);
    EXPECT_TRUE(first.Connect("::1", server.port()));    // nobody else is answered there from now on
    VxConnection::MAX_CONNECT_TIME = 1000;
    EXPECT_TRUE(second.Connect("two.addresses", server.port()));
    close(silent);
}

TEST(VxConnection, GivesUpAndLeavesNothing) {
    long threads = CountThreads();
    // A server that takes no more connections: whoever comes now gets no answer.
    int full = socket(AF_INET, SOCK_STREAM, 0);
    sockaddr_in address{.sin_family = AF_INET, .sin_port = 0, .sin_addr = {htonl(INADDR_LOOPBACK)}, .sin_zero = {}};
    socklen_t size = sizeof(address);
    bind(full, reinterpret_cast<sockaddr*>(&address), size);
    getsockname(full, reinterpret_cast<sockaddr*>(&address), &size);
    Connection refused(false);
    EXPECT_FALSE(refused.Connect("127.0.0.1", ntohs(address.sin_port)));    // nobody listens yet
    EXPECT_EQ(refused.errors.size(), 1u);

    listen(full, 0);
    Connection first(false), second(false);
    EXPECT_TRUE(first.Connect("127.0.0.1", ntohs(address.sin_port)));
    VxConnection::MAX_CONNECT_TIME = 50;
    EXPECT_FALSE(second.Connect("127.0.0.1", ntohs(address.sin_port)));
    EXPECT_FALSE(second.IsConnected() || second.IsSocketConnected());
    second.Disconnect();
    first.Disconnect();
    EXPECT_TRUE(Wait([&] { return CountThreads() == threads; }));
    EXPECT_TRUE(second.errors.empty());
    close(full);
}
