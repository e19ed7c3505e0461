/*
 * Checks how replies find their requests, and how the server's events are polled, held back and
 * handed out. SendProto gives a request a session number, or returns 0 when it refuses; a reply
 * carries that number in its first four bytes. The end of a pause sends a requestEvent poll, whose
 * answer holds a list of events for the callbacks registered by name. Tests that build such an
 * answer by hand must know the poll's number, and get it from a request sent just before.
 */
#include "net/ProtoManager.h"

#include <gtest/gtest.h>

#include "base/Clock.h"
#include "base/Text.h"
#include "context/AppMgr.h"
#include "context/ServerClock.h"
#include "context/Whereabouts.h"
#include "engine/objects/Frame.h"
#include "engine/system/App.h"
#include "net/PlayerProto.h"
#include "net/SpCache.h"
#include "net/SpPacker.h"
#include "support/Client.h"
#include "support/LogWatch.h"
#include "support/Online.h"

using namespace Orvane;

namespace {
ProtoManager& Proto() { return *GlobalContext::protoManager; }
SpObject Args(const char* name, SpObject value) {
    SpObject args = SpCache::Instance()->GetCacheSpObj(SpObject::SEND);
    args.Insert(std::string(name), std::move(value));
    return args;
}
// Builds a reply as it comes from the network: the session number in four bytes, the high one
// first, the packed body, and five bytes at the end. Only the lowest byte of the number is filled
// in, so session has to stay below 256.
Bytes Packet(int32_t session, const Bytes& body) {
    Bytes packet{0, 0, 0, uint8_t(session)};
    SpStream packed(4096);
    SpPacker::Pack(body, packed);
    packet.insert(packet.end(), packed.Buffer(), packed.Buffer() + packed.Length());
    packet.resize(packet.size() + 5);
    return packet;
}
Value PushMessage(const char* text) {
    return Value::Map({{"msgList", Value::List({Value::Map({{"type", 200}, {"msg", text}})})}});
}

// Writes down what the callbacks of a protocol are given.
struct Ear : Living {
    std::string heard;
    void OnReply(VxProto& proto) { heard += std::to_string(proto.GetCode()) + " "; }
    void OnPush(VxProto& proto) {
        for (auto& [key, message] : proto.originObj["msgList"].AsTable()) heard += message["msg"].AsString() + " ";
    }
    std::string Take() { return std::exchange(heard, {}); }
};
}

TEST(ProtoManager, MatchesRepliesWithRequests) {
    Online online;
    online.EnterGame();
    EventEar events({VxEventType::OnErrorCode});
    Ear first, second;
    Proto().RegProtoByName("jump", Bind<&Ear::OnReply>(&first));
    // A second callback for the same name replaces the first, so first hears nothing.
    Proto().RegProtoByName("jump", Bind<&Ear::OnReply>(&second));
    // Sends the jumpId back as the return code, so the order of the codes shows which reply
    // belongs to which request.
    online.logicServer.On("jump", [](const Value& request) { return Value::Map({{"retcode", request["jumpId"]}}); });
    for (int32_t code : {0, 5, 0}) Proto().SendProto("jump", Args("jumpId", code));
    EXPECT_TRUE(Online::Wait([&] { return second.heard == "0 5 0 "; }));
    EXPECT_EQ(first.heard, "");
    EXPECT_EQ(events.TakeHeard(), "OnErrorCode(5) ");

    // A callback that fails leaves nothing for the next reply.
    std::vector<size_t> counts;
    Proto().RegProtoByName(
        "getRoles",
        [&](VxProto& proto) {
            // The cast relies on the parser registered below, which makes the reply a
            // PlayerlistProto.
            counts.push_back(static_cast<PlayerlistProto&>(proto).players.size());
            // Were the players kept after this failure, the second count would be 2.
            if (counts.size() == 1) throw std::runtime_error("failed");
        },
        std::make_shared<PlayerlistProtoParser>());
    LogWatch log;
    for (int i = 0; i < 2; ++i) Proto().SendProto("getRoles");
    EXPECT_TRUE(Online::Wait([&] { return counts.size() == 2; }));
    EXPECT_EQ(counts, (std::vector<size_t>{1, 1}));
    EXPECT_TRUE(Contains(log.text, "uppack response error: failed\n")) << log.text;
}

TEST(ProtoManager, SendsWhatFitsIntoAPacket) {
    Online online;
    online.EnterGame();
    std::string text(4000, 'x');
    Proto().SendProto("testReq", Args("guid", text));
    EXPECT_TRUE(Online::Wait([&] { return !online.logicServer.requests("testReq").empty(); }));
    EXPECT_EQ(online.logicServer.requests("testReq")[0]["guid"], Value(text));

    LogWatch log;
    int32_t last = Proto().SendProto("logout");
    EXPECT_EQ(Proto().SendProto("testReq", Args("guid", text + text)), 0);
    EXPECT_EQ(Proto().SendProto("nonsense"), 0);
    // 4086 bytes are the most that fit, as the last line shows, and a tag has to lie between 0 and
    // 65535.
    EXPECT_EQ(Proto().SendProto(9, Bytes(4087)), 0);
    EXPECT_EQ(Proto().SendProto(65536, Bytes()), 0);
    EXPECT_EQ(Proto().SendProto(-1, Bytes()), 0);
    EXPECT_EQ(log.text,
              "request proto failure: testReq\nrequest proto failure: nonsense\ndata length too large:4087 by tag 9\n"
              "tag id is overflow:65536\ntag id is overflow:-1\n");
    // Had the refused sends cost nothing, this would be last + 1: two of the five have each used
    // up a number.
    EXPECT_EQ(Proto().SendProto(9, Bytes(4086)), last + 3);
}

