#include "core/BaseTween.h"

#include <algorithm>

#include "engine/system/Time.h"

namespace Orvane {

void BaseTween::Execute() {
    isInited = true;
    if (!mStarted) ExecuteInternal();
}

void BaseTween::ExecuteInternal() {
    if (mStarted) return;
    BaseTween::Reset();
    mStarted = true;
    Loop();
}

void BaseTween::Reset() {
    mStarted = mFinished = false;
    mStartTime = Time::realtime();
    mProgressTime = 0;
}

void BaseTween::Stop() {
    mStarted = false;
    mFinished = true;
}

void BaseTween::Loop() {
    if (!mStarted || mFinished) return;
    mProgressTime = float(Time::realtime() - mStartTime);
    Step();
}

void BaseTween::Clear() {
    mStarted = mFinished = false;
    mProgressTime = 0;
    mStartTime = 0;
}

bool BaseTween::FinishAfter(float time) { return mFinished = !(mProgressTime <= time); }

float BaseTween::Factor(float time) const { return time > 0 ? std::clamp(mProgressTime / time, 0.0f, 1.0f) : 1; }

}
