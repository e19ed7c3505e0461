#pragma once
#include <cstdint>
#include <memory>

#include "base/Life.h"
#include "base/Make.h"
#include "resources/WaitNotice.h"

namespace Orvane {

class VxProto;

// A sequence of requests to the game server, one step after the other. Its owner ticks DoLoop, which does nothing
// while a request is in flight; the reply's callback sets the next step. Made with Make<T>(), which calls DoProto and
// DoInit.
class FlowController : public Living, public std::enable_shared_from_this<FlowController> {
public:
    static constexpr int OVER_TIME = 30;    // seconds without a reply
    static constexpr int REFUSED = 10;      // the step after a reply that reports an error

    virtual ~FlowController() = default;
    void Construct();

    virtual void DoInit() { Reset(); }
    virtual void DoUninit() { mProtoData = nullptr; }
    virtual void DoLoop() {}
    virtual void DoProto() {}    // registers the callbacks of the replies
    virtual void DoReset() { Reset(); }
    virtual bool CanGoToStep(int step) {
        (void)step;
        return true;
    }
    virtual void GoToStep(int step) {
        if (CanGoToStep(step)) mStep = step;
    }
    void GoToNext() { ++mStep; }
    bool IsCompleted() const { return mCompleted; }    // also after a failure
    bool CheckTimeout(int overTime) const;    // in seconds since the last step; false while there is no network

    int mStep = 0;
    bool mCompleted = false;
    std::shared_ptr<VxProto> mProtoData;    // the last result
    bool mSending = false;                  // a reply is awaited
    double mLastTime = 0;                   // Clock::Stopwatch() of the last step that ran
    bool isPaused = false;

protected:
    // Called first with each reply. `name` is that of the request, for the log. False: the server has refused it.
    bool Hold(VxProto& proto, const char* name);

    WaitNotice mNotice;    // while a reply is awaited

private:
    void Reset();
};

}
