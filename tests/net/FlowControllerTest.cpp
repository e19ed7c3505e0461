/*
 * Checks when a controller gives up waiting for a reply, on a clock the tests move by hand, and
 * how it sets itself up, changes steps and resets.
 */
#include "net/FlowController.h"

#include <gtest/gtest.h>

#include "base/Clock.h"
#include "core/GlobalConstant.h"

using namespace Orvane;

TEST(FlowController, CountsWholeSecondsWithoutAReply) {
    Clock::Set(0, 0);
    auto flow = Make<FlowController>();
    // 29.9 counts as 29 whole seconds and is not yet a timeout; 0.1 more makes 30. Without a
    // network the same 30 are none.
    struct {
        double advance;
        bool isNetwork, isTimeout;
    } cases[] = {{29.9, true, false}, {0.1, true, true}, {0, false, false}, {-100, true, false}};
    for (auto& c : cases) {
        Clock::Advance(c.advance);
        GlobalConstant::IS_NETWORK = c.isNetwork;
        EXPECT_EQ(flow->CheckTimeout(FlowController::OVER_TIME), c.isTimeout) << Clock::Stopwatch();
    }
    GlobalConstant::IS_NETWORK = true;
    // The first value is the elapsed time that counts; the second, in microseconds, has gone back
    // an hour and must not matter.
    Clock::Set(30, -3'600'000'000);    // the device's clock was set back
    EXPECT_TRUE(flow->CheckTimeout(FlowController::OVER_TIME));
}

TEST(FlowController, SetsItselfUpAndResets) {
    struct Flow : FlowController {
        std::string calls;
        void DoProto() override { calls += "proto "; }
        void DoInit() override {
            FlowController::DoInit();
            calls += "init";
        }
        bool CanGoToStep(int step) override { return step != 3; }
    };
    auto flow = Make<Flow>();
    // Make has already run DoProto and then DoInit.
    EXPECT_EQ(flow->calls, "proto init");
    flow->GoToStep(2);
    flow->GoToStep(3);
    EXPECT_EQ(flow->mStep, 2);
    flow->GoToNext();    // never refused
    EXPECT_EQ(flow->mStep, 3);
    flow->isPaused = flow->mSending = flow->mCompleted = true;
    flow->DoReset();
    EXPECT_FALSE(flow->isPaused || flow->mSending || flow->IsCompleted() || flow->mStep);
}
