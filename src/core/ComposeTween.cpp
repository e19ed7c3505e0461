/*
 * Groups tweens and hands resets, stops and clears down to them. Children join through Append,
 * which keeps the tree free of loops so that the recursive calls end. ParallelTween starts its
 * children together and waits for them, while SequenceTween moves mCurStep along the list as each
 * one finishes. Both Steps may take a Life before running children, since a child can end or empty
 * the group meanwhile.
 */
#include "core/ComposeTween.h"

#include <algorithm>
#include <stdexcept>

#include "core/EffectHelper.h"

namespace Orvane {

bool ComposeTween::Has(const BaseTween* tween) const {
    return std::ranges::any_of(mChild, [&](auto& child) {
        auto* group = dynamic_cast<const ComposeTween*>(child.get());
        return child.get() == tween || (group && group->Has(tween));
    });
}

void ComposeTween::Append(std::shared_ptr<BaseTween> action) {
    auto* group = dynamic_cast<ComposeTween*>(action.get());
    // If A holds B, B.Append(A) throws because A already has B; otherwise Reset would recurse
    // without end.
    if (group && (group == this || group->Has(this)))
        throw std::invalid_argument("a tween can't be appended to itself, nor to one of its own tweens");
    mChild.push_back(std::move(action));
}

void ComposeTween::AppendCallback(Delegate<void(ValueList)> func, const ValueList& args) {
    auto tween = EffectHelper::CreateTween<ParamsCallbackTween>();
    tween->SetParam(std::move(func), args);
    Append(std::move(tween));
}

void ComposeTween::AppendInterval(float time) {
    auto tween = EffectHelper::CreateTween<IntervalTween>();
    tween->SetParam(time);
    Append(std::move(tween));
}

void ComposeTween::Reset() {
    BaseTween::Reset();
    for (auto& child : mChild) child->Reset();
}

void ComposeTween::Stop() {
    for (auto& child : mChild) child->Stop();
    BaseTween::Stop();
}

void ComposeTween::Destroy() {
    for (auto& child : mChild) child->Destroy();
    Stop();
}

void ComposeTween::Clear() {
    BaseTween::Clear();
    for (auto& child : mChild) child->Clear();
    mChild.clear();
    onFinish = {};
}

void ParallelTween::Step() {
    Life life = this->life();
    bool hasFinished = true;
    for (size_t i = mChild.size(); i-- > 0;) {
        // The list may shrink while a child runs: if three children are cleared at i = 2, indexes
        // 1 and 0 are skipped.
        if (i >= mChild.size()) continue;
        BaseTween* child = mChild[i].get();
        if (!child->started()) child->ExecuteInternal();
        // Read before Loop, so a child that finishes during this Loop counts from the next Step.
        hasFinished = hasFinished && child->finished();
        child->Loop();
    }
    if (hasFinished && !life.IsOver()) mFinished = true;
}

void SequenceTween::ExecuteInternal() {
    if (!mStarted) mCurStep = 0;
    ComposeTween::ExecuteInternal();
}

void SequenceTween::Reset() {
    ComposeTween::Reset();
    mCurStep = 0;
}

void SequenceTween::Step() {
    if (mCurStep >= mChild.size()) {
        mFinished = true;
        return;
    }
    Life life = this->life();
    for (size_t i = mChild.size(); i-- > 0;)
        if (i < mChild.size()) mChild[i]->Loop();
    // A child started below gets its first Loop in the next Step, as the loop above has already
    // run.
    if (life.IsOver() || mCurStep >= mChild.size()) return;
    BaseTween* child = mChild[mCurStep].get();
    if (!child->started()) child->ExecuteInternal();
    if (!life.IsOver() && child->finished()) ++mCurStep;
}

}
