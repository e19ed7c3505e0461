#include "net/SpCache.h"

#include <thread>

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/objects/Frame.h"
#include "engine/system/Log.h"
#include "net/VxProtoParser.h"

using namespace Orvane;

namespace {
SpObject SendTable() { return SpCache::Instance()->GetCacheSpObj(SpObject::SEND); }
std::string KeysOf(const SpObject& table) {
    std::string keys;
    for (auto& [key, value] : table.AsTable()) keys += std::string(key) + " ";
    return keys;
}
}

TEST(SpObject, ReadsOnlyAsWhatItIs) {
    EXPECT_EQ(SpObject(7).AsLong(), 7);
    EXPECT_ANY_THROW(SpObject(int64_t(7)).AsInt());
    EXPECT_ANY_THROW(SpObject(1).AsBoolean());
    EXPECT_ANY_THROW(SpObject().AsLong());
    EXPECT_ANY_THROW(SpObject()["x"]);
    EXPECT_ANY_THROW(SendTable()["x"].AsInt());
    EXPECT_EQ(SpObject(2.5).AsDouble(), 2.5);
    EXPECT_EQ(SpObject(1.5f).type(), SpObject::Null);
    EXPECT_EQ(SpObject("12").AsLong(), 12);
    EXPECT_EQ(SpObject(12).AsString(), "");
    EXPECT_FALSE(SpObject(5)["x"]) << "a number has no children";
}

TEST(SpObject, KeepsTheOrderOfInsertion) {
    SpObject table = SendTable();
    std::string name = "b";
    table.Insert("a", 1);
    table.Insert(name, "two");
    table.Insert("c", true);
    name = "x";
    table.Insert("b", 2);
    table.Insert("d", SpObject());
    EXPECT_EQ(KeysOf(table), "a b c ");
    EXPECT_EQ(table["b"].AsInt(), 2);
    EXPECT_EQ(table["a"].AsInt(), 1) << "looking back";

    SpObject array = SendTable();
    array.Append(10);
    array.Append(11);
    array.Insert(1, 12);
    array.Insert(3, 13);
    array.Append(14);
    EXPECT_EQ(KeysOf(array), "0 1 3 ") << "the third would be 3, which is taken";
    EXPECT_EQ(array["1"].AsInt(), 12);
    EXPECT_EQ(array["3"].AsInt(), 14);
}

TEST(SpObject, FindsTheEntriesOfLargeTables) {
    for (int round = 0; round < 2; ++round) {    // the second time the table comes from the pool
        SpObject table = SendTable();
        for (int i = 0; i < 300; i += 2) table.Insert("a long name " + std::to_string(i), i);
        for (int i = 0; i < 300; ++i) {
            SpObject found = table["a long name " + std::to_string(i)];
            EXPECT_EQ(bool(found), i % 2 == 0);
            if (found) EXPECT_EQ(found.AsInt(), i);
        }
        for (int i = 0; i < 300; i += 2) table.Insert("a long name " + std::to_string(i), 0);
        EXPECT_EQ(table.AsTable().size(), 150u);
    }
}

TEST(SpCache, GetsTablesBackWithAllThatIsInThem) {
    auto* cache = SpCache::Instance();
    {
        SpObject args = SendTable(), pos = SendTable();
        pos.Insert("x", int64_t(100));
        args.Insert("pos", pos);
        args.Insert("name", "Ann");
        pos.DestroyObj();
        pos.DestroyObj();
        EXPECT_EQ(cache->GetSendCount(), 0) << "the request still holds it";
        SpObject copy = args;
        args.DestroyObj();
        EXPECT_EQ(copy["pos"]["x"].AsLong(), 100);
    }
    EXPECT_EQ(cache->GetSendCount(), 2);
    EXPECT_EQ(cache->GetSimpleCount(), 1);
    EXPECT_EQ(cache->GetRecvCount(), 0);
    SpObject next = SendTable();
    EXPECT_EQ(KeysOf(next), "") << "the oldest one, empty";
    next.DestroyObj();
    cache->DoClean();
    EXPECT_EQ(cache->GetSendCount(), 0);

    SpCache::USE_POOL = false;
    SendTable();
    EXPECT_EQ(cache->GetSendCount(), 0);
}

TEST(SpCache, OutlivesNeitherItsThreadNorItsObjects) {
    static SpObject untilExit;
    std::thread([] {
        untilExit = SendTable();
        untilExit.Insert("name", "Ann");
        SendTable();
        EXPECT_EQ(SpCache::Instance()->GetSendCount(), 1);
    }).join();
    SpObject ours = untilExit;
    EXPECT_EQ(ours["name"].AsString(), "Ann");
}

TEST(SpCache, NamesTheTakersOfWhatIsOut) {
    std::string log;
    Log::Subscribe([&](std::string text, std::string, LogKind) { log += text; });
    Frame::Run(0.2);
    SpCache::SHOW_STAT = true;
    SpObject kept = SendTable();
    SpObject number = 5;
    number.Append(1);
    number.DestroyObj();
    EXPECT_THAT(log, testing::HasSubstr("AddCache :: error type  !!  type = 0"));
    Frame::Run(0.2);
    SpObject second = SendTable();
    EXPECT_THAT(log, testing::HasSubstr("dump type = 1 count = 1\n\tdump count = 1 from = "));
    SpCache::Instance()->UpdateStat(1, "nobody", true);
    EXPECT_THAT(log, testing::HasSubstr("error to del !!!! nobody"));
}

TEST(VxProtoParser, StartsEachReplyAfresh) {
    VxProtoParser parser;
    SpObject reply = SendTable();
    reply.Insert("retcode", 5);
    parser.Parse(reply);
    parser.protoObj = std::make_shared<VxProto>();
    parser.Parse(reply);
    EXPECT_EQ(parser.protoObj->GetCode(), 5);
    parser.Reset();
    parser.Parse(SendTable());
    EXPECT_TRUE(parser.protoObj->IsSuccess());
    reply.Insert("retcode", int64_t(5));
    EXPECT_ANY_THROW(parser.Parse(reply));
}
