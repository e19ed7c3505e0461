#pragma once
#include "base/Task.h"

namespace Orvane {

// What a task can wait for: `co_await NextFrame();`, `co_await Seconds(0.5);`. The task goes on between the updates and
// the late updates; after EndOfFrame, once everything is drawn.
class FrameWait {
public:
    enum Kind { NEXT_FRAME, SECONDS, REAL_SECONDS, END_OF_FRAME };
    FrameWait(Kind kind, double seconds = 0) : mKind(kind), mSeconds(seconds) {}

    bool await_ready() const { return false; }
    template <class P> void await_suspend(std::coroutine_handle<P> waiter) const { Add(&waiter.promise()); }
    void await_resume() const {}

private:
    void Add(Ref<Routine> waiter) const;
    Kind mKind;
    double mSeconds;
};

inline FrameWait NextFrame() { return {FrameWait::NEXT_FRAME}; }
inline FrameWait Seconds(double seconds) { return {FrameWait::SECONDS, seconds}; }    // game time; at least one frame
inline FrameWait RealSeconds(double seconds) { return {FrameWait::REAL_SECONDS, seconds}; }
inline FrameWait EndOfFrame() { return {FrameWait::END_OF_FRAME}; }

// Waits until `isTrue()`, which is called once a frame.
template <class F> Task<> Until(F isTrue) {
    while (!isTrue()) co_await NextFrame();
}

}
