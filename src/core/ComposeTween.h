#pragma once
#include "base/Delegate.h"
#include "base/Value.h"
#include "core/BaseTween.h"

namespace Orvane {

// A group of tweens. When it goes back to its pool, they go back to theirs.
class ComposeTween : public BaseTween {
public:
    size_t childCount() const { return mChild.size(); }
    std::shared_ptr<BaseTween> GetChild(uint16_t index) const {
        return index < mChild.size() ? mChild[index] : nullptr;
    }

    void Append(std::shared_ptr<BaseTween> action);    // throws if this tween would become a part of itself
    void AppendCallback(Delegate<void(ValueList)> func, const ValueList& args);
    void AppendOneParamCallback(Delegate<void(ValueList)> func, Value arg) {
        AppendCallback(std::move(func), {std::move(arg)});
    }
    void AppendInterval(float time);

    void Reset() override;
    void OnFinished() override { onFinish(); }
    void Stop() override;
    void Destroy() override;
    void Clear() override;

    Delegate<void()> onFinish;

protected:
    using BaseTween::BaseTween;
    bool Has(const BaseTween* tween) const;    // as one of its tweens or of theirs
    std::vector<std::shared_ptr<BaseTween>> mChild;
};

// Runs its tweens at the same time, and has finished with the last of them.
class ParallelTween : public ComposeTween {
public:
    static constexpr TweenType TYPE = TweenType::Parallel;
    ParallelTween() : ComposeTween(TYPE) {}

private:
    void Step() override;
};

// Runs its tweens one after the other, each for at least one frame.
class SequenceTween : public ComposeTween {
public:
    static constexpr TweenType TYPE = TweenType::Sequence;
    SequenceTween() : ComposeTween(TYPE) {}
    void ExecuteInternal() override;
    void Reset() override;

private:
    void Step() override;
    size_t mCurStep = 0;
};

}
