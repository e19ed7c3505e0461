/*
 * Checks the state behind a progress display. The text identifies the step: the same text or none
 * updates the current step, and a new one starts over with count and type. An error blocks
 * automatic progress.
 */
#include "core/ProgressInfo.h"

#include <gtest/gtest.h>

using namespace Orvane;

TEST(ProgressInfo, AnotherTextBeginsAnotherStep) {
    ProgressInfo info;
    info.Set("download", 0.1f, ProgressType::DownloadRes, 0.9f);
    info.SetCount(2, 5);
    for (auto same : {std::optional<std::string>("download"), std::optional<std::string>()})
        info.Set(same, 0.5f, ProgressType::LoadRes, 0.8f);
    EXPECT_EQ(info.curCount, 2);
    // The step keeps its type, though the progress is stored under the type passed last.
    EXPECT_EQ(info.type, ProgressType::DownloadRes);
    EXPECT_EQ(info.GetProgressByType(ProgressType::LoadRes), 0.5f);
    info.Clear();
    EXPECT_EQ(info.nextProgress, 0.8f);
    info.Set("load", 0, ProgressType::LoadRes, 1);
    EXPECT_EQ(info.curCount, 0);
    EXPECT_EQ(info.GetProgressByType(ProgressType::DownloadRes), 0);
}

TEST(ProgressInfo, ShowsErrorsWithoutTheirStack) {
    struct {
        std::optional<std::string> error, shown;
        bool isAutomatic;
    } cases[] = {{"IOException: no disk at File.Open()", "IOException: no disk ", false},
                 {"at first an Exception: what", "at first an Exception: wh", false},
                 {"nothing at all", "nothing at all", false},
                 {"", "", false},
                 {std::nullopt, std::nullopt, true}};
    for (auto& c : cases) {
        ProgressInfo info;
        info.SetError(c.error);
        info.SetAutoIncrement(true);
        EXPECT_EQ(info.error, c.shown);
        EXPECT_EQ(info.autoIncrement, c.isAutomatic);
    }
}

TEST(ProgressInfo, CountsMegabytes) {
    ProgressInfo info;
    // Sizes are cut to two decimals: 0.5625 becomes 0.56.
    info.SetMB(0.5f, 1048576 + 1048576 / 8);    // 1.125, and half of it
    EXPECT_FLOAT_EQ(info.totalDecoSize, 1.12f);
    EXPECT_FLOAT_EQ(info.curDecoSize, 0.56f);
}
