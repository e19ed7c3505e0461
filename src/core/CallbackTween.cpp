#include "core/CallbackTween.h"

namespace Orvane {

void CallbackTween::Step() {
    mFinished = true;
    mCallback();
}

void CallbackTween::Clear() {
    BaseTween::Clear();
    mCallback = {};
}

void ParamsCallbackTween::SetParam(Delegate<void(ValueList)> func, const ValueList& args) {
    mCallback = std::move(func);
    if (!args.empty()) mArgs = args;
}

void ParamsCallbackTween::Step() {
    mFinished = true;
    mCallback(mArgs);
}

void ParamsCallbackTween::Clear() {
    BaseTween::Clear();
    mCallback = {};
    mArgs.clear();
}

void IntervalTween::Clear() {
    BaseTween::Clear();
    mInterval = 0;
}

}
