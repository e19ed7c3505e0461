#pragma once
#include <memory>
#include "base/Life.h"

namespace Orvane {

enum class TweenType { Parallel, Sequence, Material, Position, Callback, ParamsCallback, Interval, Jump, GpuMaterial };

// Changes something over seconds of real time. Either the TweenManager runs it, and takes it back into its pool when it
// has finished; or its owner keeps it and calls Reset, Execute and Loop.
class BaseTween : public Living {
public:
    virtual ~BaseTween() = default;

    TweenType tweenType() const { return mTweenType; }
    bool started() const { return mStarted; }
    bool finished() const { return mFinished; }     // or stopped
    float time() const { return mProgressTime; }    // seconds since it began
    void set_time(float time) { mProgressTime = time; }
    bool isInited = false;    // was ever executed

    void Execute();
    virtual void ExecuteInternal();    // starts it; the first Loop runs inside this call
    virtual void Reset();
    virtual void OnFinished() {}    // called once it has finished; calls the owner's callback
    virtual void Stop();
    virtual void Destroy() { Stop(); }    // called when it goes back to its pool
    void Loop();
    virtual void Clear();    // forgets its parameters and callbacks

protected:
    explicit BaseTween(TweenType type) : mTweenType(type) {}

    // One update. A callback may restart, stop or recycle this tween, so it is called last.
    virtual void Step() {}
    bool FinishAfter(float time);      // finishes it once more than that has passed
    float Factor(float time) const;    // how much of that has passed, 0 to 1

    bool mStarted = false;
    bool mFinished = false;
    float mProgressTime = 0;
    double mStartTime = 0;

private:
    friend class TweenManager;
    enum Place { FREE, RUNNING, POOLED };
    Place mPlace = FREE;    // free, running, or in the manager's pool
    TweenType mTweenType;
};

}
