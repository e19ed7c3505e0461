/*
 * Checks how text and loosely typed cells become C++ values. The array readers of StreamCfgTool
 * are called directly first, then whole rows go through ParseStream into Record, whose members
 * cover numbers, flags, text, nested lists, structs and an enum. The last test finds a record
 * class by name, makes a record and fills it through its base, for which AddClientTypes has to run
 * first.
 */
#include <gtest/gtest.h>

#include "core/ResourceDefine.h"
#include "data/ActionConfig.h"
#include "data/BuffConfig.h"
#include "data/EntityConfig.h"
#include "resources/ConfigClass.h"
#include "resources/ResourceConfig.h"
#include "resources/StreamCfgTool.h"
#include "scriptapi/ClientTypes.h"

using namespace Orvane;

namespace {
// The initial values are part of the test: a key that the row lacks leaves its member alone, so
// whole and kept start at numbers that a zeroed record would not have.
struct Record {
    int32_t whole = 3, kept = 4;
    int64_t big = 0;
    float real = 0;
    bool flag = false;
    std::string text;
    std::vector<std::vector<int32_t>> lists;
    std::vector<ShakeStruct> shakes;
    ModelMaterialType material{};
    FIELDS(Record, whole, kept, big, real, flag, text, lists, shakes, material)
};
}

TEST(StreamCfgTool, ReadsArrayTexts) {
    using Ints = std::vector<int32_t>;
    using Texts = std::vector<std::string>;
    EXPECT_EQ(StreamCfgTool::GetIntArray("[1, 2,-3]"), (Ints{1, 2, -3}));
    EXPECT_EQ(StreamCfgTool::GetIntArray("[5]"), Ints{5});
    EXPECT_EQ(StreamCfgTool::GetIntArray("[]"), Ints{});
    EXPECT_EQ(StreamCfgTool::GetFloatArray("[0.5,2]"), (std::vector<float>{0.5f, 2}));
    EXPECT_EQ(StreamCfgTool::GetFloatArrays("[[1,2.5],[]]"), (std::vector<std::vector<float>>{{1, 2.5f}, {}}));
    EXPECT_EQ(StreamCfgTool::GetStringArray(R"(["a","","b c"])"), (Texts{"a", "", "b c"}));
    // One empty quoted text is still an element, so the result has length one and is not an empty
    // list.
    EXPECT_EQ(StreamCfgTool::GetStringArray(R"([""])"), Texts{""});
    for (const char* text : {"[1,,3]", "[1.5]", "[a]"})
        EXPECT_THROW(StreamCfgTool::GetIntArray(text), std::runtime_error) << text;
    EXPECT_THROW(StreamCfgTool::GetStringArray(R"(["a",b])"), std::runtime_error);
}

TEST(StreamCfgTool, ConvertsCellsToTheirFields) {
    auto read = [](Value row) { return StreamCfgTool::ParseStream<Record>(row); };
    Record record = read(Value::Map({{"whole", 2.5},
                                     {"big", "9007199254740993"},
                                     {"real", "0.25"},
                                     {"flag", "TRUE"},
                                     {"text", true},
                                     {"lists", "[[1],[2,3]]"},
                                     {"shakes", R"([{"time":0.5,"shakeID":4}])"},
                                     {"material", "Metal"}}));
    EXPECT_EQ(record.whole, 2);    // halves go to the even
    EXPECT_EQ(record.kept, 4);
    // The number is 2^53 + 1, which a double cannot hold. If the text were read through a double,
    // 9007199254740992 would come out.
    EXPECT_EQ(record.big, 9007199254740993);
    EXPECT_EQ(record.real, 0.25f);
    EXPECT_TRUE(record.flag);
    EXPECT_EQ(record.text, "True");
    EXPECT_EQ(record.lists, (std::vector<std::vector<int32_t>>{{1}, {2, 3}}));
    EXPECT_EQ(record.shakes.at(0).shakeID, 4);
    EXPECT_EQ(record.shakes.at(0).time, 0.5f);
    EXPECT_EQ(record.material, ModelMaterialType::Metal);
    EXPECT_EQ(read(Value::Map({{"material", "3"}})).material, ModelMaterialType::Metal);
    // A row that is no map gives a record with its initial values instead of an exception.
    EXPECT_EQ(read("no row").whole, 3);
    // A cell that is there but does not fit must throw and not fall back to the initial value.
    // 3e9, for one, is above 2147483647, the largest int32_t.
    for (auto& bad :
         {Value::Map({{"whole", "x"}}), Value::Map({{"whole", 3e9}}), Value::Map({{"flag", "yes"}}),
          Value::Map({{"material", "Paper"}}), Value::Map({{"lists", "[1,2"}}), Value::Map({{"real", Value::List()}})})
        EXPECT_THROW(read(bad), std::runtime_error) << Json::Write(bad);
}

TEST(ConfigClass, KnowsRecordsByNameAndByObject) {
    AddClientTypes();
    const ConfigClass* known = ConfigClass::Find("PetConfig");
    ASSERT_TRUE(known);
    EXPECT_EQ(known->fields,
              (std::vector<std::string>{"configId", "modelId", "name", "preloadMountSkills", "id", "normalSkill",
                                        "skillId", "showProbability", "base_speed", "isChild"}));
    auto record = known->make();
    record->StreamOnLoad(false, Value::Map({{"modelId", 7}, {"isChild", 1}}));
    EXPECT_EQ(static_cast<PetConfig&>(*record).modelId, 7);
    EXPECT_TRUE(static_cast<PetConfig&>(*record).isChild);
    EXPECT_FALSE(ConfigClass::Find("FlxValue"));
    ResourceDefine::Init();
    // A table whose record class is not registered is reported under the table's name.
    for (auto& [table, name] : ResourceDefine::configDefines) EXPECT_TRUE(ConfigClass::Find(name)) << table;
}
