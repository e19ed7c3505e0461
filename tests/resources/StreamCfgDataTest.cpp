/*
 * Builds binary config streams, by hand or with StreamCfgWriter, and reads them back as plain
 * values and as typed records. StreamCfgData handles one stream, giving out each record once and
 * knowing when none are left. StreamDataMananger keeps streams by name and holds on to the records
 * they gave. Truncated or contradictory input has to end in an exception.
 */
#include <gtest/gtest.h>

#include "base/File.h"
#include "data/DataConfigs.h"
#include "data/FeatureConfig.h"
#include "engine/system/App.h"
#include "resources/ResourceConfig.h"
#include "resources/ResourceConfigs.h"
#include "resources/StreamCfgWriter.h"
#include "resources/StreamDataMananger.h"
#include "support/LogWatch.h"

using namespace Orvane;

namespace {
// Two rows for the tests below. The "odd" column has a type the readers have no use for and no row
// gives it a value, and "b" also leaves out its last two columns.
Bytes Sounds() {
    StreamCfgWriter writer(false, {{"soundId", StreamType::Int},
                                   {"soundPath", StreamType::String},
                                   {"odd", StreamType(9)},
                                   {"delayTime", StreamType::Float},
                                   {"isLoop", StreamType::Bool}});
    writer.Add("a", Value::Map({{"soundId", 1}, {"soundPath", ""}, {"delayTime", 0.5f}, {"isLoop", true}}));
    writer.Add("b", Value::Map({{"soundId", 2}, {"soundPath", "b.mp3"}}));
    return writer.Finish();
}
// The cast is unchecked, so the record must come from a stream read as SoundConfig.
std::string PathOf(const std::shared_ptr<VxConfig>& record) { return static_cast<SoundConfig&>(*record).soundPath; }
}

TEST(StreamCfgData, ReadsTheLayout) {
    Bytes file = {2,  1, 0,   0, 0, 21,  0,    0,    0,    2,    // one row a key; 1 key at 21, 2 columns
                  1,  1, 'n', 2, 1, 'l',                         // int n, long l
                  7,  0, 0,   0, 0,                              // (the row is at 27)
                  27, 0, 0,   0, 1, 'k', 0xFE, 0xFF, 0xFF, 0xFF, 3, 0, 0, 0, 1, 0, 0, 0};
    StreamCfgData data(file);
    // The long is 4294967299, too big for 32 bits, so a reader that dropped its upper half would
    // return 3.
    EXPECT_EQ(data.GetLuaConfig("k"), Value::Map({{"n", -2}, {"l", (int64_t(1) << 32) + 3}}));
    EXPECT_TRUE(data.IsCacheOver());
    // Cuts the file at every length from nothing to one byte short. The constructor or the lookup
    // may be the one to throw.
    for (size_t size = 0; size < file.size(); ++size)
        EXPECT_THROW(StreamCfgData(Bytes(file.begin(), file.begin() + long(size))).GetLuaConfig("k"), std::out_of_range)
            << size;
}

TEST(StreamCfgData, BelievesNoCountWithoutBytes) {
    Bytes file = {1, 1, 0, 0, 0, 10, 0, 0, 0, 0,    // rows of no columns; 1 key at 10
                  0, 0, 0, 0, 3, 0,  0, 0, 1, 'k'};
    // Rows without columns take up no bytes, so a large count can't be caught by running out of
    // data.
    EXPECT_EQ(StreamCfgData(file).GetLuaConfig("k").list().size(), 3u);
    file[17] = 0x7F;    // two thousand millions
    EXPECT_THROW(StreamCfgData(file).GetLuaConfig("k"), std::runtime_error);
}

