#include "net/SpCodec.h"

#include <random>

#include <gtest/gtest.h>

#include "base/Text.h"
#include "net/SpCache.h"
#include "net/SpPacker.h"
#include "net/SpRpc.h"

using namespace Orvane;

namespace {
const char SCHEMA[] = R"(
        .Role {            # a role of the account
            id 0 : integer
            name 1:string
            prof 2 : integer
            level 3 : integer
            sceneId	4	:	integer
            createSrvId 5 : integer
        }
        .All {
            number 0 : integer
            text 1 : string
            flag 2 : boolean
            far 5 : integer
            real 6 : double
            role 7 : Role
            numbers 8 : *integer
            flags 9 : *boolean
            texts 10 : *string
            roles 11 : *Role
            byId 12 : *Role(id)
            strange 13 : Unknown
            reals 14 : *double
            all 15 : All
        }
        .Role {
            other 0 : string
        }
        getRoles 1 {
            request {
                serverId 0 : integer
            }
            response {
                retcode 0 : integer
                playerList 1 : *Role
            }
        }
        adjustClock 2 {
            response {
                retcode 0 : integer
                timestamp 1 : integer
            }
        }
        .message {
            type 0 : integer
            msg 1 : string
        }
        pushEvent 11 {
            request {
                msgList 0 : *message
            }
        }
    )";
const char HEADER[] = ".package {\n\t\t        type 0 : integer\n\t\t        session 1 : integer }";

std::string Hex(std::span<const uint8_t> bytes) { return ToHex(bytes.data(), bytes.size()); }
Bytes FromHex(std::string_view hex) {
    Bytes bytes;
    for (size_t i = 0; i + 1 < hex.size(); i += 2)
        bytes.push_back(uint8_t(std::stoi(std::string(hex.substr(i, 2)), nullptr, 16)));
    return bytes;
}
SpObject Table(std::initializer_list<std::pair<const char*, SpObject>> entries) {
    SpObject table = SpCache::Instance()->GetCacheSpObj(SpObject::SEND);
    for (auto& [key, value] : entries) table.Insert(std::string_view(key), value);
    return table;
}
SpObject List(std::initializer_list<SpObject> values) {
    SpObject table = SpCache::Instance()->GetCacheSpObj(SpObject::SEND);
    for (auto& value : values) table.Append(value);
    return table;
}
// A table as text: {number:1 role:{id:5L}}
std::string Show(const SpObject& value) {
    switch (value.type()) {
        case SpObject::Boolean: return value.AsBoolean() ? "true" : "false";
        case SpObject::Int: return std::to_string(value.AsInt());
        case SpObject::Long: return std::to_string(value.AsLong()) + "L";
        case SpObject::Double: return NumberText(value.AsDouble());
        case SpObject::String: return "'" + value.AsString() + "'";
        case SpObject::Table: {
            std::string text;
            for (auto& [key, child] : value.AsTable())
                text += (text.empty() ? "" : " ") + std::string(key) + ":" + Show(child);
            return "{" + text + "}";
        }
        default: return "none";
    }
}

struct Codec {
    std::shared_ptr<SpTypeManager> types = SpTypeManager::Import(SCHEMA);
    SpStream stream{65535};

    std::string Encode(const SpObject& record, const char* type = "All") {
        stream.ClearBuffer();
        return types->codec().Encode(types->GetType(type), record, stream) ? Hex(stream) : "failed";
    }
    std::string Decode(std::string_view hex, const char* type = "All") {
        stream.FillBuffer(FromHex(hex));
        return Show(types->codec().Decode(types->GetType(type), stream));
    }
};
}

