#include "resources/FileRecords.h"

#include <gtest/gtest.h>
#include <sqlite3.h>

#include <fstream>

#include "base/File.h"
#include "engine/system/App.h"

using namespace Orvane;

namespace {
const std::string PATH = "Vx.db";
std::string Path() { return JoinPath(App::temporaryPath, PATH); }
bool IsKept(std::string_view name, std::string_view md5) { return FileRecords(Path()).Has(name, md5); }
}

TEST(FileRecords, OutlastTheProgramAsTheyAre) {
    FileRecords records(Path());
    records.Set("a", "12E45678901234567890123456789012");    // no number, whatever it looks like
    records.Set("b", "01234567890123456789012345678901");
    records.Set("c", "c0");
    EXPECT_TRUE(records.Has("a", "12e45678901234567890123456789012"));
    EXPECT_FALSE(IsKept("c", "c0"));
    records.Flush();
    EXPECT_TRUE(IsKept("a", "12e45678901234567890123456789012"));
    EXPECT_TRUE(IsKept("b", "01234567890123456789012345678901"));

    records.Set("c", "");    // withdrawn
    records.Close(false);
    EXPECT_FALSE(IsKept("c", "c0"));
    EXPECT_FALSE(records.Has("c", ""));
    records.Set("d", "d0");
    records.Flush();    // opens it again
    EXPECT_TRUE(IsKept("d", "d0"));
    records.Set("e", "e0");
    records.Close(true);
    EXPECT_TRUE(IsKept("e", "e0"));
    records.Set("f", "f0");
    records.Flush();
    EXPECT_FALSE(records.Has("f", "f0"));    // it can't be kept, so it counts as missing
    EXPECT_TRUE(records.Has("e", "e0"));
}

// A file that changes its bytes has no record meanwhile: after a kill an old digest would be believed.
TEST(FileRecords, AreWithdrawnBeforeTheirFilesChange) {
    FileRecords records(Path());
    for (auto* name : {"a", "b", "c"}) records.Set(name, "old");
    records.Flush();
    EXPECT_EQ(records.Withdraw({{"a", "new"}, {"b", "old"}, {"unknown", "new"}}), "");
    EXPECT_FALSE(records.Has("a", "old"));
    EXPECT_FALSE(IsKept("a", "old"));
    EXPECT_TRUE(IsKept("b", "old"));    // it stays as it is

    records.Close(false);
    WriteFile(Path() + "-other", *ReadFile(Path()));
    RemoveFile(Path());
    MakeFolders(Path());    // nothing can be written
    EXPECT_TRUE(records.Withdraw({{"c", "new"}}).starts_with(Path() + ": "));
    RemoveFolder(Path());
    WriteFile(Path(), *ReadFile(Path() + "-other"));
    EXPECT_EQ(records.Withdraw({{"c", "new"}}), "");
    EXPECT_FALSE(IsKept("c", "old"));
}

TEST(FileRecords, TakeOverAnOlderTable) {
    sqlite3* old = nullptr;
    sqlite3_open(Path().c_str(), &old);
    const char* sql =
        "CREATE TABLE FileRecord (bname STRING PRIMARY KEY, md5 STRING); INSERT INTO FileRecord VALUES ('a', 'a0'), "
        "('7', NULL)";
    ASSERT_EQ(sqlite3_exec(old, sql, nullptr, nullptr, nullptr), SQLITE_OK);
    sqlite3_close(old);
    FileRecords records(Path());
    EXPECT_TRUE(records.Has("a", "a0"));
    records.Set("b", "12e45678901234567890123456789012");
    records.Flush();
    EXPECT_TRUE(IsKept("b", "12e45678901234567890123456789012"));
}

TEST(FileRecords, AreKeptAgainAsSoonAsTheDiskLetsThem) {
    FileRecords records(Path());
    records.Close(false);
    RemoveFile(Path());
    MakeFolders(Path());    // in its place
    records.Set("a", "a0");
    records.Flush();
    EXPECT_FALSE(records.Has("a", "a0"));
    RemoveFolder(Path());
    records.Set("a", "a0");
    records.Flush();
    EXPECT_TRUE(IsKept("a", "a0"));
}

TEST(FileRecords, AreAllWrittenAgainWhenTheFileIsSpoiledMeanwhile) {
    using Fault = void (*)(FileRecords&);
    const Fault faults[] = {
        [](auto&) { RemoveFile(Path()); },
        [](auto&) { WriteFile(Path(), std::string(5000, 'x')); },
        [](auto&) { std::fstream(Path(), std::ios::in | std::ios::out) << std::string(5000, 'x'); },
        [](auto& records) {
            records.Close(false);
            WriteFile(Path(), std::string(5000, 'x'));
        },
    };
    for (Fault spoil : faults) {
        FileRecords records(Path());
        records.Set("a", "a0");
        records.Set("b", "b0");
        records.Flush();
        spoil(records);
        EXPECT_EQ(records.Withdraw({{"a", "a1"}}), "");
        EXPECT_TRUE(IsKept("b", "b0"));
        EXPECT_FALSE(IsKept("a", "a0"));
        spoil(records);
        records.Set("c", "c0");
        records.Flush();
        EXPECT_TRUE(records.Has("c", "c0"));
        EXPECT_TRUE(IsKept("b", "b0") && IsKept("c", "c0"));
    }
}

TEST(FileRecords, KeepNewOnesWhicheverBitIsWrong) {
    {
        FileRecords records(Path());
        for (int i = 0; i < 100; ++i) records.Set("file" + std::to_string(i), std::string(32, 'a'));
        records.Flush();
    }
    const std::string sound = *ReadFile(Path());
    int lost = 0;
    for (size_t at = 0; at < sound.size(); at += at < 200 ? 3 : 331) {
        std::string damaged = sound;
        damaged[at] = char(damaged[at] ^ (at % 2 ? 8 : 2));
        WriteFile(Path(), damaged);
        FileRecords(Path()).Set("new", "n0");
        FileRecords records(Path());
        records.Set("new", "n0");
        records.Set("file7", "f7");
        records.Flush();
        lost += !records.Has("file50", std::string(32, 'a'));
        ASSERT_TRUE(IsKept("new", "n0") && IsKept("file7", "f7")) << at;
    }
    EXPECT_LT(lost, 20);
}

TEST(FileRecords, ADamagedFileBeginsAnew) {
    WriteFile(Path(), std::string(10000, 'x'));
    FileRecords records(Path());
    records.Set("a", "a0");
    records.Flush();
    EXPECT_TRUE(IsKept("a", "a0"));
}
