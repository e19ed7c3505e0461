/*
 * Feeds one JSON text with good and bad members to a KeyValueConfig, then reads it back raw, as
 * text and as typed values. Members it can't hold are logged and left out, and the rest stay
 * usable.
 */
#include <gtest/gtest.h>

#include "base/File.h"
#include "resources/KeyValueConfig.h"
#include "support/LogWatch.h"

using namespace Orvane;

TEST(KeyValueConfig, KeepsSimpleValuesAndLists) {
    LogWatch log;
    KeyValueConfig config(ToBytes(R"({"--":"note","port":80,"rate":0.5,"name":"x","on":true,"none":null,"map":{},
                                      "list":[1,2.5,"a"],"deep":[[1],[2,3]],"odd":[{}]})"));
    EXPECT_EQ(log.text, "json not support object\narray must same type\nbase type element in array is invalid\n");
    EXPECT_EQ(config.GetObj("port"), Value(int64_t(80)));
    // The first element sets what may follow: 2.5 is a number like 1 and stays, while "a" is
    // dropped.
    EXPECT_EQ(config.GetObj("list"), Value::List({int64_t(1), 2.5}));
    EXPECT_EQ(config.GetObj("deep")[1], Value::List({int64_t(2), int64_t(3)}));
    for (const char* key : {"--", "none", "map", "lost"}) EXPECT_TRUE(config.GetObj(key).IsNone()) << key;
    EXPECT_EQ(config.GetValue("rate") + config.GetValue("on") + config.GetValue("lost"), "0.5True");
    EXPECT_EQ(config.GetInt("port", 1), 80);
    EXPECT_EQ(config.GetInt("lost", 1), 1);
    EXPECT_THROW(config.GetInt("on", 1), std::runtime_error);
    EXPECT_TRUE(config.GetBool("port"));
    EXPECT_EQ(config.GetFloats("list"), (std::vector<float>{1, 2.5f}));
    // Merge refuses a key that is there already, whereas SetValue replaces it, and its text "81"
    // still reads as an int.
    EXPECT_THROW(config.Merge(Value::Map({{"port", 81}})), std::runtime_error);
    config.SetValue("port", "81");
    EXPECT_EQ(config.GetInt("port", 1), 81);
}