TEST(SpTypeManager, ReadsTheSchema) {
    auto types = SpTypeManager::Import(SCHEMA);
    EXPECT_EQ(types->GetType("Role")->fields.size(), 6u) << "the first of two counts";
    EXPECT_EQ(types->GetType("Role")->GetFieldByTag(4)->name.text(), "sceneId");
    EXPECT_EQ(types->GetType("All")->GetFieldByTag(12)->keyName, "id");
    EXPECT_EQ(types->GetType("All")->GetFieldByTag(13)->type, nullptr);
    EXPECT_EQ(types->GetProtocolByTag(1)->request, types->GetType("getRoles.request"));
    EXPECT_EQ(types->GetProtocolByName("adjustClock")->request, nullptr);
    EXPECT_EQ(SpTypeManager::Import(HEADER)->GetType("package")->fields.size(), 1u)
        << "no line break behind the last field";

    auto nested = SpTypeManager::Import(
        ".Outer {\n Inner {\n x 0 : integer\n }\n in 0 : Outer.Inner\n}\nsame 1 {\n}\nother 1 {\n}\n");
    EXPECT_EQ(nested->GetType("Outer")->fields[0].type, nested->GetType("Outer.Inner"));
    EXPECT_TRUE(nested->GetProtocolByName("same"));
    EXPECT_FALSE(nested->GetProtocolByName("other")) << "the tag is taken";

    for (auto bad : {".T {\n a 0 : integer\n b 0 : integer\n}", ".T {\n a 40000 : integer\n}", "p x {\n}"}) {
        EXPECT_ANY_THROW(SpTypeManager::Import(bad)) << bad;
    }
}

TEST(SpCodec, PlacesEachKindOfValue) {
    Codec codec;
    struct {
        SpObject record;
        const char* hex;
        const char* back;
    } cases[] = {
        {Table({{"number", 0}}),
         "0100"
         "0200",
         "{number:0}"},
        {Table({{"number", 32766}}),
         "0100"
         "feff",
         "{number:32766}"},
        {Table({{"number", 32767}}),
         "0100"
         "0000"
         "04000000"
         "ff7f0000",
         "{number:32767}"},
        {Table({{"number", -1}}),
         "0100"
         "0000"
         "04000000"
         "ffffffff",
         "{number:-1}"},
        {Table({{"number", int64_t(5)}}),
         "0100"
         "0000"
         "08000000"
         "0500000000000000",
         "{number:5L}"},
        {Table({{"far", 1}, {"flag", false}}),
         "0400"
         "0300"
         "0200"
         "0300"
         "0400",
         "{flag:false far:1}"},
        {Table({{"text", 5}, {"number", 1.5f}, {"nobody", 1}}), "0000", "{}"},
        {Table({{"text", "é"}, {"number", 7}}),
         "0200"
         "1000"
         "0000"
         "02000000"
         "c3a9",
         "{number:7 text:'é'}"},
        {Table({{"role", Table({{"id", 1}})}}),
         "0200"
         "0d00"
         "0000"
         "04000000"
         "0100"
         "0400",
         "{role:{id:1}}"},
        {Table({{"numbers", List({1, int64_t(2)})}}),
         "0200"
         "0f00"
         "0000"
         "11000000"
         "08"
         "0100000000000000"
         "0200000000000000",
         "{numbers:{0:1L 1:2L}}"},
        {Table({{"numbers", Table({})}}),
         "0200"
         "0f00"
         "0000"
         "01000000"
         "04",
         "{numbers:{}}"},
        {Table({{"flags", List({true, false})}}),
         "0200"
         "1100"
         "0000"
         "02000000"
         "0100",
         "{flags:{0:true 1:false}}"},
        {Table({{"texts", List({"a", ""})}}),
         "0200"
         "1300"
         "0000"
         "09000000"
         "01000000"
         "61"
         "00000000",
         "{texts:{0:'a' 1:''}}"},
        {Table({{"roles", List({Table({{"id", 1}}), Table({})})}}),
         "0200"
         "1500"
         "0000"
         "0e000000"
         "04000000"
         "0100"
         "0400"
         "02000000"
         "0000",
         "{roles:{0:{id:1} 1:{}}}"},
        {Table({{"real", 1.5}}), "failed", nullptr},
        {Table({{"numbers", List({"1"})}}), "failed", nullptr},
        {Table({{"roles", List({1})}}), "failed", nullptr},
    };
    for (auto& c : cases) {
        EXPECT_EQ(codec.Encode(c.record), c.hex);
        if (c.back) EXPECT_EQ(codec.Decode(c.hex), c.back);
    }
    EXPECT_EQ(codec.Encode(Table({}), "integer"), "failed");
    EXPECT_EQ(codec.Encode(Table({}), "nothing"), "failed");
}

