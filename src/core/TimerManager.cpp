/*
 * Keeps timers in a queue ordered by due time and runs those that are due. Tick adds the real time
 * since its last call to mTick, the clock against which AddTimer sets each due time.
 */
#include "core/TimerManager.h"

#include "base/Numbers.h"
#include "core/LogHelper.h"
#include "engine/system/Log.h"
#include "engine/system/Time.h"

namespace Orvane {

void TimerManager::Init() { Repeat(Bind<&TimerManager::Tick>(this), 1, 0.01); }

uint32_t TimerManager::AddTimer(uint32_t start, int32_t interval, Delegate<void()> handler) {
    if (start == 0) handler();
    // With mTick at 100 and a start of 50, it is due at 151.
    auto timer =
        std::make_shared<VxTimerData>(VxTimerData{++mNextTimerId, interval, mTick + start + 1, std::move(handler)});
    mKPQueue.Enqueue(timer->timerId, timer, timer->nextTick);
    return timer->timerId;
}

void TimerManager::RemoveTimer(uint32_t timerId) { mKPQueue.Remove(timerId); }

void TimerManager::Reset() {
    mTick = 0;
    mNextTimerId = 0;
    mKPQueue.Clear();
}

void TimerManager::Tick() {
    int64_t now = Round(Time::realtime() * 1e6);
    // The first tick only notes the time.
    if (mLastTime >= 0) mTick += uint64_t(now - mLastTime) / 1000;
    mLastTime = now;

    while (mKPQueue.Count() && mKPQueue.Peek()->nextTick <= mTick) {
        auto timer = mKPQueue.Dequeue();
        if (!timer->action) continue;    // its object is gone
        if (timer->interval > 0) {       // queued first, so that its handler can remove it
            // Counted from the due time, not from now: with interval 10, due at 100 and mTick at
            // 125, it runs for 100, 110 and 120, and is next due at 130.
            timer->nextTick += uint64_t(timer->interval);
            mKPQueue.Enqueue(timer->timerId, timer, timer->nextTick);
        }
        std::string error;
        try {
            timer->action();
        } catch (...) {
            error = TextOf(std::current_exception());
            if (error != timer->error) LogHelper::Exception(std::current_exception());
        }
        timer->error = std::move(error);
    }
}

}
