#include "resources/GlobalDownloadLimiter.h"

#include <gtest/gtest.h>

#include "engine/objects/Frame.h"

using namespace Orvane;

TEST(GlobalDownloadLimiter, WaitsUntilTheRateIsKept) {
    GlobalDownloadLimiter::globalSpeedLimit = 1000;
    Frame::Run(0.03);
    EXPECT_TRUE(GlobalDownloadLimiter::LimitGlobalDownloadSpeed(300).IsDone());    // too early to tell
    Frame::Run(0.07);
    auto wait = GlobalDownloadLimiter::LimitGlobalDownloadSpeed(300);    // 600 bytes in a tenth of a second
    Frame::Run(0.1, 4);
    EXPECT_FALSE(wait.IsDone());
    Frame::Run(0.1, 3);
    EXPECT_TRUE(wait.IsDone());
    EXPECT_EQ(GlobalDownloadLimiter::globalDownloadedBytes, 0);
    Frame::Run(1);
    EXPECT_TRUE(GlobalDownloadLimiter::LimitGlobalDownloadSpeed(900).IsDone());
}