TEST(SpCodec, TakesWhatThePeerMaySend) {
    Codec codec;
    struct {
        const char* hex;
        const char* back;
    } cases[] = {
        {"", "{}"},    // an empty body
        {"0200"
         "0200",
         "{number:0 text:''}"},    // cut short: the rest is zeros
        {"0200"
         "0b00"
         "0000"
         "08000000"
         "000000000000f83f",
         "{real:1.5}"},
        {"0200"
         "1b00"
         "0000"
         "09000000"
         "08"
         "000000000000f83f",
         "{reals:{0:1.5}}"},
        {"0300"
         "1900"
         "0000"
         "0000"
         "02000000"
         "ffff"
         "00000000",
         "{}"},    // an unknown type, an empty array
        {"0200"
         "0f00"
         "0000"
         "03000000"
         "00"
         "ffff",
         "{}"},    // numbers of no size
        {"0200"
         "1700"
         "0000"
         "08000000"
         "04000000"
         "0100"
         "0400",
         "{byId:{}}"},    // arrays with a key aren't read
        {"0300"
         "0d00"
         "0000"
         "0000"
         "04000000"
         "0100"
         "0100"
         "01000000"
         "04",
         "{role:{} numbers:{}}"},
        {"0300"
         "0d00"
         "0000"
         "0000"
         "06000000"
         "0200"
         "0200"
         "0000"
         "01000000"
         "04",
         nullptr},    // a value without its length
        // A record that doesn't fit its type: the field holds nothing, an element is left out, and the next value is
        // read rightly.
        {"0300"
         "0d00"
         "0000"
         "0000"
         "06000000"
         "0200"
         "0d00"
         "0400"
         "01000000"
         "04",
         "{role:none numbers:{}}"},
        {"0200"
         "1500"
         "0000"
         "12000000"
         "06000000"
         "0200"
         "0d00"
         "0400"
         "04000000"
         "0100"
         "0400",
         "{roles:{1:{id:1}}}"},
        {"0100"
         "0100",
         "{}"},
        {"0200"
         "0500"
         "0400",
         "none"},    // a tag that the type doesn't have
        {"0200"
         "0100"
         "0400",
         "none"},    // a small number for a text
        {"0300"
         "0200"
         "0100"
         "0000",
         "none"},    // a boolean behind the fields
        {"0100"
         "0000"
         "02000000"
         "0100",
         "none"},    // a number of 2 bytes
        {"0100"
         "0000"
         "ffffffff"
         "01",
         nullptr},
        {"ffff"
         "0000",
         nullptr},
    };
    for (auto& c : cases) {
        if (c.back) EXPECT_EQ(codec.Decode(c.hex), c.back) << c.hex;
        else EXPECT_ANY_THROW(codec.Decode(c.hex)) << c.hex;
    }
}

TEST(SpCodec, BearsDamagedAndDeeplyNestedData) {
    Codec codec;
    auto nested = [&](int layers) {
        SpObject deep = Table({});
        for (int i = 1; i < layers; ++i) deep = Table({{"all", deep}});
        return codec.Encode(deep);
    };
    EXPECT_EQ(codec.Decode(nested(1000)).size(), 2 + 999 * 6u);
    EXPECT_ANY_THROW(codec.Decode(nested(1001)));

    SpObject whole = Table({{"number", 70000},
                            {"text", "text"},
                            {"role", Table({{"id", int64_t(7)}, {"name", "Ann"}})},
                            {"numbers", List({1, 2})},
                            {"texts", List({"a", "b"})},
                            {"roles", List({Table({{"name", "Bob"}})})}});
    Bytes good = FromHex(codec.Encode(whole));
    std::mt19937 random(1);
    SpStream unpacked(65535);
    for (int i = 0; i < 20000; ++i) {
        Bytes bad = good;
        for (int k = 0; k < 3; ++k) bad[random() % bad.size()] = uint8_t(random());
        bad.resize(random() % bad.size());
        codec.stream.FillBuffer(bad);
        try {
            codec.types->codec().Decode(codec.types->GetType("All"), codec.stream);
        } catch (const std::runtime_error&) {}
        unpacked.ClearBuffer();
        SpPacker::Unpack(bad, unpacked);
    }
    EXPECT_EQ(codec.Encode(whole), Hex(good)) << "nothing is left behind";
}

