#include "net/SpBlock.h"

#include <gtest/gtest.h>

#include "net/SpCache.h"
#include "net/SpTypeManager.h"

using namespace Orvane;

namespace {
// {role:{id:7 name:'Ann'} ids:{0:1 1:2}}
struct Reply {
    std::shared_ptr<SpTypeManager> types = SpTypeManager::Import(
        ".Role {\n id 0 : integer\n name 1 : string\n}\n.Reply {\n role 0 : Role\n ids 1 : *integer\n code 2 : "
        "integer\n}\n");
    SpStream stream{1000};
    Reply() {
        SpObject reply, role, ids;
        role.Insert("id", 7);
        role.Insert("name", "Ann");
        ids.Append(1);
        ids.Append(2);
        reply.Insert("role", role);
        reply.Insert("ids", ids);
        types->codec().Encode(types->GetType("Reply"), reply, stream);
    }
    SpObject Decode() {
        stream.set_Position(0);
        return types->codec().Decode(types->GetType("Reply"), stream);
    }
};
}

TEST(SpBlock, LivesAsLongAsAnyPartOfIt) {
    Reply reply;
    SpObject role = reply.Decode()["role"];
    EXPECT_EQ(SpCache::Instance()->GetRecvCount(), 0);
    SpObject next = reply.Decode();
    reply.types = nullptr;
    EXPECT_EQ(role["name"].AsString(), "Ann") << "without the rest of its message, and without its schema";
    role = next;
    EXPECT_EQ(SpCache::Instance()->GetRecvCount(), 1);
}

TEST(SpBlock, LetsDecodedRecordsBeChanged) {
    Reply reply;
    SpObject record = reply.Decode(), other = reply.Decode();
    record.Insert("code", 5);
    record.Insert("more", "text");
    record.Insert("role", other["role"]);
    record.Insert("self", record);
    record["role"].AsTable();
    SpObject ids = record["ids"];
    ids.Append(3);
    ids.Insert("last", 4);
    other.DestroyObj();
    EXPECT_EQ(record["code"].AsInt(), 5);
    EXPECT_EQ(record["more"].AsString(), "text");
    EXPECT_EQ(record["role"]["name"].AsString(), "Ann");
    EXPECT_EQ(record["ids"]["2"].AsInt(), 3);
    EXPECT_EQ(record["ids"]["last"].AsInt(), 4);
    std::string keys;
    for (auto& [key, value] : record.AsTable()) keys += std::string(key) + " ";
    EXPECT_EQ(keys, "role ids code more self ");
}
