/*
 * Moves time forward by hand and counts how often timers run. Most tests tick the manager
 * themselves, since the engine does so only later; one test leaves it to the engine. Times are in
 * milliseconds, and a timer is due once its time has been passed, not when it is reached. Timers
 * may be added and removed from within handlers, and an error in one handler must not hold up the
 * others.
 */
#include <gtest/gtest.h>

#include "base/Clock.h"
#include "core/TimerHelper.h"
#include "core/TimerManager.h"
#include "engine/objects/Frame.h"
#include "support/LogWatch.h"

using namespace Orvane;

namespace {
struct TimerManagerTest : testing::Test {
    TimerManager* timers = TimerManager::Instance();
    TimerManagerTest() { Count(0); }    // the first tick counts nothing
    void Count(int milliseconds) {
        Frame::Run(milliseconds / 1000.0);    // the engine itself ticks only a second after the start
        timers->Tick();
    }
};
}

TEST_F(TimerManagerTest, RunsOnTimeOnceOrAgainAndAgain) {
    // A timer with start 200 is silent at 200 and runs at 201. With interval 10 it runs for 200,
    // 210 up to 290 by 295, which makes 10. Start 0 runs inside AddTimer and once more at the
    // first tick. An interval of 0 or less doesn't repeat.
    struct {
        uint32_t start;
        int32_t interval;
        int atOnce, after200, after1, after94;
    } cases[] = {{200, 0, 0, 0, 1, 1},
                 {200, -5, 0, 0, 1, 1},
                 {200, 10, 0, 0, 1, 10},
                 {0, 10, 1, 21, 22, 31},
                 {0, 0, 1, 2, 2, 2}};
    for (auto& c : cases) {
        int runs = 0;
        // Also restarts the numbering, so the next timer gets 1 again.
        timers->Reset();
        EXPECT_EQ(timers->AddTimer(c.start, c.interval, [&] { ++runs; }), 1u);
        EXPECT_EQ(runs, c.atOnce);
        Count(200);
        EXPECT_EQ(runs, c.after200) << c.start << ' ' << c.interval;
        Count(1);
        EXPECT_EQ(runs, c.after1) << c.start << ' ' << c.interval;
        Count(94);    // catches up on every interval
        EXPECT_EQ(runs, c.after94) << c.start << ' ' << c.interval;
    }
}

TEST_F(TimerManagerTest, EndWithTheObjectOfTheirHandler) {
    struct Counter : Living {
        int& runs;
        explicit Counter(int& runs) : runs(runs) {}
        void Count(int by) { runs += by; }
    };
    int runs = 0;
    auto counter = std::make_unique<Counter>(runs);
    // Runs at 1 and would run again from 11 on, but the bound object is gone by then.
    timers->AddTimer(1, 10, Bind<&Counter::Count>(counter.get()), 5);
    Count(5);
    counter.reset();
    Count(100);
    EXPECT_EQ(runs, 5);
}

TEST_F(TimerManagerTest, HandlersMayAddRemoveAndThrow) {
    Log::isOnConsole = false;
    std::string heard;
    // Captured by reference, because the handlers need numbers that are assigned after the first
    // timer has been added.
    uint32_t removed = 0, own = 0;
    timers->AddTimer(1, 0, [&] {
        heard += "a";
        timers->RemoveTimer(removed);
        timers->AddTimer(1, 0, [&] { heard += "d"; });
        throw std::runtime_error("thrown on purpose");
    });
    removed = timers->AddTimer(2, 0, [&] { heard += "b"; });
    own = timers->AddTimer(3, 1, [&] {
        heard += "c";
        timers->RemoveTimer(own);
    });
    timers->RemoveTimer(0);
    Count(50);
    // "b" was removed by "a" before its turn, "c" removes itself despite its interval, and "d",
    // added during the tick, waits for the next one.
    EXPECT_EQ(heard, "ac");
    Count(50);
    EXPECT_EQ(heard, "acd");
}

TEST_F(TimerManagerTest, AnErrorThatComesAgainAndAgainIsLoggedOnce) {
    LogWatch log;
    for (const char* text : {"first", "second"}) {
        timers->AddTimer(1, 10, [text] { throw std::runtime_error(text); });
        // Ten runs fall into this time, at 1, 11 up to 91. In the second round the first timer
        // goes on throwing too, without being logged again.
        Count(100);
        EXPECT_EQ(std::exchange(log.text, ""), std::string(text) + "\n");
    }
}

TEST_F(TimerManagerTest, IsTickedByTheEngineAndPassesArguments) {
    struct Door : Living {
        int opened = 0;
        void Open(int by, std::string) { opened += by; }
    } door;
    Frame::Run(1.01);
    // The long frame counts as about 0.33 seconds; with these 1.2 the engine gets past its first
    // second.
    Frame::Run(0.02, 60);    // frames count as a third of a second at most
    timers->AddTimer(100, 0, Bind<&Door::Open>(&door), 7, "north");
    // Five frames make exactly 100 ms, which is not yet past the start time; the sixth makes 120.
    Frame::Run(0.02, 5);
    EXPECT_EQ(door.opened, 0);
    Frame::Run(0.02);
    EXPECT_EQ(door.opened, 7);
}

TEST(TimerHelper, CountsLocalTimeFromTheYearOne) {
    // In POSIX notation the sign is reversed: this zone is 8 hours ahead of UTC.
    setenv("TZ", "CST-8", 1);
    Clock::Set(0, 1'500'999);
    // 719162 days lie between the first day of year 1 and 1970. The 1500999 microseconds are cut
    // to 1500 ms.
    EXPECT_EQ(TimerHelper::GetCurrMSeconds(), (719162LL * 24 + 8) * 3600 * 1000 + 1500);
}
