// The work between the client's code and the socket: a request from its arguments to the packet, a reply from the
// received bytes to its callback, and 50 events in one reply. "Bare" only copies the same bytes.
#include <chrono>
#include <deque>
#include <mutex>

#include <benchmark/benchmark.h>

#include "context/GlobalContext.h"
#include "net/ConnectHelper.h"
#include "net/LoginManager.h"
#include "net/NetworkManager.h"
#include "net/ProtoHelper.h"
#include "net/ProtoManager.h"
#include "net/SpPacker.h"
#include "support/Allocations.h"

using namespace Orvane;

namespace {
constexpr int EVENTS = 50;
const char SCHEMA[] = R"(
        .Vector {
            x 0 : integer
            y 1 : integer
            z 2 : integer
        }
        .Message {
            type 0 : integer
            msg 1 : string
        }
        requestEvent 8 {
        }
        aoiEvent 10 {
            request {
                msgList 0 : *Message
            }
        }
        move 20 {
            request {
                curpos 0 : Vector
                tarpos 1 : Vector
                speed 2 : integer
                skilling 3 : integer
                isFlying 4 : boolean
            }
            response {
                retcode 0 : integer
            }
        }
    )";

struct Client {
    int32_t session = 1;    // session of the last request
    int32_t poll = 1;       // session of the request that waits for events
    int64_t callbacks = 0;

    // The callbacks capture this, so a Client must stay at its address for as long as the managers
    // can call them. The managers are put into GlobalContext first because the lines after that
    // reach them through it.
    Client() {
        GlobalContext::networkManager = NetworkManager::Instance();
        GlobalContext::protoManager = ProtoManager::Instance();
        GlobalContext::loginManager = LoginManager::Instance();
        GlobalContext::protoManager->Attach(SCHEMA);
        GlobalContext::loginManager->set_subid(1);
        // Replies to move and events raise the same counter, so a reader has to take the
        // difference over its own loop, as Poll does.
        for (auto* name : {"move", "aoiEvent"})
            GlobalContext::protoManager->RegProtoByName(name, [this](VxProto&) { ++callbacks; });
        auto receive = [](const Bytes& buff) { GlobalContext::protoManager->RecvProto(buff); };
        GlobalContext::networkManager->Connect("127.0.0.1", 1, receive, false);    // no server is there
        GlobalContext::protoManager->set_specialPaused(true);
        GlobalContext::protoManager->set_specialPaused(false);
    }
    // SendMoveData gives no session back, so it is counted here in step: session starts at 1, the
    // number that poll holds, and the first Send makes it 2.
    void Send() {
        ProtoHelper::SendMoveData({1.5f, 2, 3}, {4, 5, 6}, 5.5f, 1, false);
        ++session;
    }
    void Receive(Bytes& packet, int32_t to) {
        // Writes the session over the first four bytes, highest byte first: 258 becomes 0, 0, 1,
        // 2. The packet must have at least four bytes.
        for (int i = 0; i < 4; ++i) packet[size_t(i)] = uint8_t(to >> (24 - 8 * i));
        // Hands over a copy, so the caller can use its packet again in the next iteration.
        GlobalContext::networkManager->OnRecvDataEvent(Bytes(packet));
        GlobalContext::networkManager->RecvData();
    }
};
Client& TheClient() {
    // Never deleted, because the registered callbacks point to it. All benchmarks share it, so the
    // sessions count on from one to the next.
    static auto& client = *new Client;
    return client;
}

// Puts four bytes for the session, which Receive fills in, before the packed body and five more
// behind it: a body packed to 10 bytes gives a packet of 19.
Bytes Packet(const Bytes& body) {
    SpStream packed(65536);
    SpPacker::Pack(body, packed);
    Bytes packet(4);
    packet.insert(packet.end(), packed.Buffer(), packed.Buffer() + packed.Length());
    packet.resize(packet.size() + 5);
    return packet;
}

// Measures only sending, or only receiving.
void Move(benchmark::State& state, bool isSending) {
    Client& client = TheClient();
    Bytes reply = Packet({1, 0, 2, 0});
    int64_t allocated = 0;
    // Both halves run in each iteration, since a reply needs a request that waits for it, but only
    // the half that is meant adds its time and allocations.
    auto measure = [&](auto work, bool isMeant) {
        int64_t before = allocations;
        auto start = std::chrono::steady_clock::now();
        work();
        std::chrono::duration<double> time = std::chrono::steady_clock::now() - start;
        if (isMeant) state.SetIterationTime(time.count()), allocated += allocations - before;
    };
    for (auto _ : state) {
        measure([&] { client.Send(); }, isSending);
        // Must follow Send, which has just moved client.session to the request that this answers.
        measure([&] { client.Receive(reply, client.session); }, !isSending);
    }
    state.counters["allocations"] = benchmark::Counter(double(allocated), benchmark::Counter::kAvgIterations);
}

void Poll(benchmark::State& state) {
    Client& client = TheClient();
    Bytes body{EVENTS};
    Bytes record{1, 0, 0, 0, 58, 0, 0, 0, 54, 0, 0, 0, 2, 0, 8, 0, 0, 0, 44, 0, 0, 0};
    record.resize(record.size() + 44, 'm');
    for (int i = 0; i < EVENTS; ++i) {
        // The size is sent in one byte: 22 + 44 = 66 fits, but a record above 255 would not. The
        // whole body has 1 + 50 * (4 + 66) = 3501 bytes.
        body.insert(body.end(), {0, 10, 0, uint8_t(record.size())});
        body.insert(body.end(), record.begin(), record.end());
    }
    Bytes packet = Packet(body);
    int64_t before = client.callbacks;
    for (auto _ : state) {
        client.Receive(packet, client.poll);
        // Moves the shared counter and keeps the new number, so the next reply goes to the session
        // after the last one in use.
        client.poll = ++client.session;
    }
    // Counts the callbacks that really ran, not the events that were put in.
    state.SetItemsProcessed(client.callbacks - before);
}

void Bare(benchmark::State& state) {
    std::mutex lock;
    std::deque<Bytes> queue;
    Bytes packet = Packet({1, 0, 2, 0});
    for (auto _ : state) {
        {
            // The inner block gives the lock back before it is taken again below; a std::mutex
            // must not be locked twice by one thread.
            std::lock_guard guard(lock);
            queue.emplace_back(packet);
        }
        std::lock_guard guard(lock);
        benchmark::DoNotOptimize(queue.front().data());
        queue.pop_front();
    }
}
}

// Without UseManualTime the time of the other half would be reported too.
BENCHMARK_CAPTURE(Move, Request, true)->UseManualTime();
BENCHMARK_CAPTURE(Move, Reply, false)->UseManualTime();
BENCHMARK(Bare);
BENCHMARK(Poll);