TEST(ProtoManager, SurvivesDamagedPackets) {
    Online online;
    GlobalContext::loginManager->set_subid(1);
    int32_t request = Proto().SendProto("adjustClock");
    // In order: six bytes, which stop the game; seven, too few for the number and the five last
    // bytes; a whole packet with an empty body, passed over in silence; a body that cannot be
    // parsed; and an empty body for a request that waits for its reply.
    struct {
        Bytes packet;
        const char* error;
    } cases[] = {{{1, 2, 3, 4, 5, 6}, "recv pack data error: 01 02 03 04 05 06 \n"},
                 {{0, 0, 0, 9, 0, 0, 0}, "uppack response error: the packet is too short\n"},
                 {{0, 0, 0, 9, 0, 0, 0, 0, 0}, ""},
                 {{0, 0, 0, 9, 7, 0, 0, 0, 0, 0}, "sproto parse error: \n"},
                 {Packet(request, {}), "uppack response error: the object is null"}};
    for (auto& c : cases) {
        // Takes back the pause that the first packet causes, so that the next ones are seen to
        // cause none.
        GlobalContext::appMgr->set_isLoadComplete(true);
        LogWatch log;
        Proto().RecvProto(c.packet);
        EXPECT_TRUE(*c.error ? Contains(log.text, c.error) : log.text.empty()) << log.text << " for " << c.error;
        EXPECT_EQ(GlobalContext::appMgr->isPauseLoop(), c.packet.size() <= 6) << c.error;
    }
}

TEST(ProtoManager, DropsPacketsWhileThereIsNoSchema) {
    LogWatch log;
    // Nine bytes are the shortest whole packet, so it is the missing schema that stops it and not
    // the length.
    ProtoManager::Instance()->RecvProto(Bytes(9));
    EXPECT_TRUE(Contains(log.text, "uppack response error: there is no schema yet\n")) << log.text;
}

TEST(ProtoManager, HearsEventsExceptDuringAPause) {
    Online online;
    online.EnterGame();
    Ear ear;
    Proto().RegProtoByName("pushEvent", Bind<&Ear::OnPush>(&ear));
    Proto().RegProtoByName("jump", Bind<&Ear::OnReply>(&ear));
    auto polls = [&] { return online.logicServer.requests("requestEvent").size(); };
    Proto().set_specialPaused(true);
    Proto().set_specialPaused(false);
    online.logicServer.Push("pushEvent", PushMessage("one"));
    // The first poll brought "one", and its answer set off the second, which now waits at the
    // server.
    EXPECT_TRUE(Online::Wait([&] { return ear.heard == "one " && polls() == 2; }));

    // What comes now waits, but for replies to requests of ours.
    Proto().set_specialPaused(true);
    size_t pooled = size_t(ByteBuf::GetPoolCount());
    online.logicServer.Push("pushEvent", PushMessage("two"));
    Proto().SendProto(24, Bytes());    // as the scripts do
    Proto().SendProto("jump", Args("jumpId", 1));
    EXPECT_TRUE(Online::Wait([&] { return ear.heard == "one 0 "; }));
    // The answer with "two" is held back, so no new poll follows it yet.
    EXPECT_EQ(polls(), 2u);
    Proto().set_specialPaused(false);
    EXPECT_TRUE(Online::Wait([&] { return ear.heard == "one 0 two " && polls() == 3; }));
    EXPECT_EQ(size_t(ByteBuf::GetPoolCount()), pooled + 1);    // the scripts had theirs
}