TEST(SpPacker, LeavesOutZeros) {
    const std::string full(16, 'f');    // a group without zeros
    struct {
        std::string data, packed;
    } cases[] = {
        {"", ""},
        {"0100ff",
         "05"
         "01ff"},
        {"0800000003000200"
         "19000000aa010000",
         "51"
         "080302"
         "31"
         "19aa01"},
        {"0000000000000000"
         "01",
         "00"
         "01"
         "01"},
        {full, "ff00" + full},
        {full + "ffffffffffff0000" + "ffffffffff000000", "ff01" + full + "ffffffffffff0000" +
                                                             "1f"
                                                             "ffffffffff"},
        {"ffffffffffff0000",
         "3f"
         "ffffffffffff"},
    };
    SpStream output(65535), back(65535);
    auto pack = [&](const Bytes& data) {
        output.ClearBuffer();
        back.ClearBuffer();
        EXPECT_TRUE(SpPacker::Pack(data, output) && SpPacker::Unpack(output, back));
        Bytes padded = data;
        padded.resize((data.size() + 7) / 8 * 8);
        EXPECT_EQ(Hex(back), Hex(padded));
    };
    for (auto& c : cases) {
        pack(FromHex(c.data));
        EXPECT_EQ(Hex(output), c.packed) << c.data;
    }
    pack(Bytes(2049 * 8, 1));
    EXPECT_EQ(output.Length(), 2049 * 8 + 9 * 2) << "a run has 256 groups at most";

    for (auto bad : {"05"
                     "01",
                     "ff",
                     "ff00"
                     "01",
                     "ff01"
                     "0101010101010101"})
        EXPECT_FALSE(SpPacker::Unpack(FromHex(bad), back)) << bad;
}

TEST(SpPacker, KeepsToTheRoom) {
    std::mt19937 random(2);
    for (int size = 0; size < 64; ++size) {
        Bytes data(size_t(size), 0);
        for (auto& byte : data) byte = random() % 4 ? uint8_t(random()) : 0;
        SpStream all(200);
        ASSERT_TRUE(SpPacker::Pack(data, all));
        for (int room = 0; room <= all.Length(); ++room) {
            SpStream small(room);
            EXPECT_EQ(SpPacker::Pack(data, small), room == all.Length());
            EXPECT_EQ(small.Position(), all.Length());
            if (room == all.Length()) EXPECT_EQ(Hex(small), Hex(all));
        }
        SpStream tight((size + 7) / 8 * 8), tooTight(std::max((size + 7) / 8 * 8 - 1, 0));
        EXPECT_TRUE(SpPacker::Unpack(all, tight));
        EXPECT_EQ(SpPacker::Unpack(all, tooTight), size == 0);
    }
}

// What goes over the wire between this client and its server, packets without their frame.
TEST(SpRpc, SpeaksWithTheServer) {
    auto rpc = SpRpc::Create(HEADER, "package");
    SpStream sent(4096);
    EXPECT_FALSE(rpc->Request("getRoles", {}, 1, sent, false)) << "no schema yet";
    rpc->Attach(SCHEMA);
    EXPECT_FALSE(rpc->Request("nothing", {}, 1, sent, false));
    EXPECT_FALSE(rpc->Request("adjustClock", Table({}), 1, sent, false)) << "it takes no arguments";

    ASSERT_TRUE(rpc->Request("getRoles", Table({{"serverId", 3}}), 1, sent, false));
    EXPECT_EQ(sent.tag, 1);
    EXPECT_EQ(Hex(sent), "050108");
    sent.ClearBuffer();
    ASSERT_TRUE(rpc->Request("adjustClock", {}, 2, sent, false));
    EXPECT_EQ(Hex(sent), "");

    auto clock = rpc->Dispatch(FromHex("45020208f868e5cf8b0100"), 2, false);
    EXPECT_EQ(clock->protocol->name, "adjustClock");
    EXPECT_EQ(clock->op, SpRpcOp::Response);
    EXPECT_EQ(clock->arg["timestamp"].AsLong(), 1700000000000);

    const char* roles = "4502021944150653d407040c17a40f080307416e6e";
    auto reply = rpc->Dispatch(FromHex(roles), 1, false);
    EXPECT_EQ(Show(reply->arg),
              "{retcode:0 playerList:{0:{id:1001 prof:1 level:5 sceneId:2001 createSrvId:3 name:'Ann'}}}");
    EXPECT_EQ(rpc->Dispatch(FromHex(roles), 1, false)->op, SpRpcOp::Unknown) << "it was answered already";
    EXPECT_FALSE(rpc->Dispatch(FromHex("ff"), 1, false)) << "damaged";

    Codec server;
    server.Encode(reply->arg, "getRoles.response");
    SpStream packed(100);
    EXPECT_TRUE(SpPacker::Pack(server.stream, packed));
    EXPECT_EQ(Hex(packed), roles) << "the server encodes it in the same way";
}