TEST(StreamCfgData, TurnsRowsIntoRecordsOnce) {
    AddResourceConfigs();
    StreamCfgData data(Sounds(), "SoundConfig");
    auto first = std::static_pointer_cast<SoundConfig>(data.GetConfig("a"));
    EXPECT_EQ(first->soundId, 1);
    EXPECT_EQ(first->delayTime, 0.5f);
    EXPECT_TRUE(first->isLoop);
    // Unknown keys give null, and "b" hasn't been fetched, so the stream isn't used up yet.
    EXPECT_FALSE(data.GetConfig("") || data.GetConfig("c") || data.IsCacheOver());
    // "a" was handed out above, so only "b" is left.
    auto left = data.GetLeftConfig();
    ASSERT_EQ(left.size(), 1u);
    EXPECT_EQ(PathOf(left.At(0).second), "b.mp3");
    EXPECT_TRUE(data.IsCacheOver());
    EXPECT_FALSE(data.GetConfig("a"));    // it is empty now
}

TEST(StreamCfgData, GivesArraysToTheirRecord) {
    AddDataConfigs();
    StreamCfgWriter writer(true, {{"id", StreamType::Int}, {"triggerOccasion", StreamType::String}});
    // An enum may be written by name or by number: "TIME_UP" and "2" both turn into their
    // FeaTriggerType.
    writer.Add("7", Value::List({Value::Map({{"id", 7}, {"triggerOccasion", "TIME_UP"}}),
                                 Value::Map({{"id", 8}, {"triggerOccasion", "2"}})}));
    // A key with no rows still gives a record, just with an empty list, and not null.
    writer.Add("0", Value::List());
    StreamCfgData data(writer.Finish(), "FeatureListConfig");
    auto effects = std::static_pointer_cast<FeatureListConfig>(data.GetConfig("7"))->effects;
    ASSERT_EQ(effects.size(), 2u);
    EXPECT_EQ(effects[0].triggerOccasion, FeaTriggerType::TIME_UP);
    EXPECT_EQ(effects[1].triggerOccasion, FeaTriggerType::TARGET_HURT);
    EXPECT_TRUE(std::static_pointer_cast<FeatureListConfig>(data.GetConfig("0"))->effects.empty());
    // Reading plain values doesn't depend on the records: "7" was handed out above and can still
    // be read here.
    EXPECT_EQ(data.GetLuaConfig("7")[1]["id"], Value(8));
}

TEST(StreamCfgData, RefusesWhatItCannotRead) {
    StreamCfgWriter twice(false, {{"a", StreamType::Int}, {"a", StreamType::Int}});
    // Two columns of the same name are refused on construction.
    EXPECT_THROW(StreamCfgData(twice.Finish()), std::runtime_error);
    LogWatch log;
    // An unknown class is only logged at this point; the exception comes when a record is asked
    // for.
    StreamCfgData unknown(Sounds(), "NoConfig");
    EXPECT_EQ(log.text, "StreamCfgData.ParseProperty() can't find class NoConfig\n");
    EXPECT_THROW(unknown.GetConfig("a"), std::runtime_error);
}

TEST(StreamDataMananger, KeepsItsFiles) {
    AddResourceConfigs();
    auto& streams = *StreamDataMananger::Instance();
    LogWatch log;
    EXPECT_FALSE(streams.ParseAllStream("sound", "SoundConfig"));
    WriteFile(App::dataPath + "/Res/Config/stream/sound.bytes", AsText(Sounds()));
    // No parse call came between, so the stream is opened from its file on first use.
    EXPECT_EQ(streams.GetLuaStream("sound", "b")["soundPath"].text(), "b.mp3");
    EXPECT_FALSE(streams.IsCacheOver("sound"));
    streams.ParseStream("map/1", "SoundConfig", Sounds());
    // The last argument is joined to the name, so "map" and "1" find the stream parsed as "map/1".
    EXPECT_EQ(PathOf(streams.GetStream("map", "b", "1")), "b.mp3");
    EXPECT_FALSE(streams.GetStream("map", "b", ""));
    // "b" was fetched before and is still counted, since the manager keeps what it gave out.
    // ParseAllStream returns only what was left, which by then is nothing.
    EXPECT_EQ(streams.GetAllStream("map/1")->size(), 2u);
    EXPECT_TRUE(streams.IsCacheOver("map/1"));
    EXPECT_EQ(streams.ParseAllStream("map/1", "SoundConfig")->size(), 0u);
}