TEST(ProtoManager, PassesOverDamagedEvents) {
    Online online;
    GlobalContext::loginManager->set_subid(1);
    Ear ear;
    Proto().RegProtoByName("pushEvent", Bind<&Ear::OnPush>(&ear));
    // The poll sent at the end of the pause below takes the next number.
    int32_t poll = Proto().SendProto("logout") + 1;
    Proto().set_specialPaused(true);
    Proto().set_specialPaused(false);
    // Without a tag, of an unknown protocol, with a broken record, and a good one: type 200, "hi" in base64.
    Bytes good{1, 0, 0, 0, 18, 0, 0, 0, 14, 0, 0, 0, 2, 0, 0x92, 1, 0, 0, 4, 0, 0, 0, 'a', 'G', 'k', '='};
    // Four events, each with a tag and a length of two bytes, the high one first, and then its
    // data. Tag 0 has three bytes, tag 99 none, tag 11 two that are no record, and tag 11 again
    // the 26 bytes of good.
    Bytes body{4, 0, 0, 0, 3, 1, 2, 3, 0, 99, 0, 0, 0, 11, 0, 2, 1, 0, 0, 11, 0, uint8_t(good.size())};
    body.insert(body.end(), good.begin(), good.end());
    LogWatch log;
    Proto().RecvProto(Packet(poll, body));
    EXPECT_EQ(ear.heard, "aGk= ") << log.text;
    EXPECT_TRUE(Contains(log.text, "parse single pack error.\n")) << log.text;
    EXPECT_TRUE(Contains(log.text, "special sproto parse error: 99\n")) << log.text;
    // Two events are announced, and the first claims 200 bytes where one is left.
    Proto().RecvProto(Packet(poll + 1, {2, 0, 11, 0, 200, 1}));    // ends too early
    EXPECT_TRUE(Contains(log.text, "uppack response error: the events end too early")) << log.text;
}

TEST(ProtoManager, APauseHoldsTheEventsBehindIt) {
    Online online;
    GlobalContext::loginManager->set_subid(1);
    struct Pauser : Ear {    // each event begins a pause
        void OnEvent(VxProto& proto) {
            OnPush(proto);
            Proto().set_specialPaused(true);
        }
    } ear;
    Proto().RegProtoByName("pushEvent", Bind<&Pauser::OnEvent>(&ear));
    int32_t poll = Proto().SendProto("logout") + 1;
    Proto().set_specialPaused(true);
    Proto().set_specialPaused(false);
    // The braces make one byte of value 3, the number of events, and not three bytes.
    Bytes body{3};
    for (char name : {'a', 'b', 'c'}) {    // type 200 and that text
        Bytes event{0, 11, 0, 26, 1, 0, 0, 0, 18, 0, 0, 0, 14, 0, 0, 0, 2, 0, 0x92, 1, 0, 0, 4, 0, 0, 0};
        body.insert(body.end(), event.begin(), event.end());
        body.insert(body.end(), 4, uint8_t(name));
    }
    Proto().RecvProto(Packet(poll, body));
    // The pause begun within the first callback keeps the other two waiting.
    EXPECT_EQ(ear.heard, "aaaa ");
    for (const char* heard : {"aaaa bbbb ", "aaaa bbbb cccc "}) {
        // A frame during the pause must hand on nothing, or two more events would be heard below
        // instead of one.
        Frame::Run(0.1);
        Proto().set_specialPaused(false);
        Proto().DispatchMsg();
        EXPECT_EQ(ear.heard, heard);
    }
}

TEST(ProtoManager, KeepsTheServersTime) {
    Clock::Set(1000, 5000000);
    Online online;
    EXPECT_EQ(Proto().serverTimeMilliSeconds(), 5000);    // our own until then
    online.logicServer.On("adjustClock", [](auto&) {
        // The answer takes 123.4 milliseconds. Half of that, 61.7 cut to 61, is the delay, and it
        // is added to the server's time.
        Clock::Advance(0.1234);
        return Value::Map({{"timestamp", int64_t(1700000000000)}});
    });
    online.EnterGame();
    Clock::Advance(5);
    EXPECT_TRUE(Online::Wait([] { return Proto().delay() > 0; }));
    EXPECT_EQ(Proto().delay(), 61);
    EXPECT_FLOAT_EQ(Proto().ping(), 123.4f);
    EXPECT_EQ(Proto().GetDownSpeed(), 102400);
    EXPECT_EQ(Proto().serverTimeMilliSeconds(), 1700000000061);

    ServerClock::Set(1000999);
    Clock::Advance(2.5);
    // 1000.999 gives 1000 and 2.5 gives 2; cut only after adding, it would be 1003.
    EXPECT_EQ(Proto().serverTimeSeconds(), 1002);    // both parts are cut off
    EXPECT_EQ(Proto().serverTimeMilliSeconds(), 1003499);

    // A server that doesn't answer is gone, but for a change of the scene.
    online.logicServer.On("adjustClock", [](auto&) { return Value(); });
    Clock::Advance(5);
    // Frames are counted here and not seconds: these 301 last only about three.
    Frame::Run(0.01, 301);
    EXPECT_FALSE(Proto().IsDisConnected());
    Frame::Run(0.01);
    EXPECT_TRUE(Proto().IsDisConnected());
    Whereabouts::player().isChangingScene = true;
    Frame::Run(0.01);
    EXPECT_FALSE(Proto().IsDisConnected());

    // It has ten seconds, however many frames there are.
    Whereabouts::player().isChangingScene = false;
    App::targetFrameRate = 60;
    // 590 frames at 60 a second are 9.8 seconds, and the 20 that follow make 10.2.
    Frame::Run(1 / 60.0, 590);
    EXPECT_FALSE(Proto().IsDisConnected());
    Frame::Run(1 / 60.0, 20);
    EXPECT_TRUE(Proto().IsDisConnected());
}
