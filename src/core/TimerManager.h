#pragma once
#include <string>

#include "core/KeyPriorityQueue.h"
#include "core/VxSingleton.h"

namespace Orvane {

struct VxTimerData {
    uint32_t timerId = 0;
    int32_t interval = 0;     // milliseconds; 0 or less: runs once
    uint64_t nextTick = 0;    // when it is due
    Delegate<void()> action;
    std::string error = {};    // that its last call has ended with; it is logged once
};

// Calls back after milliseconds of real time, once or again and again. An id is never 0.
class TimerManager : public VxSingleton<TimerManager> {
public:
    void Init() override;

    // Times are in milliseconds. It is first due more than `start` later; with start 0 the handler also runs at once,
    // inside this call.
    uint32_t AddTimer(uint32_t start, int32_t interval, Delegate<void()> handler);
    template <class... Args>
    requires(sizeof...(Args) > 0) uint32_t AddTimer(uint32_t start, int32_t interval, Delegate<void(Args...)> handler,
                                                    std::type_identity_t<Args>... args) {
        return AddTimer(start, interval, Delegate<void()>([=] { handler(args...); }, handler.life()));
    }
    void RemoveTimer(uint32_t timerId);    // does nothing when there is none
    void Reset();                          // removes all timers; ids begin at 1 again

    // A repeating timer that fell behind runs once for each interval that has passed.
    void Tick();

private:
    uint32_t mNextTimerId = 0;    // the last one given out
    uint64_t mTick = 0;           // milliseconds counted since the first tick
    int64_t mLastTime = -1;       // microseconds
    KeyPriorityQueue<uint32_t, std::shared_ptr<VxTimerData>, uint64_t> mKPQueue;
};

}
