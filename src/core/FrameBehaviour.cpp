/*
 * Runs Loop in every mFramePeriod-th frame and measures the time between runs.
 */
#include "core/FrameBehaviour.h"

#include "core/GlobalConstant.h"
#include "engine/system/Time.h"

namespace Orvane {

void FrameBehaviour::OnAwake() { mFramePeriod = GlobalConstant::FRAME_PERIOD; }

void FrameBehaviour::Init() {
    mLastTime = Time::now();
    mDeltaTime = 0;
}

void FrameBehaviour::OnUpdate() {
    if (mPaused) return;
    // With a period of 3, counts 1 and 2 are skipped and 3 runs.
    mSkipCurFrame = ++mFrameCount < mFramePeriod;
    if (mSkipCurFrame) return;
    mFrameCount = 0;
    Loop();
    // Set after Loop, which therefore still sees the previous interval.
    mDeltaTime = float(Time::now() - mLastTime);
    mLastTime = Time::now();
}

}
