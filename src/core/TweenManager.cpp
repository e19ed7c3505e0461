/*
 * Runs tweens frame by frame and reuses finished ones. CreateTween takes one from the pool of its
 * type or makes it, ExecuteTween puts it in the running list, Loop advances it, and Complete calls
 * OnFinished and hands it to CollectTween, which returns it to the pool. mPlace records whether a
 * tween is free, running or pooled, and must change together with the lists.
 */
#include "core/TweenManager.h"

#include <algorithm>

#include "base/Make.h"
#include "core/EffectHelper.h"
#include "core/LogHelper.h"

namespace Orvane {

std::shared_ptr<BaseTween> TweenManager::CreateTween(TweenType type) {
    if (size_t(type) >= mTweenPools.size()) return nullptr;
    if (auto& pool = mTweenPools[size_t(type)]; !pool.empty()) {
        auto tween = std::move(pool.back());
        pool.pop_back();
        tween->mPlace = BaseTween::FREE;
        return tween;
    }
    switch (type) {
        case TweenType::Parallel: return Make<ParallelTween>();
        case TweenType::Sequence: return Make<SequenceTween>();
        case TweenType::Material: return Make<MaterialTween>();
        case TweenType::Position: return Make<PositionTween>();
        case TweenType::Callback: return Make<CallbackTween>();
        case TweenType::ParamsCallback: return Make<ParamsCallbackTween>();
        case TweenType::Interval: return Make<IntervalTween>();
        case TweenType::Jump: return Make<JumpTween>();
        case TweenType::GpuMaterial: return Make<GpuMaterialTween>();
    }
    return nullptr;
}

void TweenManager::ExecuteTween(const std::shared_ptr<BaseTween>& tween) {
    tween->Reset();
    if (tween->mPlace == BaseTween::POOLED)
        std::erase(PoolOf(*tween), tween);    // whoever used it before has kept a pointer, and runs it again
    if (tween->mPlace != BaseTween::RUNNING) mTweenList.push_back(tween);
    tween->mPlace = BaseTween::RUNNING;
    tween->Execute();
}

void TweenManager::CollectTween(std::shared_ptr<BaseTween> tween) {
    // A second call does nothing, so no tween is in a pool twice.
    if (tween->mPlace == BaseTween::POOLED) return;
    if (tween->mPlace == BaseTween::RUNNING) std::erase(mTweenList, tween);
    tween->Destroy();
    // A group's children go to the pools of their own types.
    if (auto* group = dynamic_cast<ComposeTween*>(tween.get()))
        for (size_t i = 0; i < group->childCount(); ++i) CollectTween(group->GetChild(uint16_t(i)));
    tween->Clear();
    tween->EndLife();
    auto& pool = PoolOf(*tween);
    // Beyond 200 idle ones, the tween is left to whoever still holds it.
    bool hasRoom = pool.size() < MAX_POOL_COUNT;
    tween->mPlace = hasRoom ? BaseTween::POOLED : BaseTween::FREE;
    if (hasRoom) pool.push_back(std::move(tween));
}

void TweenManager::Loop() {
    // Backwards, so that erasing the current tween moves only those already visited.
    for (size_t i = mTweenList.size(); i-- > 0;) {
        if (i >= mTweenList.size()) continue;    // a callback has returned some to their pool
        try {
            if (!mTweenList[i]->finished()) mTweenList[i]->Loop();
            else Complete(mTweenList[i]);
        } catch (...) { LogHelper::Exception(std::current_exception()); }
    }
}

void TweenManager::Complete(std::shared_ptr<BaseTween> tween) {
    // Taken before the callback, which may collect the tween itself; it could even be in use
    // again, and must not be collected then.
    Life life = tween->life();
    try {
        tween->OnFinished();
    } catch (...) { LogHelper::Exception(std::current_exception()); }
    if (!life.IsOver()) CollectTween(std::move(tween));
}

void TweenManager::Uninit() {
    for (auto& pool : mTweenPools) pool.clear();
}

// CollectTween takes each one off the list, so the loop ends.
void TweenManager::DoChangeBefore() {
    while (!mTweenList.empty()) CollectTween(mTweenList.back());
}

}
