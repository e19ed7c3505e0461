#include <gtest/gtest.h>

#include <flatbuffers/flexbuffers.h>

#include "base/Json.h"
#include "resources/FlxValue.h"

using namespace Orvane;

namespace {
FlxValue Table(const char* json) { return FlxValue::Parse(FlxValue::Write(Json::Parse(json))); }
}

TEST(FlxValue, ReadsWhatIsMissingAsNothing) {
    FlxMap row = Table(R"({"id":7,"name":"","flag":true,"rate":0.1,"pos":[1,2,3]})").AsMap();
    EXPECT_EQ(row["id"].AsInt(), 7);
    EXPECT_EQ(row["id"].AsFloat(), 7);
    EXPECT_EQ(row["rate"].AsDouble(), 0.1);
    EXPECT_EQ(row["flag"].AsInt(), 1);
    EXPECT_EQ(row["pos"].AsVector().ToVector3(), Vector3(1, 2, 3));
    for (const char* key : {"", "a", "i", "idx", "zz"}) {
        FlxValue none = row[key];
        EXPECT_TRUE(none.IsNull() && none.AsLong() == 0 && !none.AsBool() && none.AsString().empty()) << key;
        EXPECT_EQ(none.AsMap().length() + none.AsVector().length(), 0);
        EXPECT_EQ(none.AsMap()["id"].AsVector()[3].AsInt(), 0);
    }
}

TEST(FlxValue, RefusesTheWrongKind) {
    FlxMap row = Table(R"({"text":"12","list":[],"map":{},"one":1})").AsMap();
    EXPECT_THROW(row["text"].AsInt(), std::runtime_error);
    EXPECT_THROW(row["text"].AsBool(), std::runtime_error);
    EXPECT_THROW(row["list"].AsFloat(), std::runtime_error);
    EXPECT_THROW(row["list"].AsMap(), std::runtime_error);
    EXPECT_THROW(row["map"].AsVector(), std::runtime_error);
    EXPECT_THROW(row["one"].AsString(), std::runtime_error);
}

TEST(FlxValue, ReadsEveryKindOfVector) {
    flexbuffers::Builder builder;
    builder.Vector([&] {
        builder.TypedVector([&] {
            builder.Int(300);
            builder.Int(-1);
        });
        builder.FixedTypedVector(std::array<float, 3>{1.5f, 2, 3}.data(), 3);
        builder.TypedVector([&] {
            builder.Key("a");
            builder.Key("bc");
        });
        builder.IndirectDouble(0.1);
        builder.UInt(UINT64_MAX);
    });
    builder.Finish();
    FlxValue value = FlxValue::Parse({builder.GetBuffer().begin(), builder.GetBuffer().end()});
    EXPECT_EQ(value.ToJson(), R"([[300,-1],[1.5,2,3],["a","bc"],0.1,18446744073709551615])");
}

TEST(FlxValue, OutlivesItsTable) {
    FlxMap row;
    {
        FlxValue table = Table(R"({"5":{"name":"a name that is too long to be kept in place"}})");
        row = table.AsMap()["5"].AsMap();
    }
    EXPECT_EQ(std::string(row["name"].AsString()), "a name that is too long to be kept in place");
}

TEST(FlxValue, DamagedBytesDoNoHarm) {
    std::string whole =
        FlxValue::Write(Json::Parse(R"({"1":{"name":"sword","at":[1,2.5,300000]},"2":{"name":"bow","at":[]}})"));
    for (size_t size = 0; size < 3; ++size) EXPECT_THROW(FlxValue::Parse(whole.substr(0, size)), std::runtime_error);
    for (size_t at = 0; at < whole.size(); ++at) {
        for (int change : {1, 0x40, 0xFF}) {
            std::string damaged = whole;
            damaged[at] = char(damaged[at] ^ change);
            try {
                FlxValue::Parse(damaged).ToJson();
            } catch (const std::runtime_error&) {}
        }
        try {
            FlxValue::Parse(whole.substr(at)).ToJson();
        } catch (const std::runtime_error&) {}
    }
}

TEST(FlxValue, WritesJsonForTheScripts) {
    EXPECT_EQ(Table(R"({"b":[1,0.5,null,true],"a":"x\"/\n\\n","c":{}})").ToJson(),
              R"({"a":"x\"\/\n\n","b":[1,0.5,null,true],"c":{}})");
    struct {
        std::string_view text, forScripts;
    } cases[] = {{R"(a\nb)", "a\nb"}, {R"(\u00e9)", "\u00e9"}, {R"(\\n)", R"(\n)"}, {R"(UI\disc)", R"(UI\disc)"},
                 {R"(\"\)", R"(\"\)"}, {R"(\under)", R"(\under)"}, {"\x01", "\x01"}};
    for (auto& c : cases)
        EXPECT_EQ(Json::Parse(FlxValue::Parse(FlxValue::Write(std::string(c.text))).ToJson()).text(), c.forScripts);
}
