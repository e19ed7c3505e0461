/*
 * Checks both directions between game values and protocol records. Requests go to a running logic
 * server and are compared as JSON with what it decoded; records made from JSON are turned back
 * into vectors, numbers, properties and pairs. Coordinates and speeds travel as whole hundredths.
 */
#include "net/ProtoHelper.h"

#include <gtest/gtest.h>

#include "base/Json.h"
#include "data/AoiSkillData.h"
#include "server/Records.h"
#include "support/LogWatch.h"
#include "support/Online.h"
#include "support/World.h"

using namespace Orvane;

// What the server hears; small numbers come first there.
TEST(ProtoHelper, BuildsRequests) {
    Online online;
    online.EnterGame();
    AoiSkillData skill;
    skill.skillID = 7;
    skill.seed = 99;
    skill.pos = {1, 2, 3};
    // The limit is the largest 32-bit value, and 2147483647 itself is already left out.
    skill.targetList = {5, 2147483647, 2147483648};    // only the first is the server's
    skill.step = 2;
    GlobalContext::sceneManager->set_oldAsynMode(true);
    // Sent times 100 and cut towards zero: 1.234 becomes 123, and -0.019 becomes -1, where
    // rounding would give -2.
    Vector3 pos(1.234f, -0.019f, 10);
    struct {
        const char* name;
        std::function<void()> send;
        const char* request;
    } cases[] = {
        {"setVeteranMode", [] { ProtoHelper::ChangeFightAsynMode(true); }, R"({"mode":true})"},
        {"tryScene", [&] { ProtoHelper::SendTryScene(2001, 1, pos, int64_t(1) << 40); },
         R"({"sceneId":2001,"type":1,"mapx":123,"mapy":-1,"mapz":1000,"dungeonId":1099511627776})"},
        {"getPlayerInfo", ProtoHelper::GetPlayerInfo, "{}"},
        {"enterComplete", ProtoHelper::EnterCompelte, "{}"},
        {"createPlayer", [] { ProtoHelper::CreatePlayer("Ann", 2, 3); }, R"({"prof":2,"serverId":3,"name":"Ann"})"},
        {"testReq", [] { ProtoHelper::SendTestProto(1, 2, "three"); }, R"({"index":1,"timestamp":2,"guid":"three"})"},
        {"queryEntityAttr", [] { ProtoHelper::QueryPlayerData(8); }, R"({"eids":[8]})"},
        {"motionMove", [&] { ProtoHelper::SendMotionMoveData(pos); }, R"({"pos":{"x":123,"y":-1,"z":1000}})"},
        {"jump", [] { ProtoHelper::SendJumpData(4); }, R"({"jumpId":4})"},
        {"transmit", [&] { ProtoHelper::SendTransmitData(2, pos); }, R"({"type":2,"mapx":123,"mapy":-1,"mapz":1000})"},
        {"sprint",
         [] {
             // Directions are scaled as positions are, so the 1 is sent as 100.
             ProtoHelper::SendSprintData({0, 0, 1}, {});
         },
         R"({"forward":{"x":0,"y":0,"z":100},"pos":{"x":0,"y":0,"z":0}})"},
        {"move", [&] { ProtoHelper::SendMoveData(pos, {}, 5.5f, 1, false); },
         R"({"skilling":1,"isFlying":false,"curpos":{"x":123,"y":-1,"z":1000},"tarpos":{"x":0,"y":0,"z":0},"speed":550})"},
        {"skill", [&] { skill.Send(); },
         R"({"skill":7,"time":99,"step":2,"bullet":0,"pos":{"x":100,"y":200,"z":300},"forward":{"x":0,"y":0,"z":0},)"
         R"("tars":[5],"eids":{}})"}};
    for (auto& c : cases) {
        c.send();
        ASSERT_TRUE(Online::Wait([&] { return !online.logicServer.requests(c.name).empty(); })) << c.name;
        // The last one counts, since entering the game may have sent the same request before.
        EXPECT_EQ(Json::Write(online.logicServer.requests(c.name).back()), c.request);
    }
}

TEST(ProtoHelper, ReadsWhatTheProtocolSends) {
    SpObject record = ToRecord(Json::Parse(R"({
        "hp": 100, "id": 1099511627776, "name": "Ann", "isUp": true, "rate": 0.5, "pos": {"x": 123, "y": -1, "z": 0},
        "pairs": [{"key": "a", "value": 1}, {"key": "b", "value": "two"}, {"key": "c"}]})"));
    // Multiplied as floats, since the result must be the very same value, and 123 * 0.01f need not
    // equal 1.23f.
    EXPECT_EQ(ProtoHelper::ToVector3(record["pos"]), Vector3(123 * 0.01f, -0.01f, 0));
    // The factor is a float here too, so the double carries its inexactness.
    EXPECT_EQ(ProtoHelper::ToDouble(record["hp"]), double(100 * 0.01f));
    EXPECT_ANY_THROW(ProtoHelper::ToFloat(record["name"]));
    // The record itself has no x, y and z; only its pos has.
    EXPECT_ANY_THROW(ProtoHelper::ToVector3(record));

    LogWatch log;
    ValueMap properties = {{"left", 1}};
    ProtoHelper::Convert2PropDic(record, properties);
    // The old entry "left" is gone, and the tables pos and pairs are passed over.
    EXPECT_EQ(Json::Write(properties), R"({"hp":100,"id":1099511627776,"name":"Ann","isUp":true,"rate":0.5})");
    EXPECT_EQ(*properties.Find("rate"), Value(0.5f)) << "properties pass over doubles";
    // These are hp, id, name and isUp; the tables are missing here as well.
    EXPECT_EQ(ProtoHelper::ToKeyList(record).size(), 4u);    // without the real number
    // Key c has no value, so two of the three pairs remain and the third is only named in the log.
    auto pairs = ProtoHelper::ToKeyValuePairListEx(record["pairs"]);
    ASSERT_EQ(pairs.size(), 2u);
    EXPECT_TRUE(pairs[0].second == Value(1) && pairs[1].second == Value("two"));
    EXPECT_TRUE(log.text.ends_with("key = c is null\n")) << log.text;
    // No table at all gives an empty array and not an exception.
    EXPECT_TRUE(ProtoHelper::ToIntArray({}).empty());
}
