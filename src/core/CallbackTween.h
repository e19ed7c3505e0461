#pragma once
#include "base/Delegate.h"
#include "base/Value.h"
#include "core/BaseTween.h"

namespace Orvane {

// Calls its function once, when it starts.
class CallbackTween : public BaseTween {
public:
    static constexpr TweenType TYPE = TweenType::Callback;
    explicit CallbackTween(Delegate<void()> func = {}) : BaseTween(TYPE), mCallback(std::move(func)) {}
    void SetParam(Delegate<void()> func) { mCallback = std::move(func); }
    void Clear() override;

private:
    void Step() override;
    Delegate<void()> mCallback;
};

class ParamsCallbackTween : public BaseTween {
public:
    static constexpr TweenType TYPE = TweenType::ParamsCallback;
    ParamsCallbackTween() : BaseTween(TYPE) {}
    void SetParam(Delegate<void(ValueList)> func, const ValueList& args);    // an empty list keeps the former arguments
    void AddCallbackArg(Value arg) { mArgs.push_back(std::move(arg)); }
    void Clear() override;

private:
    void Step() override;
    Delegate<void(ValueList)> mCallback;
    ValueList mArgs;
};

// A pause in a sequence.
class IntervalTween : public BaseTween {
public:
    static constexpr TweenType TYPE = TweenType::Interval;
    explicit IntervalTween(float time = 0) : BaseTween(TYPE), mInterval(time) {}
    void SetParam(float time) { mInterval = time; }
    void Clear() override;

private:
    void Step() override { FinishAfter(mInterval); }
    float mInterval;
};

}
