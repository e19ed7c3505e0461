#pragma once
#include <memory>
#include "base/Life.h"

namespace Orvane {

enum class TweenType { Parallel, Sequence, Material, Position, Callback, ParamsCallback, Interval, Jump, GpuMaterial };

// A small animation over real time. Run by the TweenManager it goes back to its pool when it has finished, and its life is
// over; or its owner keeps it and calls Reset, Execute and Loop.
class BaseTween : public Living {
public:
    virtual ~BaseTween() = default;

    TweenType tweenType() const { return mTweenType; }
    bool started() const { return mStarted; }
    bool finished() const { return mFinished; }     // also by Stop
    float time() const { return mProgressTime; }    // seconds since it began
    void set_time(float time) { mProgressTime = time; }
    bool isInited = false;    // was ever executed

    void Execute();
    virtual void ExecuteInternal();    // begins, with a first Loop at once
    virtual void Reset();
    virtual void OnFinished() {}    // tells whoever wanted to know
    virtual void Stop();
    virtual void Destroy() { Stop(); }    // it can begin again
    void Loop();
    virtual void Clear();    // as new

protected:
    explicit BaseTween(TweenType type) : mTweenType(type) {}

    // One update. What it calls may restart, stop or recycle this very tween, so the call comes last.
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
    Place mPlace = FREE;    // where the manager has it
    TweenType mTweenType;
};

}