TEST(SpRpc, ReadsEventsAndTheirMessages) {
    auto rpc = SpRpc::Create(HEADER, "package");
    rpc->Attach(SCHEMA);
    SpStream events(1000), record(1000);
    ASSERT_TRUE(SpPacker::Unpack(FromHex("35010b1a0122120e9a029201047861476b3d"), events));
    std::span<const uint8_t> data = events;
    EXPECT_EQ(Hex(data.first(5)), "01000b001a") << "one event of tag 11";
    record.FillBuffer(data.subspan(5, 0x1a));
    auto push = rpc->Decode(record, 11);
    EXPECT_EQ(push->op, SpRpcOp::Request);
    EXPECT_EQ(Show(push->arg), "{msgList:{0:{type:200 msg:'aGk='}}}");
    EXPECT_FALSE(rpc->Decode(record, 99));

    EXPECT_EQ(Show(rpc->Decode("AQAEAA==", "Role")), "{id:1}");
    EXPECT_FALSE(rpc->Decode(" AQA ", "Role"));
    EXPECT_FALSE(rpc->Decode("AQAEAA==", "nothing"));
    EXPECT_ANY_THROW(rpc->Decode("AQ*EAA==", "Role"));
    EXPECT_ANY_THROW(rpc->Decode(ToBase64(std::string(65536, 'x')), "Role"));
}

TEST(SpRpc, GrowsForLargeRequests) {
    auto rpc = SpRpc::Create(HEADER, "package");
    rpc->Attach("talk 5 {\n request {\n text 0 : string\n }\n response {\n text 0 : string\n }\n}");
    SpStream sent(65536);
    for (bool bHeader : {false, true}) {
        for (int size : {10, 5001, 60000, 70000, 20}) {
            sent.ClearBuffer();
            std::string text(size_t(size), 'x');
            EXPECT_EQ(rpc->Request("talk", Table({{"text", text}}), 7, sent, bHeader), size < 65536) << size;
            if (size > 65535 || bHeader) continue;
            EXPECT_EQ(rpc->Dispatch(sent, 7, false)->arg["text"].AsString(), text);
        }
    }
}

TEST(SpRpc, UnderstandsHeaders) {
    const char both[] =
        ".package {\n type 0 : integer\n session 1 : integer\n}\nask 5 {\n request {\n x 0 : integer\n }\n response "
        "{\n y 0 : integer\n }\n}";
    auto client = SpRpc::Create(both, "package"), server = SpRpc::Create(both, "package");
    client->Attach(both);
    server->Attach(both);
    SpStream sent(100);
    ASSERT_TRUE(client->Request("ask", Table({{"x", 4}}), 9, sent, true));
    auto asked = server->Dispatch(sent, 0, true);
    EXPECT_EQ(asked->op, SpRpcOp::Request);
    EXPECT_EQ(asked->session, 9);
    EXPECT_EQ(asked->arg["x"].AsInt(), 4);

    SpStream reply(100), packed(100);
    auto types = SpTypeManager::Import(both);
    types->codec().Encode(types->GetType("package"), Table({{"session", 9}}), reply);
    types->codec().Encode(types->GetType("ask.response"), Table({{"y", 5}}), reply);
    SpPacker::Pack(reply, packed);
    auto answered = client->Dispatch(packed, 0, true);
    EXPECT_EQ(answered->op, SpRpcOp::Response);
    EXPECT_EQ(answered->arg["y"].AsInt(), 5);
    EXPECT_EQ(SpRpc::Create(both, "nothing"), nullptr);
}
