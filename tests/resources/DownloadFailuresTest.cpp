#include "resources/DownloadFailures.h"

#include <gtest/gtest.h>

#include "base/Clock.h"
#include "base/Text.h"
#include "context/GlobalContext.h"
#include "core/ProgressInfo.h"

using namespace Orvane;

// What was given up isn't asked for any more, so its download stands still: the player has to see why.
TEST(DownloadFailures, ShowsWhatWasGivenUpUntilItIsThere) {
    Clock::Set(0, 0);
    auto& shown = GlobalContext::progressInfo().error;
    DownloadFailures failures;
    auto fail = [&](const char* name, int times) {
        for (int i = 0; i < times; ++i) failures.Add(name, "the connection is lost", true, 3);
    };
    fail("other", 3);
    EXPECT_TRUE(shown && Contains(*shown, "other"));
    failures.OnReceived(100);
    EXPECT_FALSE(shown);
    failures.Remove("other");

    fail("gone", 4);
    failures.OnReceived(100);
    fail("other", 3);
    EXPECT_TRUE(shown && Contains(*shown, "gone"));
    failures.Remove("other");
    EXPECT_TRUE(shown && Contains(*shown, "gone"));
    failures.Remove("gone");
    EXPECT_FALSE(shown);
}
