#include <gtest/gtest.h>

#include "base/Json.h"
#include "core/JsonHelper.h"
#include "engine/system/Log.h"

using namespace Orvane;

namespace {
struct JsonHelperTest : testing::Test {
    std::string logged;
    JsonHelperTest() {
        Log::isOnConsole = false;
        Log::Subscribe([this](std::string text, std::string, LogKind) { logged += text; });
    }
    std::string Take() { return std::exchange(logged, ""); }
};
struct Sound {
    std::string path;
    float volume = 1;
    template <class F> static void Fields(F& field) {
        field("path", &Sound::path);
        field("volume", &Sound::volume);
    }
};
}

TEST_F(JsonHelperTest, ReadsWhatIsThereAndDefaultsForTheRest) {
    Value json = Json::Parse(
        R"({"i": 3, "d": 1.5, "b": true, "s": "x", "n": null, "v": [1, 2.5, 3, 4], "ints": [1, 2], "texts": ["a"]})");
    EXPECT_EQ(JsonHelper::GetInt(json, "i"), 3);
    EXPECT_EQ(JsonHelper::GetInt(json, "?"), 0);
    EXPECT_EQ(JsonHelper::GetDouble(json, "d"), 1.5);
    EXPECT_TRUE(JsonHelper::GetBool(json, "b"));
    EXPECT_EQ(JsonHelper::GetString(json, "s"), "x");
    EXPECT_EQ(JsonHelper::GetString(json, "n"), std::nullopt);
    EXPECT_EQ(JsonHelper::GetString({}, "s"), std::nullopt);
    EXPECT_EQ(JsonHelper::GetFloat(json, "i"), 3);
    EXPECT_EQ(JsonHelper::GetFloat(json, "?"), -1);
    EXPECT_EQ(JsonHelper::GetVector3(json, "v"), Vector3(1, 2.5f, 3));
    EXPECT_EQ(JsonHelper::GetVector3(json, "?"), Vector3());
    EXPECT_EQ(JsonHelper::GetIntArray(json, "ints"), (std::vector<int32_t>{1, 2}));
    EXPECT_EQ(JsonHelper::ConvertStringArray(json, "texts"), (std::vector<std::string>{"a"}));
    EXPECT_EQ(JsonHelper::ConvertToVector3(Json::Parse(R"({"x": 5})")), Vector3(5, 0, 0));
    EXPECT_EQ(Take(), "");
    EXPECT_EQ(JsonHelper::ConvertToVector3(json["ints"]), Vector3());
    EXPECT_EQ(Take(), "JsonHelper:ConvertToVector3 failure");
}

TEST_F(JsonHelperTest, LogsAndRefusesTheWrongKind) {
    Value json = Json::Parse(R"({"s": "x", "big": 5000000000})");
    EXPECT_THROW(JsonHelper::GetInt(json, "s"), std::runtime_error);
    EXPECT_EQ(Take(), "JsonHelper GetInt 对应的key值不是int类型");
    EXPECT_THROW(JsonHelper::GetInt(json, "big"), std::runtime_error);
    Take();
    EXPECT_THROW(JsonHelper::GetDouble(json, "?"), std::runtime_error);
    EXPECT_EQ(Take(), "");
    EXPECT_FALSE(JsonHelper::GetBool(json["s"], "s"));
    EXPECT_EQ(Take(), "JsonHelper GetBool 传的jsonData只能是个字典");
    EXPECT_EQ(JsonHelper::ConvertToFloat("1"), 0);
    EXPECT_EQ(Take(), "JsonHelper GetFloat 参数jsonData必须是int或者double类型");
    EXPECT_THROW(JsonHelper::ParseJsonFileEx("[1"), std::runtime_error);
    EXPECT_TRUE(JsonHelper::ParseJsonFileEx("null").empty());

    EXPECT_EQ(JsonHelper::ToObject<Sound>(R"({"path": "a.ogg"})").path, "a.ogg");
    EXPECT_THROW(JsonHelper::ToObject<Sound>("[]"), std::runtime_error);
}

TEST_F(JsonHelperTest, EditsByKeyPath) {
    const Value json = Json::Parse(R"({"a": {"x": 1, "y": {"z": 2}}, "\"b\"": 2})");
    struct {
        std::vector<std::string> paths;
        const char* left;
    } cases[] = {{{"a"}, R"({"\"b\"":2})"},
                 {{"\"b\"", "a/y", "a/y/z"}, R"({"a":{"x":1}})"},
                 {{"a/y/z", "a/x"}, R"({"a":{"y":{}},"\"b\"":2})"},
                 {{"a/?/z", "?"}, R"({"a":{"x":1,"y":{"z":2}},"\"b\"":2})"}};
    for (auto& c : cases) EXPECT_EQ(Json::Write(JsonHelper::DeleteKeyPaths(json, c.paths)), c.left);
    EXPECT_EQ(Json::Write(JsonHelper::DeleteKey(json, "a")), R"({"\"b\"":2})");
    EXPECT_EQ(json["a"]["y"]["z"].ToInt(), 2);    // untouched

    Value made;
    EXPECT_TRUE(JsonHelper::SaveJsonData(made, "a/b/c", 5));
    EXPECT_FALSE(JsonHelper::SaveJsonData(made, "a/b/c/d", 6));
    EXPECT_EQ(JsonHelper::PrettyPrintJson(made, false), R"({"a":{"b":{"c":5}}})");
}

TEST_F(JsonHelperTest, FindsAndDropsElementsByMember) {
    Value rows = Json::Parse(R"([{"id": 1}, null, {"id": "2"}, {"name": 3}])");
    EXPECT_EQ(JsonHelper::GetArrDataIndex(rows, "id", "2"), 2);
    EXPECT_EQ(JsonHelper::GetArrDataIndex(rows, "id", "3"), -1);
    EXPECT_EQ(Json::Write(JsonHelper::DeleteArrKey(rows, {"1", "3"}, "id")), R"([null,{"id":"2"},{"name":3}])");
}
