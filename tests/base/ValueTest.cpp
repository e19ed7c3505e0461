#include "base/Value.h"

#include <gtest/gtest.h>

#include "base/Json.h"
#include "base/Text.h"

using namespace Orvane;

namespace {
struct Named {
    virtual ~Named() = default;
    int name = 1;
};
struct Placed : Living {
    virtual ~Placed() = default;
    int place = 2;
};
struct Thing : Named, Placed {};
}

TEST(Value, FindsAnObjectAsEachOfItsClasses) {
    Thing one, two;
    for (Thing* thing : {&one, &two, &one}) {    // the second search of a kind remembers the first
        Value whole(thing), part(static_cast<Placed*>(thing));
        EXPECT_EQ(whole.As<Placed>(), static_cast<Placed*>(thing));
        EXPECT_EQ(whole.As<Named>(), static_cast<Named*>(thing));
        EXPECT_EQ(part.As<Thing>(), thing);
        EXPECT_EQ(whole.As<std::string>(), nullptr);
    }
}

TEST(Json, LosesNoDigitOfLargeNumbers) {
    Value ids =
        Json::Parse("[9223372036854775807, 18446744073709551615, 123456789012345678901, -9223372036854775809, 1e3]");
    EXPECT_EQ(ids[0], Value(INT64_MAX));
    EXPECT_EQ(ids[1].ToText(), "18446744073709551615");
    EXPECT_EQ(ids[2].ToText(), "123456789012345678901");
    EXPECT_EQ(ids[3].ToText(), "-9223372036854775809");
    EXPECT_EQ(ids[4], Value(1000.0));
}

TEST(Format, BearsAnyWidth) { EXPECT_EQ(Format("{0,-2147483648}{0,3}", "a").size(), 1002u); }
